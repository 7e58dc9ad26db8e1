/*
 * Turns the level's houses, pads and junctions into the plan-view records that town ground is
 * built from. Fill clears the old records, then adds all house footprints, then one front for each
 * pad whose profile has a shape. AddFront reads the footprints to make its lots and calls MouthOf
 * for each side road, which traces the road's two sides with Rim. PadSpans and JunctionSpans are
 * only read here, so they have to be filled beforehand.
 */
namespace Vantor.Bakery.Levels;

/// <summary>Fills <see cref="FrontageSpans"/>: where the houses stand, which pads are paved, and where side roads cut them.</summary>
public static class TownPlanning
{
    /// <summary>A house is measured where its walls end and its eaves begin; lower down stands clutter, higher up signs.</summary>
    const float WallsFrom = 2.4f, WallsTo = 5f;

    /// <summary>Anything larger is a piece of landscape.</summary>
    const float LargestHalf = 16f;

    /// <summary>Rows of paving keep this far outside a mouth's outline, on which they would be neither in nor out.</summary>
    const float RowClear = 0.03f;

    /// <summary>
    /// Indexes count all houses and pads, including those that are skipped, so building and pad
    /// still point into the lists they came from.
    /// </summary>
    public static void Fill(LevelLayout layout, IEnumerable<LevelSource.House> houses)
    {
        FrontageSpans.Clear();
        FrontageSpans.Lap = layout.Lap;
        foreach (var (index, house) in houses.Index()) AddFootprint(layout, house, index);
        foreach (var (index, pad) in PadSpans.All.Index()) AddFront(layout, pad, index);
    }

    static void AddFootprint(LevelLayout layout, LevelSource.House house, int index)
    {
        // A house whose model is missing, or has no vertex between these heights, gets no
        // footprint.
        Vector3[] walls = [.. (ModelCache.Of(house.Template)?.vertices ?? []).Where(point => point.Y is >= WallsFrom and <= WallsTo)];
        if (house.Back <= 0f || walls.Length == 0) return;
        Bounds box = Bounds.Around(walls);
        if (MathF.Max(box.Extents.X, box.Extents.Z) > LargestHalf) return;

        float along = layout.Along(house.Place);
        RoadSample road = layout.Geometry.Sample(layout.SampleAt(along));
        Quaternion facing = house.Facing(road);
        Vector2 x = Vector3.Transform(Vector3.Right, facing).XZ, z = Vector3.Transform(Vector3.Forward, facing).XZ;
        Vector2 offset = x * box.Center.X + z * box.Center.Z, forward = road.forward.XZ;
        // The model's origin need not be the middle of its walls, so the box centre's offset is
        // projected onto the road's direction.
        float middle = along + Vector2.Dot(offset, forward);
        // Half the length that the turned box covers along the road. Half sizes of 4 and 3 give 4
        // when x runs along the road, and about 4.95 at 45 degrees.
        float half = MathF.Abs(Vector2.Dot(x, forward)) * box.Extents.X + MathF.Abs(Vector2.Dot(z, forward)) * box.Extents.Z;
        FrontageSpans.Footprints.Add(new FrontageSpans.Footprint
        {
            building = index,
            side = house.Side,
            centre = layout.Point(along, house.Side).XZ + road.right.XZ * (house.Side * house.Back) + offset,
            axisX = x,
            axisZ = z,
            halfX = box.Extents.X,
            halfZ = box.Extents.Z,
            alongMin = middle - half,
            alongMax = middle + half,
        });
    }

    static void AddFront(LevelLayout layout, PadSpans.Pad pad, int index)
    {
        RoadJunction junction = layout.Data.junctions[pad.junction];
        var front = new FrontageSpans.Front
        {
            pad = index,
            junction = pad.junction,
            side = pad.side,
            start = pad.start,
            end = pad.end,
            profile = junction.pad.frontage,
            yardDepth = junction.pad.yardDepth,
            id = BuildHash.Text(junction.name),
            firstMouth = FrontageSpans.Mouths.Count,
        };
        FrontageStyle style = layout.Data.frontageStyle;
        // A pad without a shape adds no front, so a front's index can differ from its pad's.
        if (!FrontageSpans.Shape(style, front.profile, out front.gutter, out front.pavedEnd, out front.pavedColumns, out front.yards,
            out float profileBare)) return;

        // A junction's own value wins when it is above 0; otherwise the profile's applies.
        front.yardBare = junction.pad.yardBare > 0f ? junction.pad.yardBare : profileBare;
        float Local(float along) => FrontageSpans.Local(front, along);
        bool Within(float along) => Local(along) > front.start && Local(along) < front.end;
        // A front's mouths lie in one unbroken run, from firstMouth for mouthCount entries, which
        // MouthRows cuts out with GetRange. All of them must therefore be added before the next
        // front's.
        FrontageSpans.Mouths.AddRange(JunctionSpans.All.Where(road => road.IsSideRoadOn(pad.side) && Within(road.station))
            .OrderBy(road => Local(road.station))
            .Select(road => MouthOf(layout, road, Local(road.station), front, style.gutterReturn > 0f ? style.gutterReturn : pad.depth)));
        front.mouthCount = FrontageSpans.Mouths.Count - front.firstMouth;
        // A house belongs to the front that holds its middle, even if it sticks out: one from 8 to
        // 16 counts for a front from 10 to 40, and its lot still starts at 8.
        FrontageSpans.Lots.AddRange(
            from house in FrontageSpans.Footprints
            where house.side == pad.side && Within((house.alongMin + house.alongMax) / 2f)
            orderby Local(house.alongMin)
            select new FrontageSpans.Lot
            {
                front = FrontageSpans.All.Count,
                building = house.building,
                start = Local(house.alongMin),
                end = Local(house.alongMax),
            });
        // Added last, because the lots above take All.Count as the index this front is about to
        // get.
        FrontageSpans.All.Add(front);
    }

    static FrontageSpans.Mouth MouthOf(LevelLayout layout, JunctionSpans.Span road, float station, FrontageSpans.Front front, float wrap)
    {
        int join = layout.Data.junctions[road.index].frontJoin;
        // Only a wrapping join carries the gutter round the corner. For other joins the outline
        // follows the bare rim and isn't lifted.
        float gutter = join == FrontageSpans.JoinWrap ? front.gutter : 0f;
        Vector3 lift = Vector3.Up * (gutter > 0f ? layout.Data.frontageStyle.gutterLift : 0f);
        List<Vector3> behind = Rim(layout, road, -1, gutter), ahead = Rim(layout, road, 1, gutter);
        // Goes out along one side and back along the other to form a ring. Reverse is called
        // through Enumerable because the list's own method would turn the list round in place, and
        // ahead is read again below.
        Vector3[] outline = [.. behind.Concat(Enumerable.Reverse(ahead)).Select(point => point + lift)];
        // Projects a rim point onto the main road's direction and moves it 3 cm away from the
        // mouth. With the station at 100, a point 3 m behind gives 96.97 and one 3.5 m ahead gives
        // 103.53.
        float RowOf(Vector3 point, int edge) => station + Vector3.Dot(point - road.mouth, road.forward) + edge * RowClear;
        return new FrontageSpans.Mouth
        {
            span = road.index,
            join = join,
            behind = station - road.behind,
            ahead = station + road.ahead,
            returnBehind = MathF.Min(wrap, road.length),
            returnAhead = MathF.Min(wrap, road.length),
            outline = outline,
            asphalt = [.. Rim(layout, road, -1, 0f).Concat(Enumerable.Reverse(Rim(layout, road, 1, 0f))).Select(point => point.XZ)],
            rows = [.. behind.Select(point => RowOf(point, -1)), .. ahead.Select(point => RowOf(point, 1))],
            min = outline.Select(point => point.XZ).Aggregate(Vector2.Min),
            max = outline.Select(point => point.XZ).Aggregate(Vector2.Max),
        };
    }

    /// <summary>One side of a side road with its gutter, from a little inside the main road to its end.</summary>
    static List<Vector3> Rim(LevelLayout layout, JunctionSpans.Span road, int edge, float gutter)
    {
        const float IntoMainRoad = 0.3f;
        float q = Sides.Index(edge);
        Vector3 corner = layout.Point(JunctionSpans.MouthAlong(road, road.station, q), road.side);
        Vector3 corr = JunctionSpans.Correction(road, q, corner);
        FrontageSpans.ReturnPoint(road, edge, 0f, corr, out Vector3 away);
        // At the corner two gutters meet, so the point moves along their mitre, with the width
        // scaled to suit the angle.
        Vector3 mitred = corner + FrontageSpans.Mitre(road.outward, away, out float scale) * (gutter * scale);

        List<float> rows = [];
        JunctionSpans.SideRows(road, rows);
        // The first point is drawn back over the main road, so the outline overlaps it instead of
        // ending on its edge. The mitred corner replaces the first of the side road's rows, hence
        // the Skip.
        return
        [
            mitred - road.outward * (gutter + IntoMainRoad), mitred,
            .. rows.Skip(1).Select(t => FrontageSpans.ReturnPoint(road, edge, t, corr, out Vector3 outward) + outward * gutter),
        ];
    }
}
