/*
 * Carries calls between the two devices as messages made of a kind byte and that kind's fields. To
 * send, a caller passes the kind to Start, appends the fields to the writer it returns, then calls
 * Send with the same kind. Receive checks the direction of incoming bytes, reads the fields in the
 * order they were written and hands them to the matching method. One writer serves these messages
 * and PublishValues alike, so a message must be filled and sent before another is begun.
 */
using Vantor.Online;

namespace Vantor.Multiplayer;

/// <summary>The first byte of each message.</summary>
enum RaceMessage : byte
{
    /// <summary>
    /// The position in this list is the byte on the wire, with Values at 0. Both devices must hold
    /// the same order, and a kind put in the middle would shift those after it.
    /// </summary>
    Values, ClockPingRpc, ClockPongRpc, RequestLobbyStateRpc, LoadRaceRpc, RaceReadyRpc, SubmitSnapshotRpc, PublishHostSnapshotRpc,
    FinishClaimRpc, RequestRematchRpc, ReturnToLobbyRpc, SubmitIdentityRpc, SubmitCustomizationRpc, PublishCustomizationRpc, RaceLoading,
}

// What the two devices tell each other. A call that reaches its sender too runs there at once.
public sealed partial class MultiplayerRaceController
{
    readonly MessageWriter writer = new();

    /// <summary>Only these go to the host; all others come from it.</summary>
    static bool GoesToHost(RaceMessage kind) => kind is RaceMessage.ClockPingRpc or RaceMessage.RequestLobbyStateRpc or RaceMessage.RaceReadyRpc
        or RaceMessage.SubmitSnapshotRpc or RaceMessage.FinishClaimRpc or RaceMessage.RequestRematchRpc or RaceMessage.SubmitIdentityRpc
        or RaceMessage.SubmitCustomizationRpc or RaceMessage.RaceLoading;

    /// <summary>These are soon followed by newer ones.</summary>
    static bool IsReliable(RaceMessage kind) => kind is not (RaceMessage.ClockPingRpc or RaceMessage.ClockPongRpc
        or RaceMessage.SubmitSnapshotRpc or RaceMessage.PublishHostSnapshotRpc);

    /// <summary>Drops what goes the wrong way, is too short or too long, or is of no known kind.</summary>
    internal void Receive(ulong sender, ReadOnlySpan<byte> bytes)
    {
        var message = new MessageReader(bytes);
        var kind = (RaceMessage)message.Byte();
        // A host goes on with the kinds meant for it, a guest with the rest. An unknown byte
        // counts as not for the host, so a host drops it here, while on a guest it passes and
        // matches no case below.
        if (!IsSpawned || GoesToHost(kind) != IsHost) return;
        switch (kind)
        {
            case RaceMessage.Values:
                ReadValues(ref message);
                break;
            case RaceMessage.ClockPingRpc:
                double sent = message.Double();
                // The answer waits for SendClockPong in the late frame, so a second ping before
                // then replaces the first.
                if (message.IsWhole) (pongPending, pongSent, pongReceivedAt) = (true, sent, RaceClock.LocalNow);
                break;
            case RaceMessage.ClockPongRpc:
                (double clientSent, double hostReceived, double hostSent) = (message.Double(), message.Double(), message.Double());
                if (message.IsWhole) Clock.AddSample(clientSent, hostReceived, hostSent);
                break;
            case RaceMessage.RequestLobbyStateRpc:
                (string carId, bool ready) = (message.Fixed(MultiplayerPlayerState.IdSize), message.Bool());
                if (message.IsWhole) TakeLobbyState(sender, carId, ready);
                break;
            case RaceMessage.LoadRaceRpc:
                (string track, string mode) = (message.Fixed(TrackIdSize), message.Fixed(ModeIdSize));
                if (message.IsWhole) LoadRace(track, mode);
                break;
            case RaceMessage.RaceReadyRpc when message.IsWhole:
                TakeReady(sender);
                break;
            case RaceMessage.RaceLoading when message.IsWhole:
                GiveMoreTime();
                break;
            case RaceMessage.SubmitSnapshotRpc or RaceMessage.PublishHostSnapshotRpc:
                (VehicleSnapshot latest, VehicleSnapshot previous) = (VehicleSnapshot.Read(ref message), VehicleSnapshot.Read(ref message));
                if (message.IsWhole) TakeSnapshots(latest, previous);
                break;
            case RaceMessage.FinishClaimRpc:
                // The last time is not from the message: it is this host's race clock as the claim
                // is read.
                var claim = new FinishClaim(sender, message.Double(), message.Double(), Clock.Now);
                float progress01 = message.Float();
                if (message.IsWhole) TakeClaim(claim, progress01);
                break;
            case RaceMessage.RequestRematchRpc when message.IsWhole:
                TakeRematch(sender);
                break;
            case RaceMessage.ReturnToLobbyRpc when message.IsWhole:
                LeaveRace();
                break;
            case RaceMessage.SubmitIdentityRpc:
                // Read and thrown away, since the reader must pass both fields to reach the car id
                // behind them.
                message.Fixed(MultiplayerPlayerState.IdSize);
                message.Fixed(MultiplayerPlayerState.NameSize);
                string car = message.Fixed(MultiplayerPlayerState.IdSize);
                if (message.IsWhole) TakeIdentity(sender, car);
                break;
            case RaceMessage.SubmitCustomizationRpc:
                string? submitted = message.Text();
                if (message.IsWhole) TakeLook(sender, submitted);
                break;
            case RaceMessage.PublishCustomizationRpc:
                (ulong owner, string? look) = (message.Packed(), message.Text());
                if (message.IsWhole) ShowLook(owner, look);
                break;
        }
    }

    MessageWriter Start(RaceMessage kind)
    {
        // Whoever acts on a call must know the values under which it was made.
        if (IsReliable(kind)) PublishIfChanged();
        // Begun after the values have gone out, because PublishValues fills the same writer and
        // would spoil a message already started.
        return writer.Start((byte)kind);
    }

    /// <summary>
    /// The kind given here merely picks the delivery. The byte in the message was set by Start, so
    /// the two must agree.
    /// </summary>
    void Send(RaceMessage kind) => network.Send(writer.Written, IsReliable(kind));
}
