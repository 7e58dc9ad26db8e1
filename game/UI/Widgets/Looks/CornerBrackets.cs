namespace Vantor.UI.Widgets;

/// <summary>Four angles around the corners of its rect, cut like the popup's panel that they frame.</summary>
public sealed class CornerBrackets : Graphic
{
    [Authored] float arm = 56f, width = 7f, cut = 26f;

    protected override void BuildMesh(UiMesh mesh)
    {
        foreach (var share in (ReadOnlySpan<Vector2>)[Vector2.Zero, Vector2.UnitX, Vector2.One, Vector2.UnitY])
        {
            Vector2 corner = Rect.Local.PointAt(share), inwards = Vector2.One - 2f * share;
            Vector2 across = inwards.WithY(0f), up = inwards.WithX(0f);
            mesh.Stroke([corner + up * (cut + arm), corner + up * cut, corner + across * cut, corner + across * (cut + arm)], width, Color);
        }
    }
}
