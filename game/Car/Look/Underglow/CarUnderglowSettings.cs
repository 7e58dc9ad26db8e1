namespace Vantor.Car.Look;

/// <summary>Where the tubes under a car lie, and how their light falls off on the ground.</summary>
public sealed class CarUnderglowSettings : Asset
{
    static readonly CarUnderglowSettings Defaults = new();

    /// <summary>Shares of the car's half width and half length.</summary>
    public float sideOffsetScale = 0.82f, sideLengthScale = 0.58f, endOffsetScale = 0.8f, endWidthScale = 0.54f;
    public float outerRadius = 0.82f, middleRadiusScale = 0.38f, coreRadius = 0.095f;
    public float presetSpreadInfluence = 0.35f, edgePadding = 0.12f;
    public float outerStrength = 0.16f, middleStrength = 0.36f, coreStrength = 0.85f;
    public float overallIntensity = 0.95f, hdrColorMultiplier = 2.2f;

    /// <summary>Raise it after a change at run time, and every car is measured again.</summary>
    public int Version;

    public static CarUnderglowSettings Instance => Assets.Load<CarUnderglowSettings>("CarUnderglowSettings") ?? Defaults;
}
