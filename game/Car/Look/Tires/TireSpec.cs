/*
 * Holds a tyre's size in the usual mix of millimetres, percent and inches, and derives the
 * opening, bead and outer diameter in millimetres. TryValidate checks the raw fields first and
 * then the derived sizes, since fields that are each in range can still make an impossible tyre. A
 * zeroed struct fails that check, so start from Default.
 */
using static Vantor.Car.Look.TireMath;

namespace Vantor.Car.Look;

/// <summary>A tyre's size, as it is written on its wall. An override above 0 replaces what that size would give.</summary>
public record struct TireSpec
{
    public float SectionWidthMm, AspectRatioPercent, RimDiameterInches, RimWidthInches;
    public float OpeningDiameterOverrideMm, BeadWidthOverrideMm, OuterDiameterOverrideMm;

    public static TireSpec Default => new() { SectionWidthMm = 225, AspectRatioPercent = 45, RimDiameterInches = 17, RimWidthInches = 8 };

    public readonly float OpeningMm => OpeningDiameterOverrideMm > 0 ? OpeningDiameterOverrideMm : RimDiameterInches * MmPerInch;
    public readonly float BeadMm => BeadWidthOverrideMm > 0 ? BeadWidthOverrideMm : RimWidthInches * MmPerInch;

    /// <summary>
    /// The default gives 2 * 225 * 45 / 100 + 17 * 25.4 = 634.3 mm. An opening override does not
    /// move this value.
    /// </summary>
    public readonly float OuterMm => OuterDiameterOverrideMm > 0
        ? OuterDiameterOverrideMm
        : 2 * SectionWidthMm * AspectRatioPercent / 100 + RimDiameterInches * MmPerInch;

    public readonly bool TryValidate([NotNullWhen(false)] out string? error)
    {
        // The first message found wins. The check of outer against opening matters even without
        // overrides: a section of 80 mm at 10 percent adds only 16 mm, less than the 20 needed.
        error = Unless(SectionWidthMm, 80, 500, "Section width must be 80-500 mm.")
            ?? Unless(AspectRatioPercent, 10, 100, "Aspect ratio must be 10-100 percent.")
            ?? Unless(RimDiameterInches, 8, 30, "Rim diameter must be 8-30 inches.")
            ?? Unless(RimWidthInches, 2, 18, "Rim width must be 2-18 inches.")
            ?? Unless(OpeningDiameterOverrideMm, 0, 1200, "Opening override must be 0-1200 mm.")
            ?? Unless(BeadWidthOverrideMm, 0, 600, "Bead width override must be 0-600 mm.")
            ?? Unless(OuterDiameterOverrideMm, 0, 1800, "Outer diameter override must be 0-1800 mm.")
            ?? Unless(OpeningMm, 50, float.MaxValue, "The opening must be at least 50 mm in diameter.")
            ?? Unless(OuterMm, OpeningMm + 20, float.MaxValue, "Outer diameter must exceed opening diameter by at least 20 mm.")
            ?? Unless(BeadMm, 20, float.MaxValue, "Bead width must be at least 20 mm.");
        return error == null;
    }
}
