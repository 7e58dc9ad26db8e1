/*
 * Draws one ribbon marker from flat shapes laid over each other, the larger ones first, so that
 * each later shape leaves a rim of the one beneath it. Configure stores the id and the look, and
 * BuildMesh later turns them into a flag of rectangles or three concentric discs. Diamonds and
 * circles share the disc path and differ in their number of sides.
 */
using Vantor.UI.Widgets;

namespace Vantor.UI.Hud;

public enum RouteRibbonMarkerShape { Diamond, Circle, FinishFlag }

/// <summary>A racer or the finish on the ribbon.</summary>
public sealed class RouteRibbonMarker : Graphic
{
    const int FewestSides = 8, MostSides = 32;
    const float PixelsASide = 3.5f;

    /// <summary>A dark rim round everything, for bright skies.</summary>
    const float ShadeWidth = 3f;

    /// <summary>A light hem round the flag: without it the dark squares are lost in a night sky.</summary>
    const float HemWidth = 2f;

    static readonly Color Dark = new(0.08f, 0.09f, 0.11f);

    [Authored] RouteRibbonMarkerShape shape;
    [Authored] Color edgeColor = Color.White;
    [Authored] float edgeWidth = 1.5f;

    public int StableId { get; private set; } = RacerRibbonProgress.NobodyId;

    public void Configure(int stableId, RouteRibbonMarkerShape shape, Color fill, float size, float edgeWidth)
    {
        (StableId, Color, Rect.Size) = (stableId, fill, new Vector2(size));
        Change(ref this.shape, shape);
        Change(ref this.edgeWidth, edgeWidth);
    }

    protected override void BuildMesh(UiMesh mesh)
    {
        if (shape == RouteRibbonMarkerShape.FinishFlag)
        {
            DrawFlag(mesh, Rect.Local);
            return;
        }
        // The dark rim lies outside the rectangle and the edge inside it: a size of 24 with an
        // edge of 5 gives radii of 15, 12 and 7.
        float radius = MathF.Min(Rect.Width, Rect.Height) / 2f;
        AddDisc(mesh, radius + ShadeWidth, Dark);
        AddDisc(mesh, radius, edgeColor);
        AddDisc(mesh, radius - edgeWidth, Color);
    }

    static void DrawFlag(UiMesh mesh, Rect rect)
    {
        // At a size of 24 the pole is 2.64 wide and starts 4.8 from the left. A cell is 6.72 by
        // 5.28, and the cloth, two cells each way, begins at the pole's right side and hangs 2.4
        // below the top.
        var pole = new Rect(rect.X + 0.2f * rect.Width, rect.Y, MathF.Max(1f, 0.11f * rect.Width), rect.Height);
        Vector2 cell = rect.Size * new Vector2(0.28f, 0.22f);
        var cloth = new Rect(new Vector2(pole.XMax, rect.YMax - 0.1f * rect.Height - 2f * cell.Y), 2f * cell);
        mesh.AddRect(pole.Grown(ShadeWidth), Dark);
        mesh.AddRect(cloth.Grown(HemWidth + ShadeWidth), Dark);
        mesh.AddRect(pole, Color.White);
        mesh.AddRect(cloth.Grown(HemWidth), Color.White);
        mesh.AddRect(cloth, Dark);
        // The cloth is already dark, so two white cells complete the chequer: the upper left one,
        // then the lower right one.
        mesh.AddRect(new Rect(cloth.Min + cell.WithX(0f), cell), Color.White);
        mesh.AddRect(new Rect(cloth.Min + cell.WithY(0f), cell), Color.White);
    }

    void AddDisc(UiMesh mesh, float radius, Color color)
    {
        // The number of sides follows the circumference in pixels: a radius of 12 at a pixel size
        // of 1 gives 75.4 / 3.5, cut to 21 sides.
        int circleSides = Math.Clamp((int)(Maths.Tau * radius / mesh.PixelSize / PixelsASide), FewestSides, MostSides);
        mesh.FillDisc(Vector2.Zero, radius, color, shape == RouteRibbonMarkerShape.Diamond ? 4 : circleSides);
    }
}
