namespace Vantor.UI.Widgets;

/// <summary>The quads that a paint sample is drawn with. None leaves the sample's bounds.</summary>
readonly struct PaintSampleMesh(UiMesh mesh, Rect bounds)
{
    public Rect Bounds => bounds;

    /// <summary>The point at a share across and up.</summary>
    public Vector2 At(float u, float v) => Clamp(bounds.PointAt(new Vector2(u, v)));

    /// <param name="color">Gives a corner its colour from its share across and up.</param>
    public void AddQuad(Vector2 a, Vector2 b, Vector2 c, Vector2 d, Func<Vector2, Color> color)
    {
        int first = mesh.VertexCount;
        foreach (var corner in (ReadOnlySpan<Vector2>)[Clamp(a), Clamp(b), Clamp(c), Clamp(d)])
            mesh.Add(corner, color((corner - bounds.Min) / bounds.Size));
        mesh.AddQuad(first, first + 1, first + 2, first + 3);
    }

    public void AddQuad(Vector2 a, Vector2 b, Vector2 c, Vector2 d, Color color) =>
        UiVectorMesh.AddQuad(mesh, Clamp(a), Clamp(b), Clamp(c), Clamp(d), color);

    /// <summary>With smooth edges. The corners run anticlockwise.</summary>
    public void AddSmoothQuad(Vector2 a, Vector2 b, Vector2 c, Vector2 d, Color color) =>
        mesh.Fill([Clamp(a), Clamp(b), Clamp(c), Clamp(d)], color);

    public void AddRect(Rect rect, Func<Vector2, Color> color) =>
        AddQuad(rect.Min, new Vector2(rect.XMin, rect.YMax), rect.Max, new Vector2(rect.XMax, rect.YMin), color);

    public void AddBand(float from, float to, Color bottom, Color top) =>
        UiVectorMesh.AddGradientQuad(mesh, At(0f, from), At(1f, from), At(1f, to), At(0f, to), bottom, top);

    public void AddDiamond(Vector2 centre, Vector2 size, Color color)
    {
        Vector2 across = size.WithY(0f) / 2f, up = size.WithX(0f) / 2f;
        AddQuad(centre - up, centre - across, centre + up, centre + across, color);
    }

    public void AddStar(Vector2 centre, float size, Color color)
    {
        float waist = 2f * Math.Max(1f, 0.12f * size);
        AddDiamond(centre, new Vector2(waist, size), color);
        AddDiamond(centre, new Vector2(size, waist), color);
    }

    Vector2 Clamp(Vector2 point) => Vector2.Clamp(point, bounds.Min, bounds.Max);
}
