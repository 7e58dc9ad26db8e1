/*
 * Pairs a device filter with the limits to lay on the devices it matches. A member left out of the
 * JSON keeps its default here: an empty text filters nothing, while the platform is Android.
 */
namespace Vantor.App;

/// <summary>Limits for the devices whose model, graphics chip and interface hold certain words.</summary>
public sealed class DeviceCompatibilityRule
{
    public string? id, reason;
    public string modelContains = "", gpuContains = "", apiContains = "";
    public int platform = DeviceFacts.Android;
    public bool forceTier;
    public DevicePerformanceTier tier;
    public int maxFps = 60, minMipLimit;
    public float maxResolutionScale = 1f;
    public DeviceFeature disabledFeatures;

    internal bool IsValid => !string.IsNullOrWhiteSpace(id) && Enum.IsDefined(tier) && maxFps is >= 15 and <= 60
        && maxResolutionScale is >= 0.25f and <= 1f && minMipLimit is >= 0 and <= 4 && (disabledFeatures & ~DeviceFeature.All) == 0;

    public static bool Contains(string value, string needle) => (value ?? "").Contains(needle ?? "", StringComparison.OrdinalIgnoreCase);

    /// <summary>
    /// Interface and version are joined by a space, so one needle can span both: "core 4.1" matches
    /// OpenGLCore 4.1.
    /// </summary>
    public bool Matches(in DeviceFacts facts) => platform == facts.Platform && Contains(facts.Model, modelContains)
        && Contains(facts.Gpu, gpuContains) && Contains($"{facts.Api} {facts.ApiVersion}", apiContains);
}
