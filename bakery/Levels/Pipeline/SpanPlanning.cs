/*
 * Turns the places of a level, given as a node and an offset, into distances along the road and
 * stores them in the static planners that meshers and PathWriter read. Fill runs one step for each
 * kind of thing, and the steps written here clear their planner first, so a second run replaces
 * the first. Later steps read what earlier ones stored: pads need the junctions, and strips need
 * the railways. On a loop, a range over the seam ends beyond the lap.
 */
namespace Vantor.Bakery.Levels;

/// <summary>Fills the current <see cref="LevelScope"/>'s planners from a level's description, turning its places into distances.</summary>
public static class SpanPlanning
{
    /// <summary>
    /// Missing houses count as none. The order of the calls is part of the result, so check what a
    /// step reads from other planners before moving it.
    /// </summary>
    public static void Fill(LevelLayout layout, IEnumerable<LevelSource.House> houses = null)
    {
        FillStructures(layout);
        FillJunctions(layout);
        FillFences(layout);
        FillPads(layout);
        TownPlanning.Fill(layout, houses ?? []);
        // Copies the frontage footprints as they stand at this moment, so it comes after the towns
        // are planned.
        FillWater(layout.Data);
        // Has to precede FillStrips, which lays a bed under the lines found in RailSpans.
        RailSpans.Resolve(layout.Data, new RailRoad(layout));
        FillStrips(layout);
        FillMarks(layout);
        FillSculpts(layout);
    }

    /// <summary>
    /// Leaves the span's index at its default, since a junction doesn't know its place in the list;
    /// FillJunctions adds it.
    /// </summary>
    public static JunctionSpans.Span SpanOf(LevelLayout layout, RoadJunction junction)
    {
        float station = layout.Along(junction.node, junction.offset);
        // The directions come from the last sample at or before the station, while the mouth is
        // interpolated between two samples by Point.
        RoadSample sample = layout.Geometry.Sample(layout.SampleAt(station));
        // Multiplying the sample's right by the side turns it away from the road: for side -1 it
        // points left.
        var span = new JunctionSpans.Span
        {
            kind = junction.kind,
            side = junction.side,
            station = station,
            mouth = layout.Point(station, junction.side),
            forward = sample.forward,
            outward = sample.right * junction.side,
            width = junction.width,
            grade = junction.grade,
            angle = junction.angle,
            flareAhead = junction.flareAhead,
            flareBehind = junction.flareBehind,
            margin = junction.openingMargin,
            barricadeGap = junction.barricadeGap,
            padDepth = junction.padDepth,
            lanes = junction.lanes,
            barricade = junction.barricade,
            edgeLines = junction.edgeLines,
            stopMarking = junction.stopMarking,
            centreLine = junction.centreLine,
            nameHash = BuildHash.Text(junction.name),
        };
        // A mouth is a stretch between two places, so it needs an end but no path, and leaves here
        // without one. On a lap of 1000, a mouth from 990 to 30 ends at 1030.
        if (junction.kind == JunctionKind.Mouth)
            return span with { end = layout.Range(junction.node, junction.offset, junction.endNode, junction.endOffset).end };

        // Fills behind and ahead before the span goes to MakePath by reference.
        JunctionSpans.MouthRange(span.width, span.angle, span.flareBehind, span.flareAhead, out span.behind, out span.ahead);
        JunctionSpans.MakePath(ref span, junction.legs);
        return span;
    }

    static void FillStructures(LevelLayout layout)
    {
        StructureSpans.Clear();
        StructureSpans.Lap = layout.Lap;
        // Without a structure style the depth stays as Clear left it.
        if (layout.Data.structureStyle is { } style) StructureSpans.PortalDepth = style.portalDepth;
        foreach (RoadStructure structure in layout.Data.structures)
        {
            // PathWriter.CoveredSpans recognises a roof over the seam by an end greater than the
            // lap, so this end must not be wrapped.
            var (start, end) = layout.Range(structure.startNode, structure.startOffset, structure.endNode, structure.endOffset);
            StructureSpans.All.Add(new StructureSpans.Span
            {
                kind = structure.kind,
                start = start,
                end = end,
                side = structure.side,
                girderDepth = structure.girderDepth,
                depth = structure.depth,
                piers = structure.piers,
                nameplate = structure.nameplate,
                lamps = structure.lamps,
                nameHash = BuildHash.Text(structure.name),
                riverBed = structure.riverBed,
                riverBank = structure.riverBank,
                riverDepth = structure.riverDepth,
                riverWater = structure.riverWater,
                riverAngle = structure.riverAngle,
                riverOffset = structure.riverOffset,
            });
        }
    }

    static void FillJunctions(LevelLayout layout)
    {
        JunctionSpans.Clear();
        JunctionSpans.Lap = layout.Lap;
        // The index is the place in data.junctions, by which FillPads and PathWriter find the
        // junction's pad again.
        JunctionSpans.All.AddRange(layout.Data.junctions.Select((junction, index) => SpanOf(layout, junction) with { index = index }));
        // Waits until all spans are in the list.
        JunctionSpans.FinishOpenings();
    }

    static void FillFences(LevelLayout layout)
    {
        EdgeMesher.Fences.Clear();
        foreach (RoadFence fence in layout.Data.fences)
        {
            // A junction of 0 or more is an index, and the offsets of such a fence are passed on
            // as they are, not as distances along the main road. Only a fence with a negative
            // junction goes through Range.
            var (start, end) = fence.junction >= 0
                ? (fence.startOffset, fence.endOffset)
                : layout.Range(fence.startNode, fence.startOffset, fence.endNode, fence.endOffset);
            // The kit is null when the level has no edge style or none of its kits has this id;
            // the fence is added all the same.
            FenceKit kit = layout.Data.edgeStyle?.fenceKits.FirstOrDefault(known => known.id == fence.kit);
            EdgeMesher.Fences.Add(new(kit, fence.side, start, end, fence.offset, fence.beyondStructure, fence.junction));
        }
    }

    static void FillPads(LevelLayout layout)
    {
        PadSpans.Clear();
        PadSpans.Lap = layout.Lap;
        // A junction without a pad depth gets no pad.
        foreach (JunctionSpans.Span junction in JunctionSpans.All.Where(junction => junction.padDepth > 0f))
        {
            RoadPad pad = layout.Data.junctions[junction.index].pad;
            JunctionSpans.Opening opening = JunctionSpans.OpeningOf(junction);
            // The shifts are added to both ends, so a negative start shift and a positive end
            // shift widen the pad: an opening from 100 to 120 with -5 and 5 gives 95 to 125. Its
            // levelY is then the height of the asphalt's edge at 110.
            float start = opening.start + pad.startShift, end = opening.end + pad.endShift;
            PadSpans.All.Add(new PadSpans.Pad
            {
                junction = junction.index,
                side = junction.side,
                start = start,
                end = end,
                depth = junction.padDepth,
                heightOffset = pad.heightOffset,
                level = pad.level,
                levelY = layout.Point((start + end) / 2f, junction.side).Y,
            });
        }
    }

    static void FillWater(LevelData data)
    {
        WaterSpans.Clear();
        // Clearing comes before this return, so a level without water kinds doesn't keep the
        // bodies of an earlier fill.
        if (data.waterStyle?.kinds is not { Length: > 0 } kinds) return;
        WaterSpans.Kinds = kinds.Length;
        WaterSpans.Keep.AddRange(FrontageSpans.Footprints);
        // Fewer than three points enclose no area. The index counts skipped bodies too, so it is a
        // place in data.waters and not in WaterSpans.All.
        foreach (var (index, body) in data.waters.Index().Where(entry => entry.Item.outline is { Length: >= 3 }))
        {
            // With three kinds, 5 becomes 2 and -1 becomes 0. The return above ensures that there
            // is at least one kind, without which Clamp would throw.
            int kind = Math.Clamp(body.kind, 0, kinds.Length - 1);
            // Shore width and depth of 0 or less mean the kind's own value, and the shore is never
            // narrower than MinShore. The body finds its outline as count points from first on.
            WaterSpans.All.Add(new WaterSpans.Body
            {
                index = index,
                kind = kind,
                level = body.level,
                shoreWidth = MathF.Max(WaterKind.MinShore, body.shoreWidth > 0f ? body.shoreWidth : kinds[kind].shoreWidth),
                depth = body.depth > 0f ? body.depth : kinds[kind].depth,
                deepAfter = kinds[kind].deepAfter,
                keepFromRoad = body.keepFromRoad,
                carve = body.carve,
                still = kinds[kind].still,
                distant = body.distant,
                first = WaterSpans.Points.Count,
                count = body.outline.Length,
                min = body.outline.Aggregate(Vector2.Min),
                max = body.outline.Aggregate(Vector2.Max),
            });
            // Appended only after the body is recorded, because first is the number of points
            // before its own: after an outline of 4 points, the next one starts 4 further on.
            WaterSpans.Points.AddRange(body.outline);
        }
    }

    /// <summary>Points as (along, lateral), all on the lap of the first.</summary>
    public static List<Vector2> ControlsOf(LevelLayout layout, List<StripPoint> points)
    {
        // Needs at least one point. On a lap of 1000, points at 990 and 10 become 990 and 1010, so
        // the strip runs on over the seam instead of back around the loop.
        float first = layout.Along(points[0].node, points[0].offset);
        return points.ConvertAll(point => new Vector2(Laps.Near(layout.Along(point.node, point.offset), first, layout.Lap), point.lateral));
    }

    static void FillStrips(LevelLayout layout)
    {
        StripSpans.Clear();
        StripSpans.Lap = layout.Lap;
        var road = new StripRoad(layout);
        // A strip needs two points to have a direction; the record number still counts those left
        // out.
        foreach (var (record, s) in layout.Data.strips.Index().Where(entry => entry.Item.points is { Count: >= 2 }))
        {
            StripSpans.Add(record, s.kind, s.side, ControlsOf(layout, s.points), s.width, s.fade, s.mouthFlare, s.mouthLength, s.tipFade,
                s.bed, s.sink, road);
        }
        foreach (RailSpans.Line line in RailSpans.Lines) LayBed(line, road);
    }

    /// <summary>Levels the ground under a railway wherever it lies on ballast.</summary>
    static void LayBed(in RailSpans.Line line, IStripRoad road)
    {
        RailKind kind = RailSpans.Style?.Kind(line.kind) ?? default;
        const float Fade = 0.5f;
        List<Vector3> bed = [];
        // Collects neighbouring samples on ballast into one run, and the first sample off it ends
        // the run. Ballast under samples 0 to 4 and 8 to 9 gives two strips, with the ground
        // between them left alone.
        foreach (ref readonly RailSpans.Sample sample in RailSpans.SamplesOf(line))
        {
            if (sample.bed) bed.Add(sample.position + Vector3.Down * kind.bedDrop);
            else Close();
        }
        // A run that reaches the line's last sample has no later one to end it.
        Close();

        void Close()
        {
            // Called for each sample off the ballast, so the list may be empty or hold a single
            // point. It is reused for the next run, so AddResolved has to be done with it on
            // return.
            StripSpans.AddResolved(bed, kind.bedWidth, Fade, kind.bedStrip, road);
            bed.Clear();
        }
    }

    static void FillSculpts(LevelLayout layout)
    {
        TerrainMesher.Sculpts.Clear();
        // The index is the sculpt's place in the level's data, as no sculpt is left out.
        TerrainMesher.Sculpts.AddRange(layout.Data.sculpts.Select((sculpt, index) => new TerrainMesher.SculptSpan(
            index, sculpt.side, layout.Along(sculpt.node, sculpt.offset), sculpt.lateral, sculpt.height, sculpt.radius, sculpt.hardness)));
    }

    static void FillMarks(LevelLayout layout)
    {
        RoadSurfaceMesher.Marks.Clear();
        foreach (RoadMark mark in layout.Data.roadMarks)
        {
            // The kind is an index into the road style's list; a mark whose index lies outside it,
            // negative ones included, is skipped.
            if (layout.RoadStyle.markKinds.ElementAtOrDefault(mark.kind) is not { } kind) continue;
            float along = layout.Along(mark.node, mark.offset);
            // Only a belt has a length, and over the seam of a loop it ends beyond the lap; other
            // marks end where they start. The hash takes in the glyph set as well as the kind.
            RoadSurfaceMesher.Marks.Add(new RoadSurfaceMesher.MarkSpan
            {
                kind = kind,
                kindHash = RoadSurfaceMesher.KindHash(kind, layout.RoadStyle.glyphSet),
                side = mark.side,
                along = along,
                end = kind.shape == RoadMarkShape.Belt ? layout.Range(mark.node, mark.offset, mark.endNode, mark.endOffset).end : along,
            });
        }
    }
}
