namespace Vantor.Car.Look;

/// <summary>The tyres of one axle, as they came out on its rims.</summary>
/// <param name="AxialCentre">The middle of the rim along the axle, in the anchor's units.</param>
public readonly record struct TireFitment(
    float SectionWidthMm, float AspectPercent, float RimDiameterInches, float OuterDiameterMm, float AxialCentre, bool Measured)
{
    /// <summary>Such as "225/45 R17".</summary>
    public string SizeCode => Measured
        ? $"{Maths.RoundToInt(SectionWidthMm / 5) * 5}/{Maths.RoundToInt(AspectPercent)} R{Maths.RoundToInt(RimDiameterInches)}"
        : "-";
}
