namespace Vantor.Environment;

/// <summary>Tells a sky or an effect which camera shows its piece of the world: a menu area's own, or the main one.</summary>
public static class EnvironmentCameraResolver
{
    public static Camera? Resolve(Component context) => context.IsAlive() ? ResolveForArea(context.Node.FindInParents<MenuArea>()) : null;

    public static Camera? ResolveForArea(MenuArea? menuArea)
    {
        bool hasOwn = menuArea.IsAlive() && !menuArea.RendersThroughGameplayCamera && menuArea.areaCamera.IsAlive();
        Camera? camera = hasOwn ? menuArea!.areaCamera : Camera.Main;
        return IsUsable(camera) ? camera : null;
    }

    public static bool IsUsable([NotNullWhen(true)] Camera? camera) => camera is { IsRunning: true };

    /// <summary>The main camera, kept in the caller's slot for as long as it stays one.</summary>
    public static Camera? CachedMain(ref Camera cache) => IsUsable(cache) && cache.isMain ? cache : cache = Camera.Main!;
}
