/*
 * Checks the popups around online play against a test server: who is let in, account recovery and
 * deletion, news of builds and friends, and the pickers for location and badge. The constructor
 * boots a player at the main menu for each test. Tests that need an account call Join first, then
 * use Await in place of the player's own waiting, so that client and server get their turns while
 * the screen is watched.
 */
using Vantor.App;
using Vantor.Online;
using Vantor.Tests.Online;
using Vantor.UI.FrontEnd;
using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.Tests.UI.FrontEnd;

public sealed class OnlinePopupTests : OnlineTest
{
    readonly ScriptedPlayer player;

    public OnlinePopupTests() => player = ScriptedPlayer.Boot("--screen MainMenu --save mid");

    [Fact]
    public void TheGateAdmitsOrSaysWhyNot()
    {
        (OnlineState State, bool NeedsConnection, string Refusal)[] cases =
        [
            (OnlineState.Online, true, null), (OnlineState.Offline, false, null), (OnlineState.Connecting, false, null),
            (OnlineState.Offline, true, "Go online to use Records."), (OnlineState.Connecting, true, "Connecting to Records."),
            (OnlineState.NoAccount, false, "Create a free account to use Records."), (OnlineState.NeedsRecovery, false, "Account Problem"),
        ];
        // A null refusal means the player is let in without a popup. Otherwise TryEnter returns
        // false and says why, and Back closes that popup so the next case starts without one.
        foreach ((OnlineState state, bool needsConnection, string refusal) in cases)
        {
            OnlineStatus.Set(state);
            Assert.Equal(refusal == null, OnlineAccess.TryEnter("Records", needsConnection, OnlineFeature.Records));
            Assert.Equal(refusal != null, player.Popups.IsOpen);
            if (refusal != null) player.WaitForText(refusal).Settle().CheckScreen().Back();
        }

        OnlineStatus.Set(OnlineState.Online);
        OnlineStatus.SetUpdateRequired(true);
        // A required update shuts out what needs a connection, while the rest stays open even to
        // an outdated game.
        Assert.True(OnlineAccess.TryEnter("Records", requiresConnection: false, OnlineFeature.Records));
        Assert.False(OnlineAccess.TryEnter("Records", requiresConnection: true, OnlineFeature.Records));
        player.WaitForText("Update to play online.");
    }

    [Fact]
    public void WithKeysNobodyBeginsOnTheWayToLoseTheAccount()
    {
        OnlineAccess.ShowRecovery();
        player.Settle().Press(Engine.Key.Up);
        // Up must land on the harmless choice, so that a hasty Enter does not start a new account.
        Assert.Equal("TRY AGAIN", KeyCursor.Target.FindInChildren<Text>().Value);
        player.Back();
        OnlineAccess.ConfirmNewAccount();
        player.Settle().Press(Engine.Key.Up).Press(Engine.Key.Enter).Settle();
        // Enter on the button reached by Up closes the question and opens no further step.
        Assert.False(player.Popups.IsOpen);
    }

    [Fact]
    public void AnAccountIsDeletedOnlyOnTheWordAndCanBeMadeAgain()
    {
        Join();
        player.Tap("settingsButton").Tap("ACCOUNT");
        Await("EVERYONE").Tap("friendRequestsRow");
        // An incomplete word deletes nothing. It stays in the field, so the letters typed next
        // complete it: del and eted make deleted.
        Await("NOBODY").CheckScreen().Tap("DELETE ACCOUNT").Type("del").Tap("Delete Permanently");
        Assert.Equal(1, Server.Count($"players"));
        // Enter alone deletes nothing; an arrow leads out of the field to the buttons.
        player.Type("eted").Press(Engine.Key.Enter).Settle().CheckScreen()
            .Press(Engine.Key.Down).Wait(0.3f).Press(Engine.Key.Right).Press(Engine.Key.Enter);
        Await("Account Deleted").Tap("Continue");
        Assert.Equal(0, Server.Count($"players"));

        player.Tap("settingsButton").Tap("ACCOUNT").Tap("accountRow").Tap("CREATE ACCOUNT");
        Await("CONTINUE");
        // The server has one player again, so deletion does not bar this device from a new
        // account.
        Assert.Equal(1, Server.Count($"players"));
    }

    [Fact]
    public void ANewBuildIsAnnouncedOnceAndFriendNewsIsCounted()
    {
        // One above the client's own number makes this build the older one. It is set before Join
        // so that the new connection already meets it.
        Server.Configure(settings => settings.LatestBuild = ClientBuild.Number + 1);
        Join();
        Await("A new version is available.").Tap("NOT NOW").Wait(1f);
        Assert.False(player.Popups.IsOpen);

        Caller.SignUp(Server, "Bob").Ask("send_friend_request", new { p_handle = Client.Username });
        // Whoever asks while the list is being read already gets that one.
        RunUntil(() => Answer<FriendsSnapshot>(done => Client.FetchFriends(done, forceRefresh: true)).incoming.Length == 1);
        // The badge is looked for after leaving the main menu and coming back, with the request
        // already fetched.
        player.Tap("PLAY").WaitFor<PlayScreenView>().Back().Locate("friendsButton/badge");
    }

    [Fact]
    public void ALocationIsPickedAndANewCountryClearsTheRegion()
    {
        int changes = 0;
        LocationPickerPopup.Show(() => changes++);
        player.Settle().Press(Engine.Key.Down).Press(Engine.Key.Enter);    // they begin at the country that is missing
        // The search takes a country's code as well as part of a name: jp finds Japan, and gunm
        // finds Gunma.
        player.Settle().Type("jp").CheckScreen().Tap("JAPAN").Tap("regionButton").Type("gunm").Tap("GUNMA");
        // The callback has run twice, once for the country and once for the region.
        Assert.Equal(("JP", "Gunma", 2), (Client.CountryCode, Client.RegionName, changes));
        player.CheckScreen().Tap("countryButton").Type("norw").Press(Engine.Key.Enter).Settle();
        // Gunma does not belong to the new country, so the region is emptied and not carried over.
        Assert.Equal(("NO", ""), (Client.CountryCode, Client.RegionName));
        player.Tap("regionButton").Type("zzz").WaitForText("NO REGIONS FOUND").Back().Tap("DONE");
    }

    [Fact]
    public void OnlyAHeldBadgeCanBeWorn()
    {
        // Declared first because the callback refers to the variable that is being assigned. A
        // choice comes back through Set, which keeps the held badges and changes the one worn.
        BadgePickerData data = null;
        data = new BadgePickerData([1], 0, code => data.Set(data.Held, code));
        player.Popups.Show(new PopupRequest("Badge", "",
            contentPrefab: Assets.Load<Template>(BadgePickerContent.ContentPath), payload: data));
        // Inactive rows are left out, so that the indexes below count what the player sees.
        List<BadgeRowView> rows =
            player.Settle().CheckScreen().Popups.Top.Node.FindAllInChildren<BadgeRowView>().FindAll(row => row.Node.Active);
        player.Tap(rows[1].Node).TapAt(rows[^1].Node.Rect().ScreenRect.Center);
        // Badge 1 is held and goes on at the first tap. The tap on the last row, which is not
        // held, leaves it in place.
        Assert.Equal(1, data.Worn);
        player.Tap("NO BADGE");
        Assert.Equal(0, data.Worn);
    }

    void Join()
    {
        // The old client has to be gone at once, before Connect brings a new one, so that the two
        // do not run side by side.
        Client.Node.DestroyNow();
        Connect(Server);
        GameLoop.Advance(61);
        Settle();
    }

    ScriptedPlayer Await(string text)
    {
        // Every check also moves the player one frame on, so the screen keeps up with the server's
        // answers. Settling afterwards lets callers tap straight away.
        RunUntil(() => player.Frame().Sees(text));
        return player.Settle();
    }
}
