using System.Net;
using System.Net.Sockets;

namespace Vantor.Online;

// Two-player rooms. Their seats hold secrets, which the log masks.
public sealed partial class SupabaseBootstrap
{
    /// <summary>Whether a room can be asked for: the player has a login, and the server is there.</summary>
    public bool IsSignedIn => OnlineStatus.IsOnline && SessionEstablished && OnlineOwnerId.Length > 0;

    public Task<NetResponse> AskRooms(string call, object arguments)
    {
        var answer = new TaskCompletionSource<NetResponse>();
        var request = new NetRequest
        {
            Channel = SupabaseLog.Friends, Label = $"rooms/{call}", Path = $"/rooms/{call}", Json = WireJson.Write(arguments),
        };
        StartRoutine(Send(request, answer.SetResult));
        return answer.Task;
    }

    /// <summary>Where the relay of this server listens.</summary>
    public async Task<IPEndPoint> FindRelay(int port)
    {
        string host = new Uri(link!.Address!.Origin).DnsSafeHost;
        IPAddress[] addresses = await Dns.GetHostAddressesAsync(host);
        IPAddress address = Array.Find(addresses, found => found.AddressFamily == AddressFamily.InterNetwork) ?? addresses[0];
        return new IPEndPoint(address, port);
    }
}
