using System.Net;
using System.Net.Sockets;
using Microsoft.AspNetCore.Connections;

namespace Vantor.Server;

/// <summary>
/// Keeps the door free for friends. Where connections pile up, the one goes that has waited longest without showing a key.
/// </summary>
/// <param name="isProxy">Whether everybody comes from that address.</param>
public sealed class Doorman(Func<IPAddress, bool> isProxy)
{
    const int MostStrangers = 1024, MostFromOneHousehold = 256;

    readonly List<Guest> guests = [];

    public static IPAddress Plain(IPAddress address) => address.IsIPv4MappedToIPv6 ? address.MapToIPv4() : address;

    /// <summary>One household has a whole /64.</summary>
    public static string HouseholdOf(IPAddress address) => address.AddressFamily == AddressFamily.InterNetworkV6
        ? Convert.ToHexString(address.GetAddressBytes(), 0, 8)
        : address.ToString();

    public async Task Receive(ConnectionContext connection, ConnectionDelegate next)
    {
        IPAddress address = Plain(((IPEndPoint)connection.RemoteEndPoint!).Address);
        var guest = new Guest(connection, isProxy(address) ? connection.ConnectionId : HouseholdOf(address));
        connection.Features.Set(guest);
        Guest? leaving;
        lock (guests)
        {
            guests.Add(guest);
            leaving = OneTooMany(guest.Household);
            if (leaving != null) guests.Remove(leaving);
        }
        leaving?.Connection.Abort();
        try
        {
            if (leaving != guest) await next(connection);
        }
        finally
        {
            lock (guests) guests.Remove(guest);
        }
    }

    /// <summary>None while there is room.</summary>
    Guest? OneTooMany(string household)
    {
        if (guests.Count(guest => guest.Household == household) > MostFromOneHousehold)
            return guests.Find(guest => !guest.HasKey && guest.Household == household);
        return guests.Count(guest => !guest.HasKey) > MostStrangers ? guests.Find(guest => !guest.HasKey) : null;
    }

    /// <summary>A connection, which the gateway marks once a request on it has shown the key.</summary>
    public sealed record Guest(ConnectionContext Connection, string Household)
    {
        public bool HasKey { get; set; }
    }
}
