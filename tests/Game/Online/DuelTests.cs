using Vantor.Car.Look;
using Vantor.Multiplayer;
using Vantor.Online;
using Vantor.Race;
using Vantor.Story;
using Vantor.Track;
using Vantor.UI.FrontEnd;
using Vantor.UI.Online;
using Vantor.UI.Race;
using Vantor.UI.Rewards;

namespace Vantor.Tests.Online;

public sealed class DuelTests : DuelTest
{
    [Fact]
    public void ALobbyFillsRacesAndSettles()
    {
        HostALobby();
        Player.TapNow("startButton");
        if (Pictures != null) Png.Write(Path.Combine(Pictures, "load.png"), Player.Strip(24, 0.08f, 12));
        // The card shows how good both cars are in this race.
        Until(() => Player.Texts.Count(text => text == "SPEED") == 2);
        CarDefinition citizen = ContentRegistry.GetCarById("Citizen");
        float speed = CarPerformanceRatings.Evaluate(
            citizen, CarPerformanceRatingKind.Speed, CarUpgradePlan.For(citizen).InstalledAt(PlayerEntry.StreetTuneStage));
        Node rivals = Scenes.Find<PreRaceVersusOverlay>(Search.All).Node.FindDescendant("opponentStats");
        Assert.Equal($"{MathF.Round(speed)}", rivals.FindDescendant("value").Get<Text>().Value);
        RaceToTheLine();
        Picture("results-waiting");
        Assert.True(Player.Sees("WAITING"));
        AssertParked(left: true);

        // The rival crosses the line while the host's window is minimised, and the host hears of it long afterwards.
        double start = Race.StartTimestamp, crossing = RaceClock.LocalNow;
        VehicleSnapshot near = Near(Keeper.TargetDistance - 5f);
        RaceClock.LocalClock = static () => Time.UnscaledNowExact + 20;
        var message = new MessageWriter();
        near.Write(message.Start((byte)RaceMessage.SubmitSnapshotRpc));
        near.Write(message);
        Race.Receive(Rival.Seat.client_id, message.Written);
        Race.Receive(Rival.Seat.client_id,
            message.Start((byte)RaceMessage.FinishClaimRpc).Double(crossing).Double(crossing - start).Float(1f).Written);
        // The verdict is told before anything is asked.
        Until(() => Player.Sees("VICTORY"));
        Assert.True(Player.View<PostRaceScreenView>().Revealing && !Player.Sees("ADD FRIEND"));
        Until(() => Rival.Phase == MultiplayerPhase.Results && Player.Sees("ADD FRIEND"));
        Player.Tap("NOT NOW").Wait(3f);
        Assert.True(Player.Sees("VICTORY"));
        Picture("results");
        Player.CheckScreen();
        Assert.Equal([MultiplayerRaceResult.Finished, MultiplayerRaceResult.Finished], Rival.Players.Select(slot => slot.Result));
        Assert.InRange(Rival.Players[0].FinishTime, 20, Rival.Players[1].FinishTime - 0.01);

        // The rival agrees just before the winnings of a host who no longer waits have arrived.
        Player.Tap("PLAY AGAIN").TapNow("LEAVE").Wait(1f);
        RemoteVehicleProxy parked = Race.RemoteProxy;
        Race.Receive(Rival.Seat.client_id, [(byte)RaceMessage.RequestRematchRpc]);
        // Until the wipe has closed, all stays as it was.
        Assert.True(Player.Wait(0.1f).Sees("WAITING") && parked.IsAlive());
        Until(() => Rival.Phase == MultiplayerPhase.Lobby && Player.IsSettled && Player.CurrentScreen == typeof(OnlineLobbyScreenView));
        Assert.True(Player.Sees("BOB#"));
        Rival.Leave();
        Until(() => Player.Sees("WAITING FOR OPPONENT"));
        Player.Back().Tap("LEAVE").WaitFor<MainMenuScreenView>();
        Assert.False(MultiplayerSessionService.HasActiveSession);
    }

    [Fact]
    public void AGuestIsLedIntoTheRaceAndBack()
    {
        JoinALobby();
        Player.Back();
        Assert.True(Player.Popups.IsOpen);
        RewardScenes.GainLevels(1);
        Until(() => RewardOverlays.AnyVisible);

        Rival.StartRace();
        Until(() => Rival.Heard.Contains(RaceMessage.RaceReadyRpc));
        Assert.False(RewardOverlays.AnyVisible || Player.Popups.IsOpen);
        double start = RaceClock.LocalNow + 4;
        Rival.Lead(MultiplayerPhase.Countdown, start);
        Until(() => GameManager.Instance.CurrentState == GameState.Racing);
        // A changed game may claim any time.
        Rival.Lead(MultiplayerPhase.Racing, start, own: 0.5);
        Until(() => OnlineRaceRecord.OpponentResult == MultiplayerRaceResult.DidNotFinish);
        Rival.Lead(MultiplayerPhase.Racing, start, own: 25);
        Player.Wait(30f);
        GameManager.Instance.PlayerCar.TeleportToDistance(GameManager.Instance.Track.RaceEndDistance - 30f, 40f);
        Until(() => GameManager.Instance.FinishPresentationActive);
        Assert.False(Scenes.Find<FinishFountains>(Search.All).Enabled);
        Until(() => Rival.Heard.Contains(RaceMessage.FinishClaimRpc) && Player.Sees("WAITING"));
        AssertParked(left: false);
        // Whoever presses on by key still waits for the other.
        for (int press = 0; press < 3; press++) Player.Press(Engine.Key.Enter).Wait(1f);
        Assert.True(Player.Sees("WAITING") && MultiplayerSessionService.HasActiveSession);

        double time = RaceClock.LocalNow - start;
        Rival.Lead(MultiplayerPhase.Results, start, own: time - 2, guests: time);
        Until(() => Player.Sees("DEFEAT") && Player.Sees("+2.000") && Player.Sees("PLAY AGAIN"));
        Player.Settle().TapAnywhere().Tap("PLAY AGAIN");
        Until(() => Rival.Heard.Contains(RaceMessage.RequestRematchRpc));
        Rival.Send(RaceMessage.ReturnToLobbyRpc);
        Rival.Lead(MultiplayerPhase.Lobby);
        Until(() => Player.CurrentScreen == typeof(OnlineLobbyScreenView) && Player.Sees("LEVEL UP"));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void WhoeverIsOnTheRoadWhenTheTimeIsUpSeesTheResultToo(bool rivalWaits)
    {
        HostALobby();
        Player.TapNow("startButton");
        Until(() => Rival.Heard.Contains(RaceMessage.LoadRaceRpc));
        Rival.Send(RaceMessage.RaceReadyRpc);
        Until(() => Rival.Phase == MultiplayerPhase.Racing && GameManager.Instance.CurrentState == GameState.Racing);
        Player.Wait(30f);
        double start = Race.StartTimestamp, crossing = RaceClock.LocalNow;
        Rival.SendSnapshot(Near(Keeper.TargetDistance - 5f));
        Rival.Claim(crossing, crossing - start);
        Until(() => Race.FinishTimeRemaining > 0f);
        if (!rivalWaits) Rival.Leave();
        Player.Wait(31f);
        Until(() => Player.CurrentScreen == typeof(PostRaceScreenView) && Player.Sees("DEFEAT") && Player.Sees("TIME RAN OUT"));
        Picture("too-late");
        Until(() => Player.Sees("ADD FRIEND"));
        Player.Tap("NOT NOW").Wait(3f);
        Assert.Equal(rivalWaits, Player.Sees("PLAY AGAIN"));
        if (!rivalWaits) return;
        Player.Tap("PLAY AGAIN").Wait(1f);
        Assert.True(Player.Sees("WAITING") && !Player.Sees("PLAY AGAIN"));
        Rival.Leave();
        Until(() => !Player.Sees("WAITING"));
        Rival.Dispose();
        // Whoever comes by the code while the host still reads the results is up for the next race, which the host has asked for.
        Rival = Rival.Join(Caller.SignUp(Server, "Cat"), MultiplayerSessionService.Instance.JoinCode);
        Until(() => Rival.Phase == MultiplayerPhase.Lobby && Player.CurrentScreen == typeof(OnlineLobbyScreenView));
    }

    [Fact]
    public void AHostWhoFinishesWithoutTheConnectionHasNotWon()
    {
        HostALobby();
        Player.TapNow("startButton");
        Until(() => Rival.Heard.Contains(RaceMessage.LoadRaceRpc));
        Rival.Send(RaceMessage.RaceReadyRpc);
        Until(() => Rival.Phase == MultiplayerPhase.Racing && GameManager.Instance.CurrentState == GameState.Racing);
        Player.Wait(30f);
        // A friend close behind does not hide the player's own car.
        Node own = GameManager.Instance.PlayerCar.Node, friend = Race.RemoteProxy.Node;
        Renderer body = friend.FindAllInChildren<Renderer>().First(renderer => renderer.Material?.Has(CarDitherFade.GhostFadeId) == true);
        Until(() =>
        {
            Rival.SendSnapshot(Near(0f) with { Position = own.Position - 4.5f * own.Forward, Rotation = own.Rotation });
            return friend.Active && body.Block.GetFloat(CarDitherFade.GhostFadeId) == 1f;
        });
        Server.Backend.Rooms.Relay.Dispose();
        Until(() => OnlineRaceRecord.ConnectionLost);
        // Nobody drives the rival's car any more, and nobody leads or trails it.
        Player.Frame();
        Assert.Null(Race.RemoteProxy);
        GameManager.Instance.PlayerCar.TeleportToDistance(GameManager.Instance.Track.RaceEndDistance - 30f, 40f);
        Until(() => Player.CurrentScreen == typeof(PostRaceScreenView) && Player.IsSettled);
        Assert.True(Player.Wait(5f).Sees("CONNECTION LOST"));
        float minutes = RaceCycle.Minutes(new() { Track = SelectionState.SelectedTrack, TrackStageId = SelectionState.SelectedStageId });
        Assert.Equal(EconomyFormulas.RacePay(minutes, won: false, RaceCycle.TypicalClean, 0, false), StoryRaceContext.LastCashAwarded);
    }

    [Fact]
    public void ARaceCanBeLeft()
    {
        HostALobby();
        Player.TapNow("startButton");
        Until(() => Rival.Heard.Contains(RaceMessage.LoadRaceRpc));
        Rival.Send(RaceMessage.RaceReadyRpc);
        Until(() => Rival.Phase == MultiplayerPhase.Racing && GameManager.Instance.CurrentState == GameState.Racing);
        // The car drives on meanwhile, so whoever did not mean it is back at the wheel at once.
        Player.Wait(1f).Press(Engine.Key.Escape).Wait(0.3f);
        Assert.True(Player.Popups.IsOpen);
        Picture("leave");
        Player.CheckScreen().Press(Engine.Key.Escape).Wait(0.5f);
        Assert.False(Player.Popups.IsOpen);
        Player.Press(Engine.Key.Escape).Settle().Tap("LEAVE").WaitFor<OnlineScreenView>();
        Assert.False(MultiplayerSessionService.HasActiveSession);
    }

    [Fact]
    public void ARivalWhoLiesAndQuitsNeitherWinsNorStopsTheRace()
    {
        HostALobby();
        var chance = new Random(5);
        void Babble()
        {
            for (int i = 0; i < 200; i++)
            {
                byte[] junk = new byte[chance.Next(1, 120)];
                chance.NextBytes(junk);
                junk[0] = (byte)chance.Next(0, 16);
                // Honest words would be acted on; these are all damaged, or not the rival's to say.
                if (junk[0] is (byte)RaceMessage.RaceReadyRpc or (byte)RaceMessage.RequestRematchRpc) junk[0] = (byte)RaceMessage.ReturnToLobbyRpc;
                Rival.SendRaw(junk);
            }
        }
        Babble();
        Player.TapNow("startButton");
        Until(() => Rival.Heard.Contains(RaceMessage.LoadRaceRpc));
        Rival.Send(RaceMessage.RaceReadyRpc);
        Until(() => Rival.Phase == MultiplayerPhase.Racing && GameManager.Instance.CurrentState == GameState.Racing);

        Babble();
        double now = RaceClock.LocalNow, start = Race.StartTimestamp;
        Rival.SendSnapshot(Near(Keeper.TargetDistance));
        foreach (double time in new[] { 1.0, -5.0, double.NaN, double.PositiveInfinity }) Rival.Claim(start + time, time);
        Rival.Claim(now + 60, 60);
        Rival.Claim(now, now - start, progress: 0.5f);
        Until(() => Rival.Snapshots > 20);
        Assert.Equal((MultiplayerPhase.Racing, MultiplayerRaceResult.Racing), (Race.Phase, Race.Players[1].Result));

        Rival.Leave();
        Until(() => Race.Players[1].Result == MultiplayerRaceResult.Left);
        Player.Wait(25f);
        GameManager.Instance.PlayerCar.TeleportToDistance(GameManager.Instance.Track.RaceEndDistance - 30f, 40f);
        Until(() => Player.CurrentScreen == typeof(PostRaceScreenView) && Player.Sees("VICTORY") && Player.Sees("RIVAL LEFT"));
        Until(() => Player.Sees("ADD FRIEND"));
        Player.Tap("NOT NOW");

        Rival.Dispose();
        Rival = Rival.Join(Caller.SignUp(Server, "Cat"), MultiplayerSessionService.Instance.JoinCode);
        Until(() => Player.Sees("PLAY AGAIN") && Player.Sees("RIVAL LEFT"));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void WhoeverComesByTheCodeDuringTheRaceIsUpForTheNext(bool sameDriver)
    {
        HostALobby();
        Player.TapNow("startButton");
        Until(() => Rival.Heard.Contains(RaceMessage.LoadRaceRpc));
        Rival.Send(RaceMessage.RaceReadyRpc);
        Until(() => Rival.Phase == MultiplayerPhase.Racing && GameManager.Instance.CurrentState == GameState.Racing);
        if (sameDriver) Rival = Rival.ComeBack();
        else
        {
            Rival.Leave();
            Rival.Dispose();
            Rival = Rival.Join(Caller.SignUp(Server, "Cat"), MultiplayerSessionService.Instance.JoinCode);
        }
        Until(() => Rival.Phase == MultiplayerPhase.Racing);
        Rival.Introduce("Citizen");
        Player.Wait(30f);
        GameManager.Instance.PlayerCar.TeleportToDistance(GameManager.Instance.Track.RaceEndDistance - 30f, 40f);
        Until(() => Player.CurrentScreen == typeof(PostRaceScreenView) && Player.Sees("VICTORY") && Player.Sees("RIVAL LEFT"));
        Until(() => Player.Sees("ADD FRIEND"));
        Player.Tap("NOT NOW").Wait(3f);
        Assert.True(Player.Sees("PLAY AGAIN"), string.Join(" | ", Player.Texts));
        Player.Tap("PLAY AGAIN");
        Until(() => Rival.Phase == MultiplayerPhase.Lobby && Player.CurrentScreen == typeof(OnlineLobbyScreenView) && Player.IsSettled);

        // A second race in one sitting.
        Rival.Introduce("Citizen");
        Until(() => Player.Sees("READY"));
        Rival.Heard.Clear();
        Player.TapNow("startButton");
        RaceToTheLine();
        Assert.True(Player.Sees("WAITING"));
    }

    /// <summary>Each device parks only its own car, so both must know without a word where there is room for two.</summary>
    void AssertParked(bool left)
    {
        Player.Wait(3f);
        RaceTrack road = GameManager.Instance.Track;
        road.GetPointAtDistance(road.AdvanceRaceDistance(road.RaceEndDistance, 90f), out Vector3 middle, out _, out Vector3 right);
        Vector3 aside = GameManager.Instance.PlayerCar.Node.Position - middle;
        Assert.InRange(Vector3.Dot(aside, left ? -right : right), 1.2f, 2f);
        Assert.InRange(aside.Flat.Length(), 1.2f, 2.2f);
    }

    static FinishLineTrigger Keeper => FinishLineTrigger.Instance;

    static VehicleSnapshot Near(float progress) => new()
    {
        Sequence = (ushort)(RaceClock.LocalNow * 50), Timestamp = RaceClock.LocalNow, Rotation = Quaternion.Identity, Progress = progress,
    };

    /// <summary>Lets the host's car cross the line after half a minute on the race's clock.</summary>
    void RaceToTheLine()
    {
        Until(() => Rival.Heard.Contains(RaceMessage.LoadRaceRpc));
        Rival.Send(RaceMessage.RaceReadyRpc);
        Until(() => Race.Phase == MultiplayerPhase.Countdown);
        Picture("countdown");
        Until(() => Rival.Phase == MultiplayerPhase.Racing && GameManager.Instance.CurrentState == GameState.Racing);
        Player.Wait(30f);
        // A fast computer has sent half a minute's messages in a second, and the relay drops what is too much.
        Thread.Sleep(2000);
        // It takes its time, too, and what follows is soon over.
        Player.KeepsPace = true;
        var car = GameManager.Instance.PlayerCar;
        int teleports = Rival.Teleports;
        car.TeleportToDistance(GameManager.Instance.Track.RaceEndDistance - 30f, 40f);
        Until(() => Rival.Teleports > teleports);

        // Led down the slope behind the line, and then cut to its mark, it is seen where it is.
        Until(() => GameManager.Instance.FinishPresentationActive);
        Player.Wait(0.5f);
        VehicleSnapshot before = Rival.Latest;
        teleports = Rival.Teleports;
        Until(() => Rival.Latest.Timestamp > before.Timestamp + 0.5);
        double climb = (Rival.Latest.Position.Y - before.Position.Y) / (Rival.Latest.Timestamp - before.Timestamp);
        Assert.InRange(Rival.Latest.LinearVelocity.Y, climb - 0.4, climb + 0.4);
        (Player.KeepsPace, Player.FrameSeconds) = (false, Time.Step);
        Until(() => Player.CurrentScreen == typeof(PostRaceScreenView) && Player.IsSettled);
        Until(() => Rival.Teleports > teleports);
    }
}
