namespace Vantor.Rendering;

/// <summary>How many headlights light the world at once, how strongly, and how they take turns.</summary>
public sealed class VantorHeadlightSettings : Asset
{
    static readonly VantorHeadlightSettings Defaults = new();

    public float referenceParityScale = 1f;

    /// <summary>The light that the sum of all beams tends to.</summary>
    public float beamCeiling = 0.6f;
    public float worldDiffuseScale = 1f, vehicleDiffuseScale = 1f, vehicleHighlightScale = 1f;

    /// <summary>A headlight takes another's place only by scoring more than this many times as much.</summary>
    public float selectionHysteresis = 1.25f;
    public float selectionRateHz = 15f, slotFadeSeconds = 0.12f;
    public int maxWorldHeadlights = 4, maxVehicleHeadlights = 4;

    public static VantorHeadlightSettings Load() => Assets.Load<VantorHeadlightSettings>("Lighting/VantorHeadlightSettings") ?? Defaults;
}
