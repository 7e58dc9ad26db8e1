/*
 * Checks over real threads and sockets that one caller's load does not stop the others. Start puts
 * blocking calls on threads of their own, while Open and ReadAnswer speak raw HTTP for requests
 * left unfinished and connections left idle. Threads hand results back through captured variables,
 * which a test reads after Join. Open gathers its sockets in a list that Dispose closes.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Vantor.Tests;

/// <summary>What one caller can do to the others.</summary>
public sealed class CrowdTests : ServerTest
{
    static readonly TimeSpan Patience = TimeSpan.FromSeconds(20);

    readonly List<Socket> open = [];

    [Fact]
    public void WhoeverAsksForALotHoldsUpNobodyElse()
    {
        Caller eve = SignUp(), ann = SignUp();
        string[] longList = [.. Enumerable.Range(0, 5000).Select(i => $"{ann.Login}/{i}.bin")];
        using var release = new ManualResetEventSlim();
        using var held = new ManualResetEventSlim();
        Reply answer = null;
        Thread writer = Start(() => Server.Backend.Database.Write(_ =>
        {
            held.Set();
            release.Wait();
        }));
        // The others may start only once the write is under way, or the delete could finish before
        // anything stood in its way.
        held.Wait();
        Thread[] crowd = [.. Enumerable.Range(0, 60).Select(i => Start(() => eve.Ask("publish_badges", new { p_codes = new[] { i } })))];
        Thread asking = Start(() => answer = ann.Send("DELETE /storage/v1/object/ghosts", new { prefixes = longList }));
        bool answered = asking.Join(Patience);
        // This comes before the asserts, because a failed assert would otherwise leave the
        // writer's thread waiting and the crowd unjoined.
        release.Set();
        Array.ForEach([writer, asking, .. crowd], thread => thread.Join());
        Assert.True(answered, "Nothing was there to delete, and still it waited for others.");
        Assert.Null(answer.Error);
    }

    [Fact]
    public void UploadsThatStandStillLeaveRoomAndAreLetGo()
    {
        Caller eve = SignUp(), ann = SignUp();
        // Each request announces the largest body allowed but sends 12 bytes of it, so the server
        // is left waiting for the rest.
        Socket[] parked = [.. Enumerable.Range(0, 3).Select(i => Open(
            $"POST /storage/v1/object/ghosts/{eve.Login}/{i}.bin HTTP/1.1\r\nHost: x\r\napikey: {eve.Key}\r\n"
            + $"Authorization: Bearer {eve.Session.access_token}\r\nContent-Length: {Gateway.LargestUpload}\r\n\r\nhalf a ghost"))];
        ann.Upload([1]);
        string[] answers = Array.ConvertAll(parked, ReadAnswer);
        // Which of the three is refused is not fixed, hence the sorting: two run out of time and
        // one is turned away.
        Assert.Equal(["HTTP/1.1 408", "HTTP/1.1 408", "HTTP/1.1 429"], answers.Order());
    }

    [Fact]
    public void UploadsAtOnceAreAllStored()
    {
        Caller ann = SignUp();
        byte[] ghost = Caller.Ghost(Coupe, 60_000, 1000);
        string[] errors = new string[65];
        // Each thread writes to its own slot, so the array needs no lock.
        Thread[] uploads =
            [.. errors.Select((_, i) => Start(() => errors[i] = ann.Send($"POST /storage/v1/object/ghosts/{ann.Login}/{i}.bin", ghost).Error))];
        Array.ForEach(uploads, thread => thread.Join());
        Assert.All(errors, Assert.Null);
    }

    [Fact]
    public void CallsWithoutABodyNeedNoRoom()
    {
        Caller ann = SignUp();
        string ghost = ann.Upload(new byte[1000]);
        string[] errors = new string[100];
        Thread[] downloads = [.. errors.Select((_, i) => Start(() => errors[i] = ann.Download(ghost).Error))];
        Array.ForEach(downloads, thread => thread.Join());
        Assert.All(errors, Assert.Null);
    }

    [Fact]
    public void StrangersMakeWayForFriends()
    {
        string request = $"GET /auth/v1/health HTTP/1.1\r\nHost: x\r\napikey: {Server.Address.Key}\r\n\r\n";
        Socket friend = Open(request), stranger = Open("");
        Assert.Equal("HTTP/1.1 200", ReadAnswer(friend));
        for (int i = 0; i < 1100; i++) Open("");
        // The idle connection is dropped to make room, while the friend's older one still takes a
        // second request below.
        Assert.Equal("", ReadAnswer(stranger));
        friend.Send(Encoding.ASCII.GetBytes(request));
        Assert.Equal("HTTP/1.1 200", ReadAnswer(friend));
    }

    public override void Dispose()
    {
        open.ForEach(socket => socket.Dispose());
        base.Dispose();
    }

    static Thread Start(Action work)
    {
        // An exception here would end the whole test process, so the work stores its outcome and
        // the test's own thread does the asserting.
        var thread = new Thread(() => work());
        thread.Start();
        return thread;
    }

    Socket Open(string text)
    {
        var socket = new Socket(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
        socket.ReceiveTimeout = (int)Patience.TotalMilliseconds;
        // Listed before connecting, so that a socket whose connection fails is disposed too.
        open.Add(socket);
        socket.Connect(IPAddress.Loopback, new Uri(Server.Address.Origin).Port);
        socket.Send(Encoding.ASCII.GetBytes(text));
        return socket;
    }

    /// <summary>The answer's status; empty when the connection was ended without one.</summary>
    static string ReadAnswer(Socket socket)
    {
        byte[] answer = new byte[4096];
        try
        {
            int length = socket.Receive(answer);
            // Twelve characters reach just past the status code; a closed connection gives length
            // 0 and so an empty string. A receive timeout is not caught below and fails the test.
            return Encoding.ASCII.GetString(answer, 0, Math.Min(length, "HTTP/1.1 200".Length));
        }
        catch (SocketException reset) when (reset.SocketErrorCode == SocketError.ConnectionReset)
        {
            return "";
        }
    }
}
