/*
 * Places a list of rects at even shares of a rev bar's length, turned along its curve if wanted.
 * It listens to the bar's GeometryChanged while enabled, and compares the child count in each late
 * frame, so Arrange runs again when the band or the number of children changes.
 */
namespace Vantor.UI.Hud;

/// <summary>Spreads its children evenly along a rev bar.</summary>
public sealed class RevBarPointArranger : Component
{
    [Authored(Optional = true)] RevBarGraphic? revBar;
    [Authored(Optional = true)] List<UiRect> points = [];
    [Authored] bool autoCollectChildren = true, rotateWithCurve = true;
    [Authored] float laneOffset, start, end = 1f;

    int childCount;

    /// <summary>
    /// Children without a UiRect are left out and take no place in the spacing.
    /// </summary>
    public void CollectChildren() => points = [.. Node.Children.ToArray().Select(child => child.Get<UiRect>()).OfType<UiRect>()];

    public void Arrange()
    {
        // Stored even when there is no bar, or the late frame would call Arrange again and again.
        childCount = Node.ChildCount;
        if (autoCollectChildren) CollectChildren();
        for (int i = 0; revBar != null && i < points.Count; i++)
        {
            // Five points from 0 to 1 stand at 0, 0.25, 0.5, 0.75 and 1; a single one stands
            // midway, which also avoids dividing by zero. Swapping start and end does not reverse
            // the order.
            float share = Maths.Lerp(MathF.Min(start, end), MathF.Max(start, end), points.Count == 1 ? 0.5f : i / (points.Count - 1f));
            revBar.GetPointAndRotation(share, laneOffset, out Vector2 point, out float degrees);
            // Goes through screen space, so the points need not share the bar's parent.
            points[i].OrNull()?.ScreenPosition = revBar.Rect.LocalToScreen(point);
            if (rotateWithCurve) points[i].OrNull()?.Node.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, degrees * Maths.Deg2Rad);
        }
    }

    protected override void OnEnable()
    {
        revBar ??= Node.FindInParents<RevBarGraphic>();
        revBar?.GeometryChanged += Arrange;
        Arrange();
    }

    protected override void OnDisable() => revBar?.GeometryChanged -= Arrange;

    protected override void OnLateFrame()
    {
        if (autoCollectChildren && Node.ChildCount != childCount) Arrange();
    }
}
