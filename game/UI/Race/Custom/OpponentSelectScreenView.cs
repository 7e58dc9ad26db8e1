/*
 * Shows a card for each beaten rival and stores the picked driver in CustomRaceSetup. Cards are
 * kept between visits and refitted to the number of rivals on each show.
 */
using Vantor.Audio;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Race;

/// <summary>The rivals that the player has beaten in the story, to race again in a custom race.</summary>
public sealed class OpponentSelectScreenView : ScreenController
{
    [Authored] ScrollView scroll;
    [Authored] GridLayout grid;
    [Authored] Template cardTemplate;
    [Authored] Node emptyLabel;

    readonly List<RivalCardView> cards = [];

    protected override void OnShow()
    {
        List<BeatenRivals.Rival> rivals = BeatenRivals.All;
        BotDriverDefinition? current = CustomRaceSetup.Opponent;
        cards.ForEach(card => card.Clear());
        cards.Fit(rivals.Count, cardTemplate, grid.Node, card => card.Bind(OnPicked));
        for (int i = 0; i < rivals.Count; i++) cards[i].Show(rivals[i], current!);
        emptyLabel.Active = rivals.Count == 0;

        // The layout is rebuilt at once because the scroll below depends on where the new cells
        // lie.
        Layouts.RebuildNow(grid.Node);
        // FindLastIndex gives -1 when the current opponent is not listed, and Max turns that into
        // the first cell.
        scroll.ScrollToCell(grid, Math.Max(rivals.FindLastIndex(rival => rival.Versions.Contains(current!)), 0), rivals.Count);
    }

    static void OnPicked(BotDriverDefinition driver)
    {
        // A pick also resets the rival car below, so that RivalCar falls back to the new driver's
        // preferred car.
        if (driver == null) return;
        (CustomRaceSetup.Opponent, CustomRaceSetup.RivalCar, CustomRaceSetup.ActivePick) = (driver, null, CustomRaceSetup.Pick.None);
        UIAudio.Play(UICue.Confirm);
        MenuNavigator.Instance.Back();
    }
}
