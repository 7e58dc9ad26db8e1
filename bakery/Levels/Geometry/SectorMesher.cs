/*
 * Turns one sector of the road into the mesh of one part: the road slab with its skirts, the
 * ribbon layers of a side, or the wall of a side. Build makes a fresh mesher, lets one method fill
 * the builder and writes the result out. The methods step through the sector's samples row by row
 * and wrap the sample number, so that a sector may run past the end of a lap. Strips joins rows by
 * counting vertices, so a method must add the same number in each row, in the same order.
 */
using Vantor.Track;

namespace Vantor.Bakery.Levels;

/// <summary>Builds a sector's parts in flat colours, for a level that has no styles yet, and the planes that bound its roadside.</summary>
public sealed class SectorMesher
{
    public const int PartCount = 5;
    public const uint BuildVersion = 0;

    /// <summary>
    /// How far the foot of a ribbon sinks below the ground found for it, so that no slit shows
    /// under it on uneven ground.
    /// </summary>
    const float RibbonBurial = 0.75f;

    static readonly Color32 RoadColor = new(92, 95, 102), SkirtColor = new(70, 66, 60);
    static readonly Color32 RibbonInner = new(96, 140, 78), RibbonOuter = new(38, 82, 50);

    readonly MeshBuilder builder = new();
    readonly LevelGeometry g;
    readonly int first, count;

    SectorMesher(LevelGeometry geometry, int sector)
    {
        g = geometry;
        g.SectorSamples(sector, out first, out count);
    }

    public static void Build(LevelGeometry g, int sector, SectorPart part, Mesh mesh)
    {
        var mesher = new SectorMesher(g, sector);
        switch (part)
        {
            case SectorPart.Road: mesher.Road(); break;
            case SectorPart.RibbonLeft: mesher.Ribbons(Sides.Left); break;
            case SectorPart.RibbonRight: mesher.Ribbons(Sides.Right); break;
            case SectorPart.WallLeft: mesher.Wall(Sides.Left); break;
            case SectorPart.WallRight: mesher.Wall(Sides.Right); break;
        }
        mesher.builder.WriteTo(mesh);
    }

    void Road()
    {
        Vector3 skirt = Vector3.Down * g.Settings.skirtDepth;
        // Each row adds four points from left to right: skirt foot, edge, edge, skirt foot. Strips
        // is told of four columns and makes three quads between two rows, so a point added here
        // changes that number too.
        for (int row = 0; row < count; row++)
        {
            ref readonly RoadSample s = ref g.Sample(g.Wrap(first + row));
            Vector3 left = s.position - RoadFrame.Across(s) * s.widthLeft, right = s.position + RoadFrame.Across(s) * s.widthRight;
            Add(left + skirt, -s.right, SkirtColor);
            Add(left, RoadFrame.Normal(s), RoadColor);
            Add(right, RoadFrame.Normal(s), RoadColor);
            Add(right + skirt, s.right, SkirtColor);
        }
        Strips(count, 4, 0);
    }

    void Wall(int side)
    {
        for (int row = 0; row < count; row++)
        {
            int i = g.Wrap(first + row);
            float y = g.Sample(i).position.Y;
            AddColumn(i, side, g.WallPlan(i, side), y - g.Settings.wallDown, y + g.Settings.wallUp, Color32.White);
        }
        Strips(count, 2, 0);
    }

    void Ribbons(int side)
    {
        int layers = g.Settings.ribbonLayers;
        for (int layer = 1; layer <= layers; layer++)
        {
            // Runs from 0 at the innermost layer to 1 at the outermost, as 0, 0.5, 1 for three
            // layers. A lone layer would divide by zero and counts as the outermost.
            float outwards = layers == 1 ? 1f : (layer - 1f) / (layers - 1);
            for (int row = 0; row < count; row++)
            {
                AddRibbonColumn(row, side, layer, outwards);
                // Joins the last two columns, which are the newest four vertices, so the column of
                // this row must be in already. Joining pair by pair lets a gap stay open without
                // disturbing the rest.
                if (row > 0 && !RibbonBreaks(row, side, outer: layer == layers)) Strips(2, 2, builder.VertexCount - 4);
            }
        }
    }

    void AddRibbonColumn(int row, int side, int layer, float outwards)
    {
        int i = g.Wrap(first + row);
        ref readonly RoadSample s = ref g.Sample(i);
        float height = Maths.Lerp(g.Settings.ribbonInnerHeight, g.Settings.ribbonOuterHeight, outwards);
        float x = g.RibbonFootLateral(i, side, layer), y = s.position.Y;
        // With ground under the foot the top still reaches half the ribbon's height above the
        // road. For a road at 10, ground at 5 and a height of 4, the column runs from 4.25 to 12.
        var (bottom, top) = TerrainMesher.FootHeight(row, side, x, out float foot)
            ? (foot - RibbonBurial, MathF.Max(foot + height, y + height / 2f))
            : (y - g.Settings.ribbonDepth, y + height);
        // A full shrink brings the top down to the bottom. The column is added all the same, as
        // the joining counts on two vertices a row.
        AddColumn(i, side, s.Beside(side, x), bottom,
            Maths.Lerp(bottom, top, s.RibbonScale(side)), Color32.Lerp(RibbonInner, RibbonOuter, outwards));
    }

    bool RibbonBreaks(int row, int side, bool outer)
    {
        // The lesser of both ends counts, so an inner layer stops where the whole segment is
        // gathered, while the outermost carries on. Positions ^4 and ^2 are the feet of the
        // previous and the present column.
        float gather = MathF.Min(g.Gather(g.Wrap(first + row - 1), side), g.Gather(g.Wrap(first + row), side));
        return (!outer && gather >= RibbonMesher.FullyGathered)
            || RibbonGap.In(side, outer, builder.Positions[^4].XZ, builder.Positions[^2].XZ);
    }

    void AddColumn(int i, int side, Vector2 plan, float bottom, float top, Color32 color)
    {
        Vector3 towardsRoad = g.Sample(i).right * -side;
        Add(plan.AtHeight(bottom), towardsRoad, color);
        Add(plan.AtHeight(top), towardsRoad, color);
    }

    void Add(Vector3 point, Vector3 normal, Color32 color) => builder.AddVertex(point, normal, color: color);

    void Strips(int rows, int columns, int baseVertex)
    {
        for (int row = 0; row < rows - 1; row++)
        {
            // With two columns the first quad is 0, 2, 1 and 1, 2, 3. Fewer than two rows give no
            // triangles.
            for (int column = 0, v = baseVertex + row * columns; column < columns - 1; column++, v++)
                builder.Indices().AddRange(v, v + columns, v + 1, v + 1, v + columns, v + columns + 1);
        }
    }
}
