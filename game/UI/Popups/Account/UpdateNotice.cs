/*
 * Opens the popup that asks the player to update, either by itself once the screen is calm or at
 * once through ShowNow. InstallNow creates one component that outlives scenes, listens to
 * ClientUpdateGate and keeps in pending the tier still owed. OnFrame waits until that tier may be
 * shown, and Show writes to Preferences before it opens the popup. Closing clears handle and
 * evaluates again against those stored values, which stops the same notice from coming straight
 * back.
 */
using Vantor.App;
using Vantor.Online;
using Vantor.Story;
using Tier = Vantor.Online.ClientUpdateGate.Tier;

namespace Vantor.UI.Popups;

/// <summary>
/// Tells of a newer build at a calm moment: once for each build that online play needs, and twice, a week apart, for any other.
/// </summary>
public sealed class UpdateNotice : Component
{
    const string RequiredFloorKey = "Vantor.UpdateNotice.RequiredFloor", OptionalBuildKey = "Vantor.UpdateNotice.OptionalBuild";
    const string OptionalCountKey = "Vantor.UpdateNotice.OptionalCount", OptionalDayKey = "Vantor.UpdateNotice.OptionalDay";
    const int OptionalMaxShows = 2, OptionalRepeatDays = 7;

    static UpdateNotice? instance;

    Tier pending;
    PopupHandle? handle;

    static int Today => (int)(BoosterClock.Device.GetUtcNow().UtcTicks / TimeSpan.TicksPerDay);
    static bool LatestWasAnnounced => Preferences.GetInt(OptionalBuildKey) == ClientUpdateGate.LatestBuild;

    /// <summary>
    /// Build 120 first shown on day 1000 is stored with count 1, is due again from day 1007, and at
    /// count 2 stays quiet until LatestBuild changes.
    /// </summary>
    static bool OptionalDue => !LatestWasAnnounced
        || (Preferences.GetInt(OptionalCountKey) < OptionalMaxShows && Today - Preferences.GetInt(OptionalDayKey) >= OptionalRepeatDays);

    /// <summary>
    /// The floor is stored, not the player's own build: build 90 is told once of floor 100, and
    /// once more when the floor moves to 110.
    /// </summary>
    static bool RequiredDue =>
        ClientBuild.Number < ClientUpdateGate.MinOnlineBuild && Preferences.GetInt(RequiredFloorKey) != ClientUpdateGate.MinOnlineBuild;

    static bool IsCalm =>
        AccountCreationPrompt.CalmScreen && PrologueProgress.Complete && !AccountCreationPrompt.IsDue
            && !ContextualTutorialService.IsRunning;

    public static void Install() => StartupSceneGate.RunAfterBoot(InstallNow);

    public static void InstallNow() => instance ??= new Node("[UpdateNotice]").Add<UpdateNotice>();

    /// <param name="deleteAccount">Offered in place of NOT NOW, where the notice stands in the way to it.</param>
    public static void ShowNow(Action<PopupActionContext>? deleteAccount)
    {
        // Neither pending, the stored counts nor IsCalm is asked here, yet Show still records the
        // notice, so an optional one uses up one of its showings.
        if (instance is { handle: null } && PopupService.Instance is { } popups && ClientUpdateGate.Current != Tier.None)
            instance.Show(popups, ClientUpdateGate.Current, deleteAccount);
    }

    protected override void OnCreate()
    {
        Node.KeepAcrossScenes();
        ClientUpdateGate.Changed += Evaluate;
        Evaluate();
    }

    protected override void OnFrame()
    {
        if (pending != Tier.None && handle == null && PopupService.Instance is { IsOpen: false } popups && IsCalm)
            Show(popups, pending, null);
    }

    protected override void OnDestroy()
    {
        ClientUpdateGate.Changed -= Evaluate;
        if (instance == this) instance = null;
    }

    static void MarkSeen(Tier tier)
    {
        if (tier == Tier.Required) Preferences.SetInt(RequiredFloorKey, ClientUpdateGate.MinOnlineBuild);
        else
        {
            // The count is written before the build because LatestWasAnnounced compares the stored
            // build. The other way round, a new build would take over the old one's count of 2,
            // make it 3 and lose its second showing.
            Preferences.SetInt(OptionalCountKey, LatestWasAnnounced ? Preferences.GetInt(OptionalCountKey) + 1 : 1);
            Preferences.SetInt(OptionalBuildKey, ClientUpdateGate.LatestBuild);
            Preferences.SetInt(OptionalDayKey, Today);
        }
        Preferences.Save();
    }

    static (string Title, string Message) Texts(Tier tier) => tier == Tier.Required
        ? (LocalizationService.Get(LocKey.UiUpdateNoticeTitleRequired, "Update needed"),
            LocalizationService.Get(LocKey.UiUpdateNoticeRequired, "Update to play online.\nYou can still race offline."))
        : (LocalizationService.Get(LocKey.UiUpdateNoticeTitle, "New update ready"),
            LocalizationService.Get(LocKey.UiUpdateNoticeOptional, "A new version is available."));

    static void Report(string action, Tier tier) => VantorAnalytics.TrackUpdateNotice(
        action, tier == Tier.Required ? "required" : "optional", ClientBuild.Number,
        tier == Tier.Required ? ClientUpdateGate.MinOnlineBuild : ClientUpdateGate.LatestBuild);

    /// <summary>
    /// Runs on creation, on a gate change and after a close, not in each frame, so a seventh day
    /// that dawns in between counts only from the next of these.
    /// </summary>
    void Evaluate() => pending = ClientUpdateGate.Current switch
    {
        Tier.Required when RequiredDue => Tier.Required,
        Tier.Optional when OptionalDue => Tier.Optional,
        _ => Tier.None,
    };

    void Show(PopupService popups, Tier tier, Action<PopupActionContext>? deleteAccount)
    {
        MarkSeen(tier);
        bool tapped = false;
        PopupButtonDefinition other = deleteAccount == null
            ? new(LocalizationService.Get(LocKey.UiPopupNotNow, "NOT NOW"))
            : new(LocalizationService.Get(LocKey.UiMainmenuAccountDelete, "DELETE ACCOUNT"), deleteAccount, style: PopupButtonStyle.Danger);
        PopupButtonDefinition update = new(LocalizationService.Get(LocKey.UiUpdateButton, "UPDATE"), Update, style: PopupButtonStyle.Act);
        (string title, string message) = Texts(tier);
        handle = popups.Show(new PopupRequest(title, message, [other, update], defaultButtonIndex: 1, closed: Closed));
        Report("shown", tier);

        void Update(PopupActionContext context)
        {
            tapped = true;
            Report("tapped", tier);
            StoreUpdate.Open();
        }

        void Closed(PopupCloseReason reason)
        {
            handle = null;
            // Here pending stays as it was, so a notice still owed can open again once there is
            // another service.
            if (reason == PopupCloseReason.ServiceDestroyed) return;
            // Only UPDATE sets tapped, so leaving by the delete button is reported as dismissed
            // too.
            if (!tapped) Report("dismissed", tier);
            Evaluate();
        }
    }
}
