using Vantor.Data;
using Vantor.Economy;
using Vantor.Multiplayer;
using Vantor.Online;
using Vantor.Race;
using Vantor.Save;
using Vantor.Story;
using Vantor.Tools;
using Vantor.UI.FrontEnd;
using Vantor.UI.Online;
using Vantor.UI.Race;
using Vantor.UI.Rewards;

namespace Vantor.Tests.Online;

public sealed class DuelTests : OnlineTest
{
    static readonly string pictures = global::System.Environment.GetEnvironmentVariable("DUEL_PICTURES");

    ScriptedPlayer player;
    Rival rival;

    static MultiplayerRaceController Race => MultiplayerRaceController.Instance;

    // Both ends and the relay share this process: if the computer halts it, nobody has left. Set before the server starts.
    readonly int usualSilence = AllowSilence(TimeSpan.FromHours(1));

    // The rival lives on while the player taps and waits.
    public DuelTests() => GameLoop.FrameStarting += PollRival;

    public override void Dispose()
    {
        GameLoop.FrameStarting -= PollRival;
        SeatLink.LongestSilenceMs = usualSilence;
        rival?.Dispose();
        base.Dispose();
    }

    [Fact]
    public void ALobbyFillsRacesAndSettles()
    {
        HostALobby();
        player.TapNow("startButton");
        if (pictures != null) Png.Write(Path.Combine(pictures, "load.png"), player.Strip(24, 0.08f, 12));
        RaceToTheLine();
        Picture("results-waiting");
        Assert.True(player.Sees("WAITING"));

        double start = Race.StartTimestamp, crossing = RaceClock.LocalNow;
        rival.SendSnapshot(Near(Keeper.TargetDistance - 5f));
        rival.Claim(crossing, crossing - start);
        Until(() => rival.Phase == MultiplayerPhase.Results && player.Sees("ADD FRIEND"));
        player.Tap("NOT NOW").Wait(3f);
        Assert.True(player.Sees("VICTORY"));
        Picture("results");
        player.CheckScreen();
        Assert.Equal([MultiplayerRaceResult.Finished, MultiplayerRaceResult.Finished], rival.Players.Select(slot => slot.Result));
        Assert.InRange(rival.Players[0].FinishTime, 20, rival.Players[1].FinishTime - 0.01);

        rival.Send(RaceMessage.RequestRematch);
        player.Tap("PLAY AGAIN");
        Until(() => rival.Phase == MultiplayerPhase.Lobby && player.IsSettled && player.CurrentScreen == typeof(OnlineLobbyScreenView));
        rival.Leave();
        Until(() => player.Sees("WAITING FOR OPPONENT"));
        player.Back().Tap("LEAVE").WaitFor<MainMenuScreenView>();
        Assert.False(MultiplayerSessionService.HasActiveSession);
    }

    [Fact]
    public void AnInviteLeadsToALobbyAndOneThatIsFullGoneOrLostSaysSo()
    {
        OpenMenus();
        Caller bob = Caller.SignUp(Server, "Bob"), ann = Caller.SignUp(Server, "Ann");
        bob.Ask("send_friend_request", new { p_handle = LocalPlayerProfile.Handle });
        Answer<object>(done => Client.AnswerFriendRequest(bob.Id, accept: true, outcome => done(outcome)));
        rival = Rival.Host(bob);
        bob.Ask("open_lobby", new { p_join_code = rival.Seat.code, p_track = "Vuzezad", p_mode = "DRIFT", p_visible = true });
        bob.Ask("invite_to_lobby", new { p_profile_id = Client.PlayerId });
        Server.Now += TimeSpan.FromMinutes(1);
        // It comes to somebody who does nothing, too.
        Until(() => player.Sees("invited you to race."));
        Picture("invite");
        player.Settle().CheckScreen().Tap("LATER").Tap("FRIENDS");
        Until(() => player.Sees("INVITED YOU TO RACE"));
        player.CheckScreen().Tap("JOIN");
        Until(() => player.CurrentScreen == typeof(OnlineLobbyScreenView) && player.IsSettled && player.Sees("BOB#"));
        player.Wait(1f);
        Picture("guest");
        Assert.True(player.CheckScreen().Sees("VUZEZAD") && player.Sees("BOB#") && !player.Sees("START"));

        // The host has waited for the road in vain.
        rival.Send(RaceMessage.ReturnToLobby);
        Until(() => player.Sees("took too long to load"));
        player.Settle().Tap("OK");

        rival.Leave();
        Until(() => player.Sees("CONNECTION LOST"));
        Picture("lost");
        player.Settle().CheckScreen().Tap("RETURN TO MENU").WaitFor<OnlineScreenView>();

        rival.Dispose();
        rival = Rival.Host(bob);
        using var other = Rival.Join(ann, rival.Seat.code);
        player.Tap("JOIN").Type(rival.Seat.code).Tap("JOIN");
        Until(() => player.Sees("That session is already full."));
        Picture("refused");
        // Whoever was refused types on at once.
        player.Settle().CheckScreen();
        foreach (char _ in rival.Seat.code) player.Press(Engine.Key.Backspace);
        player.Type("ZZZZZZ").Press(Engine.Key.Enter);
        Until(() => player.Sees("invalid or has expired."));
        player.Settle().CheckScreen().Type("Y").Tap("CANCEL");
    }

    [Fact]
    public void TwoWhoBothHostMeetInOneLobby()
    {
        OpenMenus();
        Caller bob = Caller.SignUp(Server, "Bob");
        bob.Ask("send_friend_request", new { p_handle = LocalPlayerProfile.Handle });
        Answer<object>(done => Client.AnswerFriendRequest(bob.Id, accept: true, outcome => done(outcome)));
        OnlineMultiplayerPopup.ShowHost();
        player.Settle().Tap("FRIENDS").WaitFor<OnlineLobbyScreenView>();
        rival = Rival.Host(bob);
        bob.Ask("open_lobby", new { p_join_code = rival.Seat.code, p_track = "Vuzezad", p_mode = "DRIFT", p_visible = true });
        player.Tap("INVITE");
        Until(() => player.Sees(bob.Handle));
        player.Settle().Tap(bob.Handle);
        Until(() => player.Sees("is waiting in a lobby too."));
        Picture("both-host");
        player.Settle().CheckScreen().Tap("JOIN");
        Until(() => player.Sees("THE HOST PICKS") && player.Sees("VUZEZAD") && !player.Popups.IsOpen);
        player.Settle().CheckScreen();
        rival.Leave();
        Until(() => player.Sees("CONNECTION LOST"));
    }

    [Fact]
    public void AGuestIsLedIntoTheRaceAndBack()
    {
        OpenMenus();
        rival = Rival.Host(Caller.SignUp(Server, "Bob"));
        OnlineMultiplayerPopup.ShowJoin();
        player.Settle().Type(rival.Seat.code).Tap("JOIN");
        Until(() => player.Sees("THE HOST PICKS"));
        player.Back();
        Assert.True(player.Popups.IsOpen);
        RewardScenes.GainLevels(1);
        Until(() => RewardOverlays.AnyVisible);

        rival.Lead(MultiplayerPhase.LoadingRace);
        rival.Send(RaceMessage.LoadRace, message => message.Fixed("Vuzezad", 64).Fixed("SPRINT", 32));
        Until(() => rival.Heard.Contains(RaceMessage.RaceReady));
        Assert.False(RewardOverlays.AnyVisible || player.Popups.IsOpen);
        double start = RaceClock.LocalNow + 4;
        rival.Lead(MultiplayerPhase.Countdown, start);
        Until(() => GameManager.Instance.CurrentState == GameState.Racing);
        rival.Lead(MultiplayerPhase.Racing, start);
        player.Wait(30f);
        GameManager.Instance.PlayerCar.TeleportToDistance(GameManager.Instance.Track.RaceEndDistance - 30f, 40f);
        Until(() => rival.Heard.Contains(RaceMessage.FinishClaim) && player.Sees("WAITING"));

        double time = RaceClock.LocalNow - start;
        rival.Lead(MultiplayerPhase.Results, start, own: time - 2, guests: time);
        Until(() => player.Sees("DEFEAT") && player.Sees("+2.000") && player.Sees("PLAY AGAIN"));
        player.Settle().TapAnywhere().Tap("PLAY AGAIN");
        Until(() => rival.Heard.Contains(RaceMessage.RequestRematch));
        rival.Send(RaceMessage.ReturnToLobby);
        rival.Lead(MultiplayerPhase.Lobby);
        Until(() => player.CurrentScreen == typeof(OnlineLobbyScreenView) && player.Sees("LEVEL UP"));
    }

    [Fact]
    public void ARaceThatNeverLoadsForTheOtherLeadsBackAndSaysWhy()
    {
        HostALobby();
        player.TapNow("startButton");
        Until(() => rival.Heard.Contains(RaceMessage.LoadRace));
        Until(() => player.Sees("took too long to load"));
        Picture("too-long");
        player.Settle().CheckScreen().Tap("OK");
        Assert.True(player.CurrentScreen == typeof(OnlineLobbyScreenView) && player.Sees("BOB#"));
        rival.Leave();
        Until(() => player.Sees("WAITING FOR OPPONENT"));
        Assert.False(player.Sees("took too long to load"));
    }

    [Fact]
    public void WhoeverTakesLongOverTheRoadIsWaitedFor()
    {
        HostALobby();
        player.TapNow("startButton");
        Until(() => rival.Heard.Contains(RaceMessage.LoadRace));
        Until(() => rival.Phase == MultiplayerPhase.WaitingForPlayers);
        for (int i = 0; i < 4; i++)
        {
            rival.Send(RaceMessage.RaceLoading);
            player.Wait(15f);
        }
        Assert.True(player.Sees("FOR YOUR RIVAL"));
        Picture("waiting");
        rival.Send(RaceMessage.RaceReady);
        Until(() => rival.Phase == MultiplayerPhase.Racing && GameManager.Instance.CurrentState == GameState.Racing);
        Assert.False(player.Sees("FOR YOUR RIVAL"));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void WhoeverIsOnTheRoadWhenTheTimeIsUpSeesTheResultToo(bool rivalWaits)
    {
        HostALobby();
        player.TapNow("startButton");
        Until(() => rival.Heard.Contains(RaceMessage.LoadRace));
        rival.Send(RaceMessage.RaceReady);
        Until(() => rival.Phase == MultiplayerPhase.Racing && GameManager.Instance.CurrentState == GameState.Racing);
        player.Wait(30f);
        double start = Race.StartTimestamp, crossing = RaceClock.LocalNow;
        rival.SendSnapshot(Near(Keeper.TargetDistance - 5f));
        rival.Claim(crossing, crossing - start);
        Until(() => Race.FinishTimeRemaining > 0f);
        if (!rivalWaits) rival.Leave();
        player.Wait(31f);
        Until(() => player.CurrentScreen == typeof(PostRaceScreenView) && player.Sees("DEFEAT") && player.Sees("TIME RAN OUT"));
        Picture("too-late");
        Until(() => player.Sees("ADD FRIEND"));
        player.Tap("NOT NOW").Wait(3f);
        Assert.Equal(rivalWaits, player.Sees("PLAY AGAIN"));
        if (rivalWaits) rival.Leave();
        Until(() => !player.Sees("PLAY AGAIN"));
    }

    [Fact]
    public void ARaceCanBeLeft()
    {
        HostALobby();
        player.TapNow("startButton");
        Until(() => rival.Heard.Contains(RaceMessage.LoadRace));
        rival.Send(RaceMessage.RaceReady);
        Until(() => rival.Phase == MultiplayerPhase.Racing && GameManager.Instance.CurrentState == GameState.Racing);
        player.Wait(1f).Press(Engine.Key.Escape).Settle();
        Assert.True(player.Popups.IsOpen);
        Picture("leave");
        player.CheckScreen().Press(Engine.Key.Escape).Wait(0.5f);
        Assert.False(player.Popups.IsOpen);
        player.Press(Engine.Key.Escape).Settle().Tap("LEAVE").WaitFor<OnlineScreenView>();
        Assert.False(MultiplayerSessionService.HasActiveSession);
    }

    [Fact]
    public async Task TwoWhoLoseTheConnectionTogetherMeetAgain()
    {
        HostALobby();
        // While the host hears nothing, the guest comes back first.
        MultiplayerManager.Instance.Enabled = false;
        rival = rival.ComeBack();
        Task<bool> back = MultiplayerSessionService.Instance.TryReconnectAsync();
        Until(() => back.IsCompleted && rival.IsConnected);
        MultiplayerManager.Instance.Enabled = true;
        Until(() => rival.Phase == MultiplayerPhase.Lobby);
        Assert.True(await back && rival.IsConnected && Race.Players.Count(slot => slot.ClientId == rival.Seat.client_id) == 1);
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
                if (junk[0] is (byte)RaceMessage.RaceReady or (byte)RaceMessage.RequestRematch) junk[0] = (byte)RaceMessage.ReturnToLobby;
                rival.SendRaw(junk);
            }
        }
        Babble();
        player.TapNow("startButton");
        Until(() => rival.Heard.Contains(RaceMessage.LoadRace));
        rival.Send(RaceMessage.RaceReady);
        Until(() => rival.Phase == MultiplayerPhase.Racing && GameManager.Instance.CurrentState == GameState.Racing);

        Babble();
        double now = RaceClock.LocalNow, start = Race.StartTimestamp;
        rival.SendSnapshot(Near(Keeper.TargetDistance));
        foreach (double time in new[] { 1.0, -5.0, double.NaN, double.PositiveInfinity }) rival.Claim(start + time, time);
        rival.Claim(now + 60, 60);
        rival.Claim(now, now - start, progress: 0.5f);
        Until(() => rival.Snapshots > 20);
        Assert.Equal((MultiplayerPhase.Racing, MultiplayerRaceResult.Racing), (Race.Phase, Race.Players[1].Result));

        rival.Leave();
        player.Wait(25f);
        GameManager.Instance.PlayerCar.TeleportToDistance(GameManager.Instance.Track.RaceEndDistance - 30f, 40f);
        Until(() => player.CurrentScreen == typeof(PostRaceScreenView) && player.Sees("VICTORY") && player.Sees("RIVAL LEFT"));
    }

    static int AllowSilence(TimeSpan time)
    {
        int usual = SeatLink.LongestSilenceMs;
        SeatLink.LongestSilenceMs = (int)time.TotalMilliseconds;
        return usual;
    }

    static FinishLineTrigger Keeper => FinishLineTrigger.Instance;

    static VehicleSnapshot Near(float progress) => new()
    {
        Sequence = (ushort)(RaceClock.LocalNow * 50), Timestamp = RaceClock.LocalNow, Rotation = Quaternion.Identity, Progress = progress,
    };

    void HostALobby()
    {
        OpenMenus();
        OnlineMultiplayerPopup.ShowHost();
        player.Settle();
        Picture("host");
        player.CheckScreen().Tap("CODE ONLY").WaitFor<OnlineLobbyScreenView>();
        Until(() => player.Sees("WAITING FOR OPPONENT"));
        Picture("alone");
        player.CheckScreen();

        rival = Rival.Join(Caller.SignUp(Server, "Bob"), MultiplayerSessionService.Instance.JoinCode);
        Until(() => rival.Phase == MultiplayerPhase.Lobby);
        rival.Introduce("Citizen");
        Until(() => player.Sees("BOB#") && rival.Looks.Count == 2);
        Assert.Equal((LocalPlayerProfile.Handle, "Bob"), (rival.Players[0].DisplayName, DriverHandle.NameOf(rival.Players[1].DisplayName)));
        player.Wait(1f);
        Picture("both");
        player.CheckScreen();
    }

    /// <summary>Lets the host's car cross the line after half a minute on the race's clock.</summary>
    void RaceToTheLine()
    {
        Until(() => rival.Heard.Contains(RaceMessage.LoadRace));
        rival.Send(RaceMessage.RaceReady);
        Until(() => rival.Phase == MultiplayerPhase.Countdown);
        Picture("countdown");
        Until(() => rival.Phase == MultiplayerPhase.Racing && GameManager.Instance.CurrentState == GameState.Racing);
        player.Wait(30f);
        // A fast computer has sent half a minute's messages in a second, and the relay drops what is too much.
        Thread.Sleep(2000);
        var car = GameManager.Instance.PlayerCar;
        int teleports = rival.Teleports;
        car.TeleportToDistance(GameManager.Instance.Track.RaceEndDistance - 30f, 40f);
        Until(() => rival.Teleports > teleports);
        Until(() => player.CurrentScreen == typeof(PostRaceScreenView) && player.IsSettled);
    }

    void OpenMenus()
    {
        player = ScriptedPlayer.Boot("--screen MainMenu --save mid --open-held");
        // How much a race earns differs from run to run, and nobody here waits for a level-up.
        StorySave.Data.xp = (int)PlayerProgression.XpRequiredForLevel(StoryEconomy.Level);
        Client.Node.DestroyNow();
        // Races are timed by the frames that the test lets pass.
        RaceClock.LocalClock = static () => Time.UnscaledNowExact;
        Connect(Server);
        ClientUpdateGate.InstallNow();
        Until(() => OnlineStatus.IsOnline && LocalPlayerProfile.Tag > 0);
    }

    void PollRival() => rival?.Poll();

    void Until(Func<bool> holds)
    {
        for (var patience = new Patience(TimeSpan.FromSeconds(90)); !holds(); Thread.Sleep(2))
        {
            Assert.False(patience.IsOver, $"Waited in vain, showing: {string.Join(" | ", player.Texts)}");
            player.Frame();
        }
    }

    void Picture(string name)
    {
        if (pictures != null) player.SavePicture(Path.Combine(pictures, name + ".png"));
    }
}
