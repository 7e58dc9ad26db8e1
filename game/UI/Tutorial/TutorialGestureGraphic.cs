/*
 * Draws the tutorial's thumb ring and the two chevrons that point the way. Animate stores the demo
 * time, and BuildMesh asks TutorialStickDemo for the pose at that time and draws it. The pose
 * changes the ring's size and the strength of the colours, not the position.
 */
using Vantor.UI.Widgets;
using Vantor.Vehicle;

namespace Vantor.UI.Tutorial;

/// <summary>A ring that stands for the thumb, with chevrons for the way it should go.</summary>
public sealed class TutorialGestureGraphic : Graphic
{
    const float RingRadius = 62f, RingWidth = 7f, ArrowSize = 26f, ArrowWidth = 9f;
    const float FirstArrow = 96f, SecondArrow = 128f;

    static readonly Color RingColor = new(1f, 1f, 1f, 0.95f), GlowColor = new(0.42f, 0.68f, 1f, 0.35f), ArrowColor = new(1f, 1f, 1f, 0.9f);

    TutorialGestureKind kind;
    float time;

    public TutorialGestureKind Kind { get => kind; set => Change(ref kind, value); }

    public void Animate(float demoTime)
    {
        time = demoTime;
        // With no gesture there is nothing to draw, so the mesh is left alone.
        if (kind != TutorialGestureKind.None) MarkMeshDirty();
    }

    protected override void BuildMesh(UiMesh mesh)
    {
        if (kind == TutorialGestureKind.None) return;
        var (steer, lift, press) = TutorialStickDemo.Pose(kind, time);
        Vector2 centre = Rect.Local.Center;
        // The ring closes in as the thumb presses, from 83.7 at press 0 to 62 at press 1.
        float radius = RingRadius * (1f + 0.35f * (1f - press));
        mesh.FillDisc(centre, radius, GlowColor.Faded(press), segments: 48);
        mesh.Arc(centre, radius, RingWidth, 0f, 360f, RingColor.Faded(press));
        if (kind == TutorialGestureKind.SwipeHorizontal) return;

        float side = TutorialStickDemo.IsRight(kind) ? 1f : -1f;
        // Upward gestures lean to their side: to the right the direction is about (0.48, 0.88).
        Vector2 way = TutorialStickDemo.IsUp(kind) ? Vector2.Normalize(new(0.55f * side, 1f)) : new(side, 0f);
        // The chevrons fade as the move is carried out, down to 0.35 at full lift or steer.
        float alpha = press * (1f - 0.65f * Math.Max(lift, Math.Abs(steer)));
        AddChevron(mesh, centre + way * FirstArrow, way, alpha);
        AddChevron(mesh, centre + way * SecondArrow, way, 0.55f * alpha);
    }

    static void AddChevron(UiMesh mesh, Vector2 tip, Vector2 way, float alpha) =>
        mesh.Stroke(
            [tip + (way.Perpendicular - way) * ArrowSize, tip, tip - (way.Perpendicular + way) * ArrowSize],
            ArrowWidth,
            ArrowColor.Faded(alpha));
}
