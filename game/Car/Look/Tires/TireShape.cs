using static Vantor.Car.Look.TireMath;

namespace Vantor.Car.Look;

/// <summary>The style of a tyre's cross-section.</summary>
public record struct TireShape
{
    public float TreadWidthRatio;        // of the section's width
    public float ShoulderHeightRatio;    // of the sidewall's height
    public float ShoulderWidthRatio;     // of the section's width
    public float SidewallBulge;          // 1 bows out to the section's width
    public float InnerBevelMm, CrownMm;

    public static TireShape Default =>
        new() { TreadWidthRatio = 0.88f, ShoulderHeightRatio = 0.14f, ShoulderWidthRatio = 0.045f, SidewallBulge = 1, InnerBevelMm = 1.5f };

    public readonly bool TryValidate([NotNullWhen(false)] out string? error)
    {
        error = Unless(TreadWidthRatio, 0.6f, 1, "Tread width ratio must be 0.6-1.")
            ?? Unless(ShoulderHeightRatio, 0.03f, 0.35f, "Shoulder height ratio must be 0.03-0.35.")
            ?? Unless(ShoulderWidthRatio, 0.005f, 0.12f, "Shoulder width ratio must be 0.005-0.12.")
            ?? Unless(SidewallBulge, 0, 1.5f, "Sidewall bulge must be 0-1.5.")
            ?? Unless(InnerBevelMm, 0, 6, "Inner bevel must be 0-6 mm.")
            ?? Unless(CrownMm, 0, 8, "Crown must be 0-8 mm.");
        return error == null;
    }
}
