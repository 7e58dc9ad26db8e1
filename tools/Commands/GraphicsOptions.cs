using Vantor.App;

namespace Vantor.Tools;

/// <summary>--lowest: graphics as on the weakest device; --render-scale 0.5: as the player's slider sets it.</summary>
public static class GraphicsOptions
{
    public static void Apply(Arguments arguments)
    {
        if (!arguments.Has("lowest") && !arguments.Has("render-scale")) return;
        if (arguments.Has("lowest"))
            DeviceCapabilityService.Initialize(DeviceFacts.Collect() with { Platform = DeviceFacts.Android, MemoryMb = 1000, AndroidLowRam = true });
        if (arguments.Has("render-scale")) Preferences.SetFloat(GraphicsProfileController.RenderScaleKey, arguments.Get("render-scale", 1f));
        GraphicsProfileController.Apply();
    }
}
