/*
 * Plays the driving tutorial with a scripted driver, Newcomer, whose Hands steer, blunder or let
 * go. CarryOn lets him drive until a condition holds and then returns him, so what follows it in a
 * chain happens at that moment. The tests read progress from the director's lessons and phase,
 * from StoryMissionFlow.StageIndex, which is 3 at the delivery, and from Met, which lists the
 * cards and talks in the order they came.
 */
using Vantor.Race;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Online;
using Vantor.UI.Tutorial;
using Vantor.Vehicle;
using static Vantor.Story.DrivingTutorialDirector;

namespace Vantor.Tests.Tutorials;

public sealed class DrivingTutorialTests : SceneTest
{
    static DrivingTutorialDirector Director => DrivingTutorialDirector.Instance;

    [Theory]
    [InlineData(InputDevice.Keys)]
    [InlineData(InputDevice.Gamepad)]
    public void The_first_drive_is_delivered_without_a_pointer(InputDevice device)
    {
        Newcomer driver = FirstDay(device);
        // The words are checked from inside the event, while the card is up; after the drive they
        // would be gone.
        driver.Meeting += name => Assert.True(name != "STEER" || driver.Player.Sees(device == InputDevice.Keys ? "PRESS W TO DRIVE" : "PRESS TO DRIVE"));

        driver.CarryOn(() => StoryMissionFlow.StageIndex == 3, "the delivery", seconds: 120f);

        Assert.Equal(["intro.hired", "intro.controls", "STEER", "RED WALLS", "DRIFT"], driver.Met);
        // The first drive leaves no profile and no cash, and the clock that cards stop must be
        // running again.
        Assert.Equal((false, 0, 1f), (StorySave.HasProfile, StoryEconomy.Cash, Time.Scale));
    }

    [Fact]
    public void A_key_that_is_held_all_the_time_leaves_a_card_to_slow_readers()
    {
        Newcomer driver = FirstDay(InputDevice.Keys);
        driver.CarryOn(() => driver.Player.Sees("RED WALLS"), "the card");
        // The key goes down after the card has come and stays down. For 8 s it must not count as
        // an answer, yet the card has to give way in the end without a release.
        Input.SendKey(Key.W, true);
        Assert.True(driver.Player.Wait(8f).Sees("RED WALLS"));
        driver.Player.WaitUntil(() => Time.Scale == 1f, "the road");
    }

    [Fact]
    public void The_stick_that_drives_answers_a_card_but_not_while_it_still_steers()
    {
        Newcomer driver = FirstDay(InputDevice.Gamepad);
        driver.CarryOn(() => driver.Player.Sees("RED WALLS"), "the card");
        Input.SendAxis(PadAxis.LeftY, 1f);
        Assert.True(driver.Player.Wait(3f).Sees("RED WALLS"));
        // The stick answers after a return to the centre, so a push that was still steering can't
        // close the card.
        Input.SendAxis(PadAxis.LeftY, 0f);
        driver.Player.Wait(0.1f);
        Input.SendAxis(PadAxis.LeftY, 1f);
        Assert.False(driver.Player.Wait(1f).Sees("RED WALLS"));
        Assert.Equal(1f, Time.Scale);
    }

    [Fact]
    public void A_clumsy_driver_is_prompted_and_put_back_until_the_rival_is_passed()
    {
        Newcomer driver = FirstDay();
        ScriptedPlayer player = driver.Player;
        driver.CarryOn(() => driver.Met.Contains("STEER"), "the first card");
        player.WaitForText("HOLD TO GO", seconds: 30f);

        CornerLesson first = Director.Lessons[0];
        // Blunder is set once the corner has begun and cleared as soon as the distance falls back
        // before its entry, which is how the rewind shows.
        driver.CarryOn(() => Distance > first.Entry, "the first corner").Hands.Blunder = 0f;
        driver.CarryOn(() => Distance < first.Entry, "the rewind", seconds: 10f).Hands.Blunder = null;
        Assert.InRange(Distance, first.Checkpoint - 1f, first.Checkpoint + 1f);
        driver.Hands.LetGo();
        player.WaitForText("STAY OFF THE RED").WaitForText("HOLD TO GO").Wait(3f);
        Assert.Equal((0f, 0.7f), (Time.Scale, Director.PowerShare));

        // Sliding the wrong way fails the drift: the car is put back and the lesson index stays at
        // 2.
        driver.Hands.Slide = -1f;
        CornerLesson drift = Director.Lessons[2];
        driver.CarryOn(() => Distance > drift.Exit, "the drift's end").CarryOn(() => Distance < drift.Entry, "the rewind", seconds: 5f);
        Assert.Equal(2, Director.LessonIndex);

        driver.Hands.Slide = 1f;
        driver.CarryOn(() => Director.Phase == ChasePhase.Resist, "the rival").Hands.LetGo();
        player.WaitForText("CATCH UP", seconds: 60f);
        driver.CarryOn(() => StoryMissionFlow.StageIndex == 3, "the delivery", seconds: 120f);
        Assert.False(player.Wait(1f).Sees("HOLD TO GO") || TutorialHighlighter.IsActive);
    }

    [Fact]
    public void A_corner_that_is_failed_again_and_again_is_passed_in_the_end_and_never_driven_twice()
    {
        Newcomer driver = FirstDay();
        driver.Hands.Blunder = 0f;
        driver.CarryOn(() => Director.LessonIndex == 1, "the first corner's end", seconds: 90f);
        // The first corner gives way after five failures, and the second already has three on its
        // count when it begins.
        Assert.Equal((5, 3), (Director.Lessons[0].Failures, Director.Lessons[1].Failures));

        driver.Hands.LetGo();
        driver.Player.Wait(1f).Restart().WaitFor(MenuNavigator.Splash);
        (driver.Hands.Blunder, int met) = (null, driver.Met.Count);
        driver.Hands.Confirm();
        driver.CarryOn(() => Newcomer.IsRacing, "the road");
        // After the restart the drive resumes at the second corner's checkpoint, so progress
        // outlives the session, and the intro must not be met again.
        Assert.InRange(Distance, Director.Lessons[1].Checkpoint - 1f, Director.Lessons[1].Checkpoint + 1f);
        driver.CarryOn(() => Director.LessonIndex == 2, "the second corner's end", seconds: 60f);
        Assert.DoesNotContain(driver.Met.Skip(met), name => name.StartsWith("intro."));

        driver.CarryOn(() => Director.Phase == ChasePhase.Resist, "the rival");
        // A finish before the rival is passed counts as not delivered, but the corners stay
        // learnt: the next try begins with lesson 4.
        FinishLineTrigger.Instance.FinishEarly(RaceEndCause.FinishLine);
        driver.CarryOn(() => driver.Met.Contains("NOT DELIVERED") && Newcomer.IsRacing, "the second try");
        Assert.Equal(4, Director.LessonIndex);
        driver.CarryOn(() => StoryMissionFlow.StageIndex == 3, "the delivery", seconds: 120f);
    }

    [Fact]
    public void Finishing_without_the_pass_starts_the_drive_again()
    {
        Newcomer driver = FirstDay();
        driver.CarryOn(() => driver.Met.Contains("STEER"), "the first card").Player.Wait(0.5f);

        FinishLineTrigger.Instance.FinishEarly(RaceEndCause.FinishLine);
        // No corner was passed before this finish, so the drive goes back to its first card and
        // the saved stage stays 0.
        driver.CarryOn(() => driver.Met.Count(name => name == "STEER") == 2, "the second start", seconds: 40f);

        Assert.Contains("NOT DELIVERED", driver.Met);
        Assert.Equal(0, StoryMissions.SavedStageIndex(StoryMissionFlow.ActiveMission));
    }

    [Fact]
    public void A_lead_that_was_only_just_won_at_the_line_delivers()
    {
        Newcomer driver = FirstDay();
        driver.CarryOn(() => Director.Phase == ChasePhase.Resist, "the rival");
        CarController_V2 car = GameManager.Instance.PlayerCar, rival = RaceSession.Instance.Bots[0].Car;
        // The cars are set 5 m and 15 m before the line, with the player's the faster, so the lead
        // exists for a moment and must still count.
        car.TeleportToDistance(car.Road.AdvanceRaceDistance(car.Road.RaceEndDistance, -5f), 25f);
        rival.TeleportToDistance(car.Road.AdvanceRaceDistance(car.Road.RaceEndDistance, -15f), 20f);
        driver.CarryOn(() => StoryMissionFlow.StageIndex == 3, "the delivery", seconds: 30f);
    }

    [Fact]
    public void A_replay_pays_nothing_and_ends_with_its_own_card()
    {
        var driver = new Newcomer(ScriptedPlayer.Boot("--screen Sample --save prologue-done"));
        int silver = StoryEconomy.Cash;
        RecordsRaceContext.BeginTrackSelection();
        Assert.True(DrivingTutorialRace.Replay());
        // The second call is refused because the first replay is already under way.
        Assert.False(DrivingTutorialRace.Replay());
        driver.Player.WaitForText("DRIVING TUTORIAL");

        driver.CarryOn(() => Director.LessonIndex == 1, "the second corner").Hands.LetGo();
        // The lesson holds the clock by now, and lets go of it for the pause.
        driver.Player.WaitForText("HOLD TO GO").Press(Key.Escape).WaitForText("RESTART", seconds: 1f).Settle().CheckScreen().Tap("RESTART");
        driver.CarryOn(() => GameManager.Instance.CurrentState == GameState.Finished, "the finish").Player.WaitForText("TUTORIAL COMPLETE");

        Assert.Equal(silver, StoryEconomy.Cash);
    }

    static float Distance => GameManager.Instance.PlayerCar.RaceDistance;

    static Newcomer FirstDay(InputDevice device = InputDevice.Pointer)
    {
        // The driver is made before the mission starts, so that Met holds the first talk as well.
        var driver = new Newcomer(ScriptedPlayer.Boot("--screen Garage"), device);
        StoryMissionFlow.Start(PrologueProgress.PendingMission);
        return driver;
    }
}
