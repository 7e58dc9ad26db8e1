using Vantor.Online;

namespace Vantor.Multiplayer;

// The values that the host writes and both devices read. They travel whole, so that no guest ever sees half a change.
public sealed partial class MultiplayerRaceController
{
    const int MostSlots = 2, TrackIdSize = 64, ModeIdSize = 32;

    readonly List<MultiplayerPlayerState> players = [];
    bool valuesChanged;

    public MultiplayerPhase Phase { get; private set; }
    public string TrackId { get; private set; } = "";

    /// <summary>"SPRINT" or "DRIFT".</summary>
    public string GameModeId { get; private set; } = "";

    /// <summary>When the cars are released, on the race clock; 0 when unset.</summary>
    public double StartTimestamp { get; private set; }

    /// <summary>When whoever has not finished is given up; 0 when unset.</summary>
    public double FinishDeadline { get; private set; }

    public IReadOnlyList<MultiplayerPlayerState> Players => players;

    /// <summary>Whether a message brings the values with which a guest's race object begins.</summary>
    internal static bool IsSpawning(ReadOnlySpan<byte> message) => message[0] == (byte)RaceMessage.Values;

    int SlotOf(ulong client) => players.FindIndex(slot => slot.ClientId == client);

    void SetSlot(int index, MultiplayerPlayerState slot)
    {
        if (players[index] == slot) return;
        players[index] = slot;
        OnSlotsChanged();
    }

    void OnSlotsChanged()
    {
        valuesChanged = true;
        SyncRecord();
        LobbyChanged.Raise();
    }

    void SetPhase(MultiplayerPhase next)
    {
        if (Phase == next) return;
        Phase = next;
        PublishValues();
        OnPhaseChanged(next);
    }

    void SetTimes(double start, double deadline)
    {
        valuesChanged |= (start, deadline) != (StartTimestamp, FinishDeadline);
        (StartTimestamp, FinishDeadline) = (start, deadline);
    }

    void PublishIfChanged()
    {
        if (valuesChanged && IsHost) PublishValues();
    }

    void PublishValues()
    {
        valuesChanged = false;
        writer.Start((byte)RaceMessage.Values).Byte((byte)Phase).Fixed(TrackId, TrackIdSize).Fixed(GameModeId, ModeIdSize)
            .Double(StartTimestamp).Double(FinishDeadline).Byte((byte)players.Count);
        players.ForEach(slot => slot.Write(writer));
        network.Send(writer.Written, reliable: true);
    }

    void ReadValues(ref MessageReader message)
    {
        var phase = (MultiplayerPhase)message.Byte();
        (string track, string mode) = (message.Fixed(TrackIdSize), message.Fixed(ModeIdSize));
        (double start, double deadline) = (message.Double(), message.Double());
        int count = message.Byte();
        if (count > MostSlots || phase is < MultiplayerPhase.Lobby or > MultiplayerPhase.ReturningToLobby) return;
        var slots = new MultiplayerPlayerState[count];
        for (int i = 0; i < count; i++) slots[i] = WithTrueName(MultiplayerPlayerState.Read(ref message));
        if (!message.IsWhole || !double.IsFinite(start + deadline)) return;

        MultiplayerPhase previous = Phase;
        Phase = phase;
        TrackId = track;
        GameModeId = mode;
        StartTimestamp = start;
        FinishDeadline = deadline;
        players.Clear();
        players.AddRange(slots);
        // The phase comes last, so that nobody sees the results before their times.
        SyncRecord();
        LobbyChanged.Raise();
        if (phase != previous) OnPhaseChanged(phase);
    }

    /// <summary>A player is whom the server says, not whom their device says.</summary>
    MultiplayerPlayerState WithTrueName(MultiplayerPlayerState slot)
    {
        if (network.TryGetPlayer(slot.ClientId, out MultiplayerManager.RemotePlayer player))
            (slot.PlayerId, slot.DisplayName) = (player.PlayerId, player.Handle);
        slot.DisplayName = PlainName(slot.DisplayName);
        if (!Enum.IsDefined(slot.Result)) slot.Result = MultiplayerRaceResult.Racing;
        if (slot.Finished && !CanBeDriven(slot.FinishTime)) (slot.Result, slot.FinishTime) = (MultiplayerRaceResult.DidNotFinish, 0);
        return slot;
    }
}
