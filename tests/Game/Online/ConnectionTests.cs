/*
 * Checks how the client deals with bad answers, a server that is down or closed, a replaced key,
 * certificates and a server process of its own. Line fakes answers and counts requests,
 * Server.Configure, Stop and Now change the test server itself, and GameLoop.Advance moves the
 * time on which probes depend. Several tests publish a result during the trouble and look for it
 * on the board afterwards, since no result may get lost. The last two tests use the server program
 * at ServerProgram.
 */
using System.Diagnostics;
using System.Net;
using Vantor.App;
using Vantor.Online;
using Vantor.Server;

namespace Vantor.Tests.Online;

public sealed class ConnectionTests : OnlineTest
{
    /// <summary>
    /// Points at the assembly these tests are built against, so the program and the server inside
    /// the tests are the same build.
    /// </summary>
    static string ServerProgram => typeof(ServerHost).Assembly.Location;

    [Fact]
    public void AnswersBecomeOutcomesAndNothingLeavesForAnotherHost()
    {
        GoOnline();
        NetResponse Send(string path) => Answer<NetResponse>(done => Client.StartRoutine(Client.Send(new() { Path = path }, done)));
        (int, NetOutcome)[] table =
        [
            (204, NetOutcome.Ok), (302, NetOutcome.Rejected), (400, NetOutcome.Rejected), (401, NetOutcome.Unauthorized),
            (403, NetOutcome.Unauthorized), (408, NetOutcome.ServerError), (429, NetOutcome.ServerError), (503, NetOutcome.ServerError),
        ];
        foreach ((int status, NetOutcome outcome) in table)
        {
            // Nine answers are laid ready so that a repeated request would meet the same status.
            // The count shows that only a 401 is tried a second time, and that a 302 is not
            // followed.
            Line.Answer($"/{status}", status, times: 9);
            Assert.Equal((outcome, status == 401 ? 2 : 1), (Send($"/{status}").Outcome, Line.Count($"/{status}")));
        }
        // Paths that would change the host when put behind the origin: a whole address, a digit
        // that turns a port 80 into 800, and an @ that makes the origin a mere user name. They
        // must be rejected before anything is sent.
        foreach (string elsewhere in new[] { "https://example.org/away", Server.Address.Origin + "0/away", "@example.org/away" })
            Assert.Equal(NetOutcome.Rejected, Send(elsewhere).Outcome);
        Assert.Equal(0, Line.Count("/away"));
    }

    [Fact]
    public void AServerThatIsDownIsProbedEverMoreRarelyWhileResultsWait()
    {
        GoOnline();
        Top();
        Server.Stop();
        PublishTime(90);
        RunUntil(() => OnlineStatus.State == OnlineState.Offline && !Client.IsSyncing);
        // Offline the board is there but without rows. That differs from a required update, where
        // it is null.
        Assert.Empty(Top().Rows);

        int Failures() => Warnings.Count(warning => warning.Contains("connectivity probe -> FAIL"));
        // Waits roughly double and stay at 60. In the first round one probe has failed: after 1.5
        // seconds there is still one request, and 0.6 seconds later, at 2.1, the second is due.
        // The server starts within the seventh wait, so that the next probe succeeds.
        foreach ((int index, int wait) in new[] { 2, 5, 10, 20, 40, 60, 60 }.Index())
        {
            RunUntil(() => Failures() == index + 1);
            GameLoop.Advance(wait - 0.5f);
            Assert.Equal(index + 1, Line.Count("health"));
            if (index == 6) Server.Start();
            GameLoop.Advance(0.6f);
        }
        RunUntil(() => OnlineStatus.IsOnline && !Client.IsSyncing);
        Assert.Equal(90_000, Top().Mine.time_ms);
    }

    [Fact]
    public void ResultsWaitOutMaintenanceAndABuildFloor()
    {
        GoOnline();
        Server.Configure(settings => settings.Maintenance = true);
        PublishTime(90);
        RunUntil(() => OnlineStatus.Maintenance && !Client.IsSyncing);

        Server.Configure(settings => settings.MinBuild = ClientBuild.Number + 1);
        // One second more than the longest wait between probes, so the client is sure to have
        // asked again. That maintenance ends although only MinBuild is set shows that Configure
        // starts from fresh settings.
        GameLoop.Advance(61);
        RunUntil(() => ClientUpdateGate.Current == ClientUpdateGate.Tier.Required && !OnlineStatus.Maintenance);
        Assert.Null(Top());

        // A newer build without a floor makes the update optional, so the result held back since
        // the maintenance may go out now. The pause with an hour on the server's clock makes the
        // client ask for the settings again.
        Server.Configure(settings => (settings.LatestBuild, settings.FeaturesOff) = (ClientBuild.Number + 1, ["friends", "Ranked"]));
        Application.SetPaused(true);
        Server.Now += TimeSpan.FromHours(1);
        Application.SetPaused(false);
        RunUntil(() => ClientUpdateGate.Current == ClientUpdateGate.Tier.Optional && !Client.IsSyncing);
        Assert.Equal((90_000, 4), (Top().Mine.time_ms, OnlineStatus.FeaturesOffMask));
    }

    [Fact]
    public void WhoseHostHasReplacedTheKeyIsOffline()
    {
        GoOnline();
        Server.Now += TimeSpan.FromDays(1);
        // Each path contains a slash, so this answers all requests. The day before it has aged the
        // login, which sends the client to the token endpoint, where it fails too.
        Line.Answer("/", 401, """{"code":"invalid_api_key","message":"invalid_api_key"}""", times: 99);
        Launch();
        RunUntil(() => Line.Count("/token") > 0 && OnlineStatus.State == OnlineState.Offline);
        // One more frame, as the state might flip back after it was first seen.
        GameLoop.Advance();
        Assert.Equal(OnlineState.Offline, OnlineStatus.State);
    }

    [Fact]
    public void RequestsDuringAPassCauseOneMoreCycleAndRestIsFree()
    {
        GoOnline();
        // Asked for once a cycle, so this counts cycles. Of the four requests the first starts a
        // pass and the other three share one more: two in all, not four.
        int cycles = Line.Count("get_my_badges");
        for (int i = 0; i < 4; i++) Client.RequestSync("test");
        Settle();
        Assert.Equal(cycles + 2, Line.Count("get_my_badges"));

        // The first three seconds let leftovers of the sync run out, since the next three may not
        // allocate a single byte.
        GameLoop.AdvanceFor(3);
        Assert.Equal(0, AllocatedBy(() => GameLoop.AdvanceFor(3)));
        // The pattern with var matches anything and only gives the task a name within the
        // expression.
        Assert.Equal("1", Client.FetchRemoteValues() is var values ? Finished(values)["ads_enabled"] : null);
    }

    [Fact]
    public void AServerWithoutTheSnapshotIsAskedPieceByPiece()
    {
        // After the 404 the client fetches the parts by their own calls. It may not ask for the
        // snapshot again, though further answers are ready.
        Line.Answer("client_bootstrap", 404, times: 9);
        GoOnline();
        Assert.Equal(
            (1, 1, false), (Line.Count("client_bootstrap"), Line.Count("get_my_drift_scores"), Client.CachedRankedStatus.qualified));
    }

    [Fact]
    public void OnlyThePinnedCertificateIsTrusted()
    {
        var certificate = ServerIdentity.Load(ServerIdentity.OwnCertificateFile(Scratch));
        using var host = new ServerHost(Server.Backend, "key", IPAddress.Loopback, 0, certificate);
        // A status of 0 means that no HTTP answer came at all, because the connection was refused
        // over the certificate. Port 0 above lets the system pick a free one.
        int Status(string pin)
        {
            using var link = ServerLink.To(new ServerAddress($"https://127.0.0.1:{host.Port}", "key", pin));
            return Finished(link.Send(new NetRequest { Method = "GET", Path = "/auth/v1/health" }, ["apikey", "key"])).Status;
        }
        Assert.Equal([200, 0, 0], new[] { ServerAddress.PinOf(certificate[0]), Digest.NewSecret(), "" }.Select(Status));
        Assert.Null(ServerAddress.Parse("http://example.org/#key=abc"));
        var address = new ServerAddress("https://example.org:7440", "abc", "0f");
        // What people paste: without the slash, in quotes of several kinds, with a full stop
        // behind, or in angle brackets with an invisible direction mark. All must give the same
        // address.
        string[] typed = [address.Text, "https://example.org:7440/#key=abc&pin=0f", $"'{address.Text}'", $"‘{address.Text}’", $"‚{address.Text}‘.", $"<{address.Text}>\u200e"];
        Assert.All(typed, text => Assert.Equal(address, ServerAddress.Parse(text)));
        Assert.Matches("^[a-z0-9:/.#=+]+$", address.Text);
    }

    [Fact]
    public void ThePrivateServerComesBackWhenKilledAndGoesWithTheGame()
    {
        var server = new PrivateServer(ServerProgram, Path.Combine(Scratch, "Server"));
        SupabaseBootstrap.Create(ServerLink.To(server));
        ClientUpdateGate.InstallNow();
        LocalPlayerProfile.TrySetDisplayName("Ann", out _);
        GameLoop.Advance();
        // The process is started on demand, so one frame after set-up there is none yet. After the
        // kill it is again a request that brings it back.
        Assert.Equal(0, server.ProcessId);
        Settle();

        Process.GetProcessById(server.ProcessId).Kill();
        RunUntil(() => server.ProcessId == 0);
        PublishTime(90, ghost: MeetingDriver.DownTheMiddle(ContentRegistry.GetTrackById(Loop), ContentRegistry.GetCarById(Car), 90));
        Settle();
        Assert.Equal(90_000, Top().Mine.time_ms);

        // Taken before Quit, while the id is known. The handle still works when the process has
        // ended.
        using var second = Process.GetProcessById(server.ProcessId);
        Quit();
        Assert.True(second.WaitForExit(TimeSpan.FromMinutes(1)));
    }

    [Fact]
    public void TwoGamesMeetOnOneServer() => Assert.Equal(0, new MeetCommand().Run(new Arguments("--program", ServerProgram)));

    /// <summary>
    /// Runs frames until the task is done. Reading Result earlier would block the very thread on
    /// which the game loop has to advance.
    /// </summary>
    static T Finished<T>(Task<T> task)
    {
        RunUntil(() => task.IsCompleted);
        return task.Result;
    }
}
