/*
 * Packs a laid-out level into one LevelPath: arrays with an entry for each road sample, spans
 * measured along the road, collision meshes and baked speeds. Write reads the samples from the
 * layout's geometry, but the tunnels, galleries, roofs and junction openings from the static
 * StructureSpans and JunctionSpans. SpanPlanning.Fill must therefore have run for the same level,
 * in the same LevelScope, before Write is called. The collision and the speeds come last, once the
 * rest of the path is filled in.
 */
using Vantor.Environment;
using Vantor.Track;

namespace Vantor.Bakery.Levels;

/// <summary>
/// Makes the asset that cars drive by: the centre line with its widths and slopes, the collision, the zones and the speeds.
/// </summary>
public static class PathWriter
{
    /// <summary>Stages, pay and events count a road's length in control points that stand this far apart.</summary>
    public const float ControlPointSpacing = 8f;

    /// <param name="offRoad">More triangles that carry a car.</param>
    public static LevelPath Write(LevelLayout layout, MeshBuilder offRoad = null)
    {
        LevelGeometry g = layout.Geometry;
        // Runs over the samples in order, so entry i of each array made with it belongs to sample
        // i. Arrays that are read side by side must keep coming from here or from an equally long
        // source.
        T[] Each<T>(Func<int, T> value) => [.. Enumerable.Range(0, g.SampleCount).Select(value)];

        // The initializer needs at least one sample, since Min throws on an empty array.
        var path = new LevelPath
        {
            closedLoop = g.Loop,
            length = layout.Length,
            baseHalfWidth = layout.RoadStyle.baseHalfWidth,
            lowestY = Each(i => g.Sample(i).position.Y).Min(),
            farPlane = layout.Data.drive.cameraFarPlane,
            wallOffset = layout.Data.drive.boundaryWallOffset,
            position = Each(i => g.Sample(i).position),
            tangent = Each(i => Tangent(g, i)),
            right = Each(i => g.Sample(i).right),
            distance = [.. layout.Context.along],
            halfLeft = Each(i => g.Sample(i).widthLeft),
            halfRight = Each(i => g.Sample(i).widthRight),
            crossSlope = Each(i => RoadFrame.Slope(g.Sample(i).bank)),
            speedBank = Each(i => SpeedBank(g, i)),
            controlPointDistance = ControlPoints(layout.Length),
            tunnelPortalDepth = StructureSpans.PortalDepth,
            tunnelSpans = [.. Tunnels.Select(tunnel => new Vector2(tunnel.start, tunnel.end))],
            tunnelCrown = [.. Tunnels.Select(tunnel =>
                StructureMesher.CrownOf(g, layout.Context, layout.Data.structureStyle, layout.Data.edgeStyle, tunnel))],
            coveredSpans = CoveredSpans(layout),
            coveredSpansSurface = CoveredSpans(layout),
            galleries = [.. Galleries(layout.Data.structureStyle)],
            cameraBlock = StructureMesher.CameraBlock(g, layout.Context, layout.Data.structureStyle, layout.Data.edgeStyle),
            mouths = [.. JunctionSpans.Openings.Select(opening => new Vector3(opening.start, opening.end, opening.side))],
            closings = [.. Closings(layout.Data)],
            fogZones = FogZones(layout),
            ambience = layout.Data.ambience,
            roadCollision = new Mesh(),
            wallCollision = new Mesh(),
        };
        // The initializer only creates the two meshes; their triangles are added here, together
        // with those of offRoad.
        CollisionMesher.Build(g, layout.Data.drive, path.roadCollision, path.wallCollision, offRoad);
        // The baker is handed the path itself, so this stays behind everything that fills it. The
        // result also follows the corner settings in force, which is why LevelRecipe depends on
        // their file.
        path.speedBake = TrackSpeedBaker.BakePath(path, CornerVisualizerSettings.InForce);
        return path;
    }

    /// <summary>
    /// Filters the list afresh on each use but keeps its order, so entry i of tunnelSpans and of
    /// tunnelCrown describe the same tunnel.
    /// </summary>
    static IEnumerable<StructureSpans.Span> Tunnels => StructureSpans.All.Where(span => span.kind == StructureKind.Tunnel);

    /// <summary>The stretches under a roof as (start, end) pairs; one that runs over the seam of a loop is given in two parts.</summary>
    static float[] CoveredSpans(LevelLayout layout) =>
    [
        .. from span in StructureSpans.All
           where span.kind != StructureKind.Bridge
           let start = span.OuterStart(StructureSpans.PortalDepth)
           let end = span.OuterEnd(StructureSpans.PortalDepth)
           from end0 in layout.Lap > 0f && end > layout.Lap ? (float[])[start, layout.Lap, 0f, end - layout.Lap] : [start, end]
           select end0,
    ];

    /// <summary>
    /// Gives (start, end, side) for each junction that is a side road or whose pad is no street,
    /// whereas the path's mouths list all openings. The lookup in data.junctions relies on the
    /// index that SpanPlanning.FillJunctions stores in the span.
    /// </summary>
    static IEnumerable<Vector3> Closings(LevelData data) =>
        from span in JunctionSpans.All
        where span.kind == JunctionKind.SideRoad || !IsStreet(data, data.junctions[span.index].pad)
        let opening = JunctionSpans.OpeningOf(span)
        select new Vector3(opening.start, opening.end, opening.side);

    /// <summary>
    /// A pad counts as a street only if its frontage names a known profile with a yard band.
    /// Without a frontage style nothing is a street, so every junction gets a closing.
    /// </summary>
    static bool IsStreet(LevelData data, RoadPad pad) =>
        data.frontageStyle is { } style && style.Profile(pad.frontage, out FrontageProfile profile)
        && profile.bands.Any(band => band.kind == FrontageBandKind.Yard);

    /// <summary>
    /// The test for a style stands in the filter because the records below read their measures from
    /// it: a level without one gets no galleries instead of a null reference.
    /// </summary>
    static IEnumerable<RockShedGallery> Galleries(StructureStyle style) =>
        from span in StructureSpans.All
        where span.kind == StructureKind.Gallery && style != null
        select new RockShedGallery
        {
            // The id follows the start rounded to a whole number, 1234.4 giving gallery-1234, so
            // moving a gallery along the road changes its id.
            id = $"gallery-{span.start:0}",
            side = span.side < 0 ? "left" : "right",
            startDistance = span.start,
            endDistance = span.end,
            nameplate = span.nameplate,
            pillarSpacing = style.pillarSpacing,
            clearance = style.galleryClearance,
            lampEveryBays = style.lampEveryBays,
            sunAzimuth = style.sunAzimuth,
            sunElevation = style.sunElevation,
        };

    /// <summary>The last one stands at the road's end.</summary>
    public static float[] ControlPoints(float length) =>
        [.. Enumerable.Range(0, Math.Max(1, Maths.RoundToInt(length / ControlPointSpacing))).Select(i => i * ControlPointSpacing), length];

    // Samples look straight ahead, but cars read the road's grade from the tangent.
    static Vector3 Tangent(LevelGeometry g, int i)
    {
        // The grade is taken across both neighbours, which smooths it over two steps.
        int before = g.Wrap(i - 1), after = g.Wrap(i + 1);
        // Rise over the distance between the neighbours: heights of 10.0 and 10.4 with two steps
        // of 2 give 0.4 / 4 = 0.1.
        float grade = (g.Sample(after).position.Y - g.Sample(before).position.Y) / (g.Step(before, i) + g.Step(i, after));
        // With a level forward of length one, setting Y to the grade before normalizing keeps rise
        // over run equal to the grade; set afterwards, it would be too steep.
        return g.Sample(i).forward.WithY(grade).Normalized();
    }

    /// <summary>
    /// The node that starts the sample's segment may fix the answer with 1, 2 or 3. Any other value
    /// leaves it to each sample's own cross slope, in percent and without its sign: a slope of
    /// -0.05 counts as 5, which is a fast bank if the threshold is 4.
    /// </summary>
    static byte SpeedBank(LevelGeometry g, int i) => g.Data.nodes[g.SegmentOf(i)].bankGrip switch
    {
        1 => LevelPath.SlowBank,
        2 => LevelPath.NeutralBank,
        3 => LevelPath.FastBank,
        _ => MathF.Abs(RoadFrame.Slope(g.Sample(i).bank)) * 100f >= g.Data.drive.bank.bankGainFromPercent
            ? LevelPath.FastBank
            : LevelPath.NeutralBank,
    };

    /// <summary>
    /// Start and end are converted one by one with Along, not Range, so a zone over the seam of a
    /// loop keeps an end smaller than its start, such as 950 to 40. Looks that the sky lacks come
    /// back as null from FogLook and are dropped by OfType; their zone stays, even with no looks
    /// left.
    /// </summary>
    static FogZoneSet FogZones(LevelLayout layout)
    {
        LevelData data = layout.Data;
        // Either list alone is enough to make a set, the other then being empty; null means that
        // the level has neither.
        if (data.fogZones.Count + data.cityHide.Count == 0) return null;
        return new FogZoneSet
        {
            zones = [.. data.fogZones.Select(zone => new FogZoneSet.Zone
            {
                id = zone.name,
                start = layout.Along(zone.startNode, zone.startOffset),
                end = layout.Along(zone.endNode, zone.endOffset),
                blendIn = zone.blendIn,
                blendOut = zone.blendOut,
                looks = [.. zone.looks.Select(look => FogLook(look, data.sky)).OfType<FogZoneSet.ZoneLook>()],
            })],
            cityHide = [.. data.cityHide.Select(zone => new FogZoneSet.CityHideSpan
            {
                id = zone.name,
                start = layout.Along(zone.startNode, zone.startOffset),
                end = layout.Along(zone.endNode, zone.endOffset),
                blendIn = zone.blendIn,
                blendOut = zone.blendOut,
            })],
        };
    }

    /// <summary>In the game a zone knows its look by the atmosphere; none when the sky lacks that look.</summary>
    static FogZoneSet.ZoneLook FogLook(LevelFogZoneLook look, LevelSky sky) => sky?.IndexOf(look.time, look.weather) is >= 0 and int index
        ? new FogZoneSet.ZoneLook
        {
            atmosphere = sky.Look(index).atmosphere,
            densityScale = look.densityScale,
            lowColor = look.lowColor,
            lowWeight = look.lowWeight,
            gradientTop = look.gradientTop,
            ridgeShade = look.ridgeShade,
            ridgeWeight = look.ridgeWeight,
            smokeOpacityScale = look.smokeOpacityScale,
        }
        : null;
}
