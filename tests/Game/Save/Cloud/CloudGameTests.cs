/*
 * Plays the cloud save through the real screens, with one shared folder between several pretended
 * computers. A computer is a data folder: LeaveThisComputer shuts the game down and puts the usual
 * folder back, and the next boot stands for another machine. Silver serves as the mark of a
 * career, as the saves used here hold different amounts, so comparing it tells whose save is
 * loaded. Since syncing runs beside the game, tests wait for its status or for its end before they
 * move folders, shut down or compare.
 */
using Vantor.Story;
using Vantor.Story.Dialogue;
using Vantor.Tests.Economy;
using Vantor.UI.Framework;
using Vantor.UI.FrontEnd;

namespace Vantor.Tests.Save;

/// <summary>The real game on two computers that share a folder.</summary>
public sealed class CloudGameTests : SceneTest
{
    readonly string shared, usual;
    /// <summary>
    /// Read before the constructor's body changes it, because field initialisers run first; Dispose
    /// puts it back.
    /// </summary>
    readonly TimeSpan usualFarewell = CloudSyncRuntime.LongestFarewell;

    public CloudGameTests()
    {
        shared = Directory.CreateDirectory(Path.Combine(Scratch, "shared")).FullName;
        usual = Folders.Persistent;
        // Shutting down may wait this long for the last upload. A minute keeps a slow machine from
        // cutting off what the next computer is meant to find.
        CloudSyncRuntime.LongestFarewell = TimeSpan.FromMinutes(1);
    }

    /// <summary>
    /// Both ask anew at each use, because a restart or a loaded save can replace the objects behind
    /// them.
    /// </summary>
    static CloudSyncStatus Status => CloudSyncRuntime.Coordinator.Status;
    static int Silver => SaveCoordinator.Data.story.cash;

    [Fact]
    public void ThePlayerChoosesBetweenTwoComputersAndGoesOnWithOneSave()
    {
        ScriptedPlayer first = Open("--save late");
        WaitForSync(first);
        int late = Silver;
        string firstFolder = LeaveThisComputer();

        ScriptedPlayer second = Open("--save mid").WaitForText("SAME PLAYER?").Settle().CheckScreen().Tap("YES");
        second.WaitForText("CHOOSE YOUR SAVE").Settle().CheckScreen();
        // Going back from the confirmation returns to the choice, and the next line checks that
        // nothing was loaded by then.
        second.Tap("USE CLOUD SAVE").CheckScreen().Tap("BACK").WaitForText("CHOOSE YOUR SAVE").Settle();
        Assert.NotEqual(late, Silver);
        second.Tap("USE CLOUD SAVE").Tap("CONFIRM").WaitForText("CLOUD SAVE LOADED").Settle().CheckScreen().Tap("OK");
        Assert.Equal((late, CloudSyncStatus.Synced), (Silver, Status));

        // What is played now, up to the last moment, is there on the first computer.
        Earn(5);
        LeaveThisComputer();
        // Has to follow LeaveThisComputer, which sets the usual folder. With its own data folder
        // back, this is the first computer again, holding the save as it was before the five
        // silver.
        Folders.Persistent = firstFolder;
        // No choice is offered this time: the first computer has played nothing since its last
        // sync, so the cloud's save simply follows on from its own.
        first.Restart("--screen MainMenu").WaitForText("CLOUD SAVE LOADED").Settle().Tap("OK");
        Assert.Equal((late + 5, CloudSyncStatus.Synced), (Silver, Status));
    }

    [Fact]
    public void ANewComputerGoesOnWhereTheOtherWasLeft()
    {
        WaitForSync(Open("--save late"));
        int late = Silver;
        LeaveThisComputer();

        // No save is named, so this computer starts with no career of its own that could compete
        // with the one in the cloud.
        ScriptedPlayer second = ScriptedPlayer.Boot($"--cloud {shared}");
        WaitForTheTitleOf(second, late);
        OpenForTheFirstTime(second);
        second.WaitForText("CLOUD SAVE LOADED").Settle().CheckScreen().Tap("OK").WaitFor<MainMenuScreenView>();
        WaitForSync(second);
        Assert.Equal(late, Silver);
    }

    /// <summary>Whatever copies the folder brings the file that names its player long before the save.</summary>
    [Fact]
    public void ACareerThatArrivesDuringTheOpeningTakesItsPlace()
    {
        WaitForSync(Open("--save late"));
        int late = Silver;
        LeaveThisComputer();
        string saves = Path.Combine(shared, SavedGameProvider.SlotName), away = Path.Combine(Scratch, "on its way");
        // Only the saves leave; player.json stays, so the second computer recognises the player
        // but finds no career.
        Directory.Move(saves, away);

        ScriptedPlayer second = ScriptedPlayer.Boot($"--cloud {shared}").WaitFor<SplashScreenView>().Wait(3);
        OpenForTheFirstTime(second);
        // Waits for a finished sync as well as the dialogue, so the game has already looked into
        // the folder and found nothing before the save arrives.
        second.WaitUntil(() => DialoguePlayer.IsPlaying && Status == CloudSyncStatus.Synced, "the story's first words");
        // Directory.Move fails if the target exists, so this also shows that the newcomer has not
        // uploaded a save of their own by now.
        Directory.Move(away, saves);
        CloudSyncRuntime.SyncNow();
        WaitForTheTitleOf(second, late);
        // The running story must be cut off, or its words would go on over a career that is long
        // past them.
        Assert.False(DialoguePlayer.IsPlaying);
        second.TapAnywhere().WaitForText("CLOUD SAVE LOADED").Settle().Tap("OK").WaitFor<MainMenuScreenView>();
    }

    /// <summary>The main menu opens late in the story, and each career would have to be given up for the other.</summary>
    [Fact]
    public void ANewcomerChoosesOnTheTitle()
    {
        WaitForSync(Open("--save late"));
        int late = Silver;
        LeaveThisComputer();

        ScriptedPlayer second = ScriptedPlayer.Boot().WaitFor<SplashScreenView>();
        // Playing the first step gives this computer some progress, without which there would be
        // nothing to choose between.
        SeasonWalk.Steps()[0].Play();
        second.Restart($"--cloud {shared}").WaitForText("SAME PLAYER?").Settle().CheckScreen().Tap("YES");
        second.WaitForText("CHOOSE YOUR SAVE").Settle().CheckScreen();
        // The choice has to come while the title is still up, before either career opens a menu.
        Assert.Equal(typeof(SplashScreenView), second.CurrentScreen);
        WaitForTheTitleOf(second.Tap("USE CLOUD SAVE").Tap("CONFIRM"), late);
        OpenForTheFirstTime(second);
        second.WaitForText("CLOUD SAVE LOADED").Settle().Tap("OK").WaitFor<MainMenuScreenView>();
    }

    [Fact]
    public void AnUnreadableSaveIsRestoredFromTheCloud()
    {
        ScriptedPlayer player = Open("--save mid");
        WaitForSync(player);
        int silver = Silver;
        // Kept from before the shutdown, because its paths are needed after it.
        SaveCoordinator save = SaveCoordinator.Current;
        Application.ShutDown();
        // The game is closed first so that it cannot write over the ruined files. Both the main
        // and the previous file are spoiled, leaving no local copy to fall back on.
        foreach (string path in new[] { save.MainPath, save.PreviousPath }) File.WriteAllText(path, "ruined");
        player.Restart("--screen MainMenu").WaitForText("CAN'T READ SAVE").Settle().CheckScreen().Tap("RESTORE FROM CLOUD");
        player.WaitUntil(() => Silver == silver, "the save").WaitFor<MainMenuScreenView>();
        // LoadedMain shows that the restored save was written to the main file and read from
        // there, not merely held in memory.
        Assert.Equal((SaveLoadStatus.LoadedMain, false), (SaveCoordinator.Current.LoadStatus, player.Popups.IsOpen));
        // The unreadable save is expected to log one error; a second would be a failure.
        Assert.Single(TakeErrors());
    }

    [Fact]
    public void TheSettingsTellHowTheCloudSaveStands()
    {
        ScriptedPlayer player = ScriptedPlayer.Boot("--screen MainMenu --save mid").Tap("settingsButton").Tap("ACCOUNT");
        // Written out in full because Vantor has an Environment of its own, which the short name
        // would find from this namespace.
        string home = global::System.Environment.GetFolderPath(global::System.Environment.SpecialFolder.UserProfile);
        player.Tap("cloudRow").CheckScreen().Tap("CHOOSE FOLDER").Type("/nowhere").Tap("USE FOLDER").WaitForText("There is no such folder.");
        // Tries a path that starts at the home folder. With a home of /home/me and a folder
        // /tmp/shared it reads "~/../../tmp/shared", so both the tilde and the steps upwards must
        // be understood.
        player.Tap("CANCEL").Tap("cloudRow").Tap("CHOOSE FOLDER").Type($"~/{Path.GetRelativePath(home, shared)}");
        player.Tap("USE FOLDER").WaitForText("SAVED").Settle().CheckScreen();
        player.Tap("cloudRow").WaitForText("Last copied").CheckScreen().Back();

        WaitForTheCopying(player);
        // Renaming the folder stands for a stick pulled out or a drive that is gone.
        Directory.Move(shared, shared + " away");
        player.Tap("cloudRow").Tap("SYNC NOW").WaitForText("OFFLINE").Settle().CheckScreen();
        player.Tap("cloudRow").WaitForText("safe on this device").CheckScreen().Tap("TURN OFF").Settle();
        // Passes when either holds no longer: the notice has gone, or the provider no longer
        // counts as supported.
        Assert.False(player.Sees("OFFLINE") && CloudSyncRuntime.Coordinator.Provider.IsSupported);
    }

    [Fact]
    public void AnotherPlayersFolderOpensThatPlayersOwnSave()
    {
        ScriptedPlayer player = Open("--save mid");
        WaitForSync(player);
        (int silver, string ours) = (Silver, shared);
        string theirs = Directory.CreateDirectory(Path.Combine(Scratch, "theirs")).FullName;
        // A well-formed identity with an id of 32 characters and a secret of 64, and no save
        // beside it.
        File.WriteAllText(Path.Combine(theirs, "player.json"), $$"""{"id":"{{new string('a', 32)}}","secret":"{{new string('x', 64)}}"}""");
        player.Restart($"--screen MainMenu --cloud {theirs}").WaitForText("ACCOUNT CHANGED").Settle().CheckScreen().Tap("OK");
        // The other player must not be given the career of whoever played here before.
        Assert.NotEqual(silver, Silver);

        // The stick is swapped while the game runs.
        WaitForTheCopying(player);
        Directory.Move(theirs, theirs + " again");
        // The path the game knows stays the same while the player file in it is now another, so
        // the change can be noticed only by reading the file again.
        Directory.Move(ours, theirs);
        player.Tap("settingsButton").Tap("ACCOUNT").Tap("cloudRow").Tap("SYNC NOW").WaitForText("ACCOUNT CHANGED");
        Assert.Equal(silver, Silver);
    }

    [Fact]
    public void WithoutAnyFolderThePlayerComesBackToTheirOwnCareer()
    {
        ScriptedPlayer player = Open("--save mid");
        WaitForSync(player);
        (int silver, string ours) = (Silver, CloudFolder.PlayerId);
        string theirs = Directory.CreateDirectory(Path.Combine(Scratch, "theirs")).FullName;
        File.WriteAllText(Path.Combine(theirs, "player.json"), $$"""{"id":"{{new string('a', 32)}}","secret":"{{new string('x', 64)}}"}""");
        player.Restart($"--screen MainMenu --cloud {theirs}").WaitForText("ACCOUNT CHANGED").Settle().Tap("OK");
        // With their own folder gone, the first player's career can come only from what this
        // computer kept.
        Directory.Delete(shared, recursive: true);
        player.Tap("settingsButton").Tap("ACCOUNT").Tap("cloudRow").Tap("TURN OFF").Settle().CheckScreen().Tap("CANCEL");
        // Cancelling the question must leave the other player in place.
        Assert.NotEqual(silver, Silver);
        player.Tap("cloudRow").CheckScreen().Tap("OTHER PLAYER").Settle().CheckScreen().Tap("CHANGE PLAYER").WaitForText("ACCOUNT CHANGED");
        Assert.Equal((silver, ours), (Silver, CloudFolder.PlayerId));

        // A new folder is theirs too, and proves them online as the old one did.
        string next = Directory.CreateDirectory(Path.Combine(Scratch, "next")).FullName;
        // The new folder is empty, so the known player is carried into it instead of a new one
        // being made.
        player.Restart($"--screen MainMenu --cloud {next}").WaitUntil(() => Status == CloudSyncStatus.Synced, "the upload");
        Assert.Equal((silver, ours), (Silver, CloudFolder.PlayerId));
    }

    [Fact]
    public void WhoeverTurnsTheCloudOffFindsTheLastOfItElsewhere()
    {
        ScriptedPlayer player = Open("--save late");
        WaitForSync(player);
        int late = Silver;
        // The cloud's dialog is opened before the silver is earned, so that hardly any time is
        // left for an ordinary sync before the cloud is turned off.
        player.Tap("settingsButton").Tap("ACCOUNT").Tap("cloudRow");
        Earn(5);
        // One frame later the game is shut down. The last five silver reach the folder only if
        // turning off still sends them and the shutdown waits for it.
        player.TapNow("TURN OFF").Frame();
        LeaveThisComputer();
        WaitForTheTitleOf(ScriptedPlayer.Boot($"--cloud {shared}"), late + 5);
    }

    /// <summary>The game cannot tell a friend's folder from the one of the player's other computer.</summary>
    [Theory]
    [InlineData(false), InlineData(true)]
    public void WhoeverNeverHadAFolderSaysWhoseCareerTheFirstOneMeets(bool friends)
    {
        WaitForSync(Open("--save late"));
        int late = Silver;
        LeaveThisComputer();
        ScriptedPlayer player = ScriptedPlayer.Boot("--screen MainMenu --save mid");
        int mid = Silver;
        // Leaving the question unanswered must not adopt the folder: the row still offers to
        // choose one, and choosing it again asks again.
        ChooseFolder(player).Back().Tap("cloudRow").WaitForText("Choose a folder").Back();
        ChooseFolder(player);
        if (!friends)
        {
            player.Tap("YES").WaitForText("CHOOSE YOUR SAVE");
            return;
        }
        // Answering no opens the folder's career as another player's and keeps this computer's own
        // beside it, so the test can go back and forth: late, then mid, then late.
        player.Tap("NO, KEEP BOTH").WaitForText("ACCOUNT CHANGED");
        WaitForSync(player.Restart("--screen MainMenu"));
        Assert.Equal(late, Silver);
        player.Tap("settingsButton").Tap("ACCOUNT").Tap("cloudRow").Tap("TURN OFF").Settle().Tap("CHANGE PLAYER").WaitForText("ACCOUNT CHANGED");
        Assert.Equal(mid, Silver);
        player.Settle().Tap("OK").Tap("settingsButton").Tap("ACCOUNT").Tap("cloudRow").Tap("OTHER PLAYER").Settle().Tap("CHANGE PLAYER");
        player.WaitForText("ACCOUNT CHANGED");
        WaitForSync(player);
        Assert.Equal(late, Silver);
    }

    /// <summary>Who would be asked to choose between two such saves could not tell them apart.</summary>
    [Theory]
    [InlineData("MainMenu"), InlineData("CarShop"), InlineData("RimCatalog")]
    public void AGameThatWasLeftOpenOverMidnightHasNotBeenPlayed(string screen)
    {
        // A clock the test can move, given to the boosters in place of the system's.
        var clock = new EconomyTest.DeviceClock { Now = DateTimeOffset.UtcNow };
        ScriptedPlayer player = ScriptedPlayer.Boot($"--screen {screen} --save mid");
        BoosterClock.Restart(clock);
        StorySaveData story = StorySave.Data;
        (story.boosters.silverExpiresAtUnixSeconds, story.dailyMissions.openingSet) = (clock.Now.ToUnixTimeSeconds() + 600, false);
        // Comes before the progress is set, so that the half-done mission belongs to today's set
        // and not to one about to be replaced.
        DailyMissions.EnsureToday();
        (story.dailyMissions.missions[0].progress, story.welcomeSpinTaken) = (0.5f, true);
        player.Wait(5);
        string before = Progress();

        // More than a day, so midnight passes whatever the hour is now, and the booster's 600
        // seconds run out as well.
        clock.Wait(hours: 26);
        player.Wait(30);
        // First proves that the day really did change, as otherwise the equal progress below would
        // mean nothing.
        Assert.Equal((0f, 0), (story.dailyMissions.missions[0].progress, story.boosters.silverExpiresAtUnixSeconds));
        Assert.Equal(before, Progress());
        // The counter-check: real play does change the text, so the comparison above can fail.
        Earn(5);
        Assert.NotEqual(before, Progress());
        BoosterClock.Restart(TimeProvider.System);

        // Commits first, because the export takes only what has been committed, then reads the
        // progress a cloud candidate would be compared by.
        static string Progress()
        {
            SaveCoordinator.Current.Commit(SaveReason.Unspecified);
            return CloudCandidate.TryCreate(SaveCoordinator.Current.ExportCommitted(), CloudCandidateSource.ThisDevice, out _).Progress;
        }
    }

    [Fact]
    public void NothingIsSyncedDuringARace()
    {
        ScriptedPlayer player = Open("--save mid");
        WaitForSync(player);
        // Taken once the first sync has ended; a later sync would move this time on.
        DateTime before = CloudSyncRuntime.Coordinator.LastSyncUtc;
        player.Navigator.StartRace(RunTicket.ToOrigin(RunKind.Custom));
        player.Drive(seconds: 2);
        Earn(5);
        // The silver asks for a commit during the race, and these 25 seconds give a sync every
        // chance to follow it.
        player.Wait(25);
        Assert.Equal(before, CloudSyncRuntime.Coordinator.LastSyncUtc);
        player.Navigator.EndRun();
        // Compares times because the status has been Synced all along and could not show that a
        // new sync took place.
        player.WaitUntil(() => CloudSyncRuntime.Coordinator.LastSyncUtc > before, "the sync after the race");
    }

    /// <summary>
    /// The limit is static and outlives the test, so it is put back, but only after the base has
    /// cleaned up under the longer one.
    /// </summary>
    public override void Dispose()
    {
        base.Dispose();
        CloudSyncRuntime.LongestFarewell = usualFarewell;
    }

    /// <summary>
    /// Can be called from the main menu or with the account page already open, and stops at the
    /// question without answering it. The folder must already hold another player's career, or the
    /// question would not come.
    /// </summary>
    ScriptedPlayer ChooseFolder(ScriptedPlayer player)
    {
        if (!player.Sees("CLOUD SAVE")) player.Tap("settingsButton").Tap("ACCOUNT");
        return player.Tap("cloudRow").Tap("CHOOSE FOLDER").Type(shared).Tap("USE FOLDER").WaitForText("SAME PLAYER?").Settle().CheckScreen();
    }

    /// <summary>
    /// Changes the live save and only requests a commit, so neither the file nor the cloud has the
    /// silver yet when this returns.
    /// </summary>
    static void Earn(int silver)
    {
        SaveCoordinator.Data.story.cash += silver;
        SaveCoordinator.RequestCommit(SaveReason.Economy);
    }

    static void OpenForTheFirstTime(ScriptedPlayer player) => player
        .TapAnywhere().WaitForText("Early Access").Settle().Press(Key.Enter).WaitForText("Help improve").Settle().Tap("NO THANKS");

    /// <summary>The game is loaded anew once the sync that brought the save has ended.</summary>
    static void WaitForTheTitleOf(ScriptedPlayer player, int silver) => player
        .WaitUntil(() => Silver == silver && !CloudSyncRuntime.Coordinator.IsRunning, "the save").Wait(1).WaitFor<SplashScreenView>().Wait(3);

    /// <summary>
    /// Looks at the status, not for a new sync: if an earlier one has already succeeded, it returns
    /// at once. It therefore suits the time after a boot, not after Earn.
    /// </summary>
    static void WaitForSync(ScriptedPlayer player) => player.WaitUntil(() => Status == CloudSyncStatus.Synced, "the upload");

    /// <summary>Before the folder goes away: what is still written would make it anew.</summary>
    static void WaitForTheCopying(ScriptedPlayer player) => player.WaitUntil(() => !CloudSyncRuntime.Coordinator.IsRunning, "the copying");

    /// <summary>
    /// Takes a whole option such as "--save late", not just the name of a save.
    /// </summary>
    ScriptedPlayer Open(string save) => ScriptedPlayer.Boot($"--screen MainMenu --cloud {shared} {save}");

    /// <summary>Returns its data folder.</summary>
    string LeaveThisComputer()
    {
        // Read before the usual folder is put back, or the caller would get that one and could not
        // return to this computer.
        string folder = Folders.Persistent;
        Application.ShutDown();
        Folders.Persistent = usual;
        return folder;
    }
}
