/*
 * Builds the mesh of a view from its shape, and a hash that tells whether the shape has changed.
 * Densify draws a smooth curve through the control points, and Resample spaces it evenly into
 * columns. Wall raises each column from the floor to its height, and Floor joins the near line to
 * the foot of the wall, point for point. Distances are measured in plan, so heights never affect
 * the spacing.
 */
namespace Vantor.Bakery.Levels;

/// <summary>Builds a view's floor (sub-mesh 0) and its wall (sub-mesh 1).</summary>
public static class ViewMesher
{
    const float ColumnStep = 2f;        // metres of the far curve
    const int Rows = 8, CurveSteps = 16;

    /// <summary>Metres to the shore, so far that no foam is drawn.</summary>
    const float NoFoam = 100f;

    /// <summary>
    /// The wall must be added first, because Panels counts its vertices from 0; Floor starts from
    /// whatever count it finds. A shape without columns still gets written, with no geometry from
    /// either.
    /// </summary>
    public static void Build(ViewShape shape, Mesh mesh)
    {
        var builder = new MeshBuilder();
        builder.Indices(1);
        var (curve, heights) = Columns(shape);
        if (curve.Length > 0)
        {
            Wall(shape, builder, curve, heights);
            Floor(shape, builder, curve);
        }
        builder.WriteTo(mesh);
    }

    /// <summary>Points along the far curve, evenly spaced, with the wall's height at each; none when the view lacks a curve or a line.</summary>
    public static (Vector3[] Curve, float[] Heights) Columns(ViewShape shape)
    {
        if (shape.control is not { Length: > 1 } || shape.wallLine is not { Length: > 1 }) return ([], []);
        var (dense, heights) = Densify(shape);
        // Rounding up keeps columns at most ColumnStep apart: 101 metres give 51 gaps and 52
        // points. Two is the least that spans a panel.
        return Resample(dense, heights, Math.Max(2, Maths.CeilToInt(Length(dense) / ColumnStep) + 1));
    }

    /// <summary>The far curve through its control points, with the heights between them.</summary>
    public static (Vector3[] Points, float[] Heights) Densify(ViewShape shape)
    {
        Vector3[] control = [.. shape.control.Select(point => point.Flat)];
        float[] heights = shape.heights;
        int last = control.Length - 1;
        List<Vector3> points = [];
        List<float> tops = [];
        for (int i = 0; i < last; i++)
        {
            // The end spans have no outer neighbour, so the end point itself stands in for it.
            var (before, next, after) = (Math.Max(i - 1, 0), i + 1, Math.Min(i + 2, last));
            for (int step = 0; step < CurveSteps; step++)
            {
                float t = (float)step / CurveSteps;
                points.Add(RoadCurve.Evaluate(control[before], control[i], control[next], control[after], t));
                // A smooth curve can swing below its control values, so the height is kept from
                // sinking under the floor.
                tops.Add(MathF.Max(0f, RoadCurve.EvaluateScalar(heights[before], heights[i], heights[next], heights[after], t)));
            }
        }
        return ([.. points, control[last]], [.. tops, MathF.Max(0f, heights[last])]);
    }

    /// <summary>So many points at even distances along a line; the last is exactly its end.</summary>
    public static (Vector3[] Points, float[] Heights) Resample(Vector3[] line, float[] heights, int count)
    {
        var points = new Vector3[count];
        var tops = new float[heights == null ? 0 : count];
        float total = Length(line), walked = 0f;
        for (int i = 0, k = 0; i < count; i++)
        {
            // The last target is the total itself, so that rounding in the division can't leave
            // the line short of its end.
            float target = i == count - 1 ? total : total / (count - 1) * i, length;
            while ((length = Vector3.Distance(line[k].Flat, line[k + 1].Flat)) + walked < target && k < line.Length - 2)
            {
                walked += length;
                k++;
            }
            // A segment of no length would divide by zero, so its start is taken.
            float t = length > 0.00001f ? Maths.Clamp01((target - walked) / length) : 0f;
            points[i] = Vector3.Lerp(line[k].Flat, line[k + 1].Flat, t);
            if (heights != null) tops[i] = Maths.Lerp(heights[k], heights[k + 1], t);
        }
        return (points, tops);
    }

    public static float Length(Vector3[] points) => points.Zip(points.Skip(1), (a, b) => Vector3.Distance(a.Flat, b.Flat)).Sum();

    /// <summary>What the view's meshes are made from.</summary>
    public static uint Hash(ViewShape shape)
    {
        uint h = BuildHash.Basis;
        foreach (Vector3 point in shape.control ?? []) BuildHash.MixF(ref h, point.X, point.Z);
        BuildHash.MixF(ref h, shape.heights ?? []);
        foreach (Vector3 point in shape.wallLine ?? []) BuildHash.MixF(ref h, point.X, point.Z);
        BuildHash.MixF(ref h, shape.floorY);
        if (shape.road != null) BuildHash.MixF(ref h, 7f);
        if (shape.floorWater) BuildHash.MixF(ref h, shape.floorKind + 1f, shape.floorShift);
        BuildHash.MixF(ref h, shape.wall.R, shape.wall.G, shape.wall.B, shape.floor.R, shape.floor.G, shape.floor.B);
        BuildHash.MixF(ref h, shape.eye.X, shape.eye.Y, shape.eye.Z, shape.forward.X, shape.forward.Z);
        foreach (ViewArt art in shape.layers)
        {
            BuildHash.MixF(ref h, art.top, art.width, art.offset, art.inset, art.fadeSides, art.fadeTop, art.haze, art.aspect,
                art.tint.R, art.tint.G, art.tint.B, art.nightLights);
        }
        return h;
    }

    static void Wall(ViewShape shape, MeshBuilder builder, Vector3[] curve, float[] heights)
    {
        Color32 colour = shape.wall;
        for (int k = 0; k < curve.Length; k++)
        {
            // The neighbours on both sides give the direction, so panels share a smooth normal; at
            // the ends the column itself replaces the missing one.
            Vector3 along = curve[Math.Min(k + 1, curve.Length - 1)] - curve[Math.Max(k - 1, 0)];
            var normal = new Vector3(-along.Z, 0f, along.X).Normalized();
            for (int j = 0; j <= Rows; j++) builder.AddVertex(curve[k].WithY(shape.floorY + heights[k] * j / Rows), normal, default, colour);
        }
        Panels(builder, curve.Length, submesh: 1);
    }

    /// <summary>The quads of columns that have nine vertices each, counted from the mesh's first.</summary>
    internal static void Panels(MeshBuilder builder, int columns, int submesh)
    {
        for (int k = 0; k + 1 < columns; k++)
        {
            for (int j = 0; j < Rows; j++)
            {
                // Column k starts at vertex 9k. For k = 2 and j = 3 the quad is 21, 22, 31, 30:
                // two corners in this column and two in the next.
                int b = (Rows + 1) * k + j;
                builder.AddQuad(b, b + 1, b + Rows + 2, b + Rows + 1, submesh);
            }
        }
    }

    static void Floor(ViewShape shape, MeshBuilder builder, Vector3[] curve)
    {
        Color32 colour = shape.floor;
        int start = builder.VertexCount;
        // As many points as the curve has, so that they pair up. Both lines must run the same way,
        // or the strip would cross itself.
        Vector3[] line = Resample(shape.wallLine, null, curve.Length).Points;
        for (int k = 0; k < curve.Length; k++)
        {
            foreach (Vector3 point in (ReadOnlySpan<Vector3>)[line[k], curve[k]])
            {
                int vertex = builder.AddVertex(point.WithY(shape.floorY), Vector3.Up, default, colour);
                if (shape.floorWater) Deep(builder, vertex);
            }
        }
        // Vertices alternate near and far, so b and b + 1 are one pair and b + 2 and b + 3 the
        // next.
        for (int b = start; b + 3 < builder.VertexCount; b += 2)
        {
            builder.AddTriangleFacing(b, b + 1, b + 3, Vector3.Up);
            builder.AddTriangleFacing(b, b + 3, b + 2, Vector3.Up);
        }
    }

    static void Deep(MeshBuilder builder, int vertex)
    {
        builder.SetUv(0, vertex, new Vector2(0.5f, 0f));
        builder.SetUv(1, vertex, new Vector2(NoFoam, 0f));
    }
}
