/*
 * Sorts rims into shop categories and gives each one an English and a katakana label through two
 * separate switches.
 */
namespace Vantor.Data;

public enum RimCategory { Classic, Tuner, Racing, SplitSpoke, MultiSpoke, MeshWire, AeroDisc, RuggedOffRoad, Steelies, TrashRim }

/// <summary>What the rim shops call their categories.</summary>
public static class RimCategoryNames
{
    /// <summary>
    /// Categories whose enum name already reads well, such as Classic or Steelies, fall through to
    /// ToString, so renaming those members changes the text players see.
    /// </summary>
    public static string DisplayName(RimCategory category) => category switch
    {
        RimCategory.SplitSpoke => "Split-Spoke",
        RimCategory.MultiSpoke => "Multi-Spoke",
        RimCategory.MeshWire => "Mesh / Wire",
        RimCategory.AeroDisc => "Aero / Disc",
        RimCategory.RuggedOffRoad => "Rugged / Off-Road",
        RimCategory.TrashRim => "Trash Rim",
        _ => category.ToString(),
    };

    /// <summary>
    /// TrashRim and values not listed here give an empty string, so callers must cope with a
    /// category that has no kana.
    /// </summary>
    public static string Kana(RimCategory category) => category switch
    {
        RimCategory.Classic => "クラシック",
        RimCategory.Tuner => "チューナー",
        RimCategory.Racing => "レーシング",
        RimCategory.SplitSpoke => "スプリットスポーク",
        RimCategory.MultiSpoke => "マルチスポーク",
        RimCategory.MeshWire => "メッシュ",
        RimCategory.AeroDisc => "エアロディスク",
        RimCategory.RuggedOffRoad => "オフロード",
        RimCategory.Steelies => "スチール",
        _ => "",
    };
}
