/*
 * Decides what the account row in the settings says and what pressing it does, and carries account
 * deletion through. Title, label and action derive from the same two inputs, the online state and
 * the client update tier, so a new state has to be handled in the label and the action alike.
 * Deletion runs from the static entry to the live menu view, then a typed confirmation, the
 * backend call and a closing message.
 */
using Vantor.Online;
using Vantor.UI.Framework;
using Vantor.UI.Popups;

namespace Vantor.UI.FrontEnd;

// What the settings' account row says and does, and the way to delete an account.
public sealed partial class MainMenuScreenView
{
    const string DeleteConfirmWord = "DELETE", DeleteHint = "Type DELETE to confirm.";

    public static bool AccountRowDeletes => OnlineStatus.State == OnlineState.Online;
    public static bool SettingsAccountIsDestructive => !UpdateTakesAccountRow && AccountRowDeletes;

    /// <summary>
    /// A required update claims the row in every state. An optional one claims it only while
    /// online, so a player with no account still sees CREATE and one who needs recovery still sees
    /// FIX.
    /// </summary>
    public static bool UpdateTakesAccountRow => ClientUpdateGate.Current switch
    {
        ClientUpdateGate.Tier.Required => true,
        ClientUpdateGate.Tier.Optional => AccountRowDeletes,
        _ => false,
    };

    public static string SettingsAccountTitle => SettingsAccountIsDestructive
        ? LocalizationService.Get(LocKey.UiMainmenuAccountDelete, "DELETE ACCOUNT")
        : LocalizationService.Get(LocKey.UiMainmenuAccount, "ACCOUNT");

    /// <summary>
    /// The first arm ignores the state, so a pending update wins over the rest. Online without an
    /// update falls through to an empty label, as the title already reads DELETE ACCOUNT.
    /// </summary>
    public static string SettingsAccountLabel => OnlineStatus.State switch
    {
        _ when UpdateTakesAccountRow => LocalizationService.Get(LocKey.UiUpdateAccountValue, "UPDATE"),
        OnlineState.Connecting => LocalizationService.Get(LocKey.UiMainmenuAccountConnecting, "CONNECTING"),
        OnlineState.Offline => LocalizationService.Get(LocKey.UiMainmenuAccountOffline, "OFFLINE"),
        OnlineState.NoAccount => LocalizationService.Get(LocKey.UiMainmenuAccountCreate, "CREATE"),
        OnlineState.NeedsRecovery => LocalizationService.Get(LocKey.UiMainmenuAccountFix, "FIX"),
        _ => "",
    };

    public static void OpenSettingsAccountAction()
    {
        // While online the notice is handed the deletion step, because the update has taken the
        // row that would otherwise lead there.
        if (UpdateTakesAccountRow) UpdateNotice.ShowNow(AccountRowDeletes ? ConfirmAccountDeletionStatic : null);
        else if (AccountRowDeletes) ConfirmAccountDeletionStatic(null);
        else if (OnlineStatus.State == OnlineState.NoAccount) OnlineAccess.ShowCreateAccount(null);
        else if (OnlineStatus.State == OnlineState.NeedsRecovery) OnlineAccess.ShowRecovery();
        else PopupService.Instance.ShowMessage(
            LocalizationService.Get(LocKey.UiMainmenuAccountUnavailableTitle, "Account Unavailable"),
            LocalizationService.Get(LocKey.UiMainmenuAccountUnavailableBody, "Go online to change your account."));
    }

    /// <summary>
    /// Static so that the settings popup's row can reach it; it does nothing when the host holds no
    /// main menu view.
    /// </summary>
    public static void ConfirmAccountDeletionStatic(PopupActionContext? context) =>
        MenuNavigator.Instance.Host.GetView<MainMenuScreenView>()?.ConfirmAccountDeletion();

    /// <summary>
    /// Cancel skips validation, or an empty field would block it. The delete button leaves the
    /// popup open so that DeleteAccount can show progress or an error in it. Typed letters are
    /// upper-cased first, so "delete" passes as DELETE.
    /// </summary>
    void ConfirmAccountDeletion() => PopupService.Instance.Show(new PopupRequest(
        "Delete Account?",
        "This deletes your online account, profile, scores and ghosts for good. Your career, garage and cloud save stay. " + DeleteHint,
        [new("Cancel", validatesInput: false),
            new("Delete Permanently", DeleteAccount, closesPopup: false, style: PopupButtonStyle.Danger)],
        new PopupInputDefinition(
            DeleteConfirmWord, characterLimit: DeleteConfirmWord.Length,
            validator: typed => typed == DeleteConfirmWord ? null : DeleteHint, characterMap: char.ToUpperInvariant)));

    void DeleteAccount(PopupActionContext context)
    {
        if (SupabaseBootstrap.Instance is not { } backend)
        {
            context.SetError("Account services aren't available. Please try again.");
            return;
        }
        context.SetBusy("DELETING ACCOUNT...");
        backend.DeleteAccount((deleted, message) =>
        {
            // The answer arrives later; if the popup has closed by then, its context is left alone
            // and no result is shown.
            if (!context.IsOpen) return;
            if (deleted) TellAccountDeleted();
            else context.SetError(message);
        });
    }

    void TellAccountDeleted()
    {
        // Closing comes first, since it would otherwise take the new message down too.
        PopupService.Instance.CloseAll();
        RefreshAccountUi();
        PopupService.Instance.ShowMessage(
            "Account Deleted",
            "Your account and online data were deleted. You can keep playing on this device without an account.", "Continue");
    }
}
