using Vantor.Multiplayer;
using Vantor.Online;
using Vantor.Replay;

namespace Vantor.Tests.Online;

public sealed class FriendTests : OnlineTest
{
    const string Sample = "SampleScreenView";

    public override void Dispose()
    {
        SafeMoment.NewsList.Remove(Sample);
        SafeMoment.ShowList.Remove(Sample);
        base.Dispose();
    }

    [Fact]
    public void FriendsAreReadOnceForAllWhoAskAndServedOffline()
    {
        Caller bob = Caller.SignUp(Server, "Bob");
        GoOnline();
        FriendActionOutcome Request(string handle) => Answer<FriendActionOutcome>(done => Client.SendFriendRequest(handle, done));
        Assert.Equal([FriendActionOutcome.NotFound, FriendActionOutcome.NotFound, FriendActionOutcome.Self, FriendActionOutcome.Requested],
            new[] { "ab#1", "Nobody#1", Client.Username, $" {bob.Handle.Replace('#', '-')} " }.Select(Request));
        bob.Ask("answer_friend_request", new { p_profile_id = Client.PlayerId, p_accept = true });

        Client.FetchFriends(null);
        Assert.True(Answer<FriendsSnapshot>(done => Client.FetchFriends(done)).IsFriend(bob.Id));
        Assert.Equal(bob.Handle, Answer<ProfileCard>(done => Client.FetchProfileCard(bob.Id, done)).handle);
        Quit();
        SupabaseBootstrap.Create(null);
        GameLoop.Advance();
        Assert.Single(Answer<FriendsSnapshot>(done => Client.FetchFriends(done, forceRefresh: true)).friends);
        Assert.Equal((FriendActionOutcome.Offline, 1), (Request(bob.Handle), Line.Count("get_friends")));
    }

    [Fact]
    public void WhatIsNewAmongFriendsStandsOnTheirBoardAtOnce()
    {
        Caller bob = Caller.SignUp(Server, "Bob");
        GoOnline();
        PublishTime(90);
        Settle();
        LeaderboardRow First() => Answer<BoardPage>(done => Client.FetchBoardTop(drift: false, Key, null, "friends", done)).Rows[0];
        FriendsSnapshot Friends() => Answer<FriendsSnapshot>(done => Client.FetchFriends(done, forceRefresh: true));

        bob.Drive(Key, Car, 85_000);
        Client.SendFriendRequest(bob.Handle, null);
        RunUntil(() => Friends().outgoing.Length == 1);
        Assert.True(First().is_me);
        bob.Ask("answer_friend_request", new { p_profile_id = Client.PlayerId, p_accept = true });
        Assert.Single(Friends().friends);
        Assert.Equal(85_000, First().time_ms);

        PublishTime(84);
        Settle();
        Assert.True(First().is_me);
        Server.Now += TimeSpan.FromSeconds(1);
        bob.Drive(Key, Car, 83_500);
        Assert.Equal(83_500, Assert.Single(Friends().news).their_value);
        Assert.Equal(83_500, First().time_ms);
        Friends();
        First();
        Assert.Equal(4, Line.Count("get_leaderboards"));
    }

    [Fact]
    public void WhatIsDoneWhileTheFriendsAreReadIsSeenHoweverOften()
    {
        Caller[] others = [Caller.SignUp(Server, "Bob"), Caller.SignUp(Server, "Cat")];
        GoOnline();
        TaskCompletionSource[] answers = [new(), new()];
        foreach (TaskCompletionSource answer in answers) Line.HoldAnswer("get_friends", answer.Task);
        FriendsSnapshot read = null;
        Client.FetchFriends(snapshot => read = snapshot);
        for (int i = 0; i < 2; i++)
        {
            RunUntil(() => Line.Count("get_friends") > i);
            Answer<FriendActionOutcome>(done => Client.SendFriendRequest(others[i].Handle, done));
            answers[i].SetResult();
        }
        RunUntil(() => read != null);
        Assert.Equal(2, read.outgoing.Length);
    }

    [Fact]
    public void AHandleThatKeepsFailingIsAskedForEverMoreRarely()
    {
        GoOnline();
        Line.Answer("send_friend_request", 500, times: 9);
        int[] sent = [.. new[] { 0, 29, 2, 59, 2 }.Select(seconds =>
        {
            GameLoop.Advance(seconds);
            Assert.Equal(FriendActionOutcome.Failed, Answer<FriendActionOutcome>(done => Client.SendFriendRequest("Bob#1", done)));
            return Line.Count("send_friend_request");
        })];
        Assert.Equal([1, 1, 2, 2, 3], sent);
    }

    [Fact]
    public void FriendsOfANewAccountSeeThePlayersCarAtOnce()
    {
        CarInventory.AddCar(Car, CarAcquisitionSource.Dealer);
        GoOnline();
        FriendsCoordinator.InstallNow();
        RunUntil(() => Line.Count("publish_showcase") == 1);

        Assert.True(Verdict(Client.DeleteAccount).Worked);
        Assert.True(Verdict(Client.CreateAccount).Worked);
        RunUntil(() => Line.Count("publish_showcase") == 2);
    }

    [Fact]
    public void FriendsSeeTheFavouriteCarAsItStandsInTheGarage()
    {
        Caller bob = Caller.SignUp(Server, "Bob");
        CarInventory.AddCar(Car, CarAcquisitionSource.Dealer);
        OwnedCarData favourite = CarInventory.AddCar("Lissa", CarAcquisitionSource.Dealer);
        favourite.odometerMeters = 1000;
        using (CarLoadoutKey.Use(favourite)) SelectionState.SetPaintColor(CarInventory.DefinitionOf(favourite), "pc-4-5");
        GoOnline();
        Befriend(bob);
        FriendsCoordinator.InstallNow();
        RunUntil(() => Server.Count($"players where car = 'Lissa'") == 1);
        FriendEntry seen = bob.Ask("get_friends").As<FriendsSnapshot>().friends.Single();
        Assert.Equal("pc-4-5", WireJson.ReadOrDefault<GhostMetadata>(seen.snapshot).PaintColorId);
    }

    [Fact]
    public void ALobbyIsListedWhileItsHostWaits()
    {
        Caller bob = Caller.SignUp(Server, "Bob");
        GoOnline();
        Befriend(bob);
        FriendsCoordinator.InstallNow();
        MultiplayerSessionService.EnsureMultiplayerRoot();
        GameLoop.Advance();

        FriendLobbyTracker.CodeOnly = true;
        Assert.True(Await(() => MultiplayerSessionService.Instance.HostAsync()).Success);
        Assert.Equal(FriendActionOutcome.Done, Answer<FriendActionOutcome>(done => FriendLobbyTracker.Instance.Invite(bob.Id, done)));
        Assert.Equal((1, 0), (Server.Count($"invites"), Server.Count($"listings where visible = 1")));
        FriendLobbyTracker.Instance.Evaluate();
        RunUntil(() => Server.Count($"listings") == 0);

        FriendLobbyTracker.CodeOnly = false;
        FriendLobbyTracker.Instance.Evaluate();
        RunUntil(() => Server.Count($"listings where visible = 1") == 1);
        GameLoop.Advance(121);
        RunUntil(() => Line.Count("open_lobby") == 3);
        // A host who has minimised the game renews nothing, but waits on.
        Server.Now += TimeSpan.FromMinutes(20);
        Assert.Single(bob.Ask("get_lobbies").As<FriendLobby[]>());
        bob.Send("POST /rooms/join", new { code = MultiplayerSessionService.Instance.JoinCode });
        RunUntil(() => Server.Count($"listings") == 0);
    }

    [Fact]
    public void NewsAndLinksWaitForAQuietScreen()
    {
        Caller bob = Caller.SignUp(Server, "Bob"), cat = Caller.SignUp(Server, "Cat");
        ScriptedPlayer player = ScriptedPlayer.Boot("--screen Sample --save mid");
        Client.Node.DestroyNow();
        Connect(Server);
        GameLoop.Advance(61);
        RunUntil(() => FriendsCoordinator.IsReady && Server.Count($"players where car <> ''") == 1);
        PublishTime(90);
        PublishTime(91, Key + "__yb");
        Settle();
        Befriend(bob);
        Server.Now += TimeSpan.FromSeconds(1);
        bob.Drive(Key, Car, 89_234);
        bob.Drive(Key + "__yb", Car, 90_500);
        Client.SetFriendRequests(true, null);
        InviteLinks.Receive(InviteLinks.FriendLink(cat.Handle));
        RunUntil(() => FriendsCoordinator.Instance.HasNews);
        Assert.False(player.Wait(1).Popups.IsOpen);

        SafeMoment.NewsList.Add(Sample);
        SafeMoment.ShowList.Add(Sample);
        // The answer to the link comes from the server whenever it likes, even on top of the news while that is tapped away.
        bool isDone() => !InviteInbox.HasWork && Server.Count($"players where news_seen_at > 0") == 1 && !player.Popups.IsOpen;
        (string answer, bool answered, bool sawNews) = ($"Friend request sent to {cat.Handle}", false, false);
        player.KeepsPace = true;
        while (player.WaitUntil(() => player.Popups.IsOpen || isDone(), "the next popup").Settle().Popups.IsOpen)
        {
            if (player.CheckScreen().Sees(answer))
            {
                answered = true;
                player.Tap("OK");
                continue;
            }
            sawNews = true;
            Assert.All([$"{bob.Handle} beat your", "by 0.766 s.", "by 0.5 s.", "RACE THEIR GHOST"], text => Assert.True(player.Sees(text)));
            player.Tap("LATER");
        }
        Assert.True(answered && sawNews);
        Assert.Equal(LocalPlayerProfile.Handle, Assert.Single(cat.Ask("get_friends").As<FriendsSnapshot>().incoming).handle);
    }

    [Fact]
    public void NewsThatThePlayerHasAnsweredIsNotToldAnyMore()
    {
        Caller bob = Caller.SignUp(Server, "Bob");
        GoOnline();
        FriendsCoordinator.InstallNow();
        PublishTime(90);
        Settle();
        Befriend(bob);
        Server.Now += TimeSpan.FromSeconds(1);
        bob.Drive(Key, Car, 85_000);
        Client.SetFriendRequests(true, null);
        RunUntil(() => FriendsCoordinator.Instance.HasNews);

        PublishTime(84);
        RunUntil(() => !FriendsCoordinator.Instance.HasNews);
    }

    static void Befriend(Caller other)
    {
        other.Ask("send_friend_request", new { p_handle = Client.Username });
        Assert.Equal(FriendActionOutcome.Accepted, Answer<FriendActionOutcome>(done => Client.AnswerFriendRequest(other.Id, true, done)));
    }
}
