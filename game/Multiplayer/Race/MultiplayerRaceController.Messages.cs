using Vantor.Online;

namespace Vantor.Multiplayer;

/// <summary>The first byte of each message.</summary>
enum RaceMessage : byte
{
    Values, ClockPing, ClockPong, RequestLobbyState, LoadRace, RaceReady, SubmitSnapshot, PublishHostSnapshot, FinishClaim, RequestRematch,
    ReturnToLobby, SubmitIdentity, SubmitCustomization, PublishCustomization, RaceLoading,
}

// What the two devices tell each other. A call that reaches its sender too runs there at once.
public sealed partial class MultiplayerRaceController
{
    readonly MessageWriter writer = new();

    /// <summary>Only these go to the host; all others come from it.</summary>
    static bool GoesToHost(RaceMessage kind) => kind is RaceMessage.ClockPing or RaceMessage.RequestLobbyState or RaceMessage.RaceReady
        or RaceMessage.SubmitSnapshot or RaceMessage.FinishClaim or RaceMessage.RequestRematch or RaceMessage.SubmitIdentity
        or RaceMessage.SubmitCustomization or RaceMessage.RaceLoading;

    /// <summary>These are soon followed by newer ones.</summary>
    static bool IsReliable(RaceMessage kind) => kind is not (RaceMessage.ClockPing or RaceMessage.ClockPong
        or RaceMessage.SubmitSnapshot or RaceMessage.PublishHostSnapshot);

    /// <summary>Drops what goes the wrong way, is too short or too long, or is of no known kind.</summary>
    internal void Receive(ulong sender, ReadOnlySpan<byte> bytes)
    {
        var message = new MessageReader(bytes);
        var kind = (RaceMessage)message.Byte();
        if (!IsSpawned || GoesToHost(kind) != IsHost) return;
        switch (kind)
        {
            case RaceMessage.Values:
                ReadValues(ref message);
                break;
            case RaceMessage.ClockPing:
                double sent = message.Double();
                if (message.IsWhole) (pongPending, pongSent, pongReceivedAt) = (true, sent, RaceClock.LocalNow);
                break;
            case RaceMessage.ClockPong:
                (double clientSent, double hostReceived, double hostSent) = (message.Double(), message.Double(), message.Double());
                if (message.IsWhole) Clock.AddSample(clientSent, hostReceived, hostSent);
                break;
            case RaceMessage.RequestLobbyState:
                (string carId, bool ready) = (message.Fixed(MultiplayerPlayerState.IdSize), message.Bool());
                if (message.IsWhole) TakeLobbyState(sender, carId, ready);
                break;
            case RaceMessage.LoadRace:
                (string track, string mode) = (message.Fixed(TrackIdSize), message.Fixed(ModeIdSize));
                if (message.IsWhole) LoadRace(track, mode);
                break;
            case RaceMessage.RaceReady when message.IsWhole:
                TakeReady(sender);
                break;
            case RaceMessage.RaceLoading when message.IsWhole:
                GiveMoreTime();
                break;
            case RaceMessage.SubmitSnapshot or RaceMessage.PublishHostSnapshot:
                (VehicleSnapshot latest, VehicleSnapshot previous) = (VehicleSnapshot.Read(ref message), VehicleSnapshot.Read(ref message));
                if (message.IsWhole) TakeSnapshots(latest, previous);
                break;
            case RaceMessage.FinishClaim:
                var claim = new FinishClaim(sender, message.Double(), message.Double(), Clock.Now);
                float progress01 = message.Float();
                if (message.IsWhole) TakeClaim(claim, progress01);
                break;
            case RaceMessage.RequestRematch when message.IsWhole:
                TakeRematch(sender);
                break;
            case RaceMessage.ReturnToLobby when message.IsWhole:
                LeaveRace();
                break;
            case RaceMessage.SubmitIdentity:
                message.Fixed(MultiplayerPlayerState.IdSize);
                message.Fixed(MultiplayerPlayerState.NameSize);
                string car = message.Fixed(MultiplayerPlayerState.IdSize);
                if (message.IsWhole) TakeIdentity(sender, car);
                break;
            case RaceMessage.SubmitCustomization:
                string submitted = message.Text();
                if (message.IsWhole) TakeLook(sender, submitted);
                break;
            case RaceMessage.PublishCustomization:
                (ulong owner, string look) = (message.Packed(), message.Text());
                if (message.IsWhole) ShowLook(owner, look);
                break;
        }
    }

    MessageWriter Start(RaceMessage kind)
    {
        // Whoever acts on a call must know the values under which it was made.
        if (IsReliable(kind)) PublishIfChanged();
        return writer.Start((byte)kind);
    }

    void Send(RaceMessage kind) => network.Send(writer.Written, IsReliable(kind));
}
