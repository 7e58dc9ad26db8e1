namespace Vantor.UI.Widgets;

/// <summary>The geometry for standing a 3D car so that it fills a rect of the screen.</summary>
public static class RectStageSolver
{
    public static bool TryGetScreenRect(UiRect? rect, out Rect screenRect)
    {
        screenRect = rect?.ScreenRect ?? default;
        return screenRect is { Width: > 0f, Height: > 0f };
    }

    /// <summary>The widest and highest that a box appears to a camera while it turns on a turntable.</summary>
    public static Vector2 TurntableFootprint(Vector3 size, Camera camera)
    {
        float pitch = Math.Abs(camera?.Node.Forward.Y ?? 0f), width = float.Hypot(size.X, size.Z);
        return new Vector2(width, width * pitch + size.Y * MathF.Sqrt(Math.Max(1f - pitch * pitch, 0f)));
    }

    /// <summary>How far away something of that size fills the given shares of the rect; 0 where there is no answer.</summary>
    public static float DistanceToFit(Camera camera, Rect screenRect, Vector2 worldSize, Vector2 fill)
    {
        if (camera == null || camera.orthographic || worldSize.X <= 0f || worldSize.Y <= 0f) return 0f;
        var fitting = screenRect.Size * Vector2.Max(fill, new Vector2(0.01f)) / worldSize;
        float pixelsPerUnit = Math.Min(fitting.X, fitting.Y), spread = MathF.Tan(camera.fieldOfView / 2f * Maths.Deg2Rad);
        return pixelsPerUnit > 0f && spread > 0f ? camera.PixelRect.Height / (pixelsPerUnit * 2f * spread) : 0f;
    }

    /// <summary>The point under a pixel, at a depth along the camera's forward axis.</summary>
    public static Vector3 WorldPoint(Camera camera, Vector2 screenPoint, float distance) =>
        camera?.PixelRect is { Width: > 0f, Height: > 0f }
            ? camera.ViewportToWorld(new Vector3(camera.ScreenToViewport(screenPoint), distance))
            : Vector3.Zero;
}
