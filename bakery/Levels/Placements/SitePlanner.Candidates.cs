namespace Vantor.Bakery.Levels;

// The places that each kind of rule asks for.
public sealed partial class SitePlanner
{
    const float LeastPitch = 1f;
    const float StraightCurvature = 0.002f;     // radians a metre, below which a road has no outside

    IEnumerable<Candidate> Candidates(PlacementRule rule) => rule.source switch
    {
        PlacementSource.Grid => OnGrid(rule),
        PlacementSource.Corner => ctx.corners.SelectMany(corner => AtCorner(corner, rule)),
        PlacementSource.Junction => JunctionSpans.All.Where(WantsStopSign).Select(junction => AtStopLine(junction, rule)),
        PlacementSource.Crossing => data.roadMarks.Where(WantsCrossingSign).SelectMany(mark => BeforeCrossing(mark, rule)),
        PlacementSource.Front => FrontageSpans.All.SelectMany(front => AlongFront(front, rule)).OrderBy(place => place.Along),
        PlacementSource.Rail => AlongRails(rule),
        PlacementSource.RailCrossing => AtRailCrossings(rule),
        PlacementSource.Lot => rule.lotPart == LotPart.Door ? AtDoors(rule) : InGaps(rule),
        _ => [],
    };

    static string AltKind(in PlacementRule rule) => string.IsNullOrEmpty(rule.altKind) ? rule.kind : rule.altKind;

    float CurvatureAt(float along) => ctx.smooth[layout.SampleAt(along)];

    IEnumerable<Candidate> OnGrid(PlacementRule rule)
    {
        int side = rule.keepSide < 0 ? -1 : 1;
        foreach (var (index, along) in GridStations(rule).Index())
        {
            float curvature = CurvatureAt(along);
            if (rule.sidePolicy == LightSide.Alternate) side = -side;
            if (rule.sidePolicy == LightSide.OuterOfCurve && MathF.Abs(curvature) > StraightCurvature) side = -Math.Sign(curvature);

            bool nth = rule.everyNth > 0 && (index + 1) % rule.everyNth == 0;
            yield return new Candidate(nth ? AltKind(rule) : rule.kind, along, side);
        }
    }

    List<float> GridStations(in PlacementRule rule)
    {
        float spacing = MathF.Max(rule.spacing, LeastPitch), first = Maths.Repeat(spacing / 2 + rule.phase, spacing);
        float end = g.Loop ? first + ctx.total : ctx.total, along = first;
        List<float> stations = [];
        for (; along < end; along += Pitch(along, spacing, rule.bendChordCap)) stations.Add(along);

        // A lap is squeezed to a whole number of steps, or the last station would crowd the first.
        float squeeze = g.Loop ? ctx.total / (along - first) : 1;
        return stations.ConvertAll(station => first + (station - first) * squeeze);
    }

    /// <summary>The longest step whose chord keeps within the cap of the road: it leaves an arc by step² x curvature / 8.</summary>
    float Pitch(float from, float spacing, float chordCap)
    {
        float sharpest = 0;
        for (float step = LeastPitch; chordCap > 0 && step < spacing; step += LeastPitch)
        {
            sharpest = MathF.Max(sharpest, MathF.Abs(CurvatureAt(from + step)));
            if (step * step * sharpest / 8 >= chordCap) return step;
        }
        return spacing;
    }

    IEnumerable<Candidate> AtCorner(RoadCorner corner, PlacementRule rule)
    {
        float length = corner.exit - corner.entry + (corner.exit < corner.entry ? ctx.total : 0);
        var (turn, apex) = Measure(corner.entry, length);
        if (corner.severity < rule.minSeverity || turn < rule.minTurn || rule.maxTurn > 0 && turn > rule.maxTurn) return [];

        int side = rule.side switch { CornerSide.Outside => -corner.turn, CornerSide.Inside => corner.turn, _ => Sides.Left };
        float spacing = MathF.Max(rule.spacing, LeastPitch);
        int steps = Maths.FloorToInt(length / spacing);
        IEnumerable<float> stations = rule.where switch
        {
            CornerWhere.Apex => [apex],
            CornerWhere.BeforeEntry => [corner.entry - rule.before],
            _ => Enumerable.Range(0, steps + 1).Select(i => corner.entry + length / 2 + (i - steps / 2f) * spacing),
        };
        return stations.Select(along => new Candidate(corner.turn > 0 ? rule.kind : AltKind(rule), along, side));
    }

    /// <summary>The degrees that a stretch turns, and the middle of that turning.</summary>
    (float turn, float apex) Measure(float entry, float length)
    {
        float turn = 0, moment = 0;
        for (float metre = 0.5f; metre < length; metre++)
        {
            float curvature = MathF.Abs(CurvatureAt(entry + metre));
            turn += curvature;
            moment += curvature * metre;
        }
        return (turn * Maths.Rad2Deg, entry + (turn > 0 ? moment / turn : 0));
    }

    /// <summary>Nobody comes out of a barred road, so it has a sign only when it asks for one.</summary>
    bool WantsStopSign(JunctionSpans.Span junction) =>
        junction.kind == JunctionKind.SideRoad && RoadStyle.IsOn(data.junctions[junction.index].stopSign, !junction.barricade);

    /// <summary>On the left of a driver who comes out of the side road, facing that driver.</summary>
    Candidate AtStopLine(JunctionSpans.Span junction, PlacementRule rule)
    {
        // The sign stands where the line belongs, also on a side road that has none painted.
        layout.RoadStyle.StopLayout(junction with { stopMarking = RoadSurfaceContext.ModeOn }, out float stopLine, out _);
        float onPath = MathF.Min(stopLine + rule.before, junction.length);
        var foot = JunctionSpans.EdgeOut(junction, -junction.side, onPath, SetBackOf(rule.kind, rule), out _);
        JunctionSpans.PathAt(junction, onPath, out _, out float heading);
        JunctionSpans.Axes(junction, heading, out var away, out _);
        foot.Y -= data.terrainStyle?.sideRoadClearance ?? 0;
        return new Candidate(rule.kind, junction.station, junction.side, Pose: (foot, away), OnGround: true);
    }

    float SetBackOf(string kind, in PlacementRule rule) => rule.setBack > 0 ? rule.setBack : style.catalog.Find(kind)?.setBack ?? 0;

    bool WantsCrossingSign(RoadMark mark) =>
        RoadStyle.IsOn(mark.crossingSign, automatic: true)
        && data.roadStyle?.markKinds.ElementAtOrDefault(mark.kind)?.shape == RoadMarkShape.Crossing;

    IEnumerable<Candidate> BeforeCrossing(RoadMark mark, PlacementRule rule)
    {
        float along = layout.Along(mark.node, mark.offset);
        return [new(rule.kind, along - rule.before, Sides.Left), new(rule.kind, along + rule.before, Sides.Right)];
    }

    static IEnumerable<Candidate> AlongFront(FrontageSpans.Front front, PlacementRule rule)
    {
        foreach (var (start, end) in GutterPieces(front))
        {
            for (float along = start + rule.phase; along <= end - rule.before; along += MathF.Max(rule.spacing, LeastPitch))
            {
                yield return new Candidate(rule.kind, along, front.side);
            }
        }
    }

    /// <summary>Against the middle of a house's near side.</summary>
    IEnumerable<Candidate> AtDoors(PlacementRule rule) =>
        from lot in FrontageSpans.Lots
        where Chosen(lot, rule)
        let room = style.catalog.Find(rule.kind)?.footprint ?? 0
        select OnLot(rule.kind, rule, lot, (lot.start + lot.end) / 2, NearSide(lot) - room);

    /// <summary>Between two houses, and in front of neither.</summary>
    IEnumerable<Candidate> InGaps(PlacementRule rule) =>
        from pair in FrontageSpans.Lots.Zip(FrontageSpans.Lots.Skip(1))
        let kind = Chosen(pair.First, rule) ? rule.kind : rule.altKind
        where pair.First.front == pair.Second.front && pair.Second.start > pair.First.end && !string.IsNullOrEmpty(kind)
        let houseLine = MathF.Max(NearSide(pair.First), NearSide(pair.Second))
        select OnLot(kind, rule, pair.First, (pair.First.end + pair.Second.start) / 2, houseLine);

    Candidate OnLot(string kind, in PlacementRule rule, in FrontageSpans.Lot lot, float along, float leastSetBack) =>
        new(kind, along, FrontageSpans.All[lot.front].side, MathF.Max(SetBackOf(kind, rule), leastSetBack));

    /// <summary>How far behind the road's edge the house of a lot begins; 0 for an empty lot.</summary>
    float NearSide(FrontageSpans.Lot lot)
    {
        int index = FrontageSpans.Footprints.FindIndex(footprint => footprint.building == lot.building);
        if (index < 0) return 0;

        var (house, road) = (FrontageSpans.Footprints[index], StationAt((lot.start + lot.end) / 2));
        int side = FrontageSpans.All[lot.front].side;
        float Outward(Vector2 offset) => Vector2.Dot(offset, road.Out(side).XZ);
        float halfDepth = MathF.Abs(Outward(house.axisX)) * house.halfX + MathF.Abs(Outward(house.axisZ)) * house.halfZ;
        return Outward(house.centre - road.Edge(side).XZ) - halfDepth;
    }

    /// <summary>The same houses on every bake, whatever else changes.</summary>
    static bool Chosen(in FrontageSpans.Lot lot, in PlacementRule rule) =>
        rule.chance <= 0 || EdgeMesher.Hash01(Noise.Hash(lot.building, rule.id)) < rule.chance;
}
