/*
 * Takes the friends screen and the driver's licence through whole visits, while other drivers act
 * directly on the test server through Caller.Ask. What they do reaches the client only when it
 * next reads from the server, so the tests wait for a text or fetch the list themselves before
 * they go on. Several tests are about that gap: lists that shift under a finger, friends who have
 * already left, and a server that was away. Server.Now is moved so that events have distinct
 * times.
 */
using Vantor.Online;
using Vantor.UI.FrontEnd;
using Vantor.UI.Online;
using Vantor.UI.Race;

namespace Vantor.Tests.UI.Online;

public sealed class FriendsScreenTests : OnlineScreenTest
{
    const string Board = "Vuzezad.s1__yb";

    [Fact]
    public void ADriverBecomesAFriendBeatsATimeAndIsChallenged()
    {
        Caller bob = Caller.SignUp(Server, "Bob"), ann = Caller.SignUp(Server, "Ann");
        Open("--screen Online");
        string own = LocalPlayerProfile.Handle;
        // The time of 100 seconds that the friends have to beat later on.
        PublishTime(100f, Board);
        // No car's name is longer.
        Answer<object>(done => Client.PublishShowcase("Gazelle", """{"CarId":"Gazelle"}""", true, 4, outcome => done(outcome)));
        // The hub may still be reading the list, and the screen would wait for the same answer.
        Answer<FriendsSnapshot>(done => Client.FetchFriends(done));
        Assert.Null(bob.Ask("send_friend_request", new { p_handle = own }).Error);
        Player.Tap("FRIENDS").WaitFor<FriendsScreenView>().WaitForText("Nothing new yet").CheckScreen();
        Snap("friends-empty");
        Player.Tap("REQUESTS").WaitForText("ADDED YOU").CheckScreen();
        Snap("friends-requests");
        // Buttons are reached by keys as well: from the decline button, Left leads to the one that
        // accepts.
        KeyCursor.Wake(Player.View<FriendsScreenView>().Node.FindDescendant("declineButton"));
        Player.Press(Engine.Key.Left);
        Assert.Equal("actionButton", KeyCursor.Target.Name);
        // The place is kept because the button vanishes after the first tap. The second tap falls
        // on what has taken its place and must not open anything.
        Vector2 addBack = Player.Locate("ADD BACK");
        Player.TapAt(addBack).TapAt(addBack).WaitForText("FRIENDS 1");
        Assert.False(Player.Wait(0.5f).Popups.IsOpen);

        Player.Tap("ADD FRIEND").Type("Nobody -17").Tap("ADD").WaitForText("No driver with that tag.");
        Player.Popups.Top.Content.InputField.Value = "";
        // A whole pasted message is accepted: the driver's tag is picked out of the text and the
        // link around it.
        Player.Popups.Top.Content.InputField.Paste($"Add me on Vantor: {ann.Handle} {InviteLinks.FriendLink(ann.Handle)}");
        Client.BlockPlayer(ann.Id, null);
        Player.WaitUntil(() => Client.IsBlocked(ann.Id), "the block");
        Player.Tap("ADD").WaitForText($"You have blocked {ann.Handle}").CheckScreen();
        Snap("friends-unblock");
        // One tap does both: it lifts the block and sends the request that the block had stood in
        // the way of.
        Player.Tap("UNBLOCK");
        Player.WaitForText($"Friend request sent to {ann.Handle}").Tap("OK").WaitForText("WAITING FOR THEM");

        // The player's own time must be on the server before the others drive, or there would be
        // nothing for them to beat.
        Player.WaitUntil(() => !Client.IsSyncing, "the upload");
        Caller cat = Caller.SignUp(Server, "Cat");
        cat.Ask("send_friend_request", new { p_handle = own });
        Client.AnswerFriendRequest(cat.Id, accept: true, null);
        Player.WaitForText("FRIENDS 2");
        Server.Now += TimeSpan.FromMinutes(10);
        Assert.Null(cat.Drive(Board, "TR86", 98_000).Error);
        Server.Now += TimeSpan.FromSeconds(1);
        // Drive takes milliseconds: 95,000 against the player's 100 seconds gives the 5.00 s in
        // the feed. Cat's 98,000 came a second earlier.
        Assert.Null(bob.Drive(Board, "TR86", 95_000).Error);
        bob.Ask("give_respect", new { p_profile_id = Client.PlayerId, p_subject = "car" });
        bob.Ask("publish_showcase", new { p_car_id = "TR86", p_snapshot = "{\"CarId\":\"TR86\"}", p_picked = false, p_level = 7 });
        // The feed is opened, left for 15 seconds and tapped again, so that it is read anew after
        // the events above.
        Player.Tap("FEED").Wait(15f).Tap("FEED").WaitForText("BEAT YOUR VUZEZAD S1 BY 5.00 S").CheckScreen();
        Snap("friends-feed");
        Player.Tap("FRIENDS 2").CheckScreen().Tap(bob.Handle).Tap("PROFILE").WaitForText("REMOVE").CheckScreen();
        // Whoever has read the card and presses Enter does not mean its first button.
        Player.Press(Engine.Key.Enter).Settle().Locate("BLOCK");
        Player.Back();
        Player.Tap("FEED").Tap("RACE THEM").WaitFor<RecordsModeSelectionScreenView>().WaitForText("BOB").CheckScreen();
        // The challenge has to carry the friend along as the target, not just the track.
        Assert.Equal(bob.Handle, RecordsRaceContext.TargetRow.username);
        Snap("challenge");
        // REMOVE asks for a second tap before the friendship ends.
        Player.Tap(bob.Handle).Tap("PROFILE").Tap("REMOVE").Tap("REMOVE").WaitUntil(() => !Player.Sees("BOB"), "the end of a friendship");
        Answer<FriendsSnapshot>(done => Client.FetchFriends(done));
        Player.Tap("GLOBAL").WaitForText("BOB").Tap(bob.Handle).Tap("PROFILE").WaitForText("ADD FRIEND").Back();
        Player.Tap("CHANGE").WaitFor<TrackSelectionScreenView>().Tap("doneButton").WaitFor<RecordsModeSelectionScreenView>();
        // The detour through the track selection must not add steps to the way back.
        Player.Back().Back().WaitFor<FriendsScreenView>();
    }

    [Fact]
    public void WhatHappenedWhileTheServerWasAwayShowsOnceItIsBack()
    {
        Caller bob = Caller.SignUp(Server, "Bob");
        Open("--screen Friends");
        string own = LocalPlayerProfile.Handle;
        Player.Tap("REQUESTS").WaitForText("No requests right now");
        LoseServer();
        Player.WaitForText("OFFLINE");
        // The name is changed without a connection, so its tag can only come once the server is
        // back. Bob still uses the handle noted before, the only one that the server knows by
        // then.
        Assert.True(LocalPlayerProfile.TrySetDisplayName("Newcomer", out _));
        Server.Start();
        bob.Ask("send_friend_request", new { p_handle = own });
        Player.WaitForText("ADDED YOU").WaitUntil(() => LocalPlayerProfile.Tag > 0, "the new name's tag");
        // The tag is shown with four digits, so 7 would read #0007.
        Player.WaitForText("NEWCOMER").WaitForText($"#{LocalPlayerProfile.Tag:0000}");
    }

    [Fact]
    public void ATapMeansWhoeverStoodUnderTheFinger()
    {
        Caller[] drivers = [.. new[] { "Ann", "Bob", "Cat", "Dan", "Eve" }.Select(name => Caller.SignUp(Server, name))];
        Open("--screen Online");
        string own = LocalPlayerProfile.Handle;
        // Each request gets its own second, which fixes the order of the list: the newest is on
        // top.
        void Ask(Caller driver)
        {
            Server.Now += TimeSpan.FromSeconds(1);
            driver.Ask("send_friend_request", new { p_handle = own });
        }
        // Asks the server afresh and sorts by handle, so the result does not depend on the order
        // of acceptance.
        string[] Friends() =>
            [.. Answer<FriendsSnapshot>(done => Client.FetchFriends(done, forceRefresh: true)).friends.Select(friend => friend.handle).Order()];
        // The hub may still be reading the list, and the screen would wait for the same answer.
        Friends();
        Array.ForEach(drivers[..3], Ask);
        Player.Tap("FRIENDS").WaitFor<FriendsScreenView>().Tap("REQUESTS").WaitForText(drivers[2].Handle).Wait(15f);

        // Dan's request comes on top while the finger is down.
        Ask(drivers[3]);
        Vector2 first = Player.Locate("actionButton");
        // The finger goes down on Cat, who is on top, and is lifted after Dan has moved in there.
        // The request that was pressed counts, so Cat is accepted.
        Player.Touch(PointerAction.Down, first);
        Player.Wait(2f).Touch(PointerAction.Up, first).WaitForText("FRIENDS 1");
        Assert.Equal([drivers[2].Handle], Friends());

        // The second half of a double click falls on whoever has moved up.
        Player.Wait(1f).TapAt(first).WaitForText("FRIENDS 2").TapAt(first).Wait(1f);
        Assert.Equal([drivers[2].Handle, drivers[3].Handle], Friends());
        Player.TapAt(first).WaitForText("FRIENDS 3").Wait(1f);

        // Keys stay with whom they stood on, too. A quick server answers before an Enter no longer counts as half of a double click.
        KeyCursor.Wake(Player.View<FriendsScreenView>().Node.FindDescendant("actionButton"));
        // Only Ann is left, with the cursor on her. Eve arrives above, and Enter must still accept
        // Ann.
        Ask(drivers[4]);
        Client.SetFriendRequests(true, null);
        Player.WaitForText(drivers[4].Handle).Press(Engine.Key.Enter).WaitForText("FRIENDS 4");
        Assert.Contains(drivers[0].Handle, Friends());
    }

    [Fact]
    public void WhoeverHasPartedMeanwhileIsNotCalledUnknown()
    {
        Caller bob = Caller.SignUp(Server, "Bob"), cat = Caller.SignUp(Server, "Cat");
        Open("--screen Online");
        foreach (Caller driver in new[] { bob, cat })
        {
            driver.Ask("send_friend_request", new { p_handle = LocalPlayerProfile.Handle });
            Answer<object>(done => Client.AnswerFriendRequest(driver.Id, accept: true, outcome => done(outcome)));
        }
        Player.Tap("FRIENDS").WaitFor<FriendsScreenView>().WaitForText("FRIENDS 2").Tap("FRIENDS 2");
        // Cat has ended the friendship on the server, but the open list still shows her. Removing
        // her must work all the same.
        cat.Ask("remove_friend", new { p_profile_id = Client.PlayerId });
        Player.Tap(cat.Handle).Tap("PROFILE").Tap("REMOVE").Tap("REMOVE").WaitUntil(() => !Player.Sees("CAT"), "the end of a friendship").Wait(0.5f);
        bob.Ask("remove_friend", new { p_profile_id = Client.PlayerId });
        // With keys, a driver's menu begins at its first line.
        KeyCursor.Wake(Player.View<FriendsScreenView>().Node.FindDescendant("fill"));
        Player.Press(Engine.Key.Enter).Settle().Press(Engine.Key.Down).Press(Engine.Key.Enter);
        // Bob's name comes from the list that was open, since the server no longer counts him as a
        // friend.
        Player.WaitForText($"{bob.Handle} is no longer your friend.").CheckScreen();
    }

    [Fact]
    public void WhoeverWantsNoFriendIsNotAskedAfterEachRace()
    {
        string rival = Caller.SignUp(Server, "Bob").Handle;
        Open("--screen Online");
        FriendsCoordinator.Instance.OfferAddFriend(rival);
        Player.WaitForText($"Add {rival} as a friend?").Tap("NOT NOW").Settle();
        // A refusal is remembered for that driver, so the second offer stays silent.
        FriendsCoordinator.Instance.OfferAddFriend(rival);
        Assert.False(Player.Wait(2f).Popups.IsOpen);
    }

    [Fact]
    public void TheLicenceLeadsToNameAndBadges()
    {
        // Player is set here because this test boots a save of its own and does not call Open.
        ScriptedPlayer player = Player = ScriptedPlayer.Boot("--screen MainMenu --save late --open-held");
        player.Tap("PROFILE").CheckScreen();
        Snap("license");
        player.Tap("STATS").CheckScreen();
        Snap("stats");
        player.Tap("CLOSE").View<MainMenuScreenView>();
        player.Tap("PROFILE").Tap("BADGE").CheckScreen();
        Snap("badges");
        // The badge is worn as soon as it is tapped, and the licence shows it after going back.
        player.Tap("FOUR HUNDRED").WaitForText("WEARING").Tap("BACK").WaitForText("FOUR HUNDRED")
            .CheckScreen().Tap("BADGE").Press(Engine.Key.Escape);
        // Escape closes only the badges; the licence beneath them stays open.
        Assert.True(player.Popups.IsOpen);
        player.WaitForText("FOUR HUNDRED").Settle().Tap("editNameButton");
        // A refused name leaves the window open with its field, so the next one can be entered
        // right there.
        player.Popups.Top.Content.InputField.Value = "9lives";
        player.Tap("SAVE NAME").WaitForText("Start the name with a letter.");
        player.Popups.Top.Content.InputField.Value = "Mika";
        player.Tap("SAVE NAME");
        Assert.Equal("Mika", LocalPlayerProfile.DisplayName);
    }
}
