namespace Vantor.Engine.UI;

public sealed partial class UiRect
{
    /// <summary>The pivot in screen pixels.</summary>
    public Vector2 ScreenPosition
    {
        get => LocalToScreen(Vector2.Zero);
        set => LocalPosition = Parent?.ScreenToLocal(value) ?? value;
    }

    /// <summary>The upright box around the rect, in screen pixels.</summary>
    public Rect ScreenRect => Local.Transformed(ToScreen);

    /// <summary>From the node's space to screen pixels. Also right for a rect that is not active.</summary>
    public Matrix3x2 ToScreen
    {
        get
        {
            for (var rect = this; rect != null; rect = rect.Parent)
            {
                if (!rect.IsRunning) rect.Place();
            }
            return Node.LocalToWorld.Flattened();
        }
    }

    public Vector2 LocalToScreen(Vector2 point) => Vector2.Transform(point, ToScreen);

    /// <summary>Zero while the rect is scaled to nothing.</summary>
    public Vector2 ScreenToLocal(Vector2 pixel) => Matrix3x2.Invert(ToScreen, out var back) ? Vector2.Transform(pixel, back) : Vector2.Zero;

    /// <summary>Where a camera shows a point of the world, in this rect's space; null while the point is behind the camera.</summary>
    public Vector2? WorldToLocal(Camera camera, Vector3 point) =>
        camera.WorldToScreen(point) is { Z: > 0f } seen ? ScreenToLocal(seen.XY) : null;

    public bool Contains(Vector2 pixel) => Matrix3x2.Invert(ToScreen, out var back) && Local.Contains(Vector2.Transform(pixel, back));

    /// <summary>Lower left, upper left, upper right, lower right, in screen pixels.</summary>
    public void GetScreenCorners(Span<Vector2> corners)
    {
        var (local, toScreen) = (Local, ToScreen);
        corners[0] = Vector2.Transform(local.Min, toScreen);
        corners[1] = Vector2.Transform(new Vector2(local.XMin, local.YMax), toScreen);
        corners[2] = Vector2.Transform(local.Max, toScreen);
        corners[3] = Vector2.Transform(new Vector2(local.XMax, local.YMin), toScreen);
    }

    /// <summary>The upright box around this rect in the space of another.</summary>
    public Rect BoundsIn(UiRect other) => Matrix3x2.Invert(other.ToScreen, out var back) ? Local.Transformed(ToScreen * back) : default;
}
