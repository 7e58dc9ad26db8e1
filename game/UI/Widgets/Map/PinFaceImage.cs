namespace Vantor.UI.Widgets;

/// <summary>A face cut to the outline of its pin, which is cheaper than clipping it.</summary>
public sealed class PinFaceImage : Image
{
    [Authored] MapMarkerGraphic.PinShape pinShape;
    [Authored] float outset = -5f;
    [Authored] Rect window = new(0.1f, 0.19f, 0.8f, 0.8f);    // the part of the picture that fills the pin

    public MapMarkerGraphic.PinShape Shape { get => pinShape; set => Change(ref pinShape, value); }

    protected override void BuildMesh(UiMesh mesh)
    {
        if (Sprite == null) return;
        Rect box = Rect.Local;
        var outline = MarkerOutline.OfPin(pinShape);
        int hub = mesh.Add(box.Center, Color, Sprite.Uv.PointAt(window.Center));
        for (int i = 0; i < outline.Count; i++)
        {
            Vector2 share = outline.At(i, outset) / MarkerOutline.PinBox + new Vector2(0.5f);
            mesh.Add(box.PointAt(share), Color, Sprite.Uv.PointAt(window.PointAt(share)));
            mesh.AddTriangle(hub, hub + 1 + i, hub + 1 + (i + 1) % outline.Count);
        }
    }
}
