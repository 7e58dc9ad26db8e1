namespace Vantor.Car.Look;

/// <summary>The measures of a tyre as it was built.</summary>
/// <param name="MinimumBoreDiameterMeters">Across the flats of the hole.</param>
/// <param name="StretchRatio">The rim's width over the section's.</param>
public readonly record struct TireDimensions(
    float OpeningDiameterMeters, float MinimumBoreDiameterMeters, float OuterDiameterMeters, float BeadWidthMeters,
    float TreadWidthMeters, float MaximumWidthMeters, float InnerTubeLengthMeters, float EffectiveInnerBevelMeters,
    float EffectiveCrownMeters, float SidewallRadialHeightMeters, float StretchRatio, int EffectiveTreadRepeats);
