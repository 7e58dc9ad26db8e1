/*
 * Maps a completed stage number to a fixed colour, shared by labels and popups.
 */
using Vantor.UI.Framework;

namespace Vantor.UI.Widgets;

/// <summary>The colour of each completed upgrade stage.</summary>
public static class StageColors
{
    public static readonly Color Stock = MenuStyle.Muted, StageOne = new(0.25f, 0.84f, 1f), StageTwo = new(0.76f, 0.47f, 1f);
    public static readonly Color StageThree = new(1f, 0.42f, 0.24f), FullSpec = new(1f, 0.79f, 0.3f);

    /// <summary>
    /// Total over int: zero and negative stages give Stock, and 4 or more gives FullSpec.
    /// </summary>
    public static Color For(int completedStage) => completedStage switch
    {
        < 1 => Stock,
        1 => StageOne,
        2 => StageTwo,
        3 => StageThree,
        _ => FullSpec,
    };
}
