using Vantor.Story;
using Vantor.Track;
using Vantor.UI.Framework;
using Vantor.UI.Online;
using Vantor.UI.Popups;
using Vantor.UI.Rewards;

namespace Vantor.Multiplayer;

// From the host's word to one moment at which both cars are let go.
public sealed partial class MultiplayerRaceController
{
    const float GridLateral = 1.5f;
    const string DriftMode = "DRIFT";

    /// <summary>A software driver can take this long over a road that it has never drawn. Whoever loads asks the host for more time.</summary>
    const float LongestLoad = 150f, LoadNewsInterval = 5f;

    Routine? loadRoutine, loadNewsRoutine, readyRoutine, readyTimeoutRoutine;
    int shownCountdown = int.MinValue;
    bool released;
    double releasedAt;
    float loadBegan, readyDeadline;

    /// <summary>Where this player's car starts and parks, in metres to the right of the road's middle. The other's stands as far to the left of it.</summary>
    public float Side => IsHost ? -GridLateral : GridLateral;

    /// <summary>The host starts the race for both. False, with nothing sent, unless two are in the lobby and a track is chosen.</summary>
    public bool TryStartRace()
    {
        if (!IsHost || Phase != MultiplayerPhase.Lobby || players.Count != MostSlots || TrackId.Length == 0) return false;
        ResetRaceState();
        SetPhase(MultiplayerPhase.LoadingRace);
        Start(RaceMessage.LoadRaceRpc).Fixed(TrackId, TrackIdSize).Fixed(GameModeId, ModeIdSize);
        Send(RaceMessage.LoadRaceRpc);
        loadBegan = Time.UnscaledNow;
        GiveMoreTime();
        LoadRace(TrackId, GameModeId);
        StopRoutine(readyTimeoutRoutine);
        readyTimeoutRoutine = StartRoutine(ReadyTimeout());
        return true;
    }

    /// <summary>Tells the host, once the clocks agree, that this device can start.</summary>
    public void ReportLocalContentReady()
    {
        if (!IsSpawned || !IsGettingReady) return;
        StopRoutine(readyRoutine);
        readyRoutine = StartRoutine(ReportReadyWhenSynced());
    }

    /// <summary>Not both have their road yet. A host who has minimised the game does not tell who is there.</summary>
    public bool IsGettingReady => Phase is MultiplayerPhase.LoadingRace or MultiplayerPhase.WaitingForPlayers;

    void LoadRace(string trackId, string gameModeId)
    {
        if (ContentRegistry.GetTrackById(trackId) is not { } track)
        {
            Log.Error($"[Multiplayer] Unknown synchronized track id '{trackId}'.");
            return;
        }
        ResetLocalRace();
        StartFailed = false;
        foreach (MultiplayerPlayerState slot in players)
        {
            if (slot.ClientId != LocalClientId) OpponentName = slot.DisplayName;
        }
        OnlineRaceRecord.Begin(OpponentName);
        loadRoutine = StartRoutine(EnterRace(track, Ids.SameIgnoringCase(gameModeId, DriftMode) ? GameMode.Drift : GameMode.Timed));
        loadNewsRoutine = StartRoutine(AskForTimeWhileLoading());
    }

    IEnumerator EnterRace(TrackDefinition track, GameMode mode)
    {
        // Whoever comes back to a minimised game hears everything at once, and this start may have been called off long ago.
        yield return null;
        if (IsLeaving) yield break;
        // The host does not know what a guest is reading just now. A new level is celebrated again later.
        PopupService.Instance?.CloseAll();
        LevelUpPopup.HideAll();
        // Whatever each player last set up for themselves, both race the same course.
        StoryRaceContext.Clear();
        VersusContext.Clear();
        RecordsRaceContext.Clear();
        (SelectionState.SelectedTrack, SelectionState.SelectedGameMode) = (track, mode);
        SelectionState.SelectedStage = track.DefaultStage;
        if (MenuNavigator.Instance is not { } navigator) Game?.SpawnAndBeginRace();
        // A wipe may still lead out of the last race, and would end this one too.
        else while (!navigator.EnterMultiplayerRace(RunTicket.ToOrigin(RunKind.Online))) yield return null;
    }

    void OnContentSpawned()
    {
        if (!OnlineRaceRecord.IsActive) return;
        localCar = Game.PlayerCar;
        RaceTrack? track = Game.Track;
        if (track != null) localCar?.TeleportToDistance(track.RaceStartDistance, 0f, Side);
        SpawnRemoteCar(track);
        NotifyTeleport();
        ReportLocalContentReady();
    }

    void SpawnRemoteCar(RaceTrack? track)
    {
        DestroyRemoteCar();
        int index = players.FindIndex(slot => slot.ClientId != LocalClientId);
        if (index < 0) return;
        remoteClientId = players[index].ClientId;
        looks.TryGetValue(remoteClientId, out MultiplayerCarCustomization? look);
        // A later version's car is seen as the player's own, as with ghosts, and not as nothing at all.
        string car = (ContentRegistry.GetCarById(players[index].CarId) ?? SelectionState.SelectedCar)?.Id ?? "";
        remoteProxy = RemoteVehicleProxy.Spawn(car, localCar.OrNull()?.Node.Parent, track, look);
    }

    IEnumerator ReportReadyWhenSynced()
    {
        float deadline = Time.UnscaledNow + sceneReadyTimeout;
        while (!Clock.IsSynced && Time.UnscaledNow < deadline) yield return null;
        if (!Clock.IsSynced) yield break;
        // Nobody should find his car already racing behind the cover.
        while (Game is { HeldForReveal: true }) yield return null;
        if (!IsGettingReady) yield break;
        if (IsHost)
        {
            TakeReady(LocalClientId);
            yield break;
        }
        Start(RaceMessage.RaceReadyRpc);
        Send(RaceMessage.RaceReadyRpc);
    }

    void TakeReady(ulong sender)
    {
        if (!IsGettingReady || SlotOf(sender) is not (>= 0 and var index)) return;
        SetSlot(index, players[index] with { RaceReady = true });
        if (!players.TrueForAll(slot => slot.RaceReady))
        {
            SetPhase(MultiplayerPhase.WaitingForPlayers);
            return;
        }
        SetTimes(Clock.Now + countdownLeadTime, 0);
        SetPhase(MultiplayerPhase.Countdown);
    }

    IEnumerator AskForTimeWhileLoading()
    {
        while (IsGettingReady && (localCar == null || Game is { HeldForReveal: true }))
        {
            if (IsHost) GiveMoreTime();
            else
            {
                Start(RaceMessage.RaceLoading);
                Send(RaceMessage.RaceLoading);
            }
            yield return Wait.RealSeconds(LoadNewsInterval);
        }
    }

    void GiveMoreTime() => readyDeadline = MathF.Min(Time.UnscaledNow + sceneReadyTimeout, loadBegan + LongestLoad);

    IEnumerator ReadyTimeout()
    {
        while (Time.UnscaledNow < readyDeadline && IsGettingReady) yield return null;
        if (!IsGettingReady) yield break;
        Log.Warning("[Multiplayer] Race initialization timed out.");
        AbortToLobby();
    }

    void CountDown(double now)
    {
        int remaining = (int)Math.Clamp(Math.Ceiling(StartTimestamp - now), 0, int.MaxValue);
        if (remaining != shownCountdown)
        {
            shownCountdown = remaining;
            Game?.PresentExternalCountdown(remaining);
        }
        if (now >= StartTimestamp) Release(now);
    }

    void Release(double now)
    {
        (released, releasedAt) = (true, now);
        OnlineRaceRecord.MarkReleased();
        BeginRace();
        if (IsHost && Phase == MultiplayerPhase.Countdown) SetPhase(MultiplayerPhase.Racing);
    }

    /// <summary>The first of the phase and the clock lets the car go.</summary>
    static void BeginRace()
    {
        if (Game is { CurrentState: not Race.GameState.Racing, PlayerCar: not null }) Game.BeginExternallyScheduledRace();
    }
}
