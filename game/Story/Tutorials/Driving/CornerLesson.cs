namespace Vantor.Story;

/// <summary>One corner of the driving tutorial, and how the present try at it stands.</summary>
public sealed class CornerLesson(DrivingTutorialLessonPlan.Pick pick)
{
    public bool IsDrift => pick.Kind == DrivingTutorialLessonPlan.Kind.Drift;
    public float Checkpoint => pick.Checkpoint;
    public float Entry => pick.Entry;
    public float Exit => pick.Exit;
    public IReadOnlyList<Vector2> WallZones { get; } = pick.RedWalls ? [new(pick.Entry, pick.Exit)] : [];
    public float WallFrom => Entry;

    public TutorialGestureKind Demo => !IsDrift ? TutorialGestureKind.SwipeHorizontal
        : pick.Direction >= 0 ? TutorialGestureKind.HoldUpRight : TutorialGestureKind.HoldUpLeft;

    public bool Armed { get; private set; }
    public float SnapshotSpeed { get; private set; }
    public int SnapshotScore { get; private set; }
    public bool DriftStarted { get; private set; }
    public bool DriftFinished { get; private set; }
    public int DriftStartScore { get; private set; }
    public int DriftPoints { get; private set; }

    public bool InWallZone(float distance) => pick.RedWalls && distance >= Entry && distance <= Exit;

    public void Arm(float speed, int score) => (Armed, SnapshotSpeed, SnapshotScore) = (true, speed, score);

    public void ScoreDrift(float distance, int score)
    {
        if (!DriftStarted && distance >= Entry) (DriftStarted, DriftStartScore) = (true, score);
        if (DriftStarted && !DriftFinished) (DriftPoints, DriftFinished) = (Math.Max(0, score - DriftStartScore), distance >= Exit);
    }

    public void ClearDrift() => (DriftStarted, DriftFinished, DriftPoints) = (false, false, 0);
}
