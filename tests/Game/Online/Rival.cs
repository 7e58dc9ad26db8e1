using System.Net;
using System.Text;
using Vantor.Multiplayer;
using Vantor.Online;

namespace Vantor.Tests.Online;

/// <summary>The other player of a session, speaking the wire by hand, so that a test can have them lie.</summary>
public sealed class Rival : IDisposable
{
    readonly Caller caller;
    readonly SeatLink link;
    readonly MessageWriter writer = new();

    public Rival(Caller caller, string code, string payload = "3:")
    {
        this.caller = caller;
        Seat = caller.Send("POST /rooms/join", new { code }).As<RoomSeat>();
        link = new SeatLink(Seat, new IPEndPoint(IPAddress.Loopback, Seat.port), Encoding.UTF8.GetBytes(payload));
        link.Received += (message, _) => Hear(message);
    }

    public RoomSeat Seat { get; }
    public MultiplayerPhase Phase { get; private set; }
    public double Start { get; private set; }
    public MultiplayerPlayerState[] Players { get; private set; } = [];
    public Dictionary<ulong, string> Looks { get; } = [];
    public int Snapshots { get; private set; }
    internal List<RaceMessage> Heard { get; } = [];
    public bool IsConnected => link.IsConnected;

    public void Poll() => link.Poll();

    internal void Send(RaceMessage kind, Action<MessageWriter> fill = null, bool reliable = true)
    {
        writer.Start((byte)kind);
        fill?.Invoke(writer);
        link.Send(writer.Written, reliable);
        link.Flush();
    }

    public void SendRaw(byte[] message) => link.Send(message, reliable: true);

    public void Introduce(string carId)
    {
        Send(RaceMessage.SubmitIdentity, message => message.Fixed("somebody else", 64).Fixed("<b>Liar", 32).Fixed(carId, 64));
        Send(RaceMessage.SubmitCustomization, message => message.Text($$"""{"CarId":"{{carId}}"}"""));
    }

    public void SendSnapshot(VehicleSnapshot latest) => Send(RaceMessage.SubmitSnapshot, message =>
    {
        latest.Write(message);
        latest.Write(message);
    }, reliable: false);

    public void Claim(double crossing, double raceTime, float progress = 1f) =>
        Send(RaceMessage.FinishClaim, message => message.Double(crossing).Double(raceTime).Float(progress));

    public void Leave() => caller.Send("POST /rooms/leave", new { Seat.room_id });

    public void Dispose() => link.Dispose();

    void Hear(ReadOnlySpan<byte> bytes)
    {
        if (RelayMessage.IsForRelay(bytes[0])) return;
        var message = new MessageReader(bytes);
        var kind = (RaceMessage)message.Byte();
        Heard.Add(kind);
        if (kind == RaceMessage.PublishHostSnapshot) Snapshots++;
        if (kind == RaceMessage.PublishCustomization) Looks[message.Packed()] = message.Text();
        if (kind != RaceMessage.Values) return;
        Phase = (MultiplayerPhase)message.Byte();
        message.Fixed(64);
        message.Fixed(32);
        (Start, _) = (message.Double(), message.Double());
        Players = new MultiplayerPlayerState[message.Byte()];
        for (int i = 0; i < Players.Length; i++) Players[i] = MultiplayerPlayerState.Read(ref message);
    }
}
