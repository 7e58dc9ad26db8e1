/*
 * OnBind ties each button to one way of leaving or covering the screen: a pushed page, a
 * confirmation, a text input, a long text with a link, a notice, a wipe and a race. Popups answer
 * through callbacks, and several of those write to the status label, so the outcome can be seen
 * once the popup has gone.
 */
using Vantor.UI.Framework;
using Vantor.UI.Popups;

namespace Vantor.UI.Samples;

/// <summary>The makers' model of a screen ("./play --screen Sample"): it opens every kind of popup and cover.</summary>
public sealed class SampleScreenView : ScreenController
{
    [Authored] Button pagesButton, confirmButton, nameButton, termsButton, soonButton, wipeButton, raceButton;
    [Authored] Text status;

    static PopupService Popups => PopupService.Instance;

    protected override void OnBind()
    {
        BindButton(pagesButton, OpenPages);
        BindButton(confirmButton, AskToSell);
        BindButton(nameButton, AskForName);
        BindButton(termsButton, ShowLongText);
        BindButton(soonButton, ComingSoonNotice.Show);
        // The text is changed by the transition's own callback and not at the press. The
        // transition is a routine, so it has to be started to run.
        BindButton(wipeButton, () => StartRoutine(Manager.RunDitheredTransition(() => SetText(status, "Wiped"))));
        BindButton(raceButton, StartRace);
    }

    static void OpenPages() =>
        MenuNavigator.Instance.Request(typeof(SamplePagesScreenView), SlideDirection.Right, NavHistory.Push, NavSource.User);

    static void StartRace() => MenuNavigator.Instance.StartRace(RunTicket.ToOrigin(RunKind.Debug));

    /// <summary>
    /// The second popup is opened from the first one's confirmation, and the status changes only
    /// when that second one closes. Declining leaves it as it was.
    /// </summary>
    void AskToSell() => Popups.ShowConfirmation(
        "Sell this car?", "Its parts go to your storage. You can buy it back until tomorrow.", "Sell it",
        confirmed: () => Popups.ShowNotice("Sold", "The money is in your wallet.", closed: _ => SetText(status, "Sold")));

    void AskForName()
    {
        // The validator returns the complaint to show, or null to accept: two letters are refused
        // and three pass. The filter and the map limit the name to ASCII capitals.
        var input = new PopupInputDefinition(
            "Your name", characterLimit: 8, validator: name => name.Length < 3 ? "Use at least three letters." : null,
            characterFilter: char.IsAsciiLetter, characterMap: char.ToUpperInvariant);
        // Cancel skips the validation, or a name that is too short would keep the player in the
        // popup.
        PopupButtonDefinition[] buttons =
        [
            new("Cancel", validatesInput: false),
            new("Save", context => SetText(status, context.InputValue), style: PopupButtonStyle.Act),
        ];
        // Index 1 is Save, counted from zero in the array above.
        Popups.Show(new PopupRequest("Driver name", "What do they call you on the mountain?", buttons, input, defaultButtonIndex: 1));
    }

    void ShowLongText()
    {
        // The sentence is 70 characters long, so 24 of them make about 1700, plenty to try out a
        // long message.
        string text = "Read <link=rules><color=#59D9FF>the rules</color></link> first.\n\n"
            + string.Concat(Enumerable.Repeat("Keep left, lift before the hairpin, and never race the last bus down. ", 24));
        PopupButtonDefinition[] buttons =
            [new("Remind me some other day"), new("I have read every word of this", style: PopupButtonStyle.Pay)];
        Popups.Show(new PopupRequest("House rules", text, buttons, linkClicked: link => SetText(status, link)));
    }
}
