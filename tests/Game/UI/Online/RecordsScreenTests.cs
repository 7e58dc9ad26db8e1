/*
 * Drives the records screen, its board list and the races started from it, with other drivers'
 * times placed on the server by callers. Two things run through the tests: List, the rows loaded
 * so far, and RecordsRaceContext.TargetRow, the rival the next race is run against. A board is
 * renewed when the client's cache is invalidated, and many tests do so at an awkward moment, or
 * hold the answer back, to see that the rows, the place in the list and the chosen rival survive.
 * DriveToTheEnd finishes a race quickly, after which the ghost's label or the target tells who is
 * chased next.
 */
using Vantor.Car.Preview;
using Vantor.Online;
using Vantor.Race;
using Vantor.Replay;
using Vantor.UI.Framework;
using Vantor.UI.Online;
using Vantor.UI.Popups;
using Vantor.UI.Race;

namespace Vantor.Tests.UI.Online;

public sealed class RecordsScreenTests : OnlineScreenTest
{
    const string Board = "Vuzezad.s1__yb";
    /// <summary>
    /// More than the 15 rows a board loads at first, so the end is reached only by scrolling.
    /// </summary>
    const int Drivers = 60;

    static string[] Cars => ["GT4R", "TRI-7", "Lissa", "RTI", "Gazelle", "TR86", "Citizen"];

    /// <summary>
    /// The player's own row reads "YOU" and is not counted.
    /// </summary>
    int RowsInSight => Player.Texts.Count(static text => text.StartsWith("RACER"));

    /// <summary>
    /// Looked up anew at each use, because leaving for a race and coming back may build another
    /// list.
    /// </summary>
    RecordsBoardList List => Player.View<RecordsModeSelectionScreenView>().Node.FindInChildren<RecordsBoardList>();

    [Fact]
    public void AnyDriversGhostIsRacedFromTheHubAndBack()
    {
        // Ends up as the slowest, Racer59 with 2:29.000, whose row is the last on the board.
        Caller last = null;
        for (int i = 0; i < Drivers; i++)
            (last = Caller.SignUp(Server, $"Racer{i}")).Drive(Board, Cars[i % Cars.Length], 90_000 + i * 1000);
        Open("--screen Online");
        Snap("hub");
        Player.CheckScreen().Tap("RECORDS").WaitFor(MenuNavigator.TrackSelection).Tap("DONE").WaitFor<RecordsModeSelectionScreenView>()
            .WaitForText("RACER0").CheckScreen();
        Snap("records");
        // The total is known before all rows are loaded, and without a time of their own the
        // player is set against the leader.
        Assert.Equal((Drivers, 1L), (List.Total, RecordsRaceContext.TargetRow.rank));

        // News of a friend renew the board, which comes when the player has scrolled on.
        var late = new TaskCompletionSource();
        (LeaderboardRow leader, int loaded) = (List.LoadedAt(0), List.LoadedCount);
        // Held before the cache is invalidated, since that is what makes the game ask again.
        Line.HoldAnswer("get_leaderboards", late.Task);
        Client.InvalidateLeaderboardCache("a friend was beaten");
        // Each check drags the list further. The wait ends when another page has come while the
        // last row is still out of sight.
        Player.WaitUntil(() => !ScrollsToTheLast() && List.LoadedCount > loaded, "the next page");
        late.SetResult();
        Player.WaitUntil(() => List.LoadedAt(0) != leader, "the new board");
        // The renewed board must reach as far down as the player had scrolled, not just hold its
        // first page.
        Assert.True(List.LoadedCount > loaded, "the board is short again");
        Player.WaitUntil(ScrollsToTheLast, "the board's end").Settle().CheckScreen();
        Assert.Equal(Drivers, List.LoadedCount);
        Snap("records-end");

        Player.Tap(last.Handle).Tap("PROFILE").WaitForText("DRIVER LICENSE").WaitForText("RECORDS 1").CheckScreen();
        Snap("license-other");
        Player.Back().Tap(last.Handle);
        // The second button of a row's menu makes that driver the rival, as the next check shows.
        Player.Tap(Player.Popups.Top.Buttons[1].Node);
        Assert.Equal(Drivers, RecordsRaceContext.TargetRow.rank);
        // The rival improves after being picked. Racer0 to Racer54 need up to 144,000 ms, so
        // 144,500 is place 56, which is 60 - 4. The ghost's label must name the new place and
        // time, not those of the row that was tapped.
        last.Drive(Board, Cars[(Drivers - 1) % Cars.Length], 144_500);
        Player.Tap("raceButton").WaitUntil(() => GameManager.Instance.CurrentState == GameState.Racing, "the race");
        Assert.StartsWith($"#{Drivers - 4} {last.Handle.ToUpperInvariant()}  2:24.500", GhostCar.ArmedGhostLabel);
        Assert.True(GhostCar.Instance.TryGetPosition(out _));
        Player.Navigator.EndRun();
        Player.WaitFor<RecordsModeSelectionScreenView>().WaitForText("RACER0");
    }

    [Fact]
    public void ABoardFillsAWindowThatGrowsDownToThePlayersOwnRow()
    {
        // Eleven drivers between 90 and 100 s put the player, with 150 s, in twelfth place, below
        // what the window shows.
        for (int i = 0; i < 11; i++) Caller.SignUp(Server, $"Racer{i}").Drive(Board, Car, 90_000 + i * 1000);
        Open("--screen Online");
        PublishTime(150f, Board);
        Player.WaitUntil(() => !Client.IsSyncing, "the upload");
        Player.Tap("RECORDS").WaitFor(MenuNavigator.TrackSelection).Tap("DONE").WaitForText("RACER6").Settle();
        int shown = RowsInSight;
        Screen.Size += new Int2(0, 150);
        Player.Frame();
        // Two more rows have to appear within a single frame. The count leaves out the player's
        // row, so only the other drivers can make up the difference.
        Assert.Equal(shown + 2, RowsInSight);
    }

    [Fact]
    public void TheChosenRivalStaysThoughNoFriendIsOnTheBoard()
    {
        // Ann becomes a friend but has no time, so the board holds no friend who could be proposed
        // as the rival.
        Caller friend = Caller.SignUp(Server, "Ann");
        Caller[] drivers = [.. Enumerable.Range(0, 3).Select(i => Caller.SignUp(Server, $"Racer{i}"))];
        foreach ((int i, Caller driver) in drivers.Index()) driver.Drive(Board, Car, 90_000 + i * 1000);
        Open("--screen Online");
        friend.Ask("send_friend_request", new { p_handle = LocalPlayerProfile.Handle });
        Client.AnswerFriendRequest(friend.Id, accept: true, null);
        Player.WaitForText("1 FRIEND").Tap("RECORDS").WaitFor(MenuNavigator.TrackSelection).Tap("DONE");
        // The race is started with Enter further down, which needs the keys to be the device in
        // use.
        Player.WaitFor<RecordsModeSelectionScreenView>().WaitForText("RACER2").Device = InputDevice.Keys;
        Player.Tap(drivers[2].Handle);
        // A different first row tells that the new board has taken the old one's place, here
        // beneath the open menu.
        LeaderboardRow before = List.LoadedAt(0);
        Client.InvalidateLeaderboardCache("news of a friend come while the row's menu is open");
        Player.WaitUntil(() => List.LoadedAt(0) != before, "the board");
        Client.InvalidateLeaderboardCache("more of them are on their way");
        // The choice is made while yet another board is on its way, which must not undo it.
        Player.Tap(Player.Popups.Top.Buttons[1].Node);
        Player.Wait(1f).Press(Engine.Key.Enter).WaitUntil(() => GameManager.Instance.CurrentState == GameState.Racing, "the race");
        Client.InvalidateLeaderboardCache("a best was sent");
        Player.Navigator.EndRun();
        // The target is empty while the returning screen waits for its board. Invalidating just
        // then makes that board outdated before it arrives, and the choice has to outlast this
        // too.
        Player.WaitUntil(() => RecordsRaceContext.TargetRow == null, "the board's request");
        Client.InvalidateLeaderboardCache("another was sent before the board came");
        Player.WaitFor<RecordsModeSelectionScreenView>().WaitForText("RACER2");
        Assert.Equal(drivers[2].Handle, RecordsRaceContext.TargetRow.username);
    }

    [Fact]
    public void ADriverWhoTakesNoRequestsIsNotCalledUnknown()
    {
        Caller bob = Caller.SignUp(Server, "Bob");
        bob.Drive(Board, Car, 105_000);
        // Bob refuses requests before the game asks, so the server's answer is a refusal and the
        // text has to say so.
        bob.Ask("set_friend_requests", new { p_allow = false });
        Open("--screen RecordsModeSelection");
        Player.WaitForText("BOB").Tap(bob.Handle).Tap("PROFILE").Tap("ADD FRIEND").WaitForText($"{bob.Handle} takes no friend requests.").CheckScreen();
        Snap("takes-no-requests");
    }

    [Fact]
    public void AFriendWhoHasJustTakenTheLeadIsToBeatAtTheNextLook()
    {
        Caller bob = Caller.SignUp(Server, "Bob");
        bob.Drive(Board, Car, 105_000);
        Open("--screen RecordsModeSelection");
        PublishTime(100f, Board);
        bob.Ask("send_friend_request", new { p_handle = LocalPlayerProfile.Handle });
        Answer<object>(done => Client.AnswerFriendRequest(bob.Id, accept: true, outcome => done(outcome)));
        // The friends are fetched explicitly, so that Bob is known as one before the boards are
        // compared.
        Answer<FriendsSnapshot>(done => Client.FetchFriends(done));
        Player.WaitForText("1:45.000").WaitForText("1:40.000").WaitUntil(() => !Client.IsSyncing, "the upload").Back().WaitFor(MenuNavigator.MainMenu);
        // Only one second passes, so the board just read is still fresh. Bob's new time must be
        // seen all the same.
        Server.Now += TimeSpan.FromSeconds(1);
        bob.Drive(Board, Car, 95_000);
        Player.Navigator.OpenRecordsModeSelect();
        Player.WaitFor<RecordsModeSelectionScreenView>().WaitForText("1:35.000");
        Assert.Equal(bob.Handle, RecordsRaceContext.TargetRow.username);
        // Bob's 95 s against the player's 100 s make the player second among friends. In drift
        // neither has a score, so no place may be named.
        Player.WaitForText("FRIENDS #2").Tap("DRIFT").WaitForText("NO SCORES YET");
        Assert.False(Player.Sees("FRIENDS #"));
    }

    [Fact]
    public void ABoardThatWasOpenedOfflineIsReadAnewOnceTheServerIsBack()
    {
        Caller bob = Caller.SignUp(Server, "Bob");
        bob.Drive(Board, Car, 105_000);
        Open("--screen RecordsModeSelection");
        // Read once while online, so that there is something to show when the server is gone.
        Player.WaitForText("1:45.000").Back().WaitFor(MenuNavigator.MainMenu);
        LoseServer();
        Player.Navigator.OpenRecordsModeSelect();
        Player.WaitFor<RecordsModeSelectionScreenView>().WaitForText("1:45.000");
        Server.Start();
        Server.Now += TimeSpan.FromMinutes(10);
        bob.Drive(Board, Car, 95_000);
        // The screen stays open: the better time has to replace the kept one without a tap.
        Player.WaitForText("1:35.000");
    }

    [Fact]
    public void ABoardStaysInSightUntilTheNextAnswersOrTakesLong()
    {
        Open("--screen RecordsModeSelection");
        PublishTime(100f, Board);
        Player.WaitForText("1:40.000");
        var answer = new TaskCompletionSource();
        // Holding the drift board's answer makes the moment between two boards last long enough to
        // look at.
        Line.HoldAnswer("get_drift_leaderboards", answer.Task);
        Player.TapNow("DRIFT");
        Assert.True(Player.Sees("1:40.000") && !Player.Sees("LOADING"));
        // The old rows may stay in sight, but none of them is a rival any more, since they belong
        // to the other kind of race.
        Assert.Null(RecordsRaceContext.TargetRow);
        // Only when the answer takes long do the old rows give way to the loading text.
        Player.WaitForText("LOADING");
        Assert.False(Player.Sees("1:40.000"));
        answer.SetResult();
        Player.WaitForText("NO SCORES YET");
    }

    [Fact]
    public void TheOwnLicenceTellsOfThisMomentThoughTheServerHasYetToHear()
    {
        Open("--screen RecordsModeSelection");
        PublishTime(100f, Board);
        Player.WaitForText("1:40.000");
        // Changed in the game alone: 123,000 m must read "123.0 KM", and the hood's paint must be
        // in the photo, without the server having been told.
        PlayerStats.Data.distanceMeters = 123_000;
        GarageCustomizationStore.SetPaintElement(SelectionState.SelectedCar, PaintElement.Hood, null, "pc-1-8");
        Player.Tap("YOU").Tap("PROFILE").WaitForText("RECORDS 1").WaitForText("123.0 KM");
        // The paint cannot be read as text, so the data behind the popup is examined.
        var licence = (LicenseCardData)Player.Popups.Top.Content.Request.Payload;
        Assert.True(licence.CarPhoto.Customization.PaintElements.Has(PaintElement.Hood));
    }

    [Fact]
    public void ABoardThatCouldNotBeReadIsATapAway()
    {
        Open("--screen Online");
        Line.Answer("get_leaderboards", 500);
        Player.Navigator.OpenRecordsModeSelect();
        // Only the first request is expected to fail; the one sent by the button finds an empty
        // board.
        Player.WaitFor<RecordsModeSelectionScreenView>().WaitForText("TRY AGAIN").Settle().Tap("choose").WaitForText("NO TIMES YET");
    }

    [Fact]
    public void TheHubShowsANewBestAndNobodyWhoIsBlocked()
    {
        Caller bob = Caller.SignUp(Server, "Bob");
        bob.Drive(Board, Car, 90_000);
        Open("--screen Online");
        // Bob already has a time, but the hub names him only once the player has one on that board
        // too.
        Player.WaitForText("NO TIMES YET");
        PublishTime(100f, Board);
        Player.WaitForText("BOB");
        Client.BlockPlayer(bob.Id, null);
        Player.WaitUntil(() => !Player.Sees("BOB"), "the block").CheckScreen();
        // The block takes away the name and leaves both times standing, Bob's 90 s and the
        // player's 100 s.
        Assert.True(Player.Sees("1:30.00") && Player.Sees("1:40.00"));
        Snap("hub-blocked");
    }

    [Fact]
    public void WhoeverLeadsTheBoardChasesTheNewBestAtTheNextTry()
    {
        Open("--screen RecordsModeSelection");
        PublishTime(150f, Board, car: Cars[0]);
        // Whoever leads has nobody ahead, so the target is their own row.
        Player.WaitUntil(() => RecordsRaceContext.TargetRow is { is_me: true, time_ms: 150_000 }, "the own row");
        Player.Tap("raceButton").WaitUntil(() => GameManager.Instance.CurrentState == GameState.Racing, "the race");
        // Kept to compare after the finish: the new best may change whom the ghost stands for, but
        // must not replace its node in the scene.
        Node ghost = GhostCar.Instance.StageTransform;
        DriveToTheEnd();
        Assert.Same(ghost, GhostCar.Instance.StageTransform);    // building a car would hold up the finish
        int best = StageRecordPublish.TimeMs(LocalRecords.BestTime(Board));
        Player.WaitForText("NEW PB").Wait(2f).TapAnywhere().Tap("RETRY");
        Player.WaitUntil(() => GameManager.Instance.CurrentState == GameState.Racing, "the second run");
        // The second run is against the time just driven, not the 150 s the first was run against.
        Assert.EndsWith(RecordsRaceContext.FormatTime(best), GhostCar.ArmedGhostLabel);
        // The target's snapshot must hold the car of the new best as well, or the ghost would be
        // announced with the car of the old one.
        Assert.True(GhostCar.TryBuildPreviewRequest(RecordsRaceContext.TargetRow.car_snapshot, out CarPreviewRequest announced));
        Assert.Equal(Car, announced.Car.Id);
        // Ten seconds more make this run slower than the first, so the player must not be told
        // that the ghost was beaten.
        Player.Wait(10f);
        DriveToTheEnd();
        Player.Wait(2f).TapAnywhere();
        Assert.False(Player.Sees("BEATEN"));
    }

    [Fact]
    public void WhoeverWasPassedIsNoLongerFirstAtTheNextTry()
    {
        Caller bob = Caller.SignUp(Server, "Bob");
        bob.Drive(Board, Car, 150_000);
        Open("--screen RecordsModeSelection");
        // The label is read while the race is being prepared, hence the tap that does not wait for
        // things to settle.
        Player.WaitForText("BOB").TapNow("raceButton").WaitForText($"#1 {bob.Handle}");
        DriveToTheEnd();
        // The player's run of little more than 30 s beats Bob's 150 s, so the same ghost now has
        // to carry place two.
        Player.WaitForText("NEW PB").Wait(2f).TapAnywhere().TapNow("RETRY").WaitForText($"#2 {bob.Handle}");
    }

    [Fact]
    public void WhoeverWasBeatenMakesWayForTheNextOnTheBoard()
    {
        Caller[] drivers = [.. Enumerable.Range(0, 3).Select(i => Caller.SignUp(Server, $"Racer{i}"))];
        // The times are 30, 90 and 150 s. DriveToTheEnd takes a little over 30 s, which passes the
        // last two and not the first.
        foreach ((int i, Caller driver) in drivers.Index()) driver.Drive(Board, Car, 30_000 + i * 60_000);
        Open("--screen RecordsModeSelection");
        PublishTime(170f, Board);
        Player.WaitUntil(() => List.Mine != null, "the upload").Tap(drivers[2].Handle).Tap(Player.Popups.Top.Buttons[1].Node);
        Player.TapNow("raceButton").WaitForText($"#3 {drivers[2].Handle}");
        DriveToTheEnd();
        // The upload comes before leaving, so that the board read on return already holds the new
        // time.
        Player.Wait(2f).TapAnywhere().WaitUntil(() => !Client.IsSyncing, "the upload").Navigator.EndRun();
        Player.WaitFor<RecordsModeSelectionScreenView>().WaitUntil(() => List.Mine?.rank == 2, "the new place");
        // The chosen rival was beaten and is dropped for the driver now directly ahead, who is
        // also the leader.
        Assert.Equal(drivers[0].Handle, RecordsRaceContext.TargetRow.username);
        // One behind whom the player picks stays.
        Player.Tap(drivers[2].Handle).Tap(Player.Popups.Top.Buttons[1].Node);
        // A rival picked from behind is the player's own wish and must outlast a renewed board,
        // unlike one who was passed in a race.
        LeaderboardRow before = List.LoadedAt(0);
        Client.InvalidateLeaderboardCache("news");
        Player.WaitUntil(() => List.LoadedAt(0) != before, "the board");
        Assert.Equal(drivers[2].Handle, RecordsRaceContext.TargetRow.username);
    }

    [Fact]
    public void WhoeverWasOutslidIsNoLongerFirstAtTheNextTry()
    {
        Caller bob = Caller.SignUp(Server, "Bob");
        // One point is the lowest step above nothing, so any drift worth the name passes it. A
        // refused score would spoil the test, hence the check.
        Assert.Null(bob.Submit("submit_drift_score", new { p_track_id = Board, p_car_id = Car, p_score = 1 }).Error);
        Open("--screen RecordsModeSelection");
        // The car is driven, not just moved to the end, because a drift score has to be earned on
        // the way.
        Player.TapNow("DRIFT").WaitForText("BOB").TapNow("raceButton").WaitForText($"#1 {bob.Handle}").Drive(30f, cornerBias: 1f);
        DriveToTheEnd();
        Player.Wait(2f).TapAnywhere().TapNow("RETRY").WaitForText($"#2 {bob.Handle}");
    }

    [Fact]
    public void TheFirstTimeOnABoardIsToBeatAtTheNextTry()
    {
        Open("--screen RecordsModeSelection");
        Player.WaitForText("NO TIMES YET").TapNow("raceButton");
        DriveToTheEnd();
        // Nobody was there to chase in the first run; the second has the player's own time, and
        // the check below asks for a ghost that is really on the road.
        Player.Wait(2f).TapAnywhere().TapNow("RETRY").WaitForText("YOUR BEST");
        Player.WaitUntil(() => GameManager.Instance.CurrentState == GameState.Racing, "the second run");
        Assert.True(GhostCar.Instance.TryGetPosition(out _));
    }

    [Fact]
    public void ABoardThatComesAfterTheStartNamesNobodyToBeat()
    {
        Caller.SignUp(Server, "Bob").Drive(Board, Car, 150_000);
        Open("--screen RecordsModeSelection");
        var late = new TaskCompletionSource();
        Player.WaitForText("BOB");
        Line.HoldAnswer("get_leaderboards", late.Task);
        // Changing to the own car asks for another board, whose answer is held, and the race is
        // started before it can come.
        Player.TapNow("myCarButton").TapNow("raceButton");
        late.SetResult();
        // The same board is fetched once more to show that it does hold Bob, so an empty target is
        // not due to an empty board.
        Assert.Single(Answer<BoardPage>(done => Client.FetchBoardTop(drift: false, Board, Car, "global", done)).Rows);
        Player.WaitUntil(() => GameManager.Instance.CurrentState == GameState.Racing, "the race");
        // A rival who turned up after the start would be one the player never saw announced.
        Assert.Null(RecordsRaceContext.TargetRow);
    }

    [Fact]
    public void WhileTheServerIsAwayTheNewBestIsChasedToo()
    {
        Open("--screen RecordsModeSelection");
        PublishTime(150f, Board);
        Player.WaitUntil(() => RecordsRaceContext.TargetRow is { is_me: true, time_ms: 150_000 }, "the own row");
        // Stopped before the better time is published, so the 120 s exist in the game only.
        Server.Stop();
        PublishTime(120f, Board);
        Player.Tap("raceButton").WaitUntil(() => GameManager.Instance.CurrentState == GameState.Racing, "the race");
        Assert.EndsWith("2:00.000", GhostCar.ArmedGhostLabel);
    }

    /// <summary>
    /// Waits for the race to run, lets 30 s pass and sets the car down 30 short of the finish, so a
    /// run takes a little over 30 s. Tests rely on that figure when they place the other drivers'
    /// times, and on the results screen being open when this returns.
    /// </summary>
    void DriveToTheEnd()
    {
        Player.WaitUntil(() => GameManager.Instance.CurrentState == GameState.Racing, "the race").Wait(30f);
        GameManager.Instance.PlayerCar.TeleportToDistance(GameManager.Instance.Track.RaceEndDistance - 30f, 40f);
        Player.WaitFor<PostRaceScreenView>();
    }

    // Pages arrive while the list is dragged, sooner or later.
    bool ScrollsToTheLast() => Player.Drag("boardList", new Vector2(0f, 700f)).Wait(0.1f).Sees($"RACER{Drivers - 1}");

    [Fact]
    public void ABlockedDriverGoesAtOnceAndHoldsNobodyUp()
    {
        Caller[] drivers = [.. Enumerable.Range(0, Drivers).Select(i => Caller.SignUp(Server, $"Racer{i}"))];
        // The order on the board follows the numbers: Racer0 leads with 60 s and Racer59 comes
        // last.
        foreach ((int i, Caller driver) in drivers.Index()) driver.Drive(Board, Car, 60_000 + i * 1000);
        Open("--screen RecordsModeSelection");
        Player.WaitForText("RACER3").Tap(drivers[3].Handle).Tap("PROFILE").WaitForText("DRIVER LICENSE").Tap("BLOCK").Tap("BLOCK")
            .WaitUntil(() => !Player.Sees("RACER3"), "the block");
        Assert.True(Player.Sees("RACER2") && Player.Sees("RACER4"));
        // This driver is far down the board, so the block has to work on rows that were not loaded
        // when it was made.
        Client.BlockPlayer(drivers[30].Id, null);
        // Two of sixty are blocked, so the complete list holds 58 rows.
        Player.WaitUntil(() => Client.IsBlocked(drivers[30].Id), "the block").WaitUntil(ScrollsToTheLast, "the board's end")
            .WaitUntil(() => List.LoadedCount == Drivers - 2, "the board without them");

        // The board is read anew, and whoever has scrolled down stays there.
        Client.BlockPlayer(drivers[^2].Id, null);
        Player.WaitUntil(() => !Player.Sees($"RACER{Drivers - 2}"), "the block");
        // The row beside the last one has just been taken out and the list read again, yet the
        // last must still be in sight.
        Assert.True(Player.Settle().Sees($"RACER{Drivers - 1}"));
    }

    [Fact]
    public void TheOwnPlaceIsATapAwayAndItsSurroundingsFollow()
    {
        for (int i = 0; i < Drivers; i++) Caller.SignUp(Server, $"Racer{i}").Drive(Board, Car, 60_000 + i * 1000);
        Open("--screen RecordsModeSelection");
        PublishTime(99.5f, Board);
        Player.WaitUntil(() => List.Mine != null, "the upload");
        // Racer0 to Racer39 need 60 to 99 s and are faster than 99.5 s, which makes the player
        // 41st. That row is known although only the first 15 are loaded.
        Assert.Equal((15, 41L), (List.LoadedCount, List.Mine.rank));
        // Sixty drivers and the player make 61 rows, so more than 60 means that the gap up to the
        // player's place and the rest below it are both filled.
        Player.Tap("pinnedRow").WaitUntil(() => List.LoadedCount > Drivers, "the rows between and below");
        // The neighbours are the drivers with 99 and 100 s, one on each side of the player's 99.5
        // s.
        Assert.True(Player.Settle().CheckScreen().Sees("RACER39") && Player.Sees("RACER40"));
    }

    [Fact]
    public void ThePlayerStandsOnceWhereTheirPlaceMeetsTheLowerEdge()
    {
        // Six drivers ahead make the player seventh, about where the list ends and the pinned row
        // begins. Only one of the two may show.
        for (int i = 0; i < 6; i++) Caller.SignUp(Server, $"Racer{i}").Drive(Board, Car, 60_000 + i * 1000);
        Open("--screen RecordsModeSelection");
        PublishTime(99.5f, Board);
        Player.WaitUntil(() => List.Mine != null, "the upload").Settle();
        Assert.Single(Player.Texts, "YOU");
    }

    [Fact]
    public void TheArrowsBringARowOutFromBelowThePlayersOwn()
    {
        for (int i = 0; i < Drivers; i++) Caller.SignUp(Server, $"Racer{i}").Drive(Board, Car, 60_000 + i * 1000);
        Open("--screen RecordsModeSelection");
        PublishTime(99.5f, Board);
        Player.WaitUntil(() => List.Mine != null, "the upload").Settle();
        Player.Press(Engine.Key.Up).Press(Engine.Key.Up).Press(Engine.Key.Up).Wait(1f);
        // The pinned row lies over the list's lower end, so a row chosen by key could be hidden
        // behind it.
        Rect own = List.Node.FindDescendant("pinnedRow").Rect().ScreenRect, row = KeyCursor.Framed.ScreenRect;
        // The framed row has to stand above the pinned one by less than its own height. If the
        // pinned row ends at 200 and a row is 60 high, the lower edge must lie between 200 and
        // 260.
        Assert.InRange(row.YMin, own.YMax, own.YMax + row.Height);
    }

    [Fact]
    public void EachChoiceAsksForItsOwnBoardAndSaysWhyThereIsNone()
    {
        Caller islander = Caller.SignUp(Server, "Islander");
        islander.Ask("set_locale", new SetLocaleRequest { p_country = "VU", p_region = "", p_region_name = "" });
        islander.Drive(Key, Car, 90_000);
        Open("--screen RecordsModeSelection");
        Player.WaitForText("NO TIMES YET").CheckScreen();
        Snap("records-empty");
        Player.Tap("DRIFT").WaitForText("NO SCORES YET").Tap("MY CAR").Tap("EQUAL PERFORMANCE").WaitForText("NO SCORES YET");
        // No country is known yet, so this choice asks for one; going back leaves it unset.
        Player.Tap("COUNTRY").WaitForText("SELECT YOUR COUNTRY").Tap("choose").WaitForText("YOUR LOCATION").Settle().Back().Tap("GLOBAL");
        Client.SetLocaleManual("JP", "", "", null);
        // Now that a country is set, the same choice asks for its board and reports that it is
        // empty.
        Player.Tap("COUNTRY").WaitForText("NO SCORES YET").Tap("TIME TRIAL").Tap("ALL CARS").WaitForText("NO TIMES YET")
            .Tap("countrySelectButton").CheckScreen();
        Snap("location");
        Player.Tap("JAPAN").CheckScreen();
        Snap("countries");
        Player.Type("vu").Tap("VANUATU").CheckScreen().Tap("DONE").WaitForText("ISLANDER");
        // The country picked from the list must become the client's own setting, not just a filter
        // on this screen.
        Assert.Equal("VU", Client.CountryCode);
        Player.Back().WaitFor(MenuNavigator.MainMenu);
    }

    [Fact]
    public void NothingInANameIsReadAsATag()
    {
        const string name = "<size=900>Bob</size>#0042";
        // The angle brackets in the name become question marks, so it cannot open or close a tag.
        // The markup around the number is the game's own and stays.
        Assert.Equal("?SIZE=900?BOB?/SIZE?<size=70%><color=#8FA3B4>#0042</color></size>", DriverNameText.Of(name));
        // The news keep the name's case but replace the brackets in the same way.
        Assert.StartsWith("?size=900?Bob?/size?#0042 beat", FriendsCoordinator.NewsText(new FriendNews { handle = name, track_id = Board }));
    }
}
