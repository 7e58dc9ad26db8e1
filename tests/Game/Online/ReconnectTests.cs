/*
 * Seats the client as a guest in a room hosted by a Rival and checks what becomes of the seat, the
 * session and the race pay when one side leaves, reconnects or shuts down. JoinARival goes online
 * and joins; from then on the rival is polled by GameLoop.FrameStarting, which keeps its link
 * alive while RunUntil and Await turn the loop. A polled rival has to be taken off that event
 * before it is disposed, either by the test or by WaitForAFreeSeat.
 */
using Vantor.Multiplayer;

namespace Vantor.Tests.Online;

public sealed class ReconnectTests : OnlineTest
{
    static MultiplayerSessionService Service => MultiplayerSessionService.Instance;

    [Fact]
    public void AnAnswerThatComesAfterTheSessionWasGivenUpLeavesNobodyInTheRoom()
    {
        using Rival rival = JoinARival();
        var late = new TaskCompletionSource();
        // The first reconnect answer is held back and the later ones fail with 503, so the client
        // gives up while a granted seat is still on its way.
        Line.HoldAnswer("rooms/reconnect", late.Task);
        Line.Answer("rooms/reconnect", 503, times: 9);
        Assert.False(Await(() => Service.TryReconnectAsync()));
        // Released only after the client has given up. If the late seat were kept, the join in
        // WaitForAFreeSeat would not succeed.
        late.SetResult();
        WaitForAFreeSeat(rival);
    }

    [Fact]
    public void WhoeverLeavesWhileTheConnectionIsSoughtStaysOut()
    {
        using Rival rival = JoinARival();
        var late = new TaskCompletionSource();
        Line.HoldAnswer("rooms/reconnect", late.Task);
        // Begun but not awaited, so that LeaveAsync arrives in the middle of the reconnect.
        Task<bool> back = Begin(() => Service.TryReconnectAsync());
        // Leaving is complete at once and does not wait for the held answer.
        Assert.True(Service.LeaveAsync().IsCompleted);
        late.SetResult();
        // Whether the reconnect reports success does not matter here, just that it ends. The free
        // seat and the Offline phase show who prevailed.
        Await(() => back);
        WaitForAFreeSeat(rival);
        Assert.Equal(MultiplayerPhase.Offline, Service.Lifecycle.Phase);
    }

    [Fact]
    public void WhoeverClosesTheGameGivesUpTheSeatAtOnce()
    {
        using Rival rival = JoinARival();
        RunUntil(() => MultiplayerRaceController.Instance is { Phase: MultiplayerPhase.Lobby });
        Application.ShutDown();
        // A stranger can join once the guest's seat is free. Each try signs up a new caller.
        RunUntil(() => Caller.SignUp(Server).Send("POST /rooms/join", new { rival.Seat.code }).Status == 200);
        GameLoop.FrameStarting -= rival.Poll;
    }

    [Fact]
    public void EachTryWaitsForTheConnection()
    {
        using Rival rival = JoinARival();
        // The first reconnect loses its answer, and so does the health check after it. The count
        // of 2 below shows that the failed check used up no further reconnect.
        Line.LoseAnswer("rooms/reconnect");
        Line.LoseAnswer("health");
        Assert.True(Await(() => Service.TryReconnectAsync()));
        Assert.Equal((MultiplayerPhase.Lobby, 2), (Service.Lifecycle.Phase, Line.Count("rooms/reconnect")));
        GameLoop.FrameStarting -= rival.Poll;
    }

    /// <summary>
    /// The value is this client's finish time as the host reports it. With 60 the client has
    /// finished before the host leaves; with 0 it is still racing.
    /// </summary>
    [Theory]
    [InlineData(60)]
    [InlineData(0)]
    public void WhoeverFinishesIsPaidThoughTheOtherLeaves(double finishedBefore)
    {
        using Rival rival = JoinARival();
        RunUntil(() => MultiplayerRaceController.Instance is { Phase: MultiplayerPhase.Lobby });
        SaveCoordinator.Current.Root.story.initialized = true;
        OnlineRaceRecord.Begin("Bob#0001");
        OnlineRaceRecord.MarkReleased();
        // The host reports itself finished at 50, which the client sees as the opponent's result.
        // Start 5 and deadline 95 frame the race.
        rival.Lead(MultiplayerPhase.Racing, start: 5, deadline: 95, own: 50, guests: finishedBefore);
        RunUntil(() => OnlineRaceRecord.OpponentResult == MultiplayerRaceResult.Finished);
        int cash = StoryEconomy.Cash;
        rival.Leave();
        RunUntil(() => OnlineRaceRecord.ConnectionLost);
        // A finish the host had confirmed is paid as soon as the connection is lost. A client
        // still racing gets nothing until it crosses the line itself.
        Assert.Equal(finishedBefore > 0, StoryEconomy.Cash > cash);
        OnlineRaceRecord.MarkLocalCrossed();
        int paid = StoryEconomy.Cash - cash;
        Task leaving = Begin(Service.LeaveAsync);
        RunUntil(() => leaving.IsCompleted);
        // Leaving must not pay a second time, so the cash stays at the sum reached after crossing.
        Assert.True(paid > 0 && StoryEconomy.Cash == cash + paid);
        GameLoop.FrameStarting -= rival.Poll;

        // The next lobby owes nothing for it.
        using Rival next = JoinAHost("Cat");
        RunUntil(() => MultiplayerRaceController.Instance is { Phase: MultiplayerPhase.Lobby });
        leaving = Begin(Service.LeaveAsync);
        RunUntil(() => leaving.IsCompleted);
        Assert.Equal(cash + paid, StoryEconomy.Cash);
        GameLoop.FrameStarting -= next.Poll;
    }

    [Fact]
    public void WhoeverFinishesWhileTheHostIsMinimisedIsPaidThoughTheyDoNotWait()
    {
        using Rival rival = JoinARival();
        RunUntil(() => MultiplayerRaceController.Instance is { Phase: MultiplayerPhase.Lobby });
        SaveCoordinator.Current.Root.story.initialized = true;
        OnlineRaceRecord.Begin("Bob#0001");
        OnlineRaceRecord.MarkReleased();
        // No finish times and no deadline are sent: the host never confirms this client's finish,
        // yet crossing and leaving must still pay.
        rival.Lead(MultiplayerPhase.Racing, start: 5);
        RunUntil(() => MultiplayerRaceController.Instance.Phase == MultiplayerPhase.Racing);
        int cash = StoryEconomy.Cash;
        OnlineRaceRecord.MarkLocalCrossed();
        Task leaving = Begin(Service.LeaveAsync);
        RunUntil(() => leaving.IsCompleted);
        Assert.True(StoryEconomy.Cash > cash);
        GameLoop.FrameStarting -= rival.Poll;
    }

    [Fact]
    public void WhoeverComesBackToAStartedRaceThatItsHostHasLeftRacesOn()
    {
        using Rival rival = JoinARival();
        RunUntil(() => MultiplayerRaceController.Instance is { Phase: MultiplayerPhase.Lobby });
        // Unlike in the tests above, MarkReleased is not called, so the client has not yet been
        // let go when it learns that the race runs and the host is gone.
        OnlineRaceRecord.Begin("Bob#0001");
        rival.Lead(MultiplayerPhase.Racing, start: 5);
        // Minimised, the game hears both at once.
        Application.SetPaused(true);
        // Nobody is told when the relay has passed the first on, so a busy one gets plenty of time.
        Thread.Sleep(1000);
        rival.Leave();
        Thread.Sleep(100);
        // On waking, the client must take in the race's start before the loss of its host, or it
        // would not count as having raced on.
        Application.SetPaused(false);
        RunUntil(() => OnlineRaceRecord.ConnectionLost);
        GameLoop.FrameStarting -= rival.Poll;
    }

    [Fact]
    public void ASecondComputerDoesNotCloseItsOwnersLobby()
    {
        GoOnline();
        MultiplayerSessionService.EnsureMultiplayerRoot();
        Caller bob = Caller.SignUp(Server, "Bob");
        using var other = Rival.Host(bob);
        (string player, string login) = (bob.Id, Client.UserId);
        // Moves this client's login to Bob's player, which makes it a second computer of the
        // room's owner.
        Server.Backend.Database.Write(sql => { sql.Run($"update logins set player = {player} where id = {login}"); });
        Assert.False(Await(() => Service.JoinAsync(other.Seat.code)).Success);
        // The refused join must leave the room open: another player still gets in with the same
        // code.
        Assert.Equal(200, Caller.SignUp(Server, "Cat").Send("POST /rooms/join", new { other.Seat.code }).Status);
    }

    /// <summary>
    /// For the first room of a test. A second one goes through JoinAHost alone, as the client is
    /// online by then.
    /// </summary>
    Rival JoinARival()
    {
        GoOnline();
        MultiplayerSessionService.EnsureMultiplayerRoot();
        return JoinAHost("Bob");
    }

    /// <summary>
    /// The poll is attached before waiting, since the link makes progress when polled, and the host
    /// has to answer the guest's arrival while JoinAsync runs. The caller owns the rival and must
    /// both detach and dispose it.
    /// </summary>
    Rival JoinAHost(string name)
    {
        Rival rival = Rival.Host(Caller.SignUp(Server, name));
        GameLoop.FrameStarting += rival.Poll;
        RunUntil(() => rival.IsConnected);
        Assert.True(Await(() => Service.JoinAsync(rival.Seat.code)).Success);
        return rival;
    }

    /// <summary>
    /// Proves the seat free by letting a stranger take it, then checks that the client holds
    /// neither a session nor an open connection.
    /// </summary>
    void WaitForAFreeSeat(Rival rival)
    {
        // Nobody may try often.
        RunUntil(() => Caller.SignUp(Server).Send("POST /rooms/join", new { rival.Seat.code }).Status == 200);
        GameLoop.FrameStarting -= rival.Poll;
        Assert.False(MultiplayerSessionService.HasActiveSession || MultiplayerManager.Instance.IsListening);
    }
}
