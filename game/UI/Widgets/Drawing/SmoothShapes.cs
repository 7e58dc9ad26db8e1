namespace Vantor.UI.Widgets;

/// <summary>A colour that blends from one height to another.</summary>
public readonly record struct Shade(Color Bottom, Color Top, float BottomY, float TopY)
{
    public static implicit operator Shade(Color color) => new(color, color, 0f, 1f);

    public Color At(float y) => Color.Lerp(Bottom, Top, Maths.InverseLerp(BottomY, TopY, y));
}

/// <summary>
/// Shapes whose edges fade over one pixel, since a canvas is drawn without multisampling. Outlines run anticlockwise.
/// Nothing here allocates.
/// </summary>
public static class SmoothShapes
{
    const float DegreesPerSegment = 5f;

    // A blurred edge: the opacity that is left at each share of the way out.
    static readonly (float Share, float Opacity)[] Falloff = [(0f, 0.5f), (0.2f, 0.3f), (0.44f, 0.13f), (0.7f, 0.035f), (1f, 0f)];

    /// <summary>Fills a convex outline.</summary>
    public static void Fill(this UiMesh mesh, ReadOnlySpan<Vector2> outline, Shade shade)
    {
        if (outline.Length < 3 || (shade.Top.A <= 0f && shade.Bottom.A <= 0f)) return;
        int first = mesh.VertexCount;
        for (int i = 0; i < outline.Length; i++)
        {
            var fringe = UiVectorMesh.Miter(outline, outline.Length, i, closed: true) * (mesh.PixelSize / 2f);
            Color32 color = shade.At(outline[i].Y);
            mesh.Add(outline[i] - fringe, color);
            mesh.Add(outline[i] + fringe, color.WithAlpha(0));
            if (i >= 2) mesh.AddTriangle(first, first + 2 * i - 2, first + 2 * i);
        }
        JoinRows(mesh, first, outline.Length, 2, closed: true);
    }

    /// <param name="segments">Decide how round it is.</param>
    public static void FillDisc(this UiMesh mesh, Vector2 centre, float radius, Color color, int segments)
    {
        if (radius <= 0f) return;
        Span<Vector2> outline = stackalloc Vector2[segments];
        Ellipse(Rect.FromCenter(centre, new Vector2(2f * radius)), outline);
        Fill(mesh, outline, color);
    }

    /// <summary>Fills a convex outline with hard edges: for one that a rim covers, or that lies against another.</summary>
    public static void FillHard(this UiMesh mesh, ReadOnlySpan<Vector2> outline, Shade shade)
    {
        int first = mesh.VertexCount;
        for (int i = 0; i < outline.Length; i++)
        {
            mesh.Add(outline[i], shade.At(outline[i].Y));
            if (i >= 2) mesh.AddTriangle(first, first + i - 1, first + i);
        }
    }

    /// <summary>A line along the inside of an outline.</summary>
    public static void Rim(this UiMesh mesh, ReadOnlySpan<Vector2> outline, float width, Color color) =>
        Band(mesh, outline, -width / 2f, width, color, closed: true);

    /// <summary>A line along an open path, with mitred joints.</summary>
    public static void Stroke(this UiMesh mesh, ReadOnlySpan<Vector2> path, float width, Color color) =>
        Band(mesh, path, 0f, width, color, closed: false);

    /// <summary>A stretch of a ring. Angles are degrees clockwise from the top.</summary>
    public static void Arc(this UiMesh mesh, Vector2 centre, float radius, float width, float from, float to, Color color)
    {
        if (to <= from || radius <= 0f) return;
        bool whole = to - from >= 360f;
        float sweep = Math.Min(to - from, 360f);
        int segments = Maths.CeilToInt(sweep / DegreesPerSegment);
        Span<Vector2> path = stackalloc Vector2[whole ? segments : segments + 1];
        for (int i = 0; i < path.Length; i++)
            path[i] = centre + Vector2.FromAngle(90f - from - sweep * i / segments) * radius;
        Band(mesh, path, 0f, width, color, whole);
    }

    /// <summary>An ellipse; <paramref name="points"/> is room for its outline and decides how round it is.</summary>
    public static void Ellipse(Rect rect, Span<Vector2> points)
    {
        for (int i = 0; i < points.Length; i++)
            points[i] = rect.Center + Vector2.FromAngle(360f * i / points.Length) * rect.Size / 2f;
    }

    /// <summary>
    /// A glow or shadow that fades outwards from a convex outline. It leaves the inside alone, which the shape will cover.
    /// </summary>
    /// <param name="drop">Lets it reach this much further down, and as much less up.</param>
    public static void Halo(this UiMesh mesh, ReadOnlySpan<Vector2> outline, float size, Color color, float drop = 0f)
    {
        if (outline.Length < 3 || size <= 0f || color.A <= 0f) return;
        int first = mesh.VertexCount;
        for (int i = 0; i < outline.Length; i++)
        {
            var arriving = -(outline[i] - outline[Maths.Wrap(i - 1, outline.Length)]).Normalized().Perpendicular;
            var leaving = -(outline[(i + 1) % outline.Length] - outline[i]).Normalized().Perpendicular;
            int spokes = 1 + Math.Min(3, (int)(arriving.Angle(leaving) / 25f));
            for (int spoke = 0; spoke < spokes; spoke++)
            {
                var outwards = Vector2.Lerp(arriving, leaving, spokes == 1 ? 0.5f : spoke / (spokes - 1f)).Normalized();
                float lean = -outwards.Y * drop / size;
                foreach (var (share, opacity) in Falloff)
                    mesh.Add(outline[i] + outwards * (share * size * (1f + lean)), color.Faded(opacity * (1f + 1.5f * lean)));
            }
        }
        JoinRows(mesh, first, (mesh.VertexCount - first) / Falloff.Length, Falloff.Length, closed: true);
    }

    static void Band(UiMesh mesh, ReadOnlySpan<Vector2> path, float offset, float width, Color color, bool closed)
    {
        if (path.Length < 2 || width <= 0f || color.A <= 0f) return;

        // A line thinner than a pixel keeps that width and grows fainter instead.
        float pixel = mesh.PixelSize, core = Math.Max(width - pixel, 0f) / 2f;
        Color32 solid = color.Faded(Math.Min(1f, width / pixel)), clear = solid.WithAlpha(0);
        int first = mesh.VertexCount;
        for (int i = 0; i < path.Length; i++)
        {
            var across = UiVectorMesh.Miter(path, path.Length, i, closed);
            Vector2 middle = path[i] + across * offset, along = across.Perpendicular * (pixel / 2f);
            if (!closed && i == 0) AddRow(middle - along, across, clear);
            AddRow(closed ? middle : i == 0 ? middle + along : i == path.Length - 1 ? middle - along : middle, across, solid);
            if (!closed && i == path.Length - 1) AddRow(middle + along, across, clear);
        }
        JoinRows(mesh, first, (mesh.VertexCount - first) / 4, 4, closed);

        void AddRow(Vector2 middle, Vector2 across, Color32 coreColor)
        {
            mesh.Add(middle - across * (core + pixel), clear);
            mesh.Add(middle - across * core, coreColor);
            mesh.Add(middle + across * core, coreColor);
            mesh.Add(middle + across * (core + pixel), clear);
        }
    }

    static void JoinRows(UiMesh mesh, int first, int rows, int perRow, bool closed)
    {
        for (int row = 0; row < (closed ? rows : rows - 1); row++)
        {
            int here = first + row * perRow, next = first + (row + 1) % rows * perRow;
            for (int i = 0; i + 1 < perRow; i++)
                mesh.AddQuad(here + i, here + i + 1, next + i + 1, next + i);
        }
    }
}
