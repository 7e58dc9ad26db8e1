/*
 * Holds the lesson's beats: routines that slow the race to a stop, show a card, a scene or a
 * prompt, and let it run again. The watchers in OnFrame start them through Run, and while one is
 * going BeatRunning keeps those watchers still. The beats share pacing for the clock, and the
 * step, the retry count and the nitro locks with the rest of the director.
 */
using Vantor.UI.Hud;
using Vantor.UI.Tutorial;
using Vantor.Vehicle;

namespace Vantor.Story;

// The moments in which the lesson stops the race.
public sealed partial class NitroLessonDirector
{
    const float IntroRollSeconds = 0.8f, MinimumRetrySpeed = 12.5f, FillPerRetry = 0.2f, GaugeHeight = 300f;
    /// <summary>
    /// The first two retries start with an empty bank. The third gets 20% of a shot, the fourth
    /// 40%, and from the seventh on a whole shot; LeaveZone sets the count back to zero.
    /// </summary>
    const int StrictRetries = 2;

    // The caption would lie on the gauge below the button, so it stands above.
    static void NitroSpot(string? caption) =>
        TutorialHighlighter.Show(RacingHudScreenView.Current?.NitroButtonRect, caption, padding: TutorialPacing.SpotPadding)?.RoomBelow = GaugeHeight;

    void Run(IEnumerator beat)
    {
        // The beat before is stopped first, so two never pull at the clock together.
        StopRoutine(flow);
        flow = StartRoutine(beat);
    }

    IEnumerator Intro()
    {
        yield return Wait.Seconds(IntroRollSeconds);
        yield return pacing.EaseToStop();
        NitroSpot(null);
        yield return pacing.Card(
            "FILL YOUR NITRO", "Drift through the bends between the blue lines.\nDrifting fills the nitro button.", "TAP TO DRIVE");
        TutorialPacing.ClearOverlay();
        pacing.Unfreeze();
        EnterStep(Step.Charge1, layout.Charge1);
    }

    IEnumerator FirstShot()
    {
        // Counted before the race slows down, so a shot fired during the easing shows as a
        // difference afterwards.
        int shots = ShotsFired;
        // The step changes before the first yield, so once this beat is over OnFrame goes on with
        // WatchFirstBoost.
        LeaveZone(Step.Boost1);
        yield return pacing.EaseToStop();
        // Whoever fired while time came to a stop needs no telling.
        if (ShotsFired == shots)
        {
            yield return PlayScene(MapCareerEvents.Trigger.ChargeReady);
            yield return TapNitro(shots, "NITRO READY", "Tap the button to boost.");
        }
        yield return PlayScene(MapCareerEvents.Trigger.NitroActivated);
        yield return pacing.EaseTimeIn();
    }

    IEnumerator LateShot()
    {
        // A shot fired during the easing makes TapNitro return without waiting, and the race picks
        // up again.
        int shots = ShotsFired;
        yield return pacing.EaseToStop();
        yield return TapNitro(shots, "BOOST NOW", "Tap the button.");
        yield return pacing.EaseTimeIn();
    }

    IEnumerator TapNitro(int shotsBefore, string title, string body)
    {
        // The player may get here with the button still locked, and a locked button would leave
        // the loop below waiting with the race frozen.
        car.NitroActivationLocked = false;
        TutorialHighlighter.ShowMessage(title, TutorialWords.Boost(body), "", dim: true);
        NitroSpot(TutorialWords.FireNitro);
        while (ShotsFired == shotsBefore && !tank.Active) yield return null;
        TutorialPacing.ClearOverlay();
    }

    IEnumerator Retry(NitroLessonPlan.Zone zone)
    {
        yield return pacing.StopAndWipe(() =>
        {
            // The car comes back at the speed it had when the zone was armed, but at 12.5 or more:
            // armed at 20 it gets 20, armed at 9 it gets 12.5.
            car.WarpTo(zone.Checkpoint, Math.Max(zoneArmed ? zoneSpeed : 0f, MinimumRetrySpeed));
            car.RestartNitroProgress();
            // zoneArmed stays set through a retry, so ArmZone does not run again and empty the
            // charge given below.
            car.NitroRewardsLocked = false;
            // A player who keeps failing finds it fuller each time.
            tank?.SetBankCharge(tank.ShotCost * Maths.Clamp01(FillPerRetry * (++retries - StrictRetries)));
        });
        yield return pacing.Card(
            "NOT ENOUGH DRIFT", "Drift between the blue lines.\nA long slide fills the nitro button." + TutorialWords.MoreDriftLine, "TAP TO TRY AGAIN");
        // EndLesson clears tank, which ends the wait if the lesson is over before the player takes
        // the controls.
        yield return TutorialPacing.WaitForThumb(() => tank != null, TutorialGestureKind.None);
        yield return pacing.EaseTimeIn();
    }

    // Nobody steers while they read, so the car is held until the run has been left.
    IEnumerator Farewell()
    {
        yield return pacing.EaseToStop();
        yield return PlayScene(MapCareerEvents.Trigger.Win);
        MapCareerEvents.ReturnToMapAfterRun();
    }

    IEnumerator PlayScene(string trigger) => MapCareerEvents.PlayTriggerAndWait(eventId, trigger);
}
