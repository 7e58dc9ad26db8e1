/*
 * Plays the other side of a multiplayer session over a real link on loopback, writing and reading
 * each message by hand. Join takes a seat in somebody's room and Host opens one; a hosting rival
 * admits the guest whom the relay announces and sends them to the lobby. Poll has to be called
 * again and again for messages to reach Hear, which keeps what was received in the public
 * properties for tests to check. What is sent is not checked against what was heard, so the two
 * may disagree.
 */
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
    /// <summary>
    /// Shared by the sending methods. Start begins a new message in it, so one message must be
    /// handed to the link before the next is started.
    /// </summary>
    readonly MessageWriter writer = new();

    Rival(Caller caller, RoomSeat seat, string payload)
    {
        (this.caller, Seat) = (caller, seat);
        link = new SeatLink(Seat, new IPEndPoint(IPAddress.Loopback, Seat.port), Encoding.UTF8.GetBytes(payload));
        link.Received += (message, _) => Hear(message);
    }

    /// <summary>
    /// The payload can be chosen, so a test can greet the host with something other than what Host
    /// and ComeBack send.
    /// </summary>
    public static Rival Join(Caller caller, string code, string payload = "3:") =>
        new(caller, caller.Send("POST /rooms/join", new { code }).As<RoomSeat>(), payload);

    /// <summary>Lets every guest into a lobby on a course.</summary>
    public static Rival Host(Caller caller)
    {
        var properties = new Dictionary<string, string> { [MultiplayerSessionService.GameVersionProperty] = MultiplayerSessionService.GameVersion };
        return new Rival(caller, caller.Send("POST /rooms/create", new { properties }).As<RoomSeat>(), "3:");
    }

    /// <summary>As after a lost connection: the same player in the same room, with a new seat.</summary>
    public Rival ComeBack()
    {
        // The old link is closed before the new seat is asked for. The returned rival starts with
        // empty counters, and whoever polls must switch to it.
        Dispose();
        return new Rival(caller, caller.Send("POST /rooms/reconnect", new { Seat.room_id }).As<RoomSeat>(), "3:");
    }

    public RoomSeat Seat { get; }
    public MultiplayerPhase Phase { get; private set; }
    public double Start { get; private set; }
    public MultiplayerPlayerState[] Players { get; private set; } = [];
    /// <summary>
    /// By client id; a later message from the same client replaces the earlier text.
    /// </summary>
    public Dictionary<ulong, string> Looks { get; } = [];
    public int Snapshots { get; private set; }
    public VehicleSnapshot Latest { get; private set; }

    /// <summary>Grows when the host's car is put somewhere.</summary>
    public int Teleports { get; private set; }

    /// <summary>
    /// Kinds of race messages in order of arrival, repeats included. Relay messages are not listed,
    /// as Hear returns before reaching this.
    /// </summary>
    internal List<RaceMessage> Heard { get; } = [];

    /// <summary>The guest whom a hosting rival has let in.</summary>
    public ulong Guest { get; private set; }
    public bool IsConnected => link.IsConnected;

    public void Poll() => link.Poll();

    /// <summary>
    /// Writes the kind as the first byte and lets fill add the fields, in the order the receiver
    /// reads them. The flush sends at once instead of leaving it to a later poll.
    /// </summary>
    internal void Send(RaceMessage kind, Action<MessageWriter> fill = null, bool reliable = true)
    {
        writer.Start((byte)kind);
        fill?.Invoke(writer);
        link.Send(writer.Written, reliable);
        link.Flush();
    }

    /// <summary>
    /// Adds no kind byte and does not flush, so a test can send bytes that form no proper message.
    /// </summary>
    public void SendRaw(byte[] message) => link.Send(message, reliable: true);

    public void Introduce(string carId)
    {
        // A false identity and a name with markup in it, to see what the host makes of them. The
        // numbers are field widths, which reader and writer must agree on.
        Send(RaceMessage.SubmitIdentityRpc, message => message.Fixed("somebody else", 64).Fixed("<b>Liar", 32).Fixed(carId, 64));
        Send(RaceMessage.SubmitCustomizationRpc, message => message.Text($$"""{"CarId":"{{carId}}"}"""));
    }

    /// <summary>
    /// A snapshot message carries the latest and the one before it. Here both are the same, so no
    /// movement lies between them.
    /// </summary>
    public void SendSnapshot(VehicleSnapshot latest) => Send(RaceMessage.SubmitSnapshotRpc, message =>
    {
        latest.Write(message);
        latest.Write(message);
    }, reliable: false);

    /// <summary>
    /// The values go out as given, so a test can claim a crossing that never took place.
    /// </summary>
    public void Claim(double crossing, double raceTime, float progress = 1f) =>
        Send(RaceMessage.FinishClaimRpc, message => message.Double(crossing).Double(raceTime).Float(progress));

    /// <summary>
    /// Tells the server and leaves the link open. Disposing does the reverse: it closes the link
    /// without giving up the seat.
    /// </summary>
    public void Leave() => caller.Send("POST /rooms/leave", new { Seat.room_id });

    public void Dispose() => link.Dispose();

    void Admit(ulong guest)
    {
        // Set before Lead, which writes it into the second slot. The verdict goes out first, so
        // the guest is let in before being told of the lobby.
        Guest = guest;
        link.Send(writer.Start(RelayMessage.Verdict).ULong(guest).Bool(true).Written, reliable: true);
        Lead(MultiplayerPhase.Lobby);
    }

    /// <summary>As the host, tells the guest where the race stands. A time of 0 is none yet.</summary>
    public void Lead(MultiplayerPhase phase, double start = 0, double deadline = 0, double own = 0, double guests = 0)
    {
        static MultiplayerRaceResult ResultOf(double time) => time > 0 ? MultiplayerRaceResult.Finished : MultiplayerRaceResult.Racing;
        // The host comes first and the guest second. A time of 50 for own marks the host Finished,
        // while 0 leaves a player Racing.
        MultiplayerPlayerState[] slots =
        [
            new() { DisplayName = caller.Handle, CarId = "Gazelle", Result = ResultOf(own), FinishTime = own },
            new() { ClientId = Guest, CarId = "Citizen", Result = ResultOf(guests), FinishTime = guests },
        ];
        Send(RaceMessage.Values, message =>
        {
            message.Byte((byte)phase).Fixed("Vuzezad", 64).Fixed("DRIFT", 32).Double(start).Double(deadline).Byte((byte)slots.Length);
            foreach (MultiplayerPlayerState slot in slots) slot.Write(message);
        });
    }

    /// <summary>As the host, sends both to the road.</summary>
    public void StartRace()
    {
        // The phase is sent ahead of the load message, so the guest already knows that a race is
        // loading.
        Lead(MultiplayerPhase.LoadingRace);
        Send(RaceMessage.LoadRaceRpc, message => message.Fixed("Vuzezad", 64).Fixed("SPRINT", 32));
    }

    /// <summary>
    /// Fields have to be read in the order they were written, since nothing in a message names
    /// them. The first byte tells a relay message from a race message.
    /// </summary>
    void Hear(ReadOnlySpan<byte> bytes)
    {
        var message = new MessageReader(bytes);
        if (RelayMessage.IsForRelay(bytes[0]))
        {
            if (message.Byte() == RelayMessage.GuestArrived) Admit(message.ULong());
            return;
        }
        var kind = (RaceMessage)message.Byte();
        Heard.Add(kind);
        if (kind == RaceMessage.PublishHostSnapshotRpc)
        {
            Snapshots++;
            // The single bar reads the second snapshot even when the first is a teleport. A
            // message adds one to the count at most, even if both are teleports.
            Latest = VehicleSnapshot.Read(ref message);
            // The second is the one before, in case its own message was lost.
            if (Latest.IsTeleport | VehicleSnapshot.Read(ref message).IsTeleport) Teleports++;
        }
        if (kind == RaceMessage.ClockPingRpc)
        {
            (double sent, double now) = (message.Double(), RaceClock.LocalNow);
            // Echoes the sender's time and gives the local time twice, as received and as
            // answered, because no time is taken in between.
            Send(RaceMessage.ClockPongRpc, answer => answer.Double(sent).Double(now).Double(now), reliable: false);
        }
        // C# evaluates the index before the right-hand side, so the id is read ahead of the text,
        // as the message has them.
        if (kind == RaceMessage.PublishCustomizationRpc) Looks[message.Packed()] = message.Text();
        if (kind != RaceMessage.Values) return;
        Phase = (MultiplayerPhase)message.Byte();
        // The two texts are not kept but must be read past, or the start time would be taken from
        // the wrong bytes. The deadline after it is dropped too.
        message.Fixed(64);
        message.Fixed(32);
        (Start, _) = (message.Double(), message.Double());
        Players = new MultiplayerPlayerState[message.Byte()];
        for (int i = 0; i < Players.Length; i++) Players[i] = MultiplayerPlayerState.Read(ref message);
    }
}
