using System.Diagnostics;
using System.Net;
using System.Net.Sockets;

namespace Vantor.Tools;

/// <summary>How a network spoils what it carries, each way.</summary>
/// <param name="Delay">In seconds.</param>
/// <param name="Jitter">How far a datagram's delay may be off, either way; so one may overtake another.</param>
/// <param name="Loss">The share that is lost.</param>
public readonly record struct NetworkFaults(float Delay, float Jitter, float Loss);

/// <summary>A bad network between one player and the relay. It uses this computer alone, and ends when it is disposed of.</summary>
public sealed class LossyLink : IDisposable
{
    readonly Socket inner = NewSocket(), outer = NewSocket();
    readonly PriorityQueue<(Socket Socket, EndPoint To, byte[] Datagram), long> underway = new();
    readonly NetworkFaults faults;
    readonly Random chance;
    readonly IPEndPoint relay;
    EndPoint player;

    public LossyLink(IPEndPoint relay, NetworkFaults faults, int seed)
    {
        (this.relay, this.faults, chance) = (relay, faults, new Random(seed));
        Listen(inner, up: true);
        Listen(outer, up: false);
        new Thread(Deliver) { IsBackground = true, Name = nameof(LossyLink) }.Start();
    }

    /// <summary>Where the player finds the relay.</summary>
    public IPEndPoint EndPoint => (IPEndPoint)inner.LocalEndPoint;

    /// <summary>Nothing passes any more.</summary>
    public volatile bool IsCut;

    /// <summary>Nothing passes for now.</summary>
    public volatile bool IsSilent;

    public long BytesUp, BytesDown;

    public void Dispose()
    {
        IsCut = true;
        inner.Dispose();
        outer.Dispose();
    }

    static Socket NewSocket()
    {
        var socket = new Socket(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp);
        socket.Bind(new IPEndPoint(IPAddress.Loopback, 0));
        return socket;
    }

    void Listen(Socket socket, bool up) => new Thread(() =>
    {
        byte[] buffer = new byte[65_536];
        EndPoint from = new IPEndPoint(IPAddress.Any, 0);
        try
        {
            while (true)
            {
                int length = socket.ReceiveFrom(buffer, ref from);
                if (up) player = from;
                Interlocked.Add(ref up ? ref BytesUp : ref BytesDown, length);
                Accept(up ? outer : inner, up ? relay : player, buffer.AsSpan(0, length).ToArray());
            }
        }
        catch (Exception exception) when (exception is SocketException or ObjectDisposedException)
        {
            // The link is over.
        }
    })
    { IsBackground = true, Name = nameof(LossyLink) }.Start();

    void Accept(Socket socket, EndPoint to, byte[] datagram)
    {
        lock (underway)
        {
            if (IsCut || IsSilent || chance.NextDouble() < faults.Loss) return;
            double delay = faults.Delay + faults.Jitter * (2 * chance.NextDouble() - 1);
            underway.Enqueue((socket, to, datagram), Stopwatch.GetTimestamp() + (long)(Math.Max(0, delay) * Stopwatch.Frequency));
        }
    }

    void Deliver()
    {
        try
        {
            for (; !IsCut; Thread.Sleep(1))
            {
                lock (underway)
                {
                    while (underway.TryPeek(out var next, out long due) && due <= Stopwatch.GetTimestamp())
                    {
                        underway.Dequeue();
                        next.Socket.SendTo(next.Datagram, next.To);
                    }
                }
            }
        }
        catch (Exception exception) when (exception is SocketException or ObjectDisposedException)
        {
            // The link is over.
        }
    }
}
