namespace Vantor.Story;

/// <summary>Finds the place on the screen for a bar that belongs to a point on the truck.</summary>
public static class StrapBarProjection
{
    /// <summary>False for a point behind the camera or out of the picture.</summary>
    public static bool TryProject(Camera? gameCamera, UiRect safeRoot, Vector3 worldAnchor, out Vector2 localPoint)
    {
        localPoint = Vector2.Zero;
        if (!gameCamera.IsAlive() || safeRoot == null || !worldAnchor.IsFinite()) return false;
        Vector3 screen = gameCamera.WorldToScreen(worldAnchor);
        if (!screen.IsFinite() || screen.Z <= gameCamera.near) return false;
        if (!gameCamera.PixelRect.Contains(screen.XY) || !Screen.SafeArea.Contains(screen.XY)) return false;
        localPoint = safeRoot.ScreenToLocal(screen.XY);
        return safeRoot.Local.Contains(localPoint);
    }

    public static Vector2 KeepInside(Rect localSafeRect, Vector2 point, Vector2 barSize, float margin)
    {
        Vector2 half = Vector2.Max(barSize, Vector2.Zero) / 2f + new Vector2(margin);
        if (localSafeRect.Width <= 2f * half.X || localSafeRect.Height <= 2f * half.Y) return localSafeRect.Center;
        return Vector2.Clamp(point, localSafeRect.Min + half, localSafeRect.Max - half);
    }
}
