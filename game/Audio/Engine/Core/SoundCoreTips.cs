/*
 * Fills the four tip fields of a CarParts and leaves its other parts alone, taking bore and shape
 * from the first tip of the set and the length from a table by design key.
 */
using Vantor.Car.Look;
using static Vantor.Audio.SoundCoreNative;

namespace Vantor.Audio;

/// <summary>Tells the sound core the bore, count, shape and length of the exhaust tips that a car wears.</summary>
public static class SoundCoreTips
{
    /// <summary>
    /// Used for a design without an entry. It is no lower limit: CENTRE_TRIPLE keeps its 38.
    /// </summary>
    const int ShortestMm = 40;

    static readonly Dictionary<string, int> Lengths = new()
    {
        ["CROSSED_SPEARS"] = 609, ["TWIN_CHIMNEY"] = 742, ["SQUARE_TWIN"] = 62, ["BIG_CAN"] = 95, ["DUAL_SLASH_UP"] = 375,
        ["ORGAN"] = 748, ["WIDE_OVAL"] = 77, ["TI_DUAL_WALL"] = 70, ["SLASH_LEFT"] = 752, ["VICTORY"] = 834,
        ["CENTRE_TWIN"] = 40, ["STRAIGHT"] = 841, ["HEART_TIP"] = 130, ["CARBON_TIP"] = 80, ["LIGHTNING"] = 287,
        ["MONSTER_BORE"] = 150, ["SCORPION"] = 515, ["SINGLE_SLASH"] = 214, ["QUAD_TIPS"] = 190, ["SPLIT_DUAL"] = 40,
        ["SLASH_QUAD_WIDE"] = 554, ["ONI_HORNS"] = 159, ["TWIN_SLASH_CANNONS"] = 160, ["SPLIT_OVAL"] = 72, ["SMALL_SINGLE"] = 40,
        ["DUAL_SLASH"] = 214, ["SLASH_LONG"] = 554, ["SLASH_RIGHT"] = 752, ["UNEQUAL"] = 636, ["SLASH_CANNON"] = 170,
        ["TWIN_BIG_BORE"] = 140, ["PEACOCK"] = 711, ["MEGAPHONE"] = 668, ["QUAD_SLASH_CANNONS"] = 150, ["TURNDOWN"] = 41,
        ["CHIMNEY"] = 857, ["CENTRE_TRIPLE"] = 38, ["DUAL_SLASH_STAGGER"] = 189, ["QUAD_TAKEYARI"] = 738, ["DUAL_ROUND"] = 40,
    };

    /// <summary>
    /// The radius is in metres, so 2000 turns it into a bore in millimetres: 0.03 gives 60. Without
    /// a tip set, or with an empty one, all four fields become 0, which stands for the factory's
    /// tip.
    /// </summary>
    public static void Fit(ExhaustTipSet? tipSet, ref CarParts parts)
    {
        (parts.tipMm, parts.tipCount, parts.tipShape, parts.tipLengthMm) = tipSet?.tips is [var first, ..]
            ? (Maths.RoundToInt(first.radius * 2000f), tipSet.TipCount, Shape(first.shape), LengthMm(tipSet.designKey))
            : default;
    }

    public static int Shape(string name) => name?.ToUpperInvariant() switch
    {
        "SLASH" => TipSlash,
        "OVAL" => TipOval,
        "HEART" => TipHeart,
        _ => TipRound,
    };

    /// <summary>
    /// A null key is replaced first, because a dictionary lookup throws on null.
    /// </summary>
    public static int LengthMm(string designKey) => Lengths.GetValueOrDefault(designKey ?? "", ShortestMm);
}
