namespace Vantor.UI.Widgets;

/// <summary>A picture with cut corners, without the cost of a clip. Its edges are hard, so lay a rim over them.</summary>
public sealed class CutImage : RawImage
{
    [Authored] Vector4 cut;

    /// <summary>Clockwise from the top left.</summary>
    public Vector4 Cut { get => cut; set => Change(ref cut, value); }

    protected override void BuildMesh(UiMesh mesh)
    {
        Rect rect = Rect.Local, uv = ShownUv;
        if (Texture == null || rect.Width <= 0f || rect.Height <= 0f) return;
        var outline = Convex.Cut(rect, cut);
        mesh.FillHard(outline.Points, Color);
        foreach (ref var vertex in mesh.Vertices)
            vertex.Uv = new Vector4(uv.PointAt((vertex.Position.XY - rect.Min) / rect.Size), 0f, 0f);
    }
}
