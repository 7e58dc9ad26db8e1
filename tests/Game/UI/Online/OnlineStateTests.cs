/*
 * Takes the online screens through the states a server can put them in: unreachable, empty,
 * crowded, under maintenance and too new for the game. ShowAll does the round for the first three,
 * starting from the race set-up that the command line must have opened. Look waits for the
 * answers, checks the layout and leaves a picture. The other two tests go from screen to screen
 * themselves, as the texts they expect differ.
 */
using Vantor.Online;
using Vantor.UI.Online;

namespace Vantor.Tests.UI.Online;

/// <summary>Each online screen with nobody there, and with more than it has room for.</summary>
public sealed class OnlineStateTests : OnlineScreenTest
{
    const string Board = "Vuzezad.s1__yb";

    static string[] Cars => ["GT4R", "TRI-7", "Lissa", "RTI", "Gazelle", "TR86", "Citizen"];

    [Fact]
    public void WithoutAConnectionEveryScreenSaysSo()
    {
        // Boots without a server's address, unlike Open, which would wait for a connection that
        // does not come. Player has to be set by hand, as ShowAll and Snap work on it.
        Player = ScriptedPlayer.Boot("--screen RecordRaceSetup --save mid --open-held");
        ShowAll("offline");
    }

    [Fact]
    public void OnANewServerEveryScreenIsEmpty()
    {
        Open("--screen RecordRaceSetup --open-held");
        ShowAll("empty");
    }

    [Fact]
    public void WithACrowdNothingRunsOutOfItsPlace()
    {
        // The letter and the count of full alphabets keep the names apart: 0 gives A0, 25 gives
        // Z0, 26 gives A1 and 29 gives D1.
        List<Caller> crowd = [.. Enumerable.Range(0, 30).Select(i => Caller.SignUp(Server, $"Mountain_wind_{(char)('A' + i % 26)}{i / 26}"))];
        foreach ((int i, Caller driver) in crowd.Index())
        {
            string car = Cars[i % Cars.Length];
            // The times run from 1:30.000 to 2:05.786, so the 150 s published below leave the
            // player behind the whole crowd.
            driver.Drive(Board, car, 90_000 + i * 1234);
            driver.RaceDaily(100_000 + i * 9876);
            // With two dollar signs only doubled braces are filled in, so the snapshot reads
            // {"CarId":"GT4R"}.
            driver.Ask("publish_showcase", new { p_car_id = car, p_snapshot = $$"""{"CarId":"{{car}}"}""", p_picked = true, p_level = 40 + i });
            driver.Ask("publish_profile_card", new { p_level = 99, p_distance_km = 123_456, p_career_stars = 48, p_since_unix = 1_800_000_000 });
            driver.Ask("set_locale", new { p_country = "JP", p_region = "", p_region_name = "" });
        }
        crowd[0].RecordRivals("Vuzezad", 6);
        Open("--screen RecordRaceSetup --open-held");
        PublishTime(150f, Board);
        Client.RequestSync("test");
        Player.WaitUntil(() => !Client.IsSyncing, "the upload");
        foreach ((int i, Caller driver) in crowd.Index())
        {
            // Of twenty requests twelve are accepted, which leaves twelve friends and eight open
            // requests for the two tabs. The request has to be sent before it can be answered.
            if (i < 20) driver.Ask("send_friend_request", new { p_handle = LocalPlayerProfile.Handle });
            if (i < 12) Answer<object>(done => Client.AnswerFriendRequest(driver.Id, accept: true, outcome => done(outcome)));
        }
        // Written straight into the database, since nobody could race their way to such wide
        // numbers here. Everyone else gets a higher rating than the player.
        Server.Backend.Database.Write(sql => sql.Run(
            $"update players set elo = 4321, qualified = {true}, wins = 1234, losses = 987 where id = {Client.PlayerId}"));
        Server.Backend.Database.Write(sql => sql.Run($"update players set elo = 9999, qualified = {true} where id <> {Client.PlayerId}"));
        // The game's online clock reads the server's, so whatever was fetched before is ten
        // minutes old when the round begins.
        Server.Now += TimeSpan.FromMinutes(10);
        ShowAll("crowd");
        Player.Tap("FRIENDS 12").CheckScreen();
        Snap("crowd-friends");
        Player.Tap("REQUESTS").CheckScreen();
        Snap("crowd-requests");
        // How many friends fit in sight is not fixed, so the first one that can be seen is tapped.
        // Each of the crowd drove the board once, hence "RECORDS 1".
        Player.Tap("FRIENDS 12").Tap(crowd.First(driver => Player.Sees(driver.Handle)).Handle).Tap("PROFILE").WaitForText("RECORDS 1").CheckScreen();
        Snap("crowd-license");
    }

    [Fact]
    public void MaintenanceIsToldOnTheFriendsScreenWhichFillsOnceItIsOver()
    {
        Open("--screen Online --open-held");
        // Only after Open, which waits for the game to be online.
        SetMaintenance(true);
        Player.Tap("HOST").WaitForText("Online Maintenance").Settle().Tap("OK").CheckScreen();
        Snap("maintenance-hub");
        Player.Navigator.OpenPlay();
        Player.WaitForText("Please try again later.").Settle().CheckScreen();
        Snap("maintenance-play");
        Player.Navigator.OpenFriends();
        Player.WaitFor<FriendsScreenView>().WaitForText("Online play is under maintenance").Settle().CheckScreen();
        Snap("maintenance-friends");
        SetMaintenance(false);
        // Nobody opens the screen again: it has to fill by itself.
        Player.WaitForText("Nothing new yet");
    }

    [Fact]
    public void AGameThatIsTooOldForItsServerIsNotToldToTryAgain()
    {
        // One above the game's own build is the smallest number that shuts it out.
        Server.Configure(settings => settings.MinBuild = Vantor.App.ClientBuild.Number + 1);
        Open("--screen Online --open-held").WaitForText("UPDATE GAME").CheckScreen();
        Snap("outdated-hub");
        Player.Tap("FRIENDS").WaitFor<FriendsScreenView>().WaitForText("UPDATE GAME").CheckScreen();
        Assert.False(Player.Sees("ADD FRIEND"));
        Snap("outdated-friends");
        Player.Navigator.OpenRecordsModeSelect();
        Player.WaitFor<RecordsModeSelectionScreenView>().WaitForText("UPDATE GAME");
        Player.Navigator.OpenDailyRace();
        Player.WaitFor<DailyRaceScreenView>().WaitForText("UPDATE GAME").CheckScreen();
        Player.Navigator.OpenRanked();
        Player.WaitFor<RankedScreenView>().WaitForText("UPDATE GAME").CheckScreen();
        // Back closes the notice, so that the play screen is not opened beneath it.
        Player.Tap("UPDATE").WaitForText("Update needed").Settle().Back();
        Player.Navigator.OpenPlay();
        Player.WaitForText("Update to play online.").CheckScreen();
    }

    /// <summary>
    /// Tells both sides: the server, which then refuses or serves, and the game's own status, so
    /// that the test need not wait until the game finds out.
    /// </summary>
    void SetMaintenance(bool on)
    {
        Server.Configure(settings => settings.Maintenance = on);
        OnlineStatus.SetServiceSwitches(on, 0);
    }

    /// <summary>Looks at the set-up of a records race, which is open, and goes on to all others.</summary>
    void ShowAll(string state)
    {
        Look($"{state}-setup");
        (string Name, Action Open)[] screens =
        [
            ("hub", Player.Navigator.OpenOnline), ("records", Player.Navigator.OpenRecordsModeSelect), ("daily", Player.Navigator.OpenDailyRace),
            ("ranked", Player.Navigator.OpenRanked), ("friends", Player.Navigator.OpenFriends),
        ];
        foreach ((string name, Action open) in screens)
        {
            open();
            // The frame lets the newly opened screen begin its work; settling before that could
            // end at once.
            Player.Frame().Settle();
            Look($"{state}-{name}");
        }
    }

    void Look(string name)
    {
        // The second comes first because a screen may show its loading text late. Without it the
        // wait could be over before the loading has begun.
        Player.Wait(1f).WaitUntil(() => !Player.Sees("LOADING") && !Player.Sees("CONNECTING"), "the server's answer").CheckScreen();
        Snap(name);
    }
}
