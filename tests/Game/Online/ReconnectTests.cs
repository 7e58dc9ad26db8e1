using Vantor.Multiplayer;
using Vantor.Online;

namespace Vantor.Tests.Online;

public sealed class ReconnectTests : OnlineTest
{
    [Fact]
    public void AnAnswerThatComesAfterTheSessionWasGivenUpLeavesNobodyInTheRoom()
    {
        GoOnline();
        MultiplayerSessionService.EnsureRoot();
        MultiplayerSessionService service = MultiplayerSessionService.Instance;
        using var rival = Rival.Host(Caller.SignUp(Server, "Bob"));
        RunUntil(() => Polled(rival));
        Assert.True(Await(service.JoinAsync(rival.Seat.code)).Success);

        var late = new TaskCompletionSource();
        Line.HoldAnswer("rooms/reconnect", late.Task);
        Line.Answer("rooms/reconnect", 503, times: 9);
        Assert.False(Await(service.TryReconnectAsync()));
        late.SetResult();
        Caller ann = Caller.SignUp(Server, "Ann");
        RunUntil(() => ann.Send("POST /rooms/join", new { rival.Seat.code }).Status == 200);
        Assert.False(MultiplayerSessionService.HasActiveSession || MultiplayerManager.Instance.IsListening);
    }

    static bool Polled(Rival rival)
    {
        rival.Poll();
        return rival.IsConnected;
    }
}
