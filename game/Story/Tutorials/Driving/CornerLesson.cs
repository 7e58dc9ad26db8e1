using Vantor.Vehicle;

namespace Vantor.Story;

/// <summary>One corner of the driving tutorial, and how the present try at it stands.</summary>
public sealed class CornerLesson(DrivingTutorialLessonPlan.Pick pick)
{
    const int PatientTries = 2, MostTries = 5;
    const float LeastGoalShare = 0.25f;

    readonly Vector2[] wallZones = pick.RedWalls ? [new(pick.Entry, pick.Exit)] : [];
    float slideFrom;

    public bool IsDrift => pick.Kind == DrivingTutorialLessonPlan.Kind.Drift;
    public float Checkpoint => pick.Checkpoint;
    public float Entry => pick.Entry;
    public float Exit => pick.Exit;
    public IReadOnlyList<Vector2> WallZones => Counts ? [] : wallZones;
    public float WallFrom => Entry;

    public TutorialGestureKind Demo => !IsDrift ? TutorialGestureKind.SwipeHorizontal
        : pick.Direction >= 0 ? TutorialGestureKind.HoldUpRight : TutorialGestureKind.HoldUpLeft;

    public int Failures { get; private set; }

    /// <summary>Grows from 0 to 1 with whoever keeps failing: he drives more slowly, may touch a wall harder, and needs less drift.</summary>
    public float Help => Maths.InverseLerp(PatientTries, MostTries, Failures);

    /// <summary>After so many tries the corner is passed however it is driven.</summary>
    public bool Counts => Failures >= MostTries;

    public bool Armed { get; private set; }
    public float SnapshotSpeed { get; private set; }
    public int SnapshotScore { get; private set; }
    public bool DriftStarted { get; private set; }
    public bool DriftFinished { get; private set; }
    public int DriftStartScore { get; private set; }
    public int DriftPoints { get; private set; }

    public bool InWallZone(float distance) => WallZones.Count > 0 && distance >= Entry && distance <= Exit;

    public void Arm(float speed, int score) => (Armed, SnapshotSpeed, SnapshotScore) = (true, speed, score);

    public void ScoreDrift(float distance, int score)
    {
        if (!DriftStarted && distance >= Entry) (DriftStarted, DriftStartScore) = (true, score);
        if (DriftPoints == 0) slideFrom = distance;
        if (DriftStarted && !DriftFinished) (DriftPoints, DriftFinished) = (Math.Max(0, score - DriftStartScore), distance >= Exit);
    }

    public int Goal(int usual) => Maths.RoundToInt(usual * Maths.Lerp(1f, LeastGoalShare, Help));

    /// <param name="lateral">Metres right of the road's middle, where the car touched the wall.</param>
    /// <param name="thumb">Where the player steers, from -1 to 1.</param>
    public string WallHint(float distance, float lateral, float thumb)
    {
        bool ranWide = lateral * pick.Direction < 0f, early = distance < (Entry + Exit) / 2f;
        if (ranWide && thumb * pick.Direction < 0f) return pick.Direction > 0 ? "STEER RIGHT" : "STEER LEFT";
        return ranWide ? early ? "STEER SOONER" : "STEER FOR LONGER"
            : early ? "STEER LATER" : "STEER LESS";
    }

    public string? DriftHint => DriftPoints == 0 ? null : slideFrom > Maths.Lerp(Entry, Exit, 0.4f) ? "START IT SOONER" : "HOLD IT LONGER";

    /// <summary>Whoever found one corner hard is helped sooner in the next.</summary>
    public void Follow(CornerLesson cleared) => Failures = Math.Max(0, cleared.Failures - PatientTries);

    public void Fail()
    {
        Failures++;
        (DriftStarted, DriftFinished, DriftPoints) = (false, false, 0);
    }
}
