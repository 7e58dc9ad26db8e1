namespace Vantor.UI.Widgets;

/// <summary>The sign on a knob: arrows to all sides to move, along a diagonal to size, or round a ring to turn.</summary>
public sealed class StickerGizmoGraphic : Graphic
{
    const float Extent = 0.44f, RingStart = 48f;    // the ring's gap, in degrees anticlockwise of the right

    [Authored] Symbol symbol;
    [Authored] float stroke = 3.5f;

    public enum Symbol { Move, Scale, Rotate }

    protected override void BuildMesh(UiMesh mesh)
    {
        Vector2 center = Rect.Local.Center;
        float extent = Extent * Math.Min(Rect.Width, Rect.Height);
        if (symbol == Symbol.Move) DrawMove(mesh, center, extent);
        else if (symbol == Symbol.Scale) DrawScale(mesh, center, extent);
        else DrawRotate(mesh, center, extent);
    }

    void DrawMove(UiMesh mesh, Vector2 center, float extent)
    {
        foreach (Vector2 way in (ReadOnlySpan<Vector2>)[Vector2.UnitX, Vector2.UnitY]) AddDoubleArrow(mesh, center, way * extent, 0.38f);
    }

    void DrawScale(UiMesh mesh, Vector2 center, float extent) => AddDoubleArrow(mesh, center, new Vector2(1, -1).Normalized() * extent, 0.46f);

    /// <summary>Anticlockwise, up to the arrow at its lower right.</summary>
    void DrawRotate(UiMesh mesh, Vector2 center, float extent)
    {
        mesh.Arc(center, extent, stroke, 0, 360, Color);
        Vector2 tip = center + Vector2.FromAngle(RingStart - 90) * extent;
        AddArrow(mesh, tip, Vector2.FromAngle(RingStart), 4 * stroke);
    }

    void AddDoubleArrow(UiMesh mesh, Vector2 center, Vector2 arm, float headShare)
    {
        mesh.Stroke([center - arm, center + arm], stroke, Color);
        AddArrow(mesh, center + arm, arm.Normalized(), headShare * arm.Length());
        AddArrow(mesh, center - arm, -arm.Normalized(), headShare * arm.Length());
    }

    void AddArrow(UiMesh mesh, Vector2 tip, Vector2 direction, float size)
    {
        Vector2 back = tip - direction * size, side = direction.Perpendicular * (0.58f * size);
        mesh.Fill([tip, back + side, back - side], Color);
    }
}
