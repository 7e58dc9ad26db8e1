/*
 * Plays online duels with the running game on one side and a scripted Rival on the other, and
 * checks what the game does when one of the two falls silent, comes back late or leaves. A test
 * enters a lobby as guest with JoinALobby or as host with HostALobby, then takes turns between
 * messages from the rival and Until, which waits for a screen, a phase or a message. Messages that
 * must arrive together, or in a form the rival would not send, go straight to Race.Receive. Times
 * in messages are on RaceClock, so start and finish are derived from one another.
 */
using Vantor.Multiplayer;
using Vantor.Online;
using Vantor.Race;
using Vantor.UI.FrontEnd;
using Vantor.UI.Online;
using Vantor.UI.Race;

namespace Vantor.Tests.Online;

/// <summary>Races in which one of the two has minimised the game, or left it.</summary>
public sealed class AwayTests : DuelTest
{
    [Fact]
    public void AGuestRacesThoughTheHostIsMinimised()
    {
        JoinALobby();
        Rival.StartRace();
        Until(() => Rival.Heard.Contains(RaceMessage.RaceReadyRpc));
        Until(() => Player.Sees("FOR YOUR RIVAL") && Player.IsSettled);
        // The first Escape brings up the question with LEAVE and the second takes it back, so the
        // guest is still waiting for his rival when the countdown comes.
        Player.Press(Engine.Key.Escape).Settle();
        Assert.True(Player.Sees("LEAVE"));
        Player.Press(Engine.Key.Escape).Settle();

        // This is the last word from the host until the guest has finished. The guest must begin
        // four seconds later from the timestamp alone, since no Racing phase is sent in between.
        double start = RaceClock.LocalNow + 4;
        Rival.Lead(MultiplayerPhase.Countdown, start);
        Until(() => GameManager.Instance.CurrentState == GameState.Racing);
        Player.Wait(30f);
        // Set down 30 short of the end, the car still crosses the line by itself, so the finish
        // claim goes out in the usual way.
        GameManager.Instance.PlayerCar.TeleportToDistance(GameManager.Instance.Track.RaceEndDistance - 30f, 40f);
        Until(() => Player.CurrentScreen == typeof(PostRaceScreenView) && Rival.Heard.Contains(RaceMessage.FinishClaimRpc));

        // The host is back, and begins his race.
        double time = RaceClock.LocalNow - start;
        // The late Racing phase carries the old start. The guest's phase must follow it while his
        // own race stays Finished, or he would have to drive again.
        Rival.Lead(MultiplayerPhase.Racing, start);
        Until(() => Race.Phase == MultiplayerPhase.Racing);
        Assert.Equal(GameState.Finished, GameManager.Instance.CurrentState);
        // The host is given 40 seconds more than the guest, so the guest must see himself as the
        // winner.
        Rival.Lead(MultiplayerPhase.Results, start, own: time + 40, guests: time);
        Until(() => Player.Sees("VICTORY"));
    }

    [Fact]
    public void AHostWhoComesBackAfterTheStartHearsOfTheGuestsFinish()
    {
        HostALobby();
        Player.TapNow("startButton");
        Until(() => Rival.Heard.Contains(RaceMessage.LoadRaceRpc));
        Rival.Send(RaceMessage.RaceReadyRpc);
        Until(() => Race.Phase == MultiplayerPhase.Countdown);

        // Sixty seconds are skipped at once, as for a host who was away over the start. A crossing
        // ten seconds before the new time then lies in the past, but after the start.
        RaceClock.LocalClock = static () => Time.UnscaledNowExact + 60;
        double crossing = RaceClock.LocalNow - 10;
        var message = new MessageWriter();
        Race.Receive(Rival.Seat.client_id,
            message.Start((byte)RaceMessage.FinishClaimRpc).Double(crossing).Double(crossing - Race.StartTimestamp).Float(1f).Written);
        Rival.SendSnapshot(new() { Timestamp = RaceClock.LocalNow, Rotation = Quaternion.Identity, Progress = FinishLineTrigger.Instance.TargetDistance });
        Until(() => Rival.Players[1].Finished);
        // The guest's finish is noted, yet the host's own race has to go on.
        Assert.Equal(GameState.Racing, GameManager.Instance.CurrentState);
    }

    [Fact]
    public void AGuestWhoseHostLeavesWhileTheRoadLoadsDoesNotRaceAlone()
    {
        JoinALobby();
        Rival.StartRace();
        // A short wait puts the departure in the middle of loading, before any race has begun.
        Player.Wait(0.3f);
        Rival.Leave();
        Until(() => Player.Sees("RETURN TO MENU") && Player.IsSettled);
        // Loading could still come to its end behind the message. After ten more seconds the state
        // must not have moved on to a race.
        Player.Wait(10f);
        Assert.Equal(GameState.Loading, GameManager.Instance.CurrentState);
        Player.Tap("RETURN TO MENU").WaitFor<OnlineScreenView>();
    }

    [Fact]
    public void AGuestWhoWasAwayWhileTheHostStartedInVainIsToldAtOnce()
    {
        JoinALobby();
        Player.Settle();
        // Back at the window, the game hears both at once.
        HearOfTheStart();
        Race.Receive(MultiplayerManager.HostId, [(byte)RaceMessage.ReturnToLobbyRpc]);
        // The assertion sits inside the condition so that it is checked at each look, not just at
        // the end: the loading screen may not even flash up.
        Until(() =>
        {
            Assert.False(Player.Navigator.IsRaceLoading());
            return Player.Sees("took too long to load");
        });
    }

    [Fact]
    public void AGuestWhoComesBackToTheSecondStartIsNotToldOfTheFirst()
    {
        JoinALobby();
        Player.Settle();
        Rival.StartRace();
        Rival.Send(RaceMessage.ReturnToLobbyRpc);
        Rival.StartRace();
        // Back at the window, the game hears all of it at once.
        Thread.Sleep(300);
        // Thread.Sleep runs no frames, so start, return and second start lie waiting together.
        // Only a guest who obeys the last of them reports that he is ready.
        Until(() => Rival.Heard.Contains(RaceMessage.RaceReadyRpc));
        Rival.Lead(MultiplayerPhase.Racing, RaceClock.LocalNow);
        Until(() => GameManager.Instance.CurrentState == GameState.Racing);
        Rival.Send(RaceMessage.ReturnToLobbyRpc);
        Rival.Lead(MultiplayerPhase.Lobby);
        Until(() => Player.CurrentScreen == typeof(OnlineLobbyScreenView) && Player.IsSettled);
        Assert.False(Player.Wait(1f).Popups.IsOpen);
    }

    [Fact]
    public void AGuestWhoIsLeavingWhenTheHostStartsGetsOut()
    {
        JoinALobby();
        var late = new TaskCompletionSource();
        // With the answer held back, leaving is still under way when the start arrives. It is
        // released a second later, and the way out must win over the race.
        Line.HoldAnswer("rooms/leave", late.Task);
        Player.Back().TapNow("LEAVE");
        HearOfTheStart();
        Player.Wait(1f);
        late.SetResult();
        Until(() => Player.CurrentScreen == typeof(MainMenuScreenView) && Player.IsSettled);
    }

    /// <summary>
    /// Writes the start by hand: the message byte, then two texts in fields of fixed width, 64 and
    /// 32. It is received within the call, so a test can let a second message follow with no frame
    /// in between.
    /// </summary>
    static void HearOfTheStart() => Race.Receive(MultiplayerManager.HostId,
        new MessageWriter().Start((byte)RaceMessage.LoadRaceRpc).Fixed("Vuzezad", 64).Fixed("SPRINT", 32).Written);
}
