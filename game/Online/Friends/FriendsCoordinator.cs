/*
 * Holds the player's friends snapshot and acts on it wherever the player is in the game.
 * InstallNow builds one node that outlives scenes and also carries the lobby tracker and the
 * intent dispatcher. Online and profile changes reach OnOnlineChanged, which refreshes for a new
 * account, while FriendsChanged refreshes directly; TakeSnapshot stores the answer, checks the
 * showcase once per account and queues the news. Offers and late messages wait in routines until
 * the screen is free.
 */
using Vantor.App;
using Vantor.Replay;
using Vantor.UI.Framework;
using Vantor.UI.Online;
using Vantor.UI.Popups;
using Vantor.UI.Race;

namespace Vantor.Online;

/// <summary>Keeps the friends side alive outside its screen: the showcase car, rival news, and the offer to befriend an opponent.</summary>
public sealed partial class FriendsCoordinator : Component
{
    const string ShowcaseSyncPrefix = "Vantor.Friends.ShowcaseSync.";
    const float OfferWaitSeconds = 8;

    readonly HashSet<string> offered = [];
    /// <summary>
    /// Null until the first answer, and again after a fetch that brings none.
    /// </summary>
    FriendsSnapshot? snapshot;
    bool showcaseChecked;

    /// <summary>Whose friends are known here. Another account may follow within one run of the game.</summary>
    string account = "";

    public static FriendsCoordinator? Instance { get; private set; }

    /// <summary>Online, under a name with its tag.</summary>
    public static bool IsReady => SupabaseBootstrap.Instance != null && OnlineStatus.IsOnline && LocalPlayerProfile.Tag > 0;

    static string Title => LocalizationService.Get(LocKey.UiFriendsTitle, "Friends");

    public static void Install() => StartupSceneGate.RunAfterBoot(InstallNow);

    public static void InstallNow()
    {
        // Calling again does nothing while an instance lives; OnDestroy clears it, so a new one
        // can be built afterwards.
        if (Instance != null) return;
        var node = new Node(nameof(FriendsCoordinator));
        node.KeepAcrossScenes();
        Instance = node.Add<FriendsCoordinator>();
        node.Add<FriendLobbyTracker>();
        node.Add<IntentDispatcher>();
    }

    /// <summary>
    /// With onlyWhenChanged an unchanged showcase returns without calling onComplete, so a caller
    /// that waits for an answer must leave it off.
    /// </summary>
    public void PublishShowcase(
        bool picked, Action<FriendActionOutcome>? onComplete, bool onlyWhenChanged = false, string? pickedCarId = null)
    {
        if (!IsReady || ShowcaseCar(picked, pickedCarId) is not { } car)
        {
            onComplete?.Invoke(IsReady ? FriendActionOutcome.Failed : FriendActionOutcome.Offline);
            return;
        }
        // The favourite need not be the car that the player drives now.
        using var loadout = CarLoadoutKey.Use(CarInventory.OfModel(car.Id));
        // The key holds the user id, so accounts that share a device don't take each other's
        // marker for their own. The snapshot is captured while the loadout of the chosen car is in
        // use.
        string build = GhostRecorder.CaptureVisualSnapshotJson(car), key = ShowcaseSyncPrefix + LocalPlayerProfile.SyncedUserId;
        // Picked flag, car, build fingerprint and level: a change in any of them publishes again.
        // A picked car at level 12 gives "1|id|number|12". The fingerprint must be hexadecimal and
        // fit 32 bits, or the conversion throws.
        string marker = $"{(picked ? 1 : 0)}|{car.Id}|{Convert.ToInt32(SupabaseLog.Fingerprint(build), 16)}|{StoryEconomy.Level}";
        if (onlyWhenChanged && Preferences.GetString(key) == marker) return;
        SupabaseBootstrap.Instance.PublishShowcase(car.Id, build, picked, StoryEconomy.Level, outcome =>
        {
            // Stored only on success, so a publish that failed is tried again at the next check.
            if (outcome == FriendActionOutcome.Done) Preferences.SetString(key, marker);
            Preferences.Save();
            onComplete?.Invoke(outcome);
        });
    }

    public void OfferAddFriend(string handle)
    {
        if (string.IsNullOrEmpty(handle) || handle == LocalPlayerProfile.Handle || offered.Contains(handle)) return;
        SupabaseBootstrap.Instance.FetchFriends(known =>
        {
            // Null means that the friends could not be learned, and then nothing is offered, as
            // the opponent may be a friend already.
            if (known != null && !Known(known, handle)) StartRoutine(OfferAddWhenSafe(handle));
        });
    }

    /// <summary>An answer may come late. Whoever races or is told something else by then reads it after that.</summary>
    internal static void Say(string message, string? title = null) =>
        PopupService.Instance?.StartRoutine(SayWhenHeard(message, title ?? Title));

    internal static void SayOutcome(FriendActionOutcome outcome, string? handle) => Say(FriendsScreenView.OutcomeMessage(outcome, handle));

    protected override void OnEnable()
    {
        SafeMoment.Changed += QueueCheck;
        OnlineStatus.Changed += OnOnlineChanged;
        LocalPlayerProfile.Changed += OnOnlineChanged;    // a new account gets its tag after it has come online
        SupabaseBootstrap.FriendsChanged += Refresh;
    }

    /// <summary>
    /// These events are static: a handler left on them would keep a removed component reachable and
    /// still be called.
    /// </summary>
    protected override void OnDisable()
    {
        SafeMoment.Changed -= QueueCheck;
        OnlineStatus.Changed -= OnOnlineChanged;
        LocalPlayerProfile.Changed -= OnOnlineChanged;
        SupabaseBootstrap.FriendsChanged -= Refresh;
    }

    protected override void OnFirstFrame() => OnOnlineChanged();

    protected override void OnDestroy() => Instance = null;

    static PostRaceScreenView? Results => MenuNavigator.Instance?.CurrentView as PostRaceScreenView;

    /// <summary>
    /// A car that the registry does not find, picked or favourite, gives way to the active one. The
    /// result is null only if there is none either.
    /// </summary>
    static CarDefinition? ShowcaseCar(bool picked, string? pickedCarId) =>
        ContentRegistry.GetCarById(picked ? pickedCarId : PlayerStats.FavouriteCar?.carId) ?? CarInventory.ActiveCarDefinition;

    /// <summary>
    /// Open requests in both directions and blocked players count as known, so none of them is
    /// offered as a new friend. Case is ignored and a missing list counts as empty.
    /// </summary>
    static bool Known(FriendsSnapshot known, string handle) =>
        new[] { known.friends, known.outgoing, known.incoming, known.blocked }
            .Any(list => list?.Any(entry => Ids.SameIgnoringCase(entry.handle, handle)) == true);

    static IEnumerator SayWhenHeard(string message, string title)
    {
        // Waits without a limit, so a message is held back rather than dropped. With no navigator
        // there is nothing to wait for.
        yield return SafeMoment.WaitFor(() => MenuNavigator.Instance is not { HoldsNews: true }, float.PositiveInfinity);
        PopupService.Instance.ShowMessage(title, message);
    }

    IEnumerator OfferAddWhenSafe(string handle)
    {
        yield return SafeMoment.WaitFor(() => SafeMoment.MayShow, OfferWaitSeconds);
        // The wait can run out before the moment is safe, and the offer is then given up.
        if (!SafeMoment.MayShow) yield break;

        // The results are first seen to their end. A rise in level that they have paid by then is shown after them.
        yield return SafeMoment.WaitFor(() => Results is not { Revealing: true }, OfferWaitSeconds);
        // Over an open results screen the offer goes ahead. Once the player has left it, the
        // moment must be safe again.
        if (Results == null && !SafeMoment.MayShow) yield break;
        // Noted only now, so an offer given up above can return after another race.
        offered.Add(handle);    // two may race ten times in an evening
        PopupService.Instance.ShowConfirmation(Title,
            LocalizationService.Format(LocKey.UiFriendsAddOpponent, "Add {handle} as a friend?", FriendsScreenView.Who(handle)),
            LocalizationService.Get(LocKey.UiFriendsAddFriend, "ADD FRIEND"),
            () => SupabaseBootstrap.Instance.SendFriendRequest(
                handle, outcome => Say(FriendsScreenView.MessageAboutRequest(outcome, handle))),
            LocalizationService.Get(LocKey.UiFriendsNotNow, "NOT NOW"));
    }

    void OnOnlineChanged()
    {
        SafeMoment.WatchPopups(PopupService.Instance);
        // Several events lead here, and repeats for the same account stop at this line. While not
        // ready, account stays as it was, so the next event tries again.
        if (!IsReady || account == LocalPlayerProfile.SyncedUserId) return;
        (account, showcaseChecked) = (LocalPlayerProfile.SyncedUserId, false);
        Refresh();
    }

    void Refresh()
    {
        if (IsReady) SupabaseBootstrap.Instance.FetchFriends(TakeSnapshot);
    }

    void TakeSnapshot(FriendsSnapshot? answer)
    {
        snapshot = answer;
        if (snapshot != null && !showcaseChecked)
        {
            // Must be set before publishing: a successful publish raises FriendsChanged, which
            // fetches and comes back here, and the flag ends that circle.
            showcaseChecked = true;
            PublishShowcase(snapshot.my_showcase_picked, null, onlyWhenChanged: true, snapshot.my_showcase_car);
        }
        QueueCheck();
    }
}
