/*
 * Turns a corner's shape and grade into the colour, label and arrow name of its card, as plain
 * lookups without state.
 */
namespace Vantor.UI.Hud;

/// <summary>The colours, words and measures of a corner note's card.</summary>
public static class CornerNoteArt
{
    public const float PrimarySize = 240f, SecondarySize = 160f, CardGap = 13f;
    /// <summary>
    /// About 0.68, by which CornerNoteCard shrinks two-letter labels: a size of 54 becomes about
    /// 37.
    /// </summary>
    public const float TwoLetterShare = 52f / 76f;

    public static readonly Color Ink = Color.White;

    /// <summary>
    /// Grades run from red at 1 to green at 6. A flat corner counts as 6 whatever its grade, the
    /// other shapes keep the colour of their grade, and a grade out of range turns green.
    /// </summary>
    public static Color SeverityColor(CornerNoteShape shape, int grade) => (shape == CornerNoteShape.Flat ? 6 : grade) switch
    {
        1 => new Color(1f, 0.035f, 0.07f),
        2 => new Color(1f, 0.3f, 0.025f),
        3 => new Color(1f, 0.64f, 0.025f),
        4 => new Color(1f, 0.94f, 0.035f),
        5 => new Color(0.55f, 1f, 0.025f),
        _ => new Color(0.025f, 1f, 0.4f),
    };

    /// <summary>
    /// A numbered corner outside 1 to 6 gets no label, while TurnCell still finds it an arrow: 0
    /// gives turn1 and 7 gives turn6.
    /// </summary>
    public static string GradeLabel(CornerNoteShape shape, int grade) => shape switch
    {
        CornerNoteShape.Flat => "FL",
        CornerNoteShape.Square => "SQ",
        CornerNoteShape.Acute => "AC",
        CornerNoteShape.Hairpin => "HP",
        _ => grade is >= 1 and <= 6 ? HudText.SmallInt(grade) : "",
    };

    public static bool IsTwoLetter(CornerNoteShape shape) => shape != CornerNoteShape.Numbered;

    /// <summary>The name of the arrow in the HUD's sprites. They all bend right.</summary>
    public static string TurnCell(CornerNoteShape shape, int grade) => shape switch
    {
        CornerNoteShape.Flat => "turnFlat",
        CornerNoteShape.Square => "turnSquare",
        CornerNoteShape.Acute => "turnAcute",
        CornerNoteShape.Hairpin => "turnHairpin",
        _ => grade switch { <= 1 => "turn1", 2 => "turn2", 3 => "turn3", 4 => "turn4", 5 => "turn5", _ => "turn6" },
    };
}
