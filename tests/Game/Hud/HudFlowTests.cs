/*
 * Plays whole runs through the interface, from start through pause, restart and quitting to the
 * screen that follows, and checks what each leaves behind in time scale, sound, records and save
 * data. ScriptedPlayer boots the game from a command line, taps by name or text and waits for
 * conditions, while MapVisit and Newcomer bring it to events on the map and through their
 * openings. Runs outside the map go through Start, which skips the intro. Managers, contexts and
 * the selection are global, so a test sets the track and context before it starts a run.
 */
using Vantor.Audio;
using Vantor.Race;
using Vantor.Replay;
using Vantor.Story;
using Vantor.UI.CityMap;
using Vantor.UI.Framework;
using Vantor.UI.Hud;
using Vantor.UI.Online;
using Vantor.UI.Samples;
using Vantor.Vehicle;

namespace Vantor.Tests;

/// <summary>The HUD between the menus.</summary>
public sealed class HudFlowTests : SceneTest
{
    [Fact]
    public void SideWorkIsPausedRestartedAndGivenUpWithoutPayOrLoss()
    {
        ScriptedPlayer player = ScriptedPlayer.Boot("--screen Sample --save late");
        SideWork.Refresh();
        // Takes the first offer that is plain side work, as drift battles and workshop jobs run
        // differently.
        RaceConfig job = SideWork.Data.offers.Select(offer => SideWork.BuildConfig(SideWork.Definition(offer.id)))
            .First(race => race is { IsSideWork: true, IsDriftBattle: false, IsWorkshopJob: false });
        SelectionState.SelectedTrack = job.Track;
        StoryRaceContext.Begin(job);
        Start(player, RunKind.MapEvent).Drive(seconds: 2f).Tap("sidePauseButton").CheckScreen();
        float progress = FinishLineTrigger.Instance.RaceProgress;
        player.Wait(1f);
        // The progress must be exactly the same after a second of waiting. Mere slowing down would
        // fail.
        Assert.Equal((progress, true), (FinishLineTrigger.Instance.RaceProgress, AudioListener.Paused));

        player.Tap("RESUME").Wait(0.5f).Press(Key.Escape);
        Assert.True(FinishLineTrigger.Instance.RaceProgress > progress);
        // Marks the old configuration. The restart must build a new one, yet carry this mark over,
        // so that the scene before the race is not played again.
        job.PreRaceCutsceneSeen = true;
        player.Tap("RESTART").Drive(seconds: 1f);
        Assert.NotSame(job, StoryRaceContext.Active);
        Assert.True(StoryRaceContext.Active.PreRaceCutsceneSeen);
        // About the one second driven since the restart. Had the clock run on, the earlier drive
        // would put it above 2 s.
        Assert.InRange(FinishLineTrigger.Instance.RunElapsed, 0.5f, 1.5f);

        // The restart replaced the configuration, so the checks after quitting need the one now
        // active.
        job = StoryRaceContext.Active;
        player.Tap("sidePauseButton").Tap("QUIT").WaitFor<SampleScreenView>().CheckScreen();
        // Quitting from a pause has to undo the pause as well, or the menu would stand still and
        // silent, and it must close the attempt.
        Assert.Equal((1f, false, false), (Time.Scale, AudioListener.Paused, SideWork.AttemptOpen(job)));
        Assert.Equal((null, 0), (RacingHudScreenView.Current, MapCareerEvents.Rebuild(job).AssistTier));
    }

    [Fact]
    public void NoCarRollsInUnderTheNameOfTheLast()
    {
        // Rivals are needed so that the intro has another car to go on to.
        ScriptedPlayer player = ScriptedPlayer.Boot("--screen Sample --save mid").StartRace(DriveSetup.From(null, new Arguments(["--rivals", "2"])));
        Entrant first = RaceSession.Instance.Entrants.Single(entrant => entrant.Car == GameManager.Instance.IntroFocusCar);
        Assert.True(player.Wait(0.5f).Sees(first.Name));
        player.WaitUntil(() => GameManager.Instance.IntroFocusCar != first.Car, "the next car");
        // Asked as soon as the focus has changed, with no wait between, since a name that lingers
        // even briefly is the failure.
        Assert.False(player.Sees(first.Name));
    }

    [Theory]
    [InlineData(RaceEndCause.FinishLine, true), InlineData(RaceEndCause.DamageBudgetSpent, false)]
    public void OnlyAFinishSetsABest(RaceEndCause end, bool kept)
    {
        Start(ScriptedPlayer.Boot("--screen Sample --save mid"), RunKind.Custom).Drive(seconds: 1f);
        FinishLineTrigger.Instance.FinishEarly(end);
        // A best of 0 means that none is stored. A run ended by damage must leave it so.
        Assert.Equal(kept, LocalRecords.FinishBest(GhostRecorder.CurrentTrackKey()) > 0f);
    }

    /// <summary>A race of the season, one of the opening, whose mission waits for it, and a job.</summary>
    [Theory]
    [InlineData("s1.sprint.race1"), InlineData(PrologueProgress.FirstRunMissionId), InlineData(MapCareerEvents.CollectId)]
    public void ARaceIsStartedOverAndGivenUpWithoutALoss(string id)
    {
        ScriptedPlayer player = new MapVisit(new Arguments()).Before(id).Rest().Player.Tap(id).Wait(0.5f).Tap("START");
        new Newcomer(player).CarryOn(() => GameManager.Instance.CurrentState == GameState.Racing, "the start");
        player.Drive(seconds: 2f);
        // Only side work has a pause button on the screen. The other races are paused with Escape,
        // which is why the steps below use the key.
        Assert.Equal(StoryRaceContext.Active.IsSideWork, player.Sees("sidePauseButton"));
        player.Press(Key.Escape).Settle().CheckScreen().Tap("RESTART");
        // Only a race with opponents is paused a second time, during its countdown. The pause may
        // come later than the key, so it is waited for.
        if (StoryRaceContext.Active.HasOpponents)
        {
            player.WaitUntil(() => GameManager.Instance.CountdownActive, "the countdown").Press(Key.Escape);
            player.WaitUntil(() => player.View<RacingHudScreenView>().IsPaused, "the pause").Settle().Tap("RESUME");
        }
        new Newcomer(player).CarryOn(() => GameManager.Instance.CurrentState == GameState.Racing, "the start");
        // Two seconds were driven before the restart, so a clock that was not reset would exceed
        // this.
        Assert.InRange(FinishLineTrigger.Instance.RunElapsed, 0f, 1f);

        player.Drive(seconds: 1f).Press(Key.Escape).Settle().Tap("QUIT").WaitFor<VuviriCityMapScreenView>().Settle();
        // An entry for the event may exist, but it must count neither an attempt nor a loss.
        Assert.DoesNotContain(SaveCoordinator.Data.onboarding.eventAttempts, attempt => attempt.eventId == id && attempt.attempts + attempt.losses > 0);
        Assert.Equal(RadioMode.Menu, RadioController.Instance.Mode);
        // The event has to be on offer again, not used up by quitting.
        player.Tap(id).Wait(0.5f);
        Assert.True(player.Sees("START"));
    }

    /// <summary>Escape ends that pause like any key. Pressed before the window was left, it has been answered by then.</summary>
    [Theory]
    [InlineData(false), InlineData(true)]
    public void WhoeverComesBackInTheCountdownIsNotPausedOnceMoreAtTheStart(bool askedBefore)
    {
        ScriptedPlayer player = Start(ScriptedPlayer.Boot("--screen Sample --save mid"), RunKind.Custom);
        // Waits until no cover is left, so that the key pressed next meets the countdown and not a
        // transition.
        player.WaitUntil(() => GameManager.Instance.CountdownActive && !player.Navigator.Host.AnyCoverShown, "the countdown").Wait(0.5f);
        if (askedBefore) player.Press(Key.Escape);
        Application.SetFocused(false);
        // A frame has to pass while unfocused, or the game may not notice that the window was
        // left.
        player.Frame();
        Application.SetFocused(true);
        // If Escape was pressed before, Enter ends the prompt, and the earlier Escape must not
        // come back as a pause. Otherwise Escape ends the prompt itself and must not count twice.
        player.WaitForText("PRESS TO CONTINUE").Press(askedBefore ? Key.Enter : Key.Escape);
        player.WaitUntil(() => GameManager.Instance.CurrentState == GameState.Racing, "the start").Wait(0.5f);
        Assert.False(player.View<RacingHudScreenView>().IsPaused);
    }

    /// <summary>With nobody at the wheel it would hit a wall, or lose.</summary>
    [Theory]
    [InlineData("s1.sprint.race1", "RESTART"), InlineData("s1.sprint.race1", "QUIT")]
    [InlineData(MapCareerEvents.DriftPracticeId, "RESTART"), InlineData(MapCareerEvents.DriftPracticeId, "QUIT")]
    public void ARaceThatIsLeftStandsStillUntilTheCoverHidesIt(string id, string way)
    {
        ScriptedPlayer player = new MapVisit(new Arguments()).Before(id).Rest().Player.Tap(id).Wait(0.5f).Tap("START");
        // Waits for the controls rather than for a race state, as that also fits the drift
        // practice. The pattern fails while there is no car yet.
        new Newcomer(player).CarryOn(() => GameManager.Instance.PlayerCar is { ControlsFrozen: false }, "the start");
        player.Drive(seconds: 2f).Press(Key.Escape).Settle();
        CarController_V2 car = GameManager.Instance.PlayerCar;
        // Noted once the pause has settled. The comparison is exact, so the slightest movement
        // later ends the wait.
        Vector3 place = car.Node.Position;
        player.TapNow(way);
        player.WaitUntil(() => !car.IsAlive() || car.Node.Position != place, "the end");
        // The wait stops in the first frame in which the car has moved or is gone, and by then the
        // cover must hide everything.
        Assert.True(player.Navigator.Host.HidesAll);
        // Afterwards time, sound and the navigator must all be free again, or the next run could
        // not start.
        new Newcomer(player).CarryOn(() => Time.Scale == 1f && !AudioListener.Paused && player.Navigator.CanStartRun, "what follows");
    }

    /// <summary>Its zones are shown on the HUD of drift battles, which have a pause of their own.</summary>
    [Fact]
    public void ADriftRaceAgainstTheBoardHasOnePause()
    {
        ScriptedPlayer player = ScriptedPlayer.Boot("--screen Sample --save mid");
        // Track, stage, records context and mode are global and read at the start, so they must be
        // set before Start.
        SelectionState.SelectedTrack = ContentRegistry.GetTrackById("Dadoruri");
        SelectionState.SelectedStage = SelectionState.SelectedTrack.Stages[0];
        (RecordsRaceContext.Active, SelectionState.SelectedGameMode) = (true, GameMode.Drift);
        Start(player, RunKind.Records).Drive(seconds: 1f);
        Assert.NotNull(DriftRecordZoneRun.Active);
        player.Press(Key.Escape).Settle().CheckScreen().Tap("RESUME").Settle();
        // With a second pause underneath, RESUME would close just one, and the text or the stopped
        // time would remain.
        Assert.Equal((false, 1f), (player.Sees("PAUSED"), Time.Scale));
    }

    [Fact]
    public void TheCommandLineDrivesUnderTheHudOnADebugTicket()
    {
        ScriptedPlayer player = ScriptedPlayer.Boot("--screen RacingHud --drive akebi-s2 --car TR86").Drive(seconds: 1f);
        // A run from the command line has no menu behind it and so carries a debug ticket, but it
        // must still show the ordinary racing HUD.
        Assert.Equal((RunKind.Debug, MenuNavigator.RacingHud), (player.Navigator.ActiveTicket.Kind, player.CurrentScreen));
        Assert.True(GameManager.Instance.PlayerCar is { AppliedDefinitionId: "TR86", HasNitro: true });
    }

    static ScriptedPlayer Start(ScriptedPlayer player, RunKind kind)
    {
        // Has to be switched off before the run begins, so that the player reaches the countdown
        // without the intro. StartRace can refuse, and then the test fails here rather than in a
        // later wait.
        GameManager.Instance.introCinematicEnabled = false;
        Assert.True(player.Navigator.StartRace(RunTicket.ToOrigin(kind)));
        return player;
    }
}
