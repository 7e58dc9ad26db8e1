/*
 * Holds the choice of artwork for a tyre and how often its tread repeats, with the range check for
 * those values.
 */
using static Vantor.Car.Look.TireMath;

namespace Vantor.Car.Look;

/// <summary>
/// The numbers index the slot tables of TireAtlasLayout, and the last name bounds TryValidate, so
/// order and count must change together.
/// </summary>
public enum TireDesign { RoadSport, Street90, ApexRS, TrackRT, DSpec, Whiteline, TwinStripe, Redline, AzureSpec, EmberSpec }

/// <summary>The artwork on a tyre's wall and tread.</summary>
public record struct TireAppearance
{
    public const int MostTreadRepeats = 64;

    public TireDesign Design;
    public int TreadRepeats;    // 0: as many as the target length gives
    public float TargetTreadRepeatLengthMm, CircumferenceOffset01;
    public bool ReverseTread;

    /// <summary>
    /// A plain default value has a target length of 0 and fails TryValidate, so start from this.
    /// </summary>
    public static TireAppearance Default => new() { TreadRepeats = 12, TargetTreadRepeatLengthMm = 165 };

    public readonly bool TryValidate([NotNullWhen(false)] out string? error)
    {
        // The first complaint ends the chain, so one error is reported at a time.
        error = Unless((int)Design, 0, (int)TireDesign.EmberSpec, "Design must be in the range 0-9.")
            ?? Unless(TreadRepeats, 0, MostTreadRepeats, "Tread repeats must be 0 (automatic) or 1-64.")
            ?? Unless(TargetTreadRepeatLengthMm, 25, 500, "Target tread repeat length must be 25-500 mm.")
            ?? Unless(CircumferenceOffset01, 0, 1, "Circumference offset must be 0-1.");
        return error == null;
    }
}
