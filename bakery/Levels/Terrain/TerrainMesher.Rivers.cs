/*
 * Lays a river under each bridge that has a bed width. RiverLine gives its course in plan and the
 * valley floor, and RiverSurface the water level and half width. River lowers a ground height into
 * that channel, BuildRivers lays the water mesh over it, and WaterAt and RiverBeds answer
 * questions in plan from the same two methods. River works out the bank by itself, so its least
 * bank and least depth must stay equal to those in RiverSurface, or the water would no longer meet
 * the ground.
 */
namespace Vantor.Bakery.Levels;

// The rivers that bridges cross.
public sealed partial class TerrainMesher
{
    const float RiverReach = 90f;       // from the bridge, up and down stream
    const float LeastRiverBank = 6f, LeastRiverDepth = 0.2f, LeastRiverWater = 0.05f;
    const float RiverSegment = 2f;

    /// <summary>A river in plan, and the height of the valley floor that it is cut into.</summary>
    readonly record struct RiverCourse(Vector2 Centre, Vector2 Direction, float FloorY)
    {
        /// <summary>
        /// The distance is in metres because Direction has unit length, and unsigned, so both banks
        /// are treated alike.
        /// </summary>
        public float Across(Vector2 plan) => MathF.Abs((plan - Centre).PerpDot(Direction));
    }

    static IEnumerable<StructureSpans.Span> Rivers =>
        StructureSpans.All.Where(span => span.kind == StructureKind.Bridge && span.riverBed > 0);

    /// <summary>How far a point is from the nearest shore and whether it lies in water; false when no water is near.</summary>
    public static bool WaterAt(
        LevelGeometry g, RoadSurfaceContext ctx, LevelData data, Vector2 plan, out float metresFromWater, out bool under)
    {
        WaterSpans.At(plan, out _, out float inside);
        (metresFromWater, under) = (MathF.Abs(inside), inside > 0);
        foreach (var bridge in StationRun.Ready(g, ctx) ? Rivers : [])
        {
            var course = new TerrainMesher(g, ctx, data).RiverLine(bridge);
            // The course is an endless line, so points more than 90 m up or down stream from the
            // crossing are left out.
            if (MathF.Abs(Vector2.Dot(plan - course.Centre, course.Direction)) > RiverReach) continue;

            // Negative in the water, positive on land: with a half width of 5, a point 3 m from
            // the middle gives -2.
            float pastShore = course.Across(plan) - RiverSurface(bridge, course.FloorY).half;
            under |= pastShore < 0;
            metresFromWater = MathF.Min(metresFromWater, MathF.Abs(pastShore));
        }
        // The distance stays infinite when neither source supplies a finite one.
        return float.IsFinite(metresFromWater);
    }

    /// <summary>The rivers of the level's bridges, with half the width of their water.</summary>
    public static (Vector2 Centre, Vector2 Direction, float Half)[] RiverBeds(LevelGeometry g, RoadSurfaceContext ctx, LevelData data)
    {
        if (!StationRun.Ready(g, ctx)) return [];
        var mesher = new TerrainMesher(g, ctx, data);
        return [.. from bridge in Rivers
                   let course = mesher.RiverLine(bridge)
                   select (course.Centre, course.Direction, RiverSurface(bridge, course.FloorY).half)];
    }

    static float Crossing(in StructureSpans.Span bridge) => (bridge.start + bridge.end) / 2 + bridge.riverOffset;

    RiverCourse RiverLine(in StructureSpans.Span bridge)
    {
        // The crossing may lie outside this sector, so it is probed on the whole road.
        var s = Probe(Crossing(bridge));
        // At angle 0 the river runs square across the road towards side 1; at 90 degrees it runs
        // along the road.
        var (sin, cos) = MathF.SinCos(bridge.riverAngle * Maths.Deg2Rad);
        return new(s.center.XZ, (s.Out(1) * cos + s.forward * sin).XZ.Normalized(), ValleyFloor(bridge, s));
    }

    /// <summary>The height of the water, and its half width: out to where the curve of the bank rises above it.</summary>
    static (float level, float half) RiverSurface(in StructureSpans.Span bridge, float floorY)
    {
        float depth = MathF.Max(bridge.riverDepth, LeastRiverDepth);
        // Keeps the surface at least 0.2 m below the valley floor where the depth allows it: a
        // depth of 2 and a water of 3 give 1.8.
        float water = Maths.Clamp(bridge.riverWater, LeastRiverWater, MathF.Max(bridge.riverDepth - LeastRiverDepth, LeastRiverWater));
        // The bank rises as a smooth step, so its inverse finds the shore. With bed 4, bank 6,
        // depth 2 and water 1, the ratio 0.5 lies halfway up the bank: 6 * 0.5 + 2 = 5.
        return (floorY - depth + water, MathF.Max(bridge.riverBank, LeastRiverBank) * SolveSmooth(water / depth) + bridge.riverBed / 2);
    }

    /// <summary>The inverse of the smooth step.</summary>
    static float SolveSmooth(float y) => 0.5f - MathF.Sin(MathF.Asin(1 - 2 * Maths.Clamp01(y)) / 3);

    float River(in StructureSpans.Span bridge, Vector2 plan, float height)
    {
        if (bridge.riverBed <= 0) return height;

        var course = RiverLine(bridge);
        // 0 at the foot of the bank and 1 at its top: with bed 4 and bank 6, a point 5 m out gives
        // 0.5.
        float onBank = (course.Across(plan) - bridge.riverBed / 2) / MathF.Max(bridge.riverBank, LeastRiverBank);
        if (onBank >= 1) return height;
        // The minimum only ever cuts; ground already lower than the channel keeps its height.
        return MathF.Min(height, Maths.SmoothStep(course.FloorY - MathF.Max(bridge.riverDepth, LeastRiverDepth), course.FloorY, onBank));
    }

    void BuildRivers(MeshBuilder builder)
    {
        if (look.water == null) return;
        foreach (var bridge in Rivers)
        {
            float crossing = Near(Crossing(bridge), SectorMiddle);
            // The end is excluded, so a crossing exactly on the border between two sectors is
            // built just by the one that starts there.
            if (crossing >= run.Start && crossing < run.End) BuildRiver(bridge, Probe(crossing), builder);
        }
    }

    /// <summary>A strip of water, two quads wide, from one forest edge to the other.</summary>
    void BuildRiver(in StructureSpans.Span bridge, in Station s, MeshBuilder builder)
    {
        var course = RiverLine(bridge);
        var (level, half) = RiverSurface(bridge, course.FloorY);
        half += WaterSpans.Overlap;

        // A slanted river needs a longer strip to reach the same edges: at 60 degrees the stretch
        // is 2. The limit of 0.2 holds it to 5 when the river runs almost along the road.
        float squareness = Vector2.Dot(s.Out(1).XZ, course.Direction), stretch = 1 / MathF.Max(MathF.Abs(squareness), 0.2f);
        float left = (s.edgeL + wallGap) * stretch, length = left + (s.edgeR + wallGap) * stretch;
        int segments = Math.Max(2, Maths.CeilToInt(length / RiverSegment));
        for (int i = 0; i <= segments; i++)
        {
            float flow = length * i / segments;
            // The sign makes the strip start on the left of the road even when the course points
            // left.
            var middle = course.Centre + course.Direction * ((flow - left) * Maths.Sign(squareness));
            for (int j = 0; j < 3; j++)
            {
                var plan = middle - course.Direction.Perpendicular * (half * (j - 1));
                int last = WaterVertex(builder, plan.AtHeight(level), new(j / 2f, flow), toShore: j == 1 ? half : 0);
                // Rows have three vertices, so last - 3 is the same column one row back; the order
                // in which vertices are added matters.
                if (i > 0 && j > 0) WaterCell(builder, (int)Sub.Water, last - 4, last - 3, last - 1, last);
            }
        }
    }

    static int WaterVertex(MeshBuilder builder, Vector3 position, Vector2 depthAndFlow, float toShore)
    {
        int vertex = builder.AddVertex(position, Vector3.Up, depthAndFlow, Color32.White);
        builder.SetUv(1, vertex, new Vector2(toShore, 0));
        return vertex;
    }

    static void WaterCell(MeshBuilder builder, int submesh, int a0, int a1, int b0, int b1)
    {
        builder.AddTriangleFacing(a0, b0, a1, Vector3.Up, submesh);
        builder.AddTriangleFacing(a1, b0, b1, Vector3.Up, submesh);
    }
}
