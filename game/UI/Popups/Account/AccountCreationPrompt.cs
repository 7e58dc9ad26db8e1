/*
 * Opens the driver name popup and stores the name that is entered. OnFrame opens it unasked when a
 * screen has registered itself through SetSafeScreen, a name is due and nothing else is playing;
 * TryShowNow opens it on request without those checks. Show builds the popup, OnNameChanged keeps
 * its button in step with the text, and SubmitName saves the name and closes it. The static
 * members reach the live component through instance.
 */
using Vantor.App;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Rewards;

namespace Vantor.UI.Popups;

/// <summary>
/// Asks for the driver name, with which the online account is made. It opens by itself at a calm moment once the career's opening is over,
/// and closes only on a valid name.
/// </summary>
public sealed class AccountCreationPrompt : Component
{
    [Authored] Template nameContentTemplate;

    static AccountCreationPrompt? instance;
    /// <summary>
    /// Registered by a screen that may be interrupted. While it is null, the prompt never opens by
    /// itself.
    /// </summary>
    static Func<bool>? safeScreen;

    PopupService popup;
    PopupHandle promptHandle;
    string confirmLabel;

    public static bool Showing => instance?.promptHandle is { IsOpen: true };

    /// <summary>A screen that may be interrupted is shown and stays, and no scene or celebration plays on it.</summary>
    public static bool CalmScreen => safeScreen?.Invoke() == true && MenuNavigator.Instance is { IsBusy: false }
        && !LevelUpPopup.IsBusy && !StoryStates.DialoguePlaying && !StoryStates.CutsceneActive;

    /// <summary>
    /// Two things must come together: a reason to ask (no name, an explicit name required, or a
    /// name that is taken) and a career past its opening. A taken name alone does not bring the
    /// prompt up during the prologue.
    /// </summary>
    public static bool IsDue =>
        (!LocalPlayerProfile.HasDisplayName || OnboardingStateMachine.RequiresExplicitDriverName || NameIsTaken)
        && EarlyCareerReceipts.HasReceipt(EarlyCareerReceipts.PaintTourCompleted) && !EarlyCareerReceipts.OnlineIntroPending
        && PrologueProgress.Complete;

    /// <summary>
    /// A name can be stored on the device and still clash when the profile is synchronised, so a
    /// player who already has one may be asked again.
    /// </summary>
    static bool NameIsTaken => LocalPlayerProfile.HasDisplayName && LocalPlayerProfile.SyncState == PlayerProfileSyncState.Conflict;

    public static void SetSafeScreen(Func<bool> ready) => safeScreen = ready;

    /// <summary>
    /// Clears only the caller's own registration. If the next screen has registered before the old
    /// one leaves, its check stays in place. Pass the same delegate that was given to
    /// SetSafeScreen.
    /// </summary>
    public static void ClearSafeScreen(Func<bool> ready)
    {
        if (safeScreen == ready) safeScreen = null;
    }

    /// <summary>
    /// True means that a prompt component exists, even if its popup was already open. OnlineAccess
    /// falls back to its own popup on false.
    /// </summary>
    public static bool TryShowNow()
    {
        instance?.Show();
        return instance != null;
    }

    protected override void OnCreate()
    {
        (instance, popup) = (this, Node.Get<PopupService>()!);
        ContextualTutorialService.Initialize();
    }

    protected override void OnFrame()
    {
        // Checked every frame, so the prompt waits for other popups to close and appears at the
        // first calm frame.
        if (safeScreen != null && !popup.IsOpen && IsDue && CalmScreen) Show();
    }

    protected override void OnDestroy()
    {
        // A component destroyed after a newer one has taken over must not wipe the newer one's
        // state.
        if (instance == this) (instance, safeScreen) = (null, null);
    }

    static (string Title, string Message) Texts() => NameIsTaken
        ? (LocalizationService.Get(LocKey.UiPopupRegisterTakenTitle, "Name Full"),
            WithName(LocKey.UiPopupRegisterTakenBody, "{name} is taken. Pick a different driver name."))
        : (LocalizationService.Get(LocKey.UiPopupRegisterHeading, "DRIVER NAME"),
            LocalizationService.Get(LocKey.UiPopupRegisterBody, "Other drivers see this"));

    static string WithName(string key, string english) =>
        LocalizationService.Format(key, english, new { name = LocalPlayerProfile.DisplayName });

    void Show()
    {
        if (Showing) return;
        // Kept in a field because OnNameChanged has to pass the label again each time it updates
        // the button.
        confirmLabel = LocalizationService.Get(LocKey.UiPopupRegisterButton, "CONFIRM");
        var input = new PopupInputDefinition(
            LocalizationService.Get(LocKey.UiPopupRegisterField, "TAP TO TYPE"), characterLimit: LocalPlayerProfile.MaxNameLength,
            validator: LocalPlayerProfile.ValidateDisplayName, changed: OnNameChanged);
        (string title, string message) = Texts();
        // The player cannot dismiss the popup, and the button does not close it either; only
        // SubmitName does, once the name is accepted.
        promptHandle = popup.Show(new PopupRequest(
            title, message, [new(confirmLabel, SubmitName, closesPopup: false)], input, PopupDismissal.None, nameContentTemplate,
            closed: _ => MenuNavigator.RefreshBackState()));
        // Sets the button for the empty field, which needs the handle that Show has just returned.
        OnNameChanged("");
        MenuNavigator.RefreshBackState();
    }

    /// <summary>
    /// The validator answers with an error text, so null or empty means a valid name. The handle is
    /// still null if the text changes while the popup is being built.
    /// </summary>
    void OnNameChanged(string value) =>
        promptHandle?.SetButton(0, confirmLabel, string.IsNullOrEmpty(LocalPlayerProfile.ValidateDisplayName(value)));

    void SubmitName(PopupActionContext context)
    {
        // A refused name leaves the popup open with the reason shown. The name must be stored
        // before the steps below, because the event and the welcome message read it back from
        // DisplayName.
        if (!LocalPlayerProfile.TrySetDisplayName(context.InputValue, out string error))
        {
            context.SetError(error);
            return;
        }
        OnboardingStateMachine.NotifyDriverNameSubmitted();
        TutorialEventBus.Publish(TutorialSignals.DriverNameSaved, LocalPlayerProfile.DisplayName);
        context.Close();
        MenuNavigator.RefreshBackState();
        popup.ShowMessage(
            LocalizationService.Get(LocKey.UiPopupRegisterTitle, "Race Online"),
            WithName(LocKey.UiPopupRegisterDone, "Welcome to online racing, {name}."),
            LocalizationService.Get(LocKey.UiPopupContinue, "CONTINUE"), sign: "UI/Signs/online");
    }
}
