/*
 * Runs the lobby page while two drivers gather, and lets the host pick track and mode and start
 * the race. Tick attaches to the current MultiplayerRaceController and fills in missing host
 * settings; that object's LobbyChanged and the service's StateChanged both lead to RefreshLobby.
 * The host's actions check CanEdit and then write to the race object. OnHide unsubscribes and lets
 * the object go, so that OnShow can attach afresh.
 */
using Vantor.Audio;
using Vantor.Multiplayer;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Popups;

namespace Vantor.UI.Online;

/// <summary>The lobby of a two-player race: the host picks what is raced, and starts it once the other driver is there.</summary>
public sealed partial class OnlineLobbyScreenView : ScreenController
{
    static readonly string[] Modes = ["SPRINT", "DRIFT"];

    [Authored] Button trackButton, modeButton, startButton, inviteButton, shareButton;

    /// <summary>
    /// Null until AttachLobby finds a race object, and again after OnHide. It can also be despawned
    /// while still held here, which is why Phase checks IsSpawned.
    /// </summary>
    MultiplayerRaceController observedLobby;
    bool starting, leaving, hadOpponent;

    static MultiplayerSessionService Service => MultiplayerSessionService.Instance!;
    static bool IsHost => Service is { IsHost: true };

    /// <summary>
    /// A missing or despawned race object counts as Offline.
    /// </summary>
    MultiplayerPhase Phase => observedLobby.OrNull() is { IsSpawned: true } lobby ? lobby.Phase : MultiplayerPhase.Offline;
    static bool IsReconnecting => Service is { Lifecycle.Phase: MultiplayerPhase.Reconnecting };
    /// <summary>
    /// When this is true, observedLobby is present and spawned, because Phase would otherwise be
    /// Offline. Code behind an InLobby or CanEdit check relies on that and uses the object without
    /// a null test.
    /// </summary>
    bool InLobby => Phase == MultiplayerPhase.Lobby && !IsReconnecting;
    bool CanEdit => InLobby && IsHost && !starting && !leaving;
    bool AwaitsOpponent => InLobby && IsHost && Remote == null;
    /// <summary>
    /// Whatever is not DRIFT, an unset mode included, counts as SPRINT.
    /// </summary>
    string CurrentMode => Ids.SameIgnoringCase(observedLobby?.GameModeId, Modes[1]) ? Modes[1] : Modes[0];

    /// <summary>The other driver, once his name and car are known.</summary>
    MultiplayerPlayerState? Remote => observedLobby?.Players.Cast<MultiplayerPlayerState?>()
        .FirstOrDefault(slot => slot!.Value.ClientId != observedLobby.LocalClientId && slot.Value.CarId.Length > 0);

    public override void Tick()
    {
        // Attaching comes first because the two steps after it read observedLobby.
        AttachLobby();
        EnsureHostConfiguration();
        // Waits until the navigator is idle. The flag stays up until then, so the message is put
        // off and not lost.
        if (InLobby && observedLobby.StartFailed && MenuNavigator.Instance is { IsBusy: false }) TellOfFailedStart();
    }

    public override bool OnBackRequested()
    {
        ShowLeaveConfirmation();
        // Reports the request as handled in every case, so the page is left only through the
        // confirmation.
        return true;
    }

    protected override void OnBind()
    {
        BindButton(trackButton, CycleTrack);
        BindButton(modeButton, CycleMode);
        BindButton(startButton, StartRace);
        BindButton(inviteButton, OpenInvite);
        BindButton(shareButton, ShareLobby);
    }

    protected override void OnShow()
    {
        // Reset before the first refresh, which reads these flags.
        starting = leaving = hadOpponent = asksForFriends = false;
        Service?.StateChanged += RefreshLobby;
        AttachLobby();
        EnsureHostConfiguration();
        RefreshLobby();
    }

    protected override void OnHide()
    {
        Service?.StateChanged -= RefreshLobby;
        observedLobby?.LobbyChanged -= RefreshLobby;
        // If the old object were kept, the next AttachLobby would take it for one already observed
        // and return without subscribing.
        observedLobby = null!;
        ReleasePictures();
    }

    static TrackDefinition? FirstUnlockedTrack() =>
        Array.Find(ContentRegistry.Tracks, TrackUnlocks.IsUnlocked) ?? ContentRegistry.Tracks.FirstOrDefault();

    void AttachLobby()
    {
        if (MultiplayerRaceController.Instance is not { } lobby || lobby == observedLobby) return;
        observedLobby?.LobbyChanged -= RefreshLobby;
        observedLobby = lobby;
        observedLobby.LobbyChanged += RefreshLobby;
        RefreshLobby();
    }

    void EnsureHostConfiguration()
    {
        if (!InLobby || !IsHost) return;
        // Only empty settings are filled in, so a choice already made survives although this runs
        // on every tick.
        string track = observedLobby.TrackId.OrIfEmpty(FirstUnlockedTrack()?.Id ?? "");
        observedLobby.SetHostConfiguration(track, observedLobby.GameModeId.OrIfEmpty(Modes[0]));
    }

    void CycleTrack()
    {
        if (!CanEdit) return;
        TrackDefinition[] tracks = ContentRegistry.Tracks;
        int current = Array.FindIndex(tracks, track => track.Id == observedLobby.TrackId);
        // Tries each track once, starting after the current one and ending on it. With four tracks
        // and the third chosen, the indices are 3, 0, 1, 2. An unknown current track gives -1, so
        // the search begins at 0; -1 as the result means that none is unlocked.
        int next = Enumerable.Range(1, tracks.Length).Select(step => Maths.Wrap(current + step, tracks.Length))
            .FirstOrDefault(index => TrackUnlocks.IsUnlocked(tracks[index]), -1);
        if (next < 0) return;
        UIAudio.Play(UICue.RouteSelected);
        observedLobby.SetHostConfiguration(tracks[next].Id, CurrentMode);
    }

    void CycleMode()
    {
        if (CanEdit) observedLobby.SetHostConfiguration(observedLobby.TrackId, Modes[(Array.IndexOf(Modes, CurrentMode) + 1) % Modes.Length]);
    }

    void StartRace()
    {
        if (!CanEdit || Remote == null) return;
        // A refused start leaves the flag false, so the host can press again.
        starting = observedLobby.TryStartRace();
        if (starting) UIAudio.Play(UICue.Confirm);
        RefreshLobby();
    }

    void TellOfFailedStart()
    {
        observedLobby.StartFailed = false;
        PopupService.Instance.ShowMessage(Text(LocKey.UiLobbyTitle, "LOBBY"), "The race took too long to load. Please try again.");
    }

    void ShowLeaveConfirmation()
    {
        if (!leaving) OnlineMultiplayerPopup.ShowLeave(LeaveLobby);
    }

    async void LeaveLobby(PopupActionContext context)
    {
        if (leaving) return;
        // Set before the first await, so a second press returns at once and CanEdit is false while
        // the session is being left.
        leaving = true;
        context.SetBusy(Text(LocKey.UiLobbyLeaving, "LEAVING LOBBY..."));
        RefreshLobby();
        if (Service != null) await Service.LeaveAsync();
        context.Close();
        leaving = false;
        MenuNavigator.Instance.ExitOnlineLobby();
    }

    static string Text(string key, string english) => LocalizationService.Get(key, english);
}
