using Vantor.Online;
using Vantor.Race;
using Vantor.Replay;

namespace Vantor.Tests.Online;

/// <summary>The game's client and the real server on loopback, with the game's own catalogue and one hand-moved calendar.</summary>
public abstract class OnlineTest : SceneTest
{
    protected const string Key = "Vuzezad.s1", Loop = "Vuzezad", Car = "Citizen";

    protected TestServer Server { get; } = NewServer();
    protected FaultyLine Line { get; } = new();
    protected static SupabaseBootstrap Client => SupabaseBootstrap.Instance;

    public override void Dispose()
    {
        Server.Dispose();
        base.Dispose();
    }

    /// <summary>It knows no roads, so that runs can be written by hand.</summary>
    protected static TestServer NewServer()
    {
        var game = WireJson.Read<Catalogue>(File.ReadAllText(Path.Combine(Folders.Built, Catalogue.BuiltFile)));
        game.roads.Clear();
        return new TestServer(game);
    }

    /// <summary>Starts the client as a launch of the game does; a running one is quit first.</summary>
    protected void Launch(TestServer server = null)
    {
        if (Client != null) Quit();
        Connect(server ?? Server);
        ClientUpdateGate.InstallNow();
    }

    protected void Connect(TestServer server)
    {
        OnlineClock.Source = server;
        var link = ServerLink.To(server.Address);
        link.Interceptor = Line.NewHandler();
        SupabaseBootstrap.Create(link);
    }

    protected static void Quit()
    {
        SaveCoordinator.TransactDurable(SaveReason.Records, () => true);
        Preferences.Save();
        GameLoop.Reset();
    }

    protected void GoOnline(string name = "Ann")
    {
        Launch();
        Assert.True(LocalPlayerProfile.TrySetDisplayName(name, out _));
        Settle();
    }

    /// <summary>Until the client is online and has nothing under way. It skips the waits between tries to reconnect.</summary>
    protected static void Settle() => RunUntil(() =>
    {
        Client.RequestReconnect("test");
        return OnlineStatus.IsOnline && !Client.IsSyncing;
    });

    protected static void Sync()
    {
        Client.RequestSync("test");
        Settle();
    }

    /// <summary>Runs frames so short that none of the client's timers comes due meanwhile.</summary>
    protected static void RunUntil(Func<bool> holds)
    {
        for (var patience = new Patience(TimeSpan.FromMinutes(2)); !holds(); Thread.Sleep(1))
        {
            Assert.False(patience.IsOver, $"Waited in vain; the state is {OnlineStatus.State}.");
            GameLoop.Advance(0.00001f);
        }
    }

    protected static T Answer<T>(Action<Action<T>> ask)
    {
        List<T> answers = [];
        ask(answers.Add);
        RunUntil(() => answers.Count > 0);
        return Assert.Single(answers);
    }

    protected static T Await<T>(Func<Task<T>> start)
    {
        Task<T> task = Begin(start);
        RunUntil(() => task.IsCompleted);
        return task.Result;
    }

    /// <summary>Within a frame, as the game does: what it awaits then resumes between frames too, and on no other thread.</summary>
    protected static T Begin<T>(Func<T> start) where T : Task
    {
        T begun = null;
        MainThread.Post(() => begun = start());
        GameLoop.Advance(0.00001f);
        return begun;
    }

    protected static (bool Worked, string Sentence) Verdict(Action<Action<bool, string>> ask) =>
        Answer<(bool, string)>(done => ask((worked, sentence) => done((worked, sentence))));

    protected static BoardPage Top(string key = Key, bool drift = false) =>
        Answer<BoardPage>(done => Client.FetchBoardTop(drift, key, null, null, done));

    /// <summary>A straight run, written by the game.</summary>
    protected static byte[] Ghost(float seconds, string car = Car)
    {
        int steps = (int)(seconds / Time.Step);
        GhostRecorder.Sample[] samples =
            [.. Enumerable.Range(0, steps + 1)
                .Select(step => new GhostRecorder.Sample(new(8000f * step / steps, 0, 0), Quaternion.Identity))];
        return GhostRecorder.BuildGhostBytes(GhostRecorder.CaptureMetadataFor(ContentRegistry.GetCarById(car)), [], samples);
    }

    protected static FinishedRun Run(float seconds) => new(seconds, () => Ghost(seconds));

    protected static void PublishTime(float seconds, string key = Key, byte[] ghost = null, string car = Car)
    {
        ghost ??= Ghost(seconds, car);
        File.WriteAllBytes(GhostRecorder.CarGhostFilePath(key, car), ghost);
        LocalRecords.SetBestTime(key, car, seconds, GhostFormat.IdOf(ghost));
        StageRecordPublish.OfferTime(key, car, seconds);
    }
}
