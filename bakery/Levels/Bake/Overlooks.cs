using Vantor.Track;

namespace Vantor.Bakery.Levels;

/// <summary>
/// Adds to a visibility table what is seen over the forest's edge. The table is baked in plan, where that edge hides all
/// behind it; but from a view window a driver looks down on the legs below, and from below up at those above.
/// </summary>
public sealed class Overlooks
{
    const float Reach = 450f;           // beyond this the air has swallowed a road
    const float EyeHeight = 3.5f;       // a little above the chase camera
    const float SolidShare = 0.6f;      // of the forest's height: above it one sees between the crowns
    const float CurtainDepth = 200f;
    const float SampleGap = 20f;

    readonly LevelGeometry g;
    readonly TriangleTree curtains;
    readonly (int Target, Vector3[] Points)[] targets;

    Overlooks(LevelLayout layout, LevelGround ground, float forestHeight)
    {
        g = layout.Geometry;
        var builder = new MeshBuilder();
        List<(int target, Vector3 point)> points = [];
        foreach (int side in Sides.Both)
        {
            Vector3[] feet = RibbonFeet.Along(layout, ground, side);
            Vector3 Top(int i, float share) => feet[i] + Vector3.Up * (forestHeight * share * RibbonMesher.Scale(g, i, side) + 0.5f);

            for (int i = 0; i < g.SampleCount && g.Next(i) >= 0; i++) HangCurtain(builder, Top(i, SolidShare), Top(g.Next(i), SolidShare));
            foreach (int i in Enumerable.Range(0, g.SampleCount).DistinctBy(i => (SectorOf(i), (int)(g.Distance(i) / SampleGap))))
            {
                int first = SectorOf(i) * LevelVisibility.TargetsPerSector;
                points.Add((first + (int)SectorPart.Road, layout.Point(layout.Context.along[i], side) + Vector3.Up));
                points.Add((first + (int)(side < 0 ? SectorPart.RibbonLeft : SectorPart.RibbonRight), Top(i, 1) + Vector3.Up));
            }
        }
        Mesh roofs = StructureMesher.CameraBlock(g, layout.Context, layout.Data.structureStyle, layout.Data.edgeStyle);
        if (roofs.VertexCount > 0)
        {
            builder.Indices().AddRange(ModelCache.Renumbered(roofs.ReadIndices(0), builder.VertexCount, mirrored: false));
            foreach (Vector3 point in roofs.ReadPositions()) builder.AddVertex(point);
        }
        curtains = new TriangleTree([.. builder.Positions], [.. builder.Indices()]);
        targets = [.. points.GroupBy(entry => entry.target, (target, group) => (target, group.Select(entry => entry.point).ToArray()))];
    }

    /// <param name="forestHeight">Of the outermost ribbon.</param>
    public static void Add(LevelVisibility table, LevelLayout layout, LevelGround ground, float forestHeight)
    {
        var overlooks = new Overlooks(layout, ground, forestHeight);
        Parallel.For(0, table.cellCount, cell => overlooks.LookFrom(table, cell));
    }

    /// <summary>It hangs far down, and so stands for the hill under the trees as well.</summary>
    static void HangCurtain(MeshBuilder builder, Vector3 from, Vector3 to)
    {
        var down = Vector3.Down * CurtainDepth;
        builder.AddQuad(builder.AddVertex(from + down), builder.AddVertex(from), builder.AddVertex(to), builder.AddVertex(to + down));
    }

    int SectorOf(int sample) => g.SectorOfSegment(g.SegmentOf(sample));

    void LookFrom(LevelVisibility table, int cell)
    {
        Vector3[] eyes = [EyeAt(g.SegmentStart(cell)), EyeAt(g.SegmentStart(cell) + g.SegmentSampleCount(cell))];
        foreach (var (target, points) in targets)
        {
            if (table.Visible(cell, target) || !eyes.Any(eye => points.Any(point => Sees(eye, point)))) continue;
            VisibilityBaker.SetBit(table.bits, cell * table.wordsPerCell, target);
        }
    }

    Vector3 EyeAt(int sample) => g.Sample(g.Wrap(sample)).position + Vector3.Up * EyeHeight;

    bool Sees(Vector3 eye, Vector3 point) =>
        Vector3.DistanceSquared(eye, point) < Reach * Reach && !curtains.Raycast(eye, point - eye, 1, out _, Faces.Both);
}
