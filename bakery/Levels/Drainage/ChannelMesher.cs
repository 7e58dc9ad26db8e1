/*
 * Turns the drainage channels that reach a sector into strips of rows in a mesh builder. Build
 * takes each channel from Reaching, gets its cross-section from SectionOf, sets it on the ground
 * with RimAt and has AddRow link it to the row before; a transverse channel goes through Cross
 * instead. All rows of one channel need equally many corners, because neighbours are linked by
 * count. Mix walks the same Reaching list, so it hashes the channels that Build meshes.
 */
namespace Vantor.Bakery.Levels;

/// <summary>Sweeps a level's drainage channels along the road, or across it, into the gutters of a sector's town ground.</summary>
public static class ChannelMesher
{
    const float RowStep = 3f, TaperLength = 4f, Lift = 0.012f, Skirt = 0.6f;

    public static void Build(LevelLayout layout, LevelGround ground, int sector, MeshBuilder into)
    {
        SectorBuild own = layout.Sectors[sector];
        foreach (var (channel, start, end) in Reaching(layout, own))
        {
            DrainageProfile profile = layout.Data.drainage.Find(channel.preset);
            if (profile.transverse)
            {
                // A crossing is made in one piece by the sector that holds its start; Reaching has
                // already checked that the start lies before this sector's end.
                if (start >= own.alongStart) Cross(layout, profile, start, into);
                continue;
            }
            float a0 = MathF.Max(start, own.alongStart), a1 = MathF.Min(end, own.alongEnd);
            int steps = Math.Max(1, Maths.CeilToInt((a1 - a0) / RowStep));
            for (int k = 0, previous = 0; k <= steps; k++)
            {
                // fromEnd counts from the channel's own ends, not from the clipped a0 and a1, so
                // an apron does not narrow again where two sectors meet.
                float along = Maths.Lerp(a0, a1, (float)k / steps), fromEnd = MathF.Min(along - start, end - along);
                List<SectionVertex> section = SectionOf(profile, layout.Data.drainage, fromEnd);
                var (rim, outward) = RimAt(layout, ground, channel, profile, section, along);
                previous = AddRow(section, profile, rim, outward, along, k > 0 ? previous : -1, into);
            }
        }
        while (into.Colors.Count < into.VertexCount) into.Colors.Add(Color32.White);
    }

    /// <summary>
    /// Mixes in every preset of the catalog, not just the channel's own, since an apron takes its
    /// end width from another one. Without a channel in reach, h stays unchanged.
    /// </summary>
    public static void Mix(ref uint h, LevelLayout layout, SectorBuild own)
    {
        foreach (var (channel, start, end) in Reaching(layout, own))
        {
            BuildHash.MixU(ref h, BuildHash.Style(channel));
            BuildHash.MixF(ref h, start, end);
            foreach (DrainageProfile profile in layout.Data.drainage.profiles) BuildHash.MixU(ref h, BuildHash.Style(profile));
        }
    }

    static IEnumerable<(RoadChannel Channel, float Start, float End)> Reaching(LevelLayout layout, SectorBuild own) =>
        from channel in layout.Data.channels
        let range = layout.Range(channel.startNode, channel.startOffset, channel.endNode, channel.endOffset)
        let near = Laps.Beside(range.start, range.end, own.alongStart, own.alongEnd, layout.Lap)
        where near.start < own.alongEnd && near.end >= own.alongStart
        select (channel, near.start, near.end);

    /// <summary>An apron narrows towards its ends.</summary>
    static List<SectionVertex> SectionOf(DrainageProfile profile, DrainageCatalog catalog, float fromEnd)
    {
        List<SectionVertex> section = [];
        if (profile.IsApron && catalog.Find(profile.taperFromPresetId) is { } narrow)
        {
            // An end is as wide as the narrow preset; 2 m in, the width is halfway, and at 4 m
            // full.
            float width = Maths.SmoothStep(narrow.OuterWidth, profile.OuterWidth, fromEnd / TaperLength);
            DrainageProfile.BuildApronSection(section, profile.Dims(narrow, width, profile.OuterWidth));
        }
        else profile.BuildSection(section);
        return section;
    }

    /// <summary>The ground is not cut for a channel, so the channel's lowest line rests on it.</summary>
    static (Vector3 Rim, Vector3 Outward) RimAt(
        LevelLayout layout, LevelGround ground, RoadChannel channel, DrainageProfile profile, List<SectionVertex> section, float along)
    {
        float lateral = layout.Geometry.Sample(layout.SampleAt(along)).Width(channel.side) + channel.setBack;
        ground.PointAt(along, channel.side, lateral, out Vector3 near);
        ground.PointAt(along, channel.side, lateral + profile.OuterWidth, out Vector3 far);
        // The higher of the two ground points decides. With a lowest section point of -0.05 the
        // rim stands 0.062 m above it, so that line clears the ground by 12 mm.
        float height = MathF.Max(near.Y, far.Y) + Lift - section.Min(point => point.position.Y);
        return (near.WithY(height), RoadSurfaceMesher.Flat(far - near));
    }

    /// <summary>
    /// Here the outward direction runs along the road, so the grate's width lies along it, and its
    /// two rows stand at the road's two edges.
    /// </summary>
    static void Cross(LevelLayout layout, DrainageProfile profile, float along, MeshBuilder into)
    {
        List<SectionVertex> section = SectionOf(profile, layout.Data.drainage, 0f);
        int previous = -1;
        foreach (int side in Sides.Both)
        {
            Vector3 edge = layout.Point(along, side), onward = (layout.Point(along + profile.OuterWidth, side) - edge).Normalized();
            float across = side * Vector3.Distance(edge, layout.Point(along));
            previous = AddRow(section, profile, edge + Vector3.Up * Lift, onward, across, previous, into);
        }
    }

    /// <summary>A row with a skirt down each side, joined to the row before when there is one.</summary>
    static int AddRow(
        List<SectionVertex> section, DrainageProfile profile, Vector3 rim, Vector3 outward, float along, int previous, MeshBuilder into)
    {
        // The section repeats a corner wherever a new face starts, but the sweep gets one vertex
        // per corner. Each later corner therefore keeps the cavity of the face that ends there.
        SectionVertex[] corners = [section[0], .. section.Where(point => point.joinsPrevious)];
        Vector2 down = new(0f, -Skirt);
        Vector2[] outline = [corners[0].position + down, .. corners.Select(point => point.position), corners[^1].position + down];
        float[] cavity = [0f, .. corners.Select(point => point.cavity * 1.3f), 0f];
        int row = GutterSweep.AddSection(outline, cavity, profile.modulePitch, rim, outward, along, into);
        if (previous >= 0) GutterSweep.Link(previous, row, outline.Length, into, profile.transverse ? FrontageMesher.Grate : FrontageMesher.Gutter);
        return row;
    }
}
