/*
 * Puts the cloud sync's questions and notices before the player and carries out the answers. Once
 * no sync or answer is under way and no save has to be replaced, the frame loop calls ShowPrompts,
 * which starts at most one prompt per call, a pending conflict first. Choosing a save leads
 * through Confirm to Resolve, which hands the choice to the coordinator. Both conflictPopup and
 * resolving hold the next question back until the present one is dealt with.
 */
using Vantor.UI.Framework;
using Vantor.UI.Popups;

namespace Vantor.Save;

// What the player is asked and told.
public sealed partial class CloudSyncRuntime
{
    const string KeepThisDevice = "KEEP THIS DEVICE";

    /// <summary>
    /// Holds more than conflicts: the question about a named folder, the confirmation and the
    /// message after a failed choice are kept here too, so that ShowPrompts waits until they are
    /// closed.
    /// </summary>
    PopupHandle? conflictPopup;

    /// <summary>The command line named it, and it may be a friend's.</summary>
    (string Folder, string Player)? doubtfulFolder;

    /// <summary>
    /// While resolving is true, OnFrame neither prompts nor switches or reloads the save.
    /// </summary>
    bool resolving, savingFailedNoticePending;

    static bool HoldsNews => MenuNavigator.Instance is { HoldsNews: true };

    /// <summary>The figures by which the player knows a save again.</summary>
    public static string Describe(string title, CloudCandidate? candidate)
    {
        // Without a candidate or its summary there are no figures to show, and the title stands
        // alone.
        if (candidate?.Summary is not { } save) return title;
        string savedAt = save.SavedLocal == DateTime.MinValue ? "-" : save.SavedLocal.ToString("d MMM HH:mm", LocaleFormatting.Provider);
        return $"<b>{title}</b>\nLevel {save.Level} · {Some(save.CompletedMissions, "story mission")} · {Some(save.CareerWins, "career win")}\n"
            + $"{Some(save.CarsOwned, "car")} · {CurrencyIcons.Silver(save.Silver)} · {CurrencyIcons.Gold(save.Gold)}\n"
            + $"{PlayTime(save.PlaySeconds)} played · saved {savedAt}";
    }

    /// <summary>By its driver's name, if it has one.</summary>
    public static string DescribeCareer(string nameless, byte[]? save)
    {
        // If the bytes yield no candidate, career is null: the nameless title is used, and
        // Describe adds no figures to it.
        CloudCandidate? career = CloudCandidate.TryCreate(save, CloudCandidateSource.ThisDevice, out _);
        return Describe(career?.Data.profile.displayName is { Length: > 0 } name ? name : nameless, career);
    }

    /// <summary>The folder may come from the player's other computer, or be a friend's.</summary>
    public static PopupHandle? AskWhoseCareer(string folder, string player) => PopupService.Instance?.Show(new PopupRequest("SAME PLAYER?",
        "This folder belongs to a player already. Is the career on this computer theirs, too?\n\n"
            + DescribeCareer("THIS DEVICE", SaveCoordinator.Current.ExportCommitted()),
    [
        new("NO, KEEP BOTH", _ => SayIfRefused(UseFriendsFolder(folder, player))),
        new("YES", _ => UseFolder(folder, player)),
    ]));

    /// <summary>
    /// False comes from UseFriendsFolder when the career here could not be claimed for its account;
    /// the folder was not taken up then. Success needs no message.
    /// </summary>
    public static void SayIfRefused(bool done)
    {
        if (!done) PopupService.Instance.ShowMessage("COULD NOT FINISH", "That didn't go through. Your progress is safe.");
    }

    public static string PlayTime(long seconds)
    {
        // Whole minutes, rounded down, with negative time counted as zero: 3599 seconds give "59
        // m", 7500 give 125 minutes and so "2 h 5 m".
        long minutes = Math.Max(seconds, 0) / 60;
        return minutes < 60 ? $"{minutes} m" : $"{minutes / 60} h {minutes % 60} m";
    }

    /// <summary>
    /// Only for words whose plural just adds an s. Zero takes the plural: "0 cars".
    /// </summary>
    static string Some(int count, string thing) => count == 1 ? $"1 {thing}" : $"{count} {thing}s";

    /// <summary>
    /// Only notes the failure. OnFrame shows the notice when it can, and several failures before
    /// that make a single one.
    /// </summary>
    void OnSavingFailing() => savingFailedNoticePending = true;

    void TryShowSavingFailed()
    {
        // Returns before the flag is cleared, so a notice that cannot be shown now is tried again
        // on the next frame.
        if (HoldsNews || PopupService.Instance is not { } popups) return;
        savingFailedNoticePending = false;
        popups.ShowMessage("COULD NOT SAVE", "Could not save. Free some space on your computer.");
    }

    void ShowPrompts()
    {
        // Leaving here clears nothing, so every question and notice still waits for a later frame.
        if (!mainMenuVisible || HoldsNews || conflictPopup?.IsOpen == true || PopupService.Instance is not { } popups) return;
        // The conflict is not cleared here: it stays with the coordinator, and the question
        // returns after its popup closes for as long as it is pending. The branches below get no
        // turn until then. They clear their own mark before showing, so each of them appears once.
        if (coordinator.PendingConflict is { } conflict) ShowConflict(popups, conflict);
        else if (doubtfulFolder is { } named)
        {
            doubtfulFolder = null;
            conflictPopup = AskWhoseCareer(named.Folder, named.Player);
        }
        else if (accountNoticePending)
        {
            accountNoticePending = false;
            popups.ShowMessage("ACCOUNT CHANGED", "You are playing with this account's progress now.");
        }
        else if (cloudLoadedNoticePending)
        {
            cloudLoadedNoticePending = false;
            popups.ShowMessage("CLOUD SAVE LOADED", "Your progress was loaded from the cloud.");
        }
    }

    void ShowConflict(PopupService popups, CloudConflict conflict)
    {
        string thisDevice = Describe("THIS DEVICE", conflict.Local);
        switch (conflict.Kind)
        {
            case CloudConflictKind.LocalUnreadable:
                // The save itself offers this one, beside its other ways out.
                return;
            case CloudConflictKind.CloudUnreadable:
                // NOT NOW skips the second question, whose texts speak only of one save replacing
                // the other.
                conflictPopup = Ask(popups, "CLOUD SAVE UNREADABLE",
                    "We couldn't read the cloud save. Upload this device's progress instead?\n\n" + thisDevice,
                    new("NOT NOW", _ => Resolve(CloudChoice.NotNow, 0), style: PopupButtonStyle.Cancel),
                    new(KeepThisDevice, _ => Confirm(CloudChoice.KeepThisDevice, 0), style: PopupButtonStyle.Act));
                return;
        }
        // Numbers appear only when there is a choice between cloud saves. They count from 1 while
        // the index handed on counts from 0, so "USE CLOUD 2" passes 1. The array lets the texts
        // and the buttons below come from one pass, in the same order.
        bool only = conflict.CloudOptions.Count == 1;
        var options = conflict.CloudOptions.Select((option, index) => (
            Text: "\n\n" + Describe(only ? "CLOUD" : $"CLOUD {index + 1}", option),
            Button: new PopupButtonDefinition(
                only ? "USE CLOUD SAVE" : $"USE CLOUD {index + 1}", _ => Confirm(CloudChoice.UseCloud, index)))).ToArray();
        conflictPopup = Ask(popups, "CHOOSE YOUR SAVE",
            "This device and the cloud have different progress. Choose one to keep.\n\n" + thisDevice
                + string.Concat(options.Select(option => option.Text)),
            [new(KeepThisDevice, _ => Confirm(CloudChoice.KeepThisDevice, 0)), .. options.Select(option => option.Button)]);
    }

    static PopupHandle Ask(PopupService popups, string title, string message, params PopupButtonDefinition[] buttons) =>
        popups.Show(new PopupRequest(title, message, buttons, dismissal: PopupDismissal.None));

    // Going back closes only this: the question itself returns on a later frame.
    void Confirm(CloudChoice choice, int option) => conflictPopup = PopupService.Instance?.ShowConfirmation(
        "ARE YOU SURE?",
        choice == CloudChoice.UseCloud
            ? "The cloud save replaces this device's progress. A backup stays on this device."
            : "This device's progress replaces the cloud save. A backup stays on this device.",
        "CONFIRM", () => Resolve(choice, option), "BACK", dismissal: PopupDismissal.None);

    /// <summary>
    /// Runs from a popup's button. It first waits for a running sync to end, with resolving already
    /// set so that no prompt or save switch comes in between.
    /// </summary>
    async void Resolve(CloudChoice choice, int option)
    {
        resolving = true;
        CloudResolveOutcome outcome;
        try
        {
            while (coordinator.IsRunning) await Task.Yield();
            outcome = await coordinator.ResolveAsync(choice, option);
        }
        finally
        {
            // Must also happen when resolving throws, or OnFrame would hold back prompts and save
            // switches from then on.
            resolving = false;
        }
        // Elsewhere the player has gone on meanwhile. The main menu asks again.
        if (!mainMenuVisible || HoldsNews) return;
        // Keeping the message in conflictPopup stops ShowPrompts from covering it with the next
        // question. A conflict that is still pending is asked about again once the message is
        // closed. Any other outcome shows nothing.
        conflictPopup = outcome switch
        {
            CloudResolveOutcome.Stale => PopupService.Instance?.ShowMessage(
                "CLOUD SAVE CHANGED", "The cloud save changed while you were choosing. Please choose again."),
            CloudResolveOutcome.Failed => PopupService.Instance?.ShowMessage(
                "COULD NOT FINISH", "That didn't go through. Your progress is safe. We'll ask again."),
            _ => conflictPopup,
        };
    }
}
