/*
 * Plays online lobbies through the game's own screens against a second player. Caller speaks to
 * the server as another account, Rival takes that account's seat in the session and exchanges race
 * messages, and Player taps and reads the local screen. A test first makes the two friends or
 * opens a lobby, then provokes an event such as a lost host, a late answer or a slow load, and
 * waits with Until for what the screen says. Most checks also look for popups left open, since one
 * would lie over the next screen.
 */
using Vantor.Multiplayer;
using Vantor.Online;
using Vantor.Race;
using Vantor.UI.FrontEnd;
using Vantor.UI.Online;

namespace Vantor.Tests.Online;

public sealed class LobbyTests : DuelTest
{
    [Fact]
    public void AnInviteLeadsToALobbyAndOneThatIsFullGoneOrLostSaysSo()
    {
        OpenMenus();
        Caller bob = Caller.SignUp(Server, "Bob"), ann = Caller.SignUp(Server, "Ann");
        bob.Ask("send_friend_request", new { p_handle = LocalPlayerProfile.Handle });
        // Bob's request must have reached the server before it can be accepted here. The invite
        // further down is sent between friends.
        Answer<object>(done => Client.AnswerFriendRequest(bob.Id, accept: true, outcome => done(outcome)));
        Rival = Rival.Host(bob);
        // The seat comes first, because its code is what the listing and the invite refer to.
        bob.Ask("open_lobby", new { p_join_code = Rival.Seat.code, p_track = "Vuzezad", p_mode = "DRIFT", p_visible = true });
        bob.Ask("invite_to_lobby", new { p_profile_id = Client.PlayerId });
        // A host who has been silent for so long would lose the lobby.
        Until(() => Rival.IsConnected);
        // The server's clock is moved by hand, so the minute passes at once. The rival has to be
        // connected before that.
        Server.Now += TimeSpan.FromMinutes(1);
        // It comes to somebody who does nothing, too.
        Until(() => Player.Sees("invited you to race."));
        Picture("invite");
        // LATER closes the notice but does not decline: the invite still stands on the friends
        // screen, from where it is accepted.
        Player.Settle().CheckScreen().Tap("LATER").Tap("FRIENDS");
        Until(() => Player.Sees("INVITED YOU TO RACE"));
        Player.CheckScreen().Tap("JOIN");
        // The screen type alone is not enough, as the host's name arrives with his messages after
        // the screen has opened.
        Until(() => Player.CurrentScreen == typeof(OnlineLobbyScreenView) && Player.IsSettled && Player.Sees("BOB#"));
        Player.Wait(1f);
        Picture("guest");
        Assert.True(Player.CheckScreen().Sees("VUZEZAD") && Player.Sees("BOB#") && !Player.Sees("START"));

        // Whoever goes back for another car, and is called in again, hears of that too. The listing has gone with his first visit.
        bob.Ask("close_lobby", new { p_join_code = Rival.Seat.code });
        Player.Back().Tap("LEAVE").WaitFor<MainMenuScreenView>();
        Player.Wait(25f);
        bob.Ask("open_lobby", new { p_join_code = Rival.Seat.code, p_track = "Vuzezad", p_mode = "DRIFT", p_visible = true });
        bob.Ask("invite_to_lobby", new { p_profile_id = Client.PlayerId });
        Until(() => Player.Sees("invited you to race."));
        Player.Settle().Tap("JOIN");
        Until(() => Player.CurrentScreen == typeof(OnlineLobbyScreenView) && Player.IsSettled && Player.Sees("BOB#"));

        // As if the host were on the road with somebody who has left him since.
        foreach (MultiplayerPhase phase in new[] { MultiplayerPhase.Racing, MultiplayerPhase.Results })
        {
            Rival.Lead(phase);
            Until(() => Race.Phase == phase && Player.Sees("HOST IS STILL RACING"));
        }
        Picture("host-races");
        // Without this, an identity sent earlier would end the wait below at once. What must be
        // seen is that the guest introduces himself anew after the host's return.
        Rival.Heard.Clear();
        Rival.Send(RaceMessage.ReturnToLobbyRpc);
        Rival.Lead(MultiplayerPhase.Lobby);
        Until(() => Rival.Heard.Contains(RaceMessage.SubmitIdentityRpc) && Player.IsSettled && Player.Sees("BOB#"));
        Assert.False(Player.Popups.IsOpen);

        // The host has waited for the road in vain.
        Rival.Send(RaceMessage.ReturnToLobbyRpc);
        Until(() => Player.Sees("took too long to load"));
        Player.Settle().Tap("OK");

        // Whoever is just about to leave has nothing left to answer.
        Player.Settle().Press(Engine.Key.Escape);
        Until(() => Player.Sees("LEAVE LOBBY"));
        Rival.Leave();
        // The loss takes the place of the question whether to leave. The single tap below leads
        // out, and no popup may remain after it.
        Until(() => Player.Sees("CONNECTION LOST"));
        Assert.Contains(Sight.All(), seen => seen.Graphic is Text text && text.Value.StartsWith("BOB#"));
        Picture("lost");
        Player.Settle().CheckScreen().Tap("RETURN TO MENU").WaitFor<OnlineScreenView>();
        Player.Settle();
        Picture("back");
        Assert.False(Player.Popups.IsOpen);

        Rival.Dispose();
        Rival = Rival.Host(bob);
        // Ann takes the guest's seat and keeps it until the test ends, so the player is the third
        // to come and is refused.
        using var other = Rival.Join(ann, Rival.Seat.code);
        Player.Tap("JOIN").Type(Rival.Seat.code).Tap("JOIN");
        Until(() => Player.Sees("That session is already full."));
        Picture("refused");
        // Whoever was refused types on at once.
        Player.Settle().CheckScreen();
        // No tap on the field comes first. The keys reach the code only if the field has the focus
        // again once the refusal is shown.
        foreach (char _ in Rival.Seat.code) Player.Press(Engine.Key.Backspace);
        Player.Type("ZZZZZZ").Press(Engine.Key.Enter);
        Until(() => Player.Sees("invalid or has expired."));
        Player.Settle().CheckScreen().Type("Y").Tap("CANCEL");
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TwoWhoBothHostMeetInOneLobby(bool byLink)
    {
        OpenMenus();
        Caller bob = Caller.SignUp(Server, "Bob");
        Answer<object>(done => Client.SendFriendRequest(bob.Handle, outcome => done(outcome)));
        // Fetched before Bob asks back, so this list cannot show the friendship yet. The two
        // requests cross, and nobody has to accept one.
        Answer<FriendsSnapshot>(done => Client.FetchFriends(done));
        bob.Ask("send_friend_request", new { p_handle = LocalPlayerProfile.Handle });
        OnlineMultiplayerPopup.ShowHost();
        Player.Settle().Tap("FRIENDS").WaitFor<OnlineLobbyScreenView>();
        Rival = Rival.Host(bob);
        bob.Ask("open_lobby", new { p_join_code = Rival.Seat.code, p_track = "Vuzezad", p_mode = "DRIFT", p_visible = true });
        // Within a frame, as the game does, so that what it awaits resumes on no other thread.
        if (byLink) MainThread.Post(() => InviteLinks.Receive($"Race me in Vantor: {InviteLinks.LobbyLink(Rival.Seat.code, bob.Handle)}"));
        else
        {
            Player.Tap("INVITE");
            Until(() => Player.Sees(bob.Handle));
            Player.Settle().Tap(bob.Handle);
            Until(() => Player.Sees("is waiting in a lobby too."));
            Picture("both-host");
            Player.Settle().CheckScreen().Tap("JOIN");
        }
        Until(() => Player.Sees("THE HOST PICKS") && Player.Sees("VUZEZAD") && !Player.Popups.IsOpen);
        Player.Settle().CheckScreen();
        // This tells guest from host: a guest loses the connection when the other leaves, while a
        // host goes back to waiting for an opponent.
        Rival.Leave();
        Until(() => Player.Sees("CONNECTION LOST"));
    }

    /// <summary>
    /// Leaves the player as host in an empty lobby, with Bob as a friend on the server. Bob has no
    /// seat in the session yet; a test that needs him there joins with the returned caller.
    /// </summary>
    Caller HostWithAFriend()
    {
        OpenMenus();
        Caller bob = Caller.SignUp(Server, "Bob");
        bob.Ask("send_friend_request", new { p_handle = LocalPlayerProfile.Handle });
        Answer<object>(done => Client.AnswerFriendRequest(bob.Id, accept: true, outcome => done(outcome)));
        OnlineMultiplayerPopup.ShowHost();
        Player.Settle().Tap("FRIENDS").WaitFor<OnlineLobbyScreenView>();
        return bob;
    }

    [Fact]
    public void WhoeverPartsWhileHeIsBeingInvitedIsNotCalledUnknown()
    {
        Caller bob = HostWithAFriend();
        Player.Tap("INVITE");
        Until(() => Player.Sees(bob.Handle));
        // The friendship ends after the list has been drawn, so the tap below acts on a row that
        // is out of date. The server's refusal must then be put down to the lost friendship.
        bob.Ask("remove_friend", new { p_profile_id = Client.PlayerId });
        Player.Settle().Tap(bob.Handle);
        Until(() => Player.Sees($"{bob.Handle} is no longer your friend."));
        Player.Settle().CheckScreen();
    }

    [Fact]
    public void AnAnswerThatComesLateDoesNotLieOverTheRace()
    {
        // Two answers are held back, that to an invite and that to a respect. They are let go
        // while the race loads, when a popup would cover the road.
        Caller bob = HostWithAFriend();
        (var late, var later) = (new TaskCompletionSource(), new TaskCompletionSource());
        Line.HoldAnswer("invite_to_lobby", late.Task);
        Line.HoldAnswer("give_respect", later.Task);
        Player.Tap("INVITE");
        Until(() => Player.Sees(bob.Handle));
        Player.Settle().Tap(bob.Handle);
        FriendsScreenView.GiveCarRespect(new() { id = bob.Id, handle = bob.Handle });
        // Both requests must be on their way before the race starts, or there would be no late
        // answer to test.
        Until(() => Line.Count("invite_to_lobby") + Line.Count("give_respect") == 2);
        // Nor does the menu that calls others in, once somebody has come.
        Player.Tap("INVITE");
        Until(() => Player.Popups.IsOpen);
        Rival = Rival.Join(bob, MultiplayerSessionService.Instance.JoinCode);
        Until(() => Rival.Phase == MultiplayerPhase.Lobby);
        Rival.Introduce("Citizen");
        // Bob's introduction, and not a tap, closes the invite menu.
        Until(() => !Player.Popups.IsOpen && Player.Sees("BOB#"));
        Player.TapNow("startButton");
        Until(() => Rival.Heard.Contains(RaceMessage.LoadRaceRpc));
        late.SetResult();
        later.SetResult();
        Rival.Send(RaceMessage.RaceReadyRpc);
        Until(() => Rival.Phase == MultiplayerPhase.Racing && GameManager.Instance.CurrentState == GameState.Racing);
        // Gives a popup a second of racing in which to show itself, so that the check below does
        // not pass too early.
        Player.Wait(1f);
        Assert.False(Player.Popups.IsOpen);

        Player.Press(Engine.Key.Escape).Settle().Tap("LEAVE");
        // The answer about the respect was kept and comes up after the race. The one about the
        // invite is dropped, as a single OK leaves no popup open.
        Until(() => Player.Sees("You gave"));
        Player.Settle().Wait(1f).Tap("OK");
        Assert.False(Player.Popups.IsOpen);
    }

    [Fact]
    public void ARaceThatNeverLoadsForTheOtherLeadsBackAndSaysWhy()
    {
        HostALobby();
        Player.TapNow("startButton");
        // The rival hears the order to load but never reports that he is ready, so the host's
        // patience runs out.
        Until(() => Rival.Heard.Contains(RaceMessage.LoadRaceRpc));
        Until(() => Player.Sees("took too long to load"));
        Picture("too-long");
        Player.Settle().CheckScreen().Tap("OK");
        Assert.True(Player.CurrentScreen == typeof(OnlineLobbyScreenView) && Player.Sees("BOB#"));
        Rival.Leave();
        Until(() => Player.Sees("WAITING FOR OPPONENT"));
        // The reason belongs to the try with that guest and must not stay on the screen when he
        // has gone.
        Assert.False(Player.Sees("took too long to load"));
    }

    [Fact]
    public void AGuestWhoLeavesAsTheRaceLoadsTakesNobodyOntoTheRoad()
    {
        HostALobby();
        Player.TapNow("startButton");
        // Leaving is timed to fall within the load. The transition has to finish and lead back to
        // the lobby with no track left behind.
        Until(() => Player.Navigator.IsRaceLoading());
        Rival.Leave();
        Until(() => Race.Players.Count == 1 && !Player.Navigator.TransitionRunning);
        Player.Wait(1f).CheckScreen();
        Assert.True(Player.CurrentScreen == typeof(OnlineLobbyScreenView) && Player.Sees("WAITING FOR OPPONENT"));
        Assert.Null(GameManager.Instance.Track);
    }

    [Fact]
    public void WhoeverTakesLongOverTheRoadIsWaitedFor()
    {
        HostALobby();
        Player.TapNow("startButton");
        Until(() => Rival.Heard.Contains(RaceMessage.LoadRaceRpc));
        Until(() => Rival.Phase == MultiplayerPhase.WaitingForPlayers);
        // On the relay's way, seconds would pass for the host.
        void Hear(RaceMessage word) => Race.Receive(Rival.Seat.client_id, [(byte)word]);
        // Four rounds of 15 seconds make a minute. The repeated RaceLoading keeps the wait alive,
        // where a silent rival would be given up.
        for (int i = 0; i < 4; i++)
        {
            Hear(RaceMessage.RaceLoading);
            Player.Wait(15f);
        }
        Assert.True(Player.Sees("FOR YOUR RIVAL"));
        Picture("waiting");
        // The arrows, which drive, lead to the popup's buttons meanwhile.
        Player.Device = InputDevice.Keys;
        // Calls up the question whether to leave and takes it back; the wait must go on unharmed
        // behind it.
        Player.Press(Engine.Key.Escape).Settle().Tap("CANCEL");
        Hear(RaceMessage.RaceReadyRpc);
        Until(() => Race.Phase == MultiplayerPhase.Countdown);
        // The countdown lands where it stood.
        Assert.False(Player.Frame().Sees("FOR YOUR RIVAL"));
        Until(() => Rival.Phase == MultiplayerPhase.Racing && GameManager.Instance.CurrentState == GameState.Racing);
    }

    [Fact]
    public async Task TwoWhoLoseTheConnectionTogetherMeetAgain()
    {
        HostALobby();
        // While the host hears nothing, the guest comes back first.
        MultiplayerManager.Instance.Enabled = false;
        Rival = Rival.ComeBack();
        Task<bool> back = Begin(() => MultiplayerSessionService.Instance.TryReconnectAsync());
        Assert.True(Player.Sees("RECONNECTING") && !Player.Sees("READY"));
        Until(() => back.IsCompleted && Rival.IsConnected);
        MultiplayerManager.Instance.Enabled = true;
        Until(() => Rival.Phase == MultiplayerPhase.Lobby);
        // The returning guest must get his old slot again. A second one with the same client id
        // would count him twice.
        Assert.True(await back && Rival.IsConnected && Race.Players.Count(slot => slot.ClientId == Rival.Seat.client_id) == 1);
    }
}
