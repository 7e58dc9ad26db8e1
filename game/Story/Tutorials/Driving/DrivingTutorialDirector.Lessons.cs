/*
 * Takes the player through the corner lessons and sends the car back when one is failed. While
 * lessonsRunning is set, WatchLesson arms the current lesson at its checkpoint, starts the cards
 * and judges the corner once it is behind the car, and OnPhysicsStep watches for contact with a
 * red wall. Cards and rewinds are routines started through Restart; they clear lessonsRunning
 * while they hold the car and set it again as they end. A cleared corner moves LessonIndex on, and
 * after the last one the car drives free.
 */
using Vantor.Race;
using Vantor.UI.Tutorial;
using Vantor.Vehicle;

namespace Vantor.Story;

// The four corners: their cards, what fails one, and the way back to its checkpoint.
public sealed partial class DrivingTutorialDirector
{
    const float CalloutSeconds = 1.6f, RewindCalloutSeconds = 2f, WallCardMinRun = 15f;
    const string DrivePrompt = "TAP TO DRIVE";

    static readonly string[] PraiseWords = ["GREAT", "NICE", "SUPER", "AWESOME"];

    [Authored] float introRollSeconds = 1.1f, wallCardLead = 18f;
    [Authored] int cornerPointsGoal = 40;
    [Authored] float wallBumpImpactSpeed = 2.5f, wallGrindFailSeconds = 0.8f;

    /// <summary>For whoever keeps failing a corner, in the end: how many times harder and longer he may touch a wall.</summary>
    [Authored] float helpedWallTolerance = 2.5f;

    bool lessonsRunning, wallsExplained, driftTaught;
    float redGrindSeconds, resumeDistance, resumeSpeed;
    int resumeScore;

    /// <summary>As many as have been cleared.</summary>
    public int LessonIndex { get; private set; }

    /// <summary>
    /// Null once LessonIndex reaches the end of the list, in spite of the declared type. Code that
    /// can run after the last corner has to use Lesson?.
    /// </summary>
    CornerLesson Lesson => (LessonIndex < lessons.Count ? lessons[LessonIndex] : null)!;

    protected override void OnPhysicsStep()
    {
        // Testing lessonsRunning first also keeps Lesson from being null here, since it is only
        // set while a lesson is left.
        bool onRed = lessonsRunning && car.IsAlive() && (car.IsWallScraping || car.WallTouchedThisStep) && Lesson.InWallZone(ContactDistance());
        // Only unbroken contact adds up: one step off the red puts the time back to zero.
        redGrindSeconds = onRed ? redGrindSeconds + Time.Step : 0f;
        if (!onRed) return;
        // With Help at 0 a bump of 2.5 or a grind of 0.8 s fails the corner. With Help at 1 it
        // takes 6.25 or 2 s.
        float tolerance = Maths.Lerp(1f, helpedWallTolerance, Lesson.Help);
        bool bumped = car.WallTouchedThisStep && car.WallImpactSpeed >= wallBumpImpactSpeed * tolerance;
        if (!bumped && redGrindSeconds < wallGrindFailSeconds * tolerance) return;
        // Worked out now, because it depends on where the car is and the rewind will move it.
        string hint = Lesson.WallHint(car.RaceDistance, car.LateralOffset, UISteeringJoystick.CurrentValue);
        Restart(Rewind("WALL", "STAY OFF THE RED", hint, FeedbackTone.Danger));
    }

    /// <summary>
    /// Gives the race distance of the contact point rather than of the car, by projecting the flat
    /// offset between them on to the road's direction. A touch 2 m ahead of a car at 100 m counts
    /// as 102 m, so a nose already in the red zone is caught.
    /// </summary>
    float ContactDistance()
    {
        road.GetPointAtDistance(car.RoadDistance, out _, out Vector3 tangent, out _);
        return car.RaceDistance + Vector3.Dot((car.WallContactPoint - car.Node.Position).Flat, tangent.Flat);
    }

    void WatchLesson()
    {
        var (lesson, distance) = (Lesson, car.RaceDistance);
        RampPower(distance);
        // Arming comes before the drift test below, which needs an armed lesson, so the drift card
        // can open on the very frame the checkpoint is reached.
        if (!lesson.Armed && distance >= lesson.Checkpoint) lesson.Arm(car.ActualSpeed, tracker.Score);
        if (lesson is { IsDrift: true, Armed: true } && !driftTaught) Restart(TeachDrift());
        else if (!wallsExplained && distance >= lesson.WallFrom - wallCardLead) Restart(ExplainWalls());
        else JudgeLesson(lesson, distance);
    }

    void JudgeLesson(CornerLesson lesson, float distance)
    {
        if (lesson.IsDrift) lesson.ScoreDrift(distance, tracker.Score);
        int goal = lesson.Goal(cornerPointsGoal);
        if (lesson.DriftStarted) Hud?.ShowTutorialGoal(lesson.DriftPoints, goal, !lesson.DriftFinished && tracker.IsScoring);
        // Nothing is judged until the car is past the exit by the margin: with an exit at 300 m
        // and a margin of 4, at 304 m. A steering corner is then cleared simply by having got
        // there.
        if (!lesson.Armed || distance < lesson.Exit + course.exitMargin) return;
        if (lesson.IsDrift && lesson.DriftPoints < goal && !lesson.Counts)
            Restart(Rewind("MORE DRIFT", TutorialWords.MoreDrift, lesson.DriftHint ?? TutorialWords.MoreDrift, FeedbackTone.Caution));
        else CornerCleared(lesson);
    }

    void RampPower(float distance)
    {
        // Power stays at the cap until the first drift checkpoint and is full at the last exit.
        // Without a drift lesson it rises from the start of the race.
        float from = lessons.Find(static lesson => lesson.IsDrift)?.Checkpoint ?? 0f;
        float share = Maths.Lerp(DrivingTutorialRace.PerformanceCap, 1f, Maths.SmoothRamp(from, lessons[^1].Exit, distance));
        // Raises only. After a rewind the distance gives a smaller share, but the car keeps what
        // it had reached.
        if (share > PowerShare) SetPower(share);
    }

    void CornerCleared(CornerLesson cleared)
    {
        Hud?.HideTutorialGoal();
        RaceGateDirector.Instance?.SetVisible(true);
        // Read before LessonIndex goes up, so the first corner gets the first word.
        string praise = cleared.Counts ? "NEAR ENOUGH" : PraiseWords[Math.Min(LessonIndex, PraiseWords.Length - 1)];
        TutorialPacing.Callout(praise, null, FeedbackTone.Triumph, CalloutSeconds);
        LessonIndex++;
        Lesson?.Follow(cleared);
        // Has to follow the increment, or the corner just cleared would be driven again when the
        // game is resumed.
        StoreProgress();
        // The share stays the same, but the pace is worked out again with the Help of the new
        // lesson.
        SetPower(PowerShare);
        if (Lesson != null)
        {
            ResumeLessons();
            return;
        }
        FreeDrive();
        if (cleared.IsDrift) Restart(Chase());
    }

    /// <summary>
    /// Needs a lesson to be left. The distance, speed and score noted here are where a rewind goes
    /// if the corner is failed before its checkpoint has armed it.
    /// </summary>
    void ResumeLessons()
    {
        TutorialPacing.ClearOverlay();
        ShowWallZone();
        Hud?.SetTutorialLessons(LessonIndex, lessons.Count);
        pacing.Unfreeze();
        resumeDistance = car.RaceDistance;
        resumeSpeed = car.ActualSpeed;
        resumeScore = tracker.Score;
        lessonsRunning = true;
    }

    void ShowWallZone()
    {
        wallMarkers = wallMarkers.OrNull() ?? TutorialWallMarkers.Create();
        if (Lesson.IsDrift) wallMarkers.Show(road, Lesson.WallZones, Lesson.Entry, Lesson.Exit);
        else wallMarkers.Show(road, Lesson.WallZones);
    }

    IEnumerator IntroSteer()
    {
        // Stays off through the steering corners, until AllowSliding is called after the drift
        // card or in free driving.
        SetVerticalInput(false);
        yield return Wait.Seconds(introRollSeconds);
        yield return pacing.EaseToStop();
        // The car has just passed it, so it would hang before the lens for as long as the card is read.
        RaceGateDirector.Instance?.SetVisible(false);
        yield return StickCard("STEER", static () => TutorialWords.Steer, TutorialPacing.JoystickRect, TutorialGestureKind.SwipeHorizontal);
        // Shows the wall card while the car is already standing if it would otherwise come within
        // 15 m. With walls from 100 m it is due at 82 m: a car at 70 m gets it now, one at 60 m
        // gets it later from WatchLesson.
        if (car.RaceDistance + WallCardMinRun >= Lesson.WallFrom - wallCardLead) yield return WallsCard();
        ResumeLessons();
    }

    /// <summary>Sets off at the last corner that was passed, while the road is still covered.</summary>
    IEnumerator GoOn()
    {
        SetVerticalInput(false);
        pacing.Freeze();
        // With every corner already passed there is no checkpoint, so the car starts just beyond
        // the last exit. WarpTo raises the zero speed to its minimum.
        WarpTo(Lesson?.Checkpoint ?? lessons[^1].Exit + course.exitMargin, speed: 0f, score: 0);
        yield return Wait.Until(() => !game.HeldForReveal);
        // A drift begins with a card of its own.
        if (Lesson is not { IsDrift: true }) yield return TutorialPacing.WaitForThumb(() => session, Lesson?.Demo ?? default);
        // The car stands at the checkpoint, so WatchLesson arms the lesson at once, and opens the
        // drift card if it is a drift.
        if (Lesson != null)
        {
            ResumeLessons();
            yield break;
        }
        pacing.Unfreeze();
        FreeDrive();
        yield return Chase();
    }

    IEnumerator ExplainWalls()
    {
        lessonsRunning = false;
        yield return pacing.EaseToStop();
        yield return WallsCard();
        ResumeLessons();
    }

    IEnumerator TeachDrift()
    {
        (lessonsRunning, driftTaught) = (false, true);
        yield return pacing.EaseToStop();
        yield return StickCard("DRIFT", static () => TutorialWords.Drift, TutorialPacing.JoystickReachRect, Lesson.Demo);
        // Only now can the stick slide the car. Later rewinds leave it unlocked.
        AllowSliding();
        ResumeLessons();
    }

    IEnumerator WallsCard()
    {
        wallsExplained = true;
        // Comes before the highlight, which is drawn around the area of these markers.
        ShowWallZone();
        TutorialHighlight? spot = TutorialHighlighter.Show(wallMarkers.SeenArea, padding: TutorialPacing.SpotPadding);
        yield return pacing.Card("RED WALLS", "Hit one and you try again.", DrivePrompt);
        spot?.Dismiss();
    }

    IEnumerator StickCard(string title, Func<string> body, Func<UISteeringJoystick, Rect> area, TutorialGestureKind demo)
    {
        UISteeringJoystick? stick = TutorialPacing.Stick;
        TutorialHighlight? spot = stick == null ? null : TutorialHighlighter.Show(() => area(stick), padding: TutorialPacing.SpotPadding);
        TutorialHighlighter.ShowGesture(demo, stick);
        yield return pacing.Card(title, body, DrivePrompt);
        spot?.Dismiss();
    }

    /// <param name="hint">Takes the detail's place once the corner has been failed too often.</param>
    IEnumerator Rewind(string title, string detail, string hint, FeedbackTone tone)
    {
        CornerLesson? lesson = Lesson;
        lessonsRunning = false;
        TutorialPacing.ClearOverlay();
        yield return pacing.StopAndWipe(() =>
        {
            // Fail comes before SetPower, which reads the lesson's Help to set the pace for the
            // next try.
            lesson.Fail();
            SetPower(PowerShare);
            ShowWallZone();
            Hud?.HideTutorialGoal();
            if (lesson.Armed) WarpTo(lesson.Checkpoint, lesson.SnapshotSpeed, lesson.SnapshotScore);
            else WarpTo(resumeDistance, resumeSpeed, resumeScore);
        });
        TutorialPacing.Callout(title, lesson.Help > 0f ? hint : detail, tone, RewindCalloutSeconds);
        yield return TutorialPacing.WaitForThumb(() => session, lesson.Demo);
        yield return pacing.EaseTimeIn();
        // Set last, so that neither the corner nor wall contact is judged before time runs again.
        lessonsRunning = true;
    }
}
