/*
 * Checks rooms from both sides: the requests that create, join, reconnect and leave, and the
 * sealed datagrams that the relay passes between host and guest. A request returns a RoomSeat,
 * whose ticket and key Connect uses to open a link. Player polls that link on the test's own
 * thread while it listens, and what arrives gathers in Heard. Two tests leave the running server
 * aside and drive SealedWay and RelayLayer directly.
 */
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Vantor.Tests;

public sealed class RoomTests : ServerTest
{
    /// <summary>
    /// The first byte counts as the kind of a message, so tests find this one by its leading 1.
    /// </summary>
    static readonly byte[] Hello = [1, 2, 3];

    readonly Caller ann, bob;
    readonly List<IDisposable> open = [];

    /// <summary>
    /// xUnit makes a new instance for each test, so Ann and Bob are new accounts on a new server
    /// every time.
    /// </summary>
    public RoomTests() => (ann, bob) = (SignUp("Ann"), SignUp("Bob"));

    [Fact]
    public void TwoPlayersMeetByCodeAndAThirdStaysOut()
    {
        RoomSeat host = NewRoom(ann);
        Assert.Equal("already_member", Join(ann, host.code).Error);
        Assert.Equal("room_not_found", Join(bob, "ZZZZZZ").Error);
        RoomSeat guest = Join(bob, host.code.ToLowerInvariant()).As<RoomSeat>();
        Assert.True(guest is { is_host: false, client_id: 1, players: 2 } && guest.properties["gameVersion"] == "v1");
        Assert.Equal("room_full", Join(SignUp(), host.code).Error);
        Assert.Equal(host.code, Assert.Single(bob.Send("POST /rooms/mine", new { }).As<JoinedRoom[]>()).code);

        // Bob goes on at another computer. The first gives up the seat that it had, or wakes and looks for it.
        bob.Send("POST /rooms/leave", new { host.room_id });
        RoomSeat second = Join(bob, host.code).As<RoomSeat>();
        // The old ticket must not free the seat that Bob has since taken from his second computer.
        bob.Send("POST /rooms/leave", new { host.room_id, guest.ticket });
        Assert.Equal("room_not_found", bob.Send("POST /rooms/reconnect", new { host.room_id, guest.ticket }).Error);
        Assert.Single(bob.Send("POST /rooms/mine", new { }).As<JoinedRoom[]>());

        // He leaves without having heard of his new seat.
        for (int i = 0; i < 2; i++) Assert.Null(bob.Send("POST /rooms/reconnect", new { host.room_id, second.ticket }).Error);
        // The reconnects above succeeded, but Bob still leaves with the ticket he had before them.
        // It has to free the seat, or the next player would find the room full.
        bob.Send("POST /rooms/leave", new { host.room_id, second.ticket });
        Assert.Null(Join(SignUp(), host.code).Error);
        // Opening another room closes Ann's first one.
        NewRoom(ann);
        Assert.Equal("room_not_found", Join(bob, host.code).Error);
        // After ten more wrong codes the answer for the closed room's code changes from
        // room_not_found to rate_limited.
        for (int i = 0; i < 10; i++) Join(bob, "ZZZZZZ");
        Assert.Equal("rate_limited", Join(bob, host.code).Error);
    }

    [Fact]
    public void OnlyWhomTheHostLetsInIsHeard()
    {
        RoomSeat room = NewRoom(ann);
        Player host = Connect(room), guest = Connect(Join(bob, room.code).As<RoomSeat>(), "3:somebody else");
        byte[] arrival = host.Await(RelayMessage.GuestArrived);
        var reader = new MessageReader(arrival.AsSpan(1));
        // Number, id and handle must be read in this order, after the kind byte. Id and handle are
        // those of Bob's account, whatever his payload claims; the payload only follows at the
        // end.
        Assert.Equal((1ul, bob.Id, bob.Handle), (reader.ULong(), reader.Fixed(RelayMessage.IdSize), reader.Fixed(RelayMessage.HandleSize)));
        Assert.EndsWith("3:somebody else", Encoding.UTF8.GetString(arrival));

        guest.Link.Send(Hello, reliable: true);
        // The guest tries to let itself in. The same message counts only when the host sends it,
        // as below.
        guest.Link.Send(new MessageWriter().Start(RelayMessage.Verdict).ULong(1).Bool(true).Written, reliable: true);
        // Absence can only be shown by waiting: the host is polled for 0.3 seconds, and the result
        // is ignored.
        host.Listen(0.3);
        Assert.DoesNotContain(host.Heard, message => message[0] == Hello[0]);

        host.Link.Send(new MessageWriter().Start(RelayMessage.Verdict).ULong(1).Bool(true).Written, reliable: true);
        guest.Await(RelayMessage.Welcome);
        // With 98,001 bytes this is more than one UDP datagram can hold, so it has to arrive whole
        // from several.
        byte[] look = [9, .. new byte[98_000]];
        guest.Link.Send(look, reliable: true);
        Assert.Equal(look, host.Await(9));
        host.Link.Send(Hello, reliable: false);
        Assert.Equal(Hello, guest.Await(Hello[0]));

        ann.Send("POST /rooms/leave", new { room.room_id });
        guest.Until(() => guest.WasSentAway);
    }

    [Fact]
    public void ASilentSeatIsKeptForAWhile()
    {
        RoomSeat room = NewRoom(ann), seat = Join(bob, room.code).As<RoomSeat>();
        Player host = Connect(room), guest = Connect(seat);
        host.Await(RelayMessage.GuestArrived);
        // Closes the link without leaving the room, so the host hears that the guest left while
        // the seat stays reserved.
        guest.Link.Dispose();
        host.Await(RelayMessage.GuestLeft);

        RoomSeat again = bob.Send("POST /rooms/reconnect", new { room.room_id }).As<RoomSeat>();
        // Reconnecting gives a new client number and a new key, which shuts out a link that still
        // uses the old seat.
        Assert.Equal((2ul, false), (again.client_id, again.key == seat.key));
        Player old = Connect(seat, patience: 0.5);
        Assert.False(old.Link.IsConnected);
        Server.Now += TimeSpan.FromSeconds(41);
        // Asks again until the seat is gone. Until polls Ann's link meanwhile, which stays
        // connected, and she keeps her seat.
        host.Until(() => bob.Send("POST /rooms/mine", new { }).As<JoinedRoom[]>().Length == 0);
        Assert.Single(ann.Send("POST /rooms/mine", new { }).As<JoinedRoom[]>());
    }

    [Fact]
    public void WhatWasAlteredRepeatedOrMadeUpDoesNotOpen()
    {
        byte[] key = new byte[32];
        // Both ends share number and key and differ only in direction.
        SealedWay relay = new(7, key, atRelay: true), seat = new(7, key, atRelay: false);
        byte[][] sealedOnes = [.. Enumerable.Range(0, 100).Select(i => Seal(seat, (byte)i))];
        // Opens a copy, so that the same sealed datagram can be tried again. The result is the
        // length of the content, 3 here, or 0 for a refusal.
        int Open(SealedWay way, byte[] datagram) => way.Open([.. datagram]);

        // An end doesn't open what was sealed in its own direction.
        Assert.Equal(0, Open(seat, sealedOnes[0]));
        Assert.Equal(3, Open(relay, sealedOnes[1]));
        Assert.Equal(3, Open(relay, sealedOnes[0]));
        Assert.All(sealedOnes[..2], datagram => Assert.Equal(0, Open(relay, datagram)));
        Assert.Equal(3, Open(relay, sealedOnes[99]));
        // Datagrams may come out of order, but only within a window: after 99, number 30 is 69
        // behind and refused, while 40 is 59 behind and still opens.
        Assert.Equal(0, Open(relay, sealedOnes[30]));
        Assert.Equal(3, Open(relay, sealedOnes[40]));
        for (int i = 0; i < sealedOnes[50].Length; i++)
        {
            byte[] altered = [.. sealedOnes[50]];
            altered[i] ^= 4;
            Assert.Equal(0, Open(relay, altered));
        }
        // The altered copies must not have marked number 50 as seen, or the true one would now be
        // refused as a repeat.
        Assert.Equal(3, Open(relay, sealedOnes[50]));
        // Datagrams too short to hold a seal must be refused without an exception.
        for (int length = 0; length < 80; length++) Assert.Equal(0, Open(relay, new byte[length]));
    }

    [Fact]
    public void OfAPlayersAddressesOnlyTheLatestAreKept()
    {
        Seat seat = new Room("ABCDEF", []).Add("p", "Ann", isHost: true, now: 0);
        RoomSeat ticket = seat.ToWire(port: 1);
        // The ticket is the seat's number in hexadecimal, and the key is hexadecimal too.
        var player = new SealedWay(Convert.ToUInt64(ticket.ticket, 16), Convert.FromHexString(ticket.key), atRelay: false);
        var layer = new RelayLayer();
        layer.Open(seat);
        IPEndPoint[] addresses = [.. Enumerable.Range(1, 100).Select(port => new IPEndPoint(IPAddress.Loopback, port))];
        // Seals a new datagram for every address, since a repeated one wouldn't open and its
        // sender wouldn't be noted. The sender is copied to a local because a foreach variable
        // can't be passed by ref.
        foreach (IPEndPoint address in addresses)
        {
            (IPEndPoint sender, byte[] datagram) = (address, Seal(player, 1));
            int length = datagram.Length;
            layer.ProcessInboundPacket(ref sender, ref datagram, ref length);
        }
        // Of ports 1 to 100 only 97 to 100 still lead to the seat.
        Assert.Equal(addresses[^4..], addresses.Where(address => layer.SeatAt(address) == seat));
    }

    [Fact]
    public void AFloodOfJunkGetsNoAnswer()
    {
        RoomSeat room = NewRoom(ann);
        Player host = Connect(room);
        using var stranger = new UdpClient(new IPEndPoint(IPAddress.Loopback, 0));
        var relay = new IPEndPoint(IPAddress.Loopback, room.port);
        // A fixed seed sends the same junk in every run.
        var chance = new Random(1);
        for (int i = 0; i < 500; i++)
        {
            byte[] junk = new byte[chance.Next(200)];
            chance.NextBytes(junk);
            // Every second datagram, if long enough, begins with the host's real ticket, its bytes
            // reversed from the written hexadecimal order. Such junk names an existing seat and
            // has to fail at the seal.
            if (i % 2 == 0 && junk.Length > 8) Convert.FromHexString(room.ticket).Reverse().ToArray().CopyTo(junk, 0);
            stranger.Send(junk, relay);
        }
        host.Listen(0.2);
        Assert.Equal(0, stranger.Available);
        Assert.True(host.Link.IsConnected);
    }

    /// <summary>
    /// Links are closed before the server they talk to.
    /// </summary>
    public override void Dispose()
    {
        open.ForEach(link => link.Dispose());
        base.Dispose();
    }

    /// <summary>
    /// Sealing works in place, so the three bytes of content are followed by SealedWay.Overhead
    /// bytes of room, and the result fills the whole buffer.
    /// </summary>
    static byte[] Seal(SealedWay way, byte mark)
    {
        byte[] buffer = [mark, 1, 2, .. new byte[SealedWay.Overhead]];
        Assert.Equal(buffer.Length, way.Seal(buffer, 3));
        return buffer;
    }

    static Reply Join(Caller guest, string code) => guest.Send("POST /rooms/join", new { code });

    /// <summary>
    /// Returns the player even if no connection came about within the patience, so a test that
    /// expects a refusal can check IsConnected itself.
    /// </summary>
    Player Connect(RoomSeat seat, string payload = "3:", double patience = 10)
    {
        var player = new Player(new SeatLink(seat, new(IPAddress.Loopback, seat.port), Encoding.UTF8.GetBytes(payload)));
        open.Add(player.Link);
        player.Listen(patience, () => player.Link.IsConnected);
        return player;
    }

    sealed class Player
    {
        public Player(SeatLink link)
        {
            Link = link;
            // Copies the message, so that Heard owns its bytes after the handler returns.
            link.Received += (message, _) => Heard.Add(message.ToArray());
            link.Disconnected += sentAway => WasSentAway = sentAway;
        }

        public SeatLink Link { get; }
        public List<byte[]> Heard { get; } = [];
        public bool WasSentAway { get; private set; }

        /// <summary>
        /// Returns the first message of that kind and leaves it in Heard, so a second call for the
        /// same kind finds the same message again.
        /// </summary>
        public byte[] Await(byte kind)
        {
            Until(() => Heard.Exists(message => message[0] == kind));
            return Heard.Find(message => message[0] == kind);
        }

        public void Until(Func<bool> holds) => Assert.True(Listen(60, holds));

        /// <summary>
        /// Measures real time, not Server.Now. The condition is tested before the limit, so one
        /// that already holds returns true without polling. Without a condition it listens for the
        /// whole time and returns false.
        /// </summary>
        public bool Listen(double seconds, Func<bool> holds = null)
        {
            long start = Stopwatch.GetTimestamp();
            while (holds?.Invoke() != true)
            {
                if (Stopwatch.GetElapsedTime(start).TotalSeconds > seconds) return false;
                Link.Poll();
                Thread.Sleep(2);
            }
            return true;
        }
    }
}
