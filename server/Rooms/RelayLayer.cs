/*
 * Decides which datagrams reach the relay's transport, and whose they are. Open with a seat enters
 * its ticket; Open with a datagram checks the seal and the seat's allowance, then remembers the
 * sender's address. From then on SeatAt and WayTo find the seat by address alone. Both maps point
 * to the same Entry, whose lock guards its address list and allowance. Close starts a delay, after
 * which Sweep removes the entry from both maps.
 */
using System.Collections.Concurrent;
using System.Diagnostics;
using System.Net;

namespace Vantor.Server;

/// <summary>Knows the seats by their tickets, and by the addresses from which their datagrams came.</summary>
public sealed class RelayLayer : SealedLayer
{
    const int Burst = 400, PerSecond = 200;

    /// <summary>A player whose network changes under way has a new address each time.</summary>
    const int AddressesKept = 4;

    /// <summary>A seat's last words and their receipt still pass for a while.</summary>
    const long FarewellMs = 15_000;

    readonly ConcurrentDictionary<ulong, Entry> byTicket = [];
    readonly ConcurrentDictionary<IPEndPoint, Entry> byAddress = [];

    public void Open(Seat seat) => byTicket[seat.Way.Ticket] = new(seat);

    public void Close(Seat seat)
    {
        if (byTicket.TryGetValue(seat.Way.Ticket, out Entry? entry)) entry.ClosedAt = Environment.TickCount64;
    }

    public void Sweep()
    {
        long until = Environment.TickCount64 - FarewellMs;
        foreach (var (ticket, entry) in byTicket)
        {
            // An open seat has the largest possible ClosedAt and is passed over. One closed at
            // 100,000 goes once the clock is past 115,000.
            if (entry.ClosedAt >= until) continue;
            byTicket.TryRemove(ticket, out _);
            lock (entry) entry.Addresses.ForEach(address => Forget(address, entry));
        }
    }

    public Seat? SeatAt(IPEndPoint address) => byAddress.GetValueOrDefault(Plain(address))?.Seat;

    protected override SealedWay? WayFrom(IPEndPoint sender, ulong ticket) => byTicket.GetValueOrDefault(ticket)?.Seat.Way;

    protected override SealedWay? WayTo(IPEndPoint receiver) => SeatAt(receiver)?.Way;

    protected override int Open(SealedWay way, IPEndPoint sender, Span<byte> datagram)
    {
        int length = way.Open(datagram);
        // The seal is checked first, so a datagram that fails it neither uses up the seat's
        // allowance nor claims an address. 0 drops the datagram.
        if (length == 0 || !byTicket.TryGetValue(way.Ticket, out Entry? entry) || !entry.Admits()) return 0;
        IPEndPoint address = Plain(sender);
        // Most traffic from a known address ends here, without touching the list.
        if (!byAddress.TryGetValue(address, out Entry? known) || known != entry) Remember(address, entry);
        return length;
    }

    void Remember(IPEndPoint address, Entry entry)
    {
        lock (entry)
        {
            byAddress[address] = entry;
            entry.Addresses.Add(address);
            if (entry.Addresses.Count <= AddressesKept) return;
            // The list is in order of arrival, so the fifth address pushes out the first.
            Forget(entry.Addresses[0], entry);
            entry.Addresses.RemoveAt(0);
        }
    }

    /// <summary>
    /// Removes the address only while it still points to this entry; another seat may have taken it
    /// over.
    /// </summary>
    void Forget(IPEndPoint address, Entry entry) => byAddress.TryRemove(new(address, entry));

    // The transport's peers are addresses too, with state that must not be kept.
    static IPEndPoint Plain(IPEndPoint address) => address.GetType() == typeof(IPEndPoint) ? address : new(address.Address, address.Port);

    sealed class Entry(Seat seat)
    {
        double left = Burst;
        long lastAt = Stopwatch.GetTimestamp();

        public Seat Seat => seat;
        public List<IPEndPoint> Addresses { get; } = [];
        public long ClosedAt { get; set; } = long.MaxValue;

        public bool Admits()
        {
            lock (this)
            {
                // The allowance refills by 200 a second up to 400: once used up, half a second
                // brings back 100, and ten seconds no more than 400.
                left = Math.Min(Burst, left + Stopwatch.GetElapsedTime(lastAt).TotalSeconds * PerSecond);
                lastAt = Stopwatch.GetTimestamp();
                if (left < 1) return false;
                left--;
                return true;
            }
        }
    }
}
