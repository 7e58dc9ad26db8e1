/*
 * Puts the state of the cloud save into words and shows one of two popups from it. Without a
 * folder, Show offers to choose one; with a folder, it shows the state and follows it until the
 * popup closes. The system's folder dialog and the typed path both end in Use, which looks into
 * the folder, waits until the menus can take news, and then either asks whose career it holds or
 * starts to use it. Turning the cloud save off may lead on to changing to another career on this
 * computer.
 */
using Vantor.UI.Framework;
using Vantor.UI.Popups;

namespace Vantor.UI.FrontEnd;

/// <summary>Tells how the player's cloud save stands, and lets them choose the folder that it lies in.</summary>
public static class CloudSavePopup
{
    const string Title = "CLOUD SAVE", NoFolder = "";

    static CloudSyncCoordinator? Cloud => CloudSyncRuntime.Coordinator;

    /// <summary>
    /// Starts with a space because it is added to the end of a sentence, and is empty while nothing
    /// has been copied. The no-break spaces keep day, month and time on one line.
    /// </summary>
    static string LastCopied => Cloud!.LastSyncUtc == DateTime.MinValue
        ? ""
        : $" Last copied {Cloud.LastSyncUtc.ToLocalTime().ToString("d\u00A0MMM\u00A0HH:mm", LocaleFormatting.Provider)}.";

    /// <summary>The state in a word, for the settings, and in a sentence.</summary>
    public static (string Word, string Sentence) State => Cloud?.Status switch
    {
        _ when CloudFolder.Path == NoFolder =>
            ("OFF", "Choose a folder that your computers share, and your progress follows you from one to the other."),
        CloudSyncStatus.Syncing => ("SYNCING", "Your progress is being copied."),
        CloudSyncStatus.Synced => ("SAVED", "Your progress is in the cloud." + LastCopied),
        CloudSyncStatus.DownloadPending => ("WAITING", "There is newer progress in the cloud. It is loaded at the main menu."),
        CloudSyncStatus.ConflictPending => ("CHOOSE", "This device and the cloud have different progress. You choose at the main menu."),
        CloudSyncStatus.UpdateRequired => ("UPDATE", "The cloud save is from a newer version. Update the game to use it."),
        CloudSyncStatus.Paused => ("PAUSED", "The cloud save couldn't be read and was left alone. We ask again at the next start."),
        CloudSyncStatus.Error => ("FAILED", "Your progress couldn't be copied. Make sure that the folder has free space." + LastCopied),
        CloudSyncStatus.AccountSwitchPending => ("WAITING", "The folder belongs to another player, whose progress is about to be loaded."),
        _ => ("OFFLINE", "The folder can't be reached or isn't copied whole yet. Your progress is safe on this device." + LastCopied),
    };

    /// <summary>The next of the careers that other players' folders have left on this computer, round and round.</summary>
    static string? OtherAccount
    {
        get
        {
            // With accounts A, B and C and C playing, (2 + 1) % 3 gives 0, so A is next. An owner
            // who isn't in the list has index -1, which gives the first account. Fewer than two
            // accounts give null, and callers then offer no change.
            string[] accounts = [.. SaveAccounts.All(SaveCoordinator.RootDirectory)];
            return accounts.Length < 2 ? null : accounts[(Array.IndexOf(accounts, SaveCoordinator.Current.Owner) + 1) % accounts.Length];
        }
    }

    /// <summary>
    /// Put together anew at each read, so Follow gets the state of that moment.
    /// </summary>
    static string Message => $"{State.Sentence}\n\n{CloudFolder.Path}";

    public static void Show()
    {
        if (CloudFolder.Path == NoFolder)
        {
            // Holds one button or none, and its length keeps the default on CHOOSE FOLDER: index 1
            // without the other player, index 2 with them.
            PopupButtonDefinition[] other = OtherAccount == null ? [] : [new("OTHER PLAYER", _ => OfferOtherPlayer())];
            PopupService.Instance.Show(new PopupRequest(Title, State.Sentence,
            [
                new("CANCEL", style: PopupButtonStyle.Cancel), .. other, new("CHOOSE FOLDER", _ => Choose(), style: PopupButtonStyle.Act),
            ], defaultButtonIndex: other.Length + 1));
            return;
        }
        PopupHandle? popup = null;
        popup = PopupService.Instance.Show(new PopupRequest(Title, Message,
        [
            new("TURN OFF", _ => TurnOff(), style: PopupButtonStyle.Cancel),
            new("SYNC NOW", _ => CloudSyncRuntime.SyncNow(), style: PopupButtonStyle.Act),
        ], defaultButtonIndex: 1, closed: _ => CloudSyncRuntime.StatusChanged -= Follow));
        // Follow is added only once Show has returned, as it needs the popup's handle. The closed
        // callback above takes it off again, or the event would go on writing to a closed popup.
        CloudSyncRuntime.StatusChanged += Follow;
        // The copying may end while the player reads.
        void Follow() => popup!.SetMessage(Message);
    }

    static void Choose() => FolderDialog.Ask(async folder =>
    {
        // Null from Use means that nothing is wrong. Trouble needs a message of its own here,
        // while the typed path shows it in the popup that is still open.
        if (await Use(folder) is { } trouble) PopupService.Instance.ShowMessage(Title, trouble);
    }, AskForPath);

    // Where the system has no dialog for it.
    static void AskForPath() => PopupService.Instance.Show(new PopupRequest(Title, "Type the folder's path.",
    [
        new("CANCEL", validatesInput: false, style: PopupButtonStyle.Cancel),
        new("USE FOLDER", async popup =>
        {
            // This button doesn't close the popup by itself, so the path can be corrected after an
            // error. Closing is left to the branch without trouble.
            popup.SetBusy();
            if (await Use(FromHome(popup.InputValue)) is { } trouble) popup.SetError(trouble);
            else popup.Close();
        }, closesPopup: false, style: PopupButtonStyle.Act),
    ], new PopupInputDefinition("FOLDER"), defaultButtonIndex: 1));

    /// <summary>Reads "~/Cloud" as a terminal does.</summary>
    static string FromHome(string path) => path.StartsWith("~/")
        ? Path.Combine(System.Environment.GetFolderPath(System.Environment.SpecialFolder.UserProfile), path[2..])
        : path;

    /// <summary>Answers with what is wrong.</summary>
    static async Task<string?> Use(string folder)
    {
        (string? player, string? trouble) = await CloudFolder.LookIntoAsync(folder);
        // A drive may have slept, and the player be racing by now.
        while (MenuNavigator.Instance is { HoldsNews: true }) await Task.Yield();
        // Given back only after the wait above, so that the caller's message doesn't come up in
        // the middle of a drive either.
        if (trouble != null) return trouble;
        if (CloudSyncRuntime.MayBeFriends(player)) CloudSyncRuntime.AskWhoseCareer(folder, player);
        else CloudSyncRuntime.UseFolder(folder, player);
        // Null also when the player has only just been asked whose career it is, so the popup for
        // the typed path closes in that case too.
        return null;
    }

    static void TurnOff()
    {
        // The folder is forgotten first, so that the provider is chosen again without it.
        CloudFolder.Forget();
        CloudSyncRuntime.ChooseProviderAgain();
        if (OtherAccount != null) OfferOtherPlayer();
    }

    // A friend's career would else stay for good when their folder has gone home.
    static void OfferOtherPlayer()
    {
        // Callers come here only when OtherAccount isn't null. It is read once and kept, so the
        // career described is the one that the confirmation changes to.
        string? account = OtherAccount, folder = SaveAccounts.DirectoryFor(SaveCoordinator.RootDirectory, account!);
        PopupService.Instance.ShowConfirmation("OTHER PLAYER",
            "There is another career on this computer. Changing to it loses neither.\n\n"
                + CloudSyncRuntime.DescribeCareer("OTHER PLAYER", SaveRecovery.Inspect(folder).ChosenBytes),
            "CHANGE PLAYER", () => CloudSyncRuntime.SayIfRefused(CloudSyncRuntime.ChangePlayer(account!)));
    }
}
