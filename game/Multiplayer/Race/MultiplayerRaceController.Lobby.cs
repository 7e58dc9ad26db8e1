using Vantor.Online;

namespace Vantor.Multiplayer;

// Who is there, what they drive, what is raced; and the way back here after a race.
public sealed partial class MultiplayerRaceController
{
    const string NamelessDriver = "DRIVER", UsualMode = "SPRINT";

    readonly Dictionary<ulong, MultiplayerCarCustomization> looks = [];

    /// <summary>Both have a result, and nobody has gone, not even after he had finished.</summary>
    public bool CanRematch => IsSpawned && Phase == MultiplayerPhase.Results && players.Count == MostSlots
        && players.TrueForAll(slot => slot.Result != MultiplayerRaceResult.Left && IsHere(slot.ClientId));

    /// <summary>This player has asked for another race, and waits for the other.</summary>
    public bool AwaitsRematch => Phase == MultiplayerPhase.Results && SlotOf(LocalClientId) is >= 0 and var index && players[index].Ready;

    public void SetLocalReady(bool ready)
    {
        if (!IsSpawned || Phase != MultiplayerPhase.Lobby) return;
        SubmitLook();
        string carId = SelectionState.SelectedCar?.Id ?? "";
        if (IsHost)
        {
            TakeLobbyState(LocalClientId, carId, ready);
            return;
        }
        Start(RaceMessage.RequestLobbyStateRpc).Fixed(carId, MultiplayerPlayerState.IdSize).Bool(ready);
        Send(RaceMessage.RequestLobbyStateRpc);
    }

    /// <summary>The host's choice of what is raced.</summary>
    public void SetHostConfiguration(string trackId, string gameModeId)
    {
        if (!IsHost || Phase != MultiplayerPhase.Lobby) return;
        (string track, string mode) = (trackId ?? "", gameModeId ?? UsualMode);
        if ((track, mode) == (TrackId, GameModeId)) return;
        (TrackId, GameModeId, valuesChanged) = (track, mode, true);
        LobbyChanged.Raise();
    }

    /// <summary>The last race was called off because it did not load in time. Whoever tells the player clears it.</summary>
    public bool StartFailed { get; set; }

    /// <summary>The other player's car, once its look has come.</summary>
    public MultiplayerCarCustomization? OpponentLook => looks.FirstOrDefault(look => look.Key != LocalClientId && SlotOf(look.Key) >= 0).Value;

    public bool TryGetCustomization(ulong client, [NotNullWhen(true)] out MultiplayerCarCustomization? look) => looks.TryGetValue(client, out look);

    /// <summary>Asks for another race. Both are back in the lobby once both have asked.</summary>
    public void RequestRematch()
    {
        if (!IsSpawned || Phase != MultiplayerPhase.Results) return;
        if (IsHost)
        {
            TakeRematch(LocalClientId);
            return;
        }
        Start(RaceMessage.RequestRematchRpc);
        Send(RaceMessage.RequestRematchRpc);
    }

    public void ReturnToLobby()
    {
        if (IsHost && Phase == MultiplayerPhase.Results) AbortToLobby();
    }

    /// <summary>Whoever is on the way out, and only waits for the server, is led nowhere else by the other player.</summary>
    static bool IsLeaving => MultiplayerSessionService.Instance is { Lifecycle.Phase: MultiplayerPhase.Disconnecting };

    /// <summary>A name that keeps the rules of a driver's handle, or the one of a driver without a name. So none holds a tag.</summary>
    static string PlainName(string name) =>
        LocalPlayerProfile.ValidateDisplayName(DriverHandle.NameOf(name)).Length == 0
            ? DriverHandle.Format(DriverHandle.NameOf(name), DriverHandle.TagOf(name))
            : NamelessDriver;

    bool IsHere(ulong client) => client == LocalClientId || network.RemoteClientIds.Contains(client);

    void EnsureSlot(ulong client)
    {
        if (SlotOf(client) >= 0 || players.Count >= MostSlots) return;
        // Whoever joins while the host reads the results waits for the next race.
        bool ready = Phase == MultiplayerPhase.Results;
        players.Add(new MultiplayerPlayerState { ClientId = client, PlayerId = "", DisplayName = "", CarId = "", Ready = ready });
        OnSlotsChanged();
    }

    /// <summary>After the race, the place of whoever left it is free for the next, who may have come by the code during the race.</summary>
    void SeatTheNext()
    {
        players.RemoveAll(slot => slot.Result == MultiplayerRaceResult.Left || !IsHere(slot.ClientId));
        foreach (ulong client in network.RemoteClientIds) EnsureSlot(client);
    }

    void Introduce()
    {
        SubmitIdentity();
        SubmitLook();
    }

    void SubmitIdentity()
    {
        string carId = SelectionState.SelectedCar?.Id ?? "";
        if (IsHost)
        {
            TakeIdentity(LocalClientId, carId);
            return;
        }
        Start(RaceMessage.SubmitIdentityRpc).Fixed(SupabaseBootstrap.Instance.OnlineOwnerId, MultiplayerPlayerState.IdSize)
            .Fixed(LocalPlayerProfile.Handle, MultiplayerPlayerState.NameSize).Fixed(carId, MultiplayerPlayerState.IdSize);
        Send(RaceMessage.SubmitIdentityRpc);
    }

    void TakeIdentity(ulong sender, string carId)
    {
        MultiplayerManager.RemotePlayer player = sender == LocalClientId
            ? new(SupabaseBootstrap.Instance.OnlineOwnerId, LocalPlayerProfile.Handle)
            : network.TryGetPlayer(sender, out MultiplayerManager.RemotePlayer known) ? known : default;
        EnsureSlot(sender);
        int index = SlotOf(sender);
        // A player who came back takes over the place that they had.
        if (index < 0 && !string.IsNullOrEmpty(player.PlayerId))
            index = players.FindIndex(slot => slot.PlayerId == player.PlayerId && !IsHere(slot.ClientId));
        if (index < 0) return;
        SetSlot(index, players[index] with
        {
            ClientId = sender,
            PlayerId = player.PlayerId ?? "",
            DisplayName = PlainName(player.Handle),
            CarId = carId,
        });
    }

    void TakeLobbyState(ulong sender, string carId, bool ready)
    {
        if (Phase == MultiplayerPhase.Lobby && SlotOf(sender) is >= 0 and var index)
            SetSlot(index, players[index] with { CarId = carId, Ready = ready });
    }

    void SubmitLook()
    {
        if (!IsSpawned || SelectionState.SelectedCar is not { } car) return;
        string json = MultiplayerCarCustomization.Capture(car).Serialize();
        if (IsHost)
        {
            TakeLook(LocalClientId, json);
            return;
        }
        Start(RaceMessage.SubmitCustomizationRpc).Text(json);
        Send(RaceMessage.SubmitCustomizationRpc);
    }

    void TakeLook(ulong sender, string? json)
    {
        if (!MultiplayerCarCustomization.TryDeserialize(json, out MultiplayerCarCustomization? look)) return;
        if (SlotOf(sender) < 0 || ContentRegistry.GetCarById(look.CarId) == null) return;
        looks[sender] = look;
        PublishLooks();
    }

    /// <summary>All of them, so that whoever came late has them too.</summary>
    void PublishLooks()
    {
        foreach (var (client, look) in looks.ToArray())
        {
            string json = look.Serialize();
            Start(RaceMessage.PublishCustomizationRpc).Packed(client).Text(json);
            Send(RaceMessage.PublishCustomizationRpc);
            ShowLook(client, json);
        }
    }

    void ShowLook(ulong client, string? json)
    {
        if (SlotOf(client) < 0 || !MultiplayerCarCustomization.TryDeserialize(json, out var look)) return;
        foreach (ulong gone in looks.Keys.Where(known => SlotOf(known) < 0).ToArray()) looks.Remove(gone);
        looks[client] = look;
        if (client == remoteClientId) RemoteProxy?.ApplyCustomization(look);
        LobbyChanged.Raise();
    }

    void OnClientConnected(ulong client)
    {
        if (!IsHost)
        {
            // This device came back, as a client whom the host has yet to know.
            Introduce();
            return;
        }
        if (Phase == MultiplayerPhase.Results) SeatTheNext();
        EnsureSlot(client);
        PublishValues();
        if (looks.Count > 0) PublishLooks();
        // The host may have asked for another race before its rival left.
        if (Phase == MultiplayerPhase.Results) RaceAgainIfAllAsk();
    }

    void OnClientDisconnected(ulong client)
    {
        if (!IsHost) return;
        looks.Remove(client);
        int index = SlotOf(client);
        if (index < 0) return;
        if (Phase == MultiplayerPhase.Racing)
        {
            if (players[index].Result == MultiplayerRaceResult.Racing)
                SetSlot(index, players[index] with { Result = MultiplayerRaceResult.Left });
            if (client == remoteClientId) DestroyRemoteCar();
            EndRaceIfSettled();
            return;
        }
        players.RemoveAt(index);
        OnSlotsChanged();
        if (Phase is MultiplayerPhase.LoadingRace or MultiplayerPhase.WaitingForPlayers or MultiplayerPhase.Countdown) AbortToLobby();
    }

    void TakeRematch(ulong sender)
    {
        if (Phase != MultiplayerPhase.Results || SlotOf(sender) is not (>= 0 and var index)) return;
        SetSlot(index, players[index] with { Ready = true });
        RaceAgainIfAllAsk();
    }

    void RaceAgainIfAllAsk()
    {
        if (players.TrueForAll(slot => slot.Ready)) AbortToLobby();
    }

    void AbortToLobby()
    {
        players.RemoveAll(slot => slot.Result == MultiplayerRaceResult.Left);
        SetPhase(MultiplayerPhase.ReturningToLobby);
        ResetRaceState();
        Start(RaceMessage.ReturnToLobbyRpc);
        Send(RaceMessage.ReturnToLobbyRpc);
        LeaveRace();
        SetPhase(MultiplayerPhase.Lobby);
    }

    void ResetRaceState()
    {
        SetTimes(0, 0);
        hasClientSnapshot = clientNearFinishSeen = false;
        pendingFinish = null;
        for (int i = 0; i < players.Count; i++)
        {
            players[i] = players[i] with { Ready = false, RaceReady = false, Result = MultiplayerRaceResult.Racing, FinishTime = 0 };
        }
        OnSlotsChanged();
    }

    void LeaveRace()
    {
        // Both are still here, yet no car was let go: somebody's road did not load in time.
        StartFailed |= !released && players.Count == MostSlots;
        ResetLocalRace();
        OnlineRaceRecord.Clear();
        if (!IsLeaving) Game?.ReturnToMenuFromMultiplayer();
    }
}
