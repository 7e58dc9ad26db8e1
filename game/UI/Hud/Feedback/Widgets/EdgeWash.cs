namespace Vantor.UI.Hud;

/// <summary>Colour that fades inwards from the edges of its rect. The middle is not drawn at all.</summary>
public sealed class EdgeWash : Graphic
{
    static readonly (float Depth, float Opacity)[] Rings = [(0f, 1f), (0.16f, 0.56f), (0.45f, 0.17f), (1f, 0f)];

    // From the sides, and from the top and bottom.
    [Authored] Vector2 reach = new(200f, 300f);

    protected override void BuildMesh(UiMesh mesh)
    {
        const int Corners = 4;
        for (int ring = 0; ring < Rings.Length; ring++)
        {
            Vector2 min = Rect.Local.Min + reach * Rings[ring].Depth, max = Rect.Local.Max - reach * Rings[ring].Depth;
            foreach (Vector2 corner in (ReadOnlySpan<Vector2>)[min, min.WithY(max.Y), max, max.WithY(min.Y)])
                mesh.Add(corner, Color.Faded(Rings[ring].Opacity));
            for (int side = 0; ring > 0 && side < Corners; side++)
            {
                int here = ring * Corners + side, next = ring * Corners + (side + 1) % Corners;
                mesh.AddQuad(here - Corners, next - Corners, next, here);
            }
        }
    }
}
