/*
 * Changes the server, the account or the friends while the hub, the main menu, the settings or the
 * profile is open, and checks that the screen follows. Each test opens the game through the base
 * class, causes the change from outside the screen, and waits for the text or badge that tells of
 * it.
 */
using Vantor.Online;
using Vantor.UI.FrontEnd;
using Vantor.UI.Online;

namespace Vantor.Tests.UI.Online;

/// <summary>The hub and the main menu while things change under them.</summary>
public sealed class HubScreenTests : OnlineScreenTest
{
    const string Board = "Vuzezad.s1__yb";

    [Fact]
    public void RecordsThatCouldNotBeReadAreATapAway()
    {
        Open("--screen MainMenu");
        // The failure is arranged before the hub opens, because opening it sends the request.
        Line.Answer("get_my_best_records", 500);
        Player.Navigator.OpenOnline();
        Player.WaitFor<OnlineScreenView>().WaitForText("TRY AGAIN").CheckScreen();
        Snap("hub-failed");
        Player.Tap("choose").WaitForText("NO TIMES YET");
    }

    [Fact]
    public void WhoeverNeedsANewLoginFindsTheirRecordsAgain()
    {
        Open("--screen Online");
        PublishTime(100f, Board);
        Player.WaitForText("1:40.00").WaitUntil(() => !Client.IsSyncing, "the upload");
        Server.Backend.Database.Write(sql => sql.Run($"delete from logins"));
        // The logins are gone, but the game learns of it only by asking, so it is made to ask.
        Client.SetFriendRequests(true, null);
        Player.WaitForText("ACCOUNT REQUIRED").Tap("FRIENDS").Tap("NEW ACCOUNT").Tap("START NEW ACCOUNT").WaitForText("CONTINUE").Tap("CONTINUE");
        Player.WaitForText("1:40.00");
        // Single fails on no error as well as on a second one.
        Assert.Single(TakeErrors());
    }

    [Fact]
    public void NewsThatWereReadAreNoLongerCounted()
    {
        Caller bob = Caller.SignUp(Server, "Bob");
        Open("--screen MainMenu");
        PublishTime(100f, Board);
        bob.Ask("send_friend_request", new { p_handle = LocalPlayerProfile.Handle });
        Answer<object>(done => Client.AnswerFriendRequest(bob.Id, accept: true, outcome => done(outcome)));
        Player.WaitUntil(() => !Client.IsSyncing, "the upload");
        // Each better time comes eleven minutes after the last, and the call at the end puts the
        // game in touch with the server again.
        void BeatThePlayer(int time)
        {
            Server.Now += TimeSpan.FromMinutes(11);
            bob.Drive(Board, Car, time);
            Client.SetFriendRequests(true, null);
        }
        BeatThePlayer(95_000);
        Player.WaitForText("RACE THEIR GHOST").Settle().Tap("LATER");
        BeatThePlayer(94_000);
        // 100 s against 94,000 ms makes "BY 6.00 S". The first news was put off with LATER, so the
        // friends screen is opened here for the first time.
        Player.WaitUntil(() => Badge, "the news").Tap("FRIENDS").WaitFor<FriendsScreenView>().WaitForText("BY 6.00 S").Back().WaitFor<MainMenuScreenView>();
        Player.WaitUntil(() => !Badge, "the end of the news");
    }

    bool Badge => Player.View<MainMenuScreenView>().Node.FindDescendant("friendsButton").FindDescendant("badge").Active;

    [Fact]
    public void SettingsAndLicenceThatWereOpenedOfflineFollowTheServer()
    {
        Open("--screen MainMenu");
        LoseServer();
        // With the server gone, nothing can refill the cleared cache before the settings open.
        OnlineCache.ClearAccount();
        Assert.True(LocalPlayerProfile.TrySetDisplayName("Newcomer", out _));
        Player.Tap("settingsButton").Tap("ACCOUNT").WaitForText("REQUESTS-");
        Server.Start();
        Player.WaitForText("EVERYONE").Back();

        LoseServer();
        Assert.True(LocalPlayerProfile.TrySetDisplayName("Offliner", out _));
        Player.Tap("PROFILE").WaitForText("----");
        Server.Start();
        // The text is put together after the wait has ended, so it holds the new tag, padded to
        // four digits: 42 is looked for as "0042".
        Player.WaitUntil(() => LocalPlayerProfile.Tag > 0, "the new name's tag").WaitForText($"{LocalPlayerProfile.Tag:0000}");
    }
}
