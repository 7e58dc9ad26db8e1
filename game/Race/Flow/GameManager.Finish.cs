using Vantor.App;
using Vantor.Story;
using Vantor.Vehicle;

namespace Vantor.Race;

// The moment after the line: the cars coast, the camera lets go, and a close finish is shown slowly.
public sealed partial class GameManager
{
    public const float FinishMomentSeconds = 1.3f, FinishMomentCloseSeconds = 1.9f, FinishSkipGuardSeconds = 0.5f;
    public const float PhotoFinishSeconds = 0.5f;

    const float SlowMotionScale = 0.35f, SlowMotionIn = 0.15f, SlowMotionHold = 0.5f, SlowMotionOut = 0.3f;

    public bool FinishPresentationActive { get; private set; }
    public bool FinishMomentSkipped { get; internal set; }
    public bool PhotoFinish { get; private set; }

    /// <param name="chaser">How far behind the player the beaten rival is, for the picture to have room for him.</param>
    static bool IsClose(out float chaser)
    {
        chaser = 0f;
        if (RaceEndReport.Cause is not (RaceEndCause.FinishLine or RaceEndCause.ChaseGoalReached)) return false;
        if (RaceSession.Instance is not { } session) return false;
        if (!session.TryGetRivalGap(out float metres, out _, out _, out bool rivalIsAhead, out _, out Node? rival)) return false;
        float speed = session.PlayerCar!.ActualSpeed, rivalSpeed = rival.Get<CarController_V2>()!.ActualSpeed;
        float reach = PhotoFinishSeconds * MathF.Max(speed, rivalSpeed);

        // One who drops back, as when nitro took the player past him, would at best show his roof at the picture's lower edge.
        float metresLater = metres + FinishMomentSeconds * (speed - rivalSpeed);
        if (!rivalIsAhead && MathF.Max(metres, metresLater) < reach) chaser = metres;
        return metres < reach;
    }

    /// <summary>The time scale some real seconds into a photo finish.</summary>
    public static float SlowMotionAt(float seconds)
    {
        const float HoldEnd = SlowMotionIn + SlowMotionHold;
        float depth = Maths.SmoothRamp(0f, SlowMotionIn, seconds) - Maths.SmoothRamp(HoldEnd, HoldEnd + SlowMotionOut, seconds);
        return Maths.Lerp(1f, SlowMotionScale, depth);
    }

    public void FinishRace()
    {
        if (CurrentState != GameState.Racing || FinishPresentationActive) return;
        StoryRaceContext.CaptureFinish();
        RunEnded.Raise();
        // A listener may have left the run or begun the next.
        if (CurrentState != GameState.Racing) return;
        if (PlayerCar == null || RaceEndingDirector.Instance == null) CompleteRaceFinish();
        else finishRaceRoutine = StartRoutine(PresentFinish());
    }

    IEnumerator PresentFinish()
    {
        FinishPresentationActive = true;
        PlayerCar.EndNitroRace();
        // The results come, whatever becomes of the show before them.
        yield return GuardedRoutine.Run(CarDeliveryEnds.Instance is { OwnsEnding: true } ends ? WaitUntilParked(ends) : PlayFinishMoment());
        (Time.Scale, finishRaceRoutine, FinishPresentationActive) = (1f, null, false);
        CurrentState = GameState.Finished;
    }

    IEnumerator WaitUntilParked(CarDeliveryEnds ends)
    {
        while (ends.OwnsEnding) yield return null;
        FinishMomentSkipped = ends.Skipped;
    }

    IEnumerator PlayFinishMoment()
    {
        // Asked before the cars are taken over, while they still have their own speeds.
        PhotoFinish = IsClose(out float chaser) && RaceEndReport.Cause == RaceEndCause.FinishLine;
        RaceEndingDirector.Instance.Begin(PlayerCar, Track);
        GameplayCamera?.BeginFinishEaseOut(chaser);
        float moment = PhotoFinish ? FinishMomentCloseSeconds : FinishMomentSeconds;
        for (float elapsed = 0f; elapsed < moment; elapsed += Time.Held ? 0f : Time.UnscaledFrame)
        {
            FinishMomentSkipped = elapsed >= FinishSkipGuardSeconds && SkipRequested;
            if (FinishMomentSkipped) yield break;
            if (PhotoFinish) Time.Scale = SlowMotionAt(elapsed);
            yield return null;
        }
    }

    void CompleteRaceFinish()
    {
        PlayerCar?.EndNitroRace();
        PlayerCar?.SetFrozen(true);
        CurrentState = GameState.Finished;
    }
}
