/*
 * Decides whether the player may enter an online feature and, if not, shows the popup that
 * explains it. TryEnter checks the reasons in a fixed order: required update, closed feature,
 * account trouble, no account, no connection. The account popups lead to CreateAccount or
 * StartNewAccount, which share RunAccountAction for the busy state, errors and the closing
 * message. Texts go through Say, which pairs a localization key with an English fallback.
 */
using Vantor.Online;

namespace Vantor.UI.Popups;

/// <summary>The gate before every online feature: it admits the player, or says why not and what can be done.</summary>
public static class OnlineAccess
{
    public static bool IsLocked => OnlineStatus.IsLocked;

    static PopupButtonDefinition Cancel => new(Say(LocKey.UiPopupCancel, "CANCEL"));

    /// <param name="feature">Its name as the popups say it.</param>
    /// <param name="requiresConnection">False for a feature that works from what was fetched earlier.</param>
    public static bool TryEnter(string feature, bool requiresConnection, OnlineFeature kind)
    {
        // The first reason that applies is the only one shown. A pending update stops only
        // features that need a connection; others go on to the checks below.
        if (OnlineStatus.UpdateRequired && requiresConnection) UpdateNotice.ShowNow(null);
        else if (OnlineStatus.IsClosed(kind))
        {
            // The gate is refreshed on each refused attempt, while the popup still speaks from the
            // status known now.
            ClientUpdateGate.Refresh();
            ShowClosed(feature);
        }
        else if (OnlineStatus.State == OnlineState.NeedsRecovery) ShowRecovery();
        else if (OnlineStatus.State == OnlineState.NoAccount) ShowCreateAccount(feature);
        else return OnlineStatus.IsOnline || TryEnterUnconnected(feature, requiresConnection);
        // Each branch that gets here has already told the player why, so callers need no message
        // of their own.
        return false;
    }

    /// <summary>
    /// Maintenance comes before the other reasons in title and body alike. A private server has its
    /// own body but shares the "Unavailable" title.
    /// </summary>
    public static void ShowClosed(string feature) => Tell(
        OnlineStatus.Maintenance
            ? Say(LocKey.UiPopupMaintenanceTitle, "Online Maintenance")
            : Say(LocKey.UiPopupFeatureOffTitle, "Unavailable"),
        ClosedMessage(feature));

    /// <summary>Why the server holds a feature closed.</summary>
    public static string ClosedMessage(string feature) => OnlineStatus.Maintenance
        ? Say(LocKey.UiPopupMaintenanceBody, "Online play is under maintenance. You can still play offline.")
        : ServerScope.IsPrivate ? Say("ui.popup.private_server_body", "{feature} needs a server that you share with a friend.", feature)
        : Say(LocKey.UiPopupFeatureOffBody, "{feature} is unavailable. Please try again later.", feature);

    /// <summary>
    /// A player without a name gets the name prompt instead. The popup below is for those who have
    /// a name but no account, or when no prompt component exists. A null or empty feature selects
    /// the general text.
    /// </summary>
    public static void ShowCreateAccount(string? feature)
    {
        // Choosing a driver name is what creates the first account.
        if (!LocalPlayerProfile.HasDisplayName && AccountCreationPrompt.TryShowNow()) return;
        string message = string.IsNullOrEmpty(feature)
            ? Say(LocKey.UiPopupAccountRequiredBodyDefault, "Create a free account to use online features. Your progress stays.")
            : Say(LocKey.UiPopupAccountRequiredBody, "Create a free account to use {feature}. Your progress stays.", feature);
        // The popup stays open after the tap, because RunAccountAction shows progress and errors
        // in it.
        Ask(Say(LocKey.UiPopupAccountRequiredTitle, "Account Required"), message,
            new(Say(LocKey.UiPopupCreateAccount, "CREATE ACCOUNT"), CreateAccount, closesPopup: false, style: PopupButtonStyle.Act),
            new(Say(LocKey.UiPopupNotNow, "NOT NOW")));
    }

    /// <summary>
    /// A new account is not started from here directly; that button leads to a second question in
    /// ConfirmNewAccount.
    /// </summary>
    public static void ShowRecovery() => Ask(
        Say(LocKey.UiPopupAccountProblemTitle, "Account Problem"),
        Say(LocKey.UiPopupAccountProblemBody,
            "We couldn't check your account, so online is paused. Your career and garage are safe. Try again, or start a new account."),
        new(Say(LocKey.UiPopupTryAgain, "TRY AGAIN"), _ => SupabaseBootstrap.Instance.RetryRecovery()),
        new(Say(LocKey.UiPopupNewAccount, "NEW ACCOUNT"), _ => ConfirmNewAccount(), style: PopupButtonStyle.Danger),
        new(Say(LocKey.UiPopupCancel, "CANCEL"), style: PopupButtonStyle.Cancel));

    public static void ConfirmNewAccount() => Ask(
        Say(LocKey.UiPopupStartNewTitle, "Start a New Account?"),
        Say(LocKey.UiPopupStartNewBody,
            "Your old scores, rank and name stay with the old account. Your personal bests on this device go to the new one."),
        Cancel,
        new(Say(LocKey.UiPopupStartNewButton, "START NEW ACCOUNT"), StartNewAccount, closesPopup: false, style: PopupButtonStyle.Danger));

    public static void CreateAccount(PopupActionContext context) =>
        RunAccountAction(context, Say(LocKey.UiPopupCreatingAccount, "CREATING ACCOUNT..."),
            (backend, done) => backend.CreateAccount(done));

    public static void StartNewAccount(PopupActionContext context) =>
        RunAccountAction(context, Say(LocKey.UiPopupStartingAccount, "STARTING NEW ACCOUNT..."),
            (backend, done) => backend.StartNewAccount(done));

    /// <summary>
    /// Reached only when no earlier reason applied and the player is not online. A reconnect is
    /// requested either way, even for a feature that is let in with what was fetched earlier.
    /// </summary>
    static bool TryEnterUnconnected(string feature, bool requiresConnection)
    {
        SupabaseBootstrap.Instance?.RequestReconnect(feature + " opened");
        if (!requiresConnection) return true;
        // While a connection is being made the player is asked to wait a little; in any other
        // state the popup says they are offline.
        if (OnlineStatus.State == OnlineState.Connecting)
            Tell(Say(LocKey.UiPopupConnectingTitle, "Connecting"),
                Say(LocKey.UiPopupConnectingBody, "Connecting to {feature}. Please try again shortly.", feature));
        else
            Tell(Say(LocKey.UiPopupOfflineTitle, "You're Offline"), Say(LocKey.UiPopupOfflineBody, "Go online to use {feature}.", feature));
        return false;
    }

    /// <summary>
    /// The action reports back with success and a message, which is shown as the error or as the
    /// closing text.
    /// </summary>
    static void RunAccountAction(PopupActionContext context, string busyLabel, Action<SupabaseBootstrap, Action<bool, string>> action)
    {
        if (SupabaseBootstrap.Instance is not { } backend)
        {
            context.SetError(Say(LocKey.UiPopupAccountUnavailable, "Account services aren't available. Please try again."));
            return;
        }
        // Set before the action starts, so that an answer arriving at once is not covered by the
        // busy label.
        context.SetBusy(busyLabel);
        action(backend, (succeeded, message) =>
        {
            // The answer may come after the popup has gone. Nothing is shown then, but what the
            // backend did is not undone.
            if (!context.IsOpen) return;
            if (!succeeded)
            {
                context.SetError(message);
                return;
            }
            // Close first, then show: in the other order the message would be closed along with
            // the rest.
            PopupService.Instance.CloseAll();
            PopupService.Instance.ShowMessage(Say(LocKey.UiPopupAccountTitle, "Account"), message, Say(LocKey.UiPopupContinue, "CONTINUE"));
        });
    }

    static void Tell(string title, string message) => PopupService.Instance.ShowMessage(title, message, sign: "UI/Signs/offline");

    static void Ask(string title, string message, params PopupButtonDefinition[] buttons) =>
        PopupService.Instance.Show(new PopupRequest(title, message, buttons));

    static string Say(string key, string english) => LocalizationService.Get(key, english);

    /// <summary>
    /// The property name of the anonymous object must match the {feature} placeholder in the texts,
    /// so renaming this parameter would break them.
    /// </summary>
    static string Say(string key, string english, string feature) => LocalizationService.Format(key, english, new { feature });
}
