/*
 * Checks how routines started on a component advance, wait, end early and fail, and where a plain
 * await picks up again. The routine tests start enumerators on the shared host and step GameLoop
 * by hand; Guarded writes its progress to trace, so the order of a run can be compared as a list.
 * The two await tests post an async method to MainThread, so that it begins inside a frame. xUnit
 * constructs the class anew for each test, which gives each its own host and an empty trace.
 */
namespace Vantor.Engine.Tests;

public sealed class RoutineTests : SceneTest
{
    readonly List<string> trace = [];
    readonly Host host;

    sealed class Host : Component;

    public RoutineTests() => host = new Node("Host").Add<Host>();

    /// <summary>
    /// The finally block makes an early end visible: a run that is cut short leaves the name and
    /// "ended" in trace, but no "resumed".
    /// </summary>
    IEnumerator Guarded(string name, object wait)
    {
        try
        {
            trace.Add(name);
            yield return wait;
            trace.Add(name + " resumed");
        }
        finally
        {
            trace.Add(name + " ended");
        }
    }

    [Fact]
    public void NestedStepsLoseNoFrame()
    {
        Routine routine = host.StartRoutine(Guarded("outer", Guarded("inner", null)));
        // Both names are there before a frame has passed: starting a routine runs it, nested steps
        // included, up to the first wait.
        Assert.Equal(["outer", "inner"], trace);
        GameLoop.Advance();
        Assert.True(routine.IsDone);
    }

    [Fact]
    public void WaitingForAStartedRoutineLosesNoFrame()
    {
        IEnumerator Outer()
        {
            // An empty enumerator is over as soon as it starts, so the one Advance below is left
            // for the null wait of "inner".
            yield return host.StartRoutine(Array.Empty<object>().GetEnumerator());
            yield return host.StartRoutine(Guarded("inner", null));
        }
        Routine routine = host.StartRoutine(Outer());
        GameLoop.Advance();
        Assert.True(routine.IsDone);
    }

    [Fact]
    public void OnlyRealSecondsPassInAPause()
    {
        Time.Scale = 0;
        Routine game =
            host.StartRoutine(Guarded("game", Wait.Seconds(0.1f))), real = host.StartRoutine(Guarded("real", Wait.RealSeconds(0.1f)));
        GameLoop.AdvanceFor(0.08f);
        Assert.False(real.IsDone);
        // Together 0.08 and 0.04 make 0.12 real seconds, past the 0.1 waited for, while game time
        // stands still at scale 0.
        GameLoop.AdvanceFor(0.04f);
        Assert.Equal((false, true), (game.IsDone, real.IsDone));
    }

    [Theory]
    [InlineData("stop"), InlineData("deactivate"), InlineData("destroy")]
    public void AnEarlyEndRunsFinallyBlocksInnermostFirstAndForGood(string how)
    {
        Routine routine = host.StartRoutine(Guarded("outer", Guarded("inner", null)));
        if (how == "stop") routine.Stop();
        if (how == "deactivate") host.Node.Active = false;
        if (how == "destroy") host.DestroyNow();
        // Waking the host and running a frame would add "resumed" entries if the routine could
        // come back.
        host.Node.Active = true;
        GameLoop.Advance();
        Assert.Equal(["outer", "inner", "inner ended", "outer ended"], trace);
    }

    [Fact]
    public void AFaultEndsTheRoutineAndIsLogged()
    {
        Routine routine = host.StartRoutine(Guarded("outer", Wait.Until(() => throw new InvalidOperationException("boom"))));
        GameLoop.Advance();
        Assert.Equal(["outer", "outer ended"], trace);
        Assert.IsType<InvalidOperationException>(routine.Fault);
        Assert.Single(TakeErrors());
    }

    [Fact]
    public void AnAwaitInAFrameResumesInAFrame()
    {
        var work = new TaskCompletionSource();
        int resumedOn = 0;
        async Task Flow()
        {
            await work.Task;
            resumedOn = Environment.CurrentManagedThreadId;
        }
        MainThread.Post(() => _ = Flow());
        GameLoop.Advance();
        var worker = new Thread(work.SetResult);
        worker.Start();
        worker.Join();
        // Join proves that SetResult has returned. Without a captured context it would have run
        // the rest of Flow on the worker, and the id would no longer be 0.
        Assert.Equal(0, resumedOn);
        GameLoop.Advance();
        Assert.Equal(Environment.CurrentManagedThreadId, resumedOn);
    }

    [Fact]
    public void AnAwaitEndsWithItsGame()
    {
        var work = new TaskCompletionSource();
        bool wentOn = false;
        async Task Flow()
        {
            await work.Task;
            wentOn = true;
        }
        MainThread.Post(() => _ = Flow());
        GameLoop.Advance();
        // The reset falls between the await and its completion, so the continuation belongs to a
        // game that is over.
        GameLoop.Reset();
        work.SetResult();
        GameLoop.Advance();
        Assert.False(wentOn);
    }
}
