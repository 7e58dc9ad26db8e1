/*
 * Draws a camera's outline from five bars and a ring of quads, all scaled from the rect's shorter
 * side.
 */
namespace Vantor.UI.Widgets;

/// <summary>A camera symbol that stays crisp at any size.</summary>
public sealed class CameraIconGraphic : Graphic
{
    const int LensSegments = 24;

    protected override void BuildMesh(UiMesh mesh)
    {
        // A shorter side of 100 gives a size of 58 and a stroke of 4.35; below a size of 40 the
        // stroke stays at 3.
        float size = Math.Min(Rect.Width, Rect.Height) * 0.58f, stroke = Math.Max(0.075f * size, 3f);
        var body = Engine.Rect.FromCenter(Rect.Local.Center, new Vector2(size, 0.6f * size));
        mesh.AddRect(body with { Height = stroke }, Color);
        mesh.AddRect(body with { Y = body.YMax - stroke, Height = stroke }, Color);
        mesh.AddRect(body with { Width = stroke }, Color);
        mesh.AddRect(body with { X = body.XMax - stroke, Width = stroke }, Color);
        mesh.AddRect(new Rect(body.X + 0.12f * size, body.YMax, 0.3f * size, 1.25f * stroke), Color);

        float outer = 0.205f * size, inner = outer - stroke;
        for (int i = 0; i < LensSegments; i++)
        {
            // Each quad spans 15 degrees and ends where the next begins, so the last one closes
            // the ring.
            Vector2 from = Vector2.FromAngle(360f * i / LensSegments), to = from.Rotated(360f / LensSegments), c = body.Center;
            UiVectorMesh.AddQuad(mesh, c + from * inner, c + from * outer, c + to * outer, c + to * inner, Color);
        }
    }
}
