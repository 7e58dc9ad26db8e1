using Vantor.Engine.UI;

namespace Vantor.UI.Widgets;

/// <summary>The symbol on a handle over the car: arrows four ways, arrows along a diagonal, or a ring that turns.</summary>
public sealed class StickerGizmoGraphic : Graphic
{
    public enum Symbol { Move, Scale, Rotate }

    const int RingSegments = 96;
    const float Reach = 0.44f, MoveArrow = 0.38f, ScaleArrow = 0.46f, RingArrow = 4f, ArrowHalfWidth = 0.58f, RingOpensAt = -42f;

    [Authored] Symbol symbol;
    [Authored] float stroke = 3.5f;

    protected override void BuildMesh(UiMesh mesh)
    {
        Rect box = Rect.Local;
        float extent = Reach * Math.Min(box.Width, box.Height);
        switch (symbol)
        {
            case Symbol.Move:
                AddLine(mesh, box.Center, Vector2.UnitX * extent, MoveArrow * extent);
                AddLine(mesh, box.Center, Vector2.UnitY * extent, MoveArrow * extent);
                break;
            case Symbol.Scale:
                AddLine(mesh, box.Center, Vector2.Normalize(new Vector2(1f, -1f)) * extent, ScaleArrow * extent);
                break;
            case Symbol.Rotate:
                UiVectorMesh.AddRing(mesh, box.Center, extent, stroke, Color, RingSegments);
                Vector2 end = Vector2.FromAngle(RingOpensAt);
                AddArrow(mesh, box.Center + end * extent, end.Rotated(90f), RingArrow * stroke);
                break;
        }
    }

    /// <summary>A line through the middle with an arrow at both ends.</summary>
    void AddLine(UiMesh mesh, Vector2 center, Vector2 arm, float arrow)
    {
        UiVectorMesh.AddLine(mesh, center - arm, center + arm, stroke, Color, round: false);
        AddArrow(mesh, center + arm, Vector2.Normalize(arm), arrow);
        AddArrow(mesh, center - arm, -Vector2.Normalize(arm), arrow);
    }

    void AddArrow(UiMesh mesh, Vector2 tip, Vector2 direction, float size)
    {
        Vector2 back = direction * size, side = back.Perpendicular * ArrowHalfWidth;
        UiVectorMesh.AddTriangle(mesh, tip, tip - back + side, tip - back - side, Color);
    }
}
