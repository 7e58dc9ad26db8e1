using Vantor.UI.Widgets;

namespace Vantor.UI.Framework;

public abstract partial class ScreenController
{
    HorizontalCarousel? confirmingRow;

    /// <summary>
    /// Lets the chosen card play its confirmation, and then goes on. A second call meanwhile is ignored.
    /// What stands beside the row fades with it; the shade behind both stays, so that the stage does not flash.
    /// </summary>
    public void ConfirmWithCardTransition(HorizontalCarousel row, Action completed)
    {
        if (completed == null || confirmingRow != null) return;
        confirmingRow = row;
        if (row?.PlaySelectionTransition(row.Node.Parent, completed, () => RecoverRefusedConfirm(row)) == true) return;
        confirmingRow = null;
        completed();
    }

    /// <summary>Puts the card back if the screen has stayed after all, which is known once the navigator has come to rest.</summary>
    public void RecoverRefusedConfirm(HorizontalCarousel row)
    {
        if (row != confirmingRow || !Visible || Leaving) return;
        if (MenuNavigator.Instance is { IsBusy: true } navigator) StartRoutine(RecoverAfterMove(navigator, row));
        else ResetConfirm();
    }

    // Under a wipe the screen leaves only once it is covered, and its card must not come back before.
    IEnumerator RecoverAfterMove(MenuNavigator navigator, HorizontalCarousel row)
    {
        while (navigator.IsBusy) yield return null;
        RecoverRefusedConfirm(row);
    }

    void ResetConfirm()
    {
        confirmingRow?.ResetSelectionTransition();
        confirmingRow = null;
    }
}
