namespace Vantor.UI.Hud;

/// <summary>How the corner after the next follows it.</summary>
public enum CornerNoteLink { None, Into, And }

public enum CornerNoteState { Pending, Announced, Near, Active, HandedOff, Retired }

/// <summary>Why no note is shown.</summary>
public enum CornerNoteSuppression { None, Disabled, NoPlayer, NoRoute, NoCorners, NoRoadSample, ModeTransition, Paused, WrongWay, Finished }

/// <summary>One pass through one corner. Its distances run on from lap to lap, and its serial counts the passes.</summary>
public record struct CornerNoteOccurrence(long Serial, int DefinitionIndex, int LapOrdinal, double EntryU, double ApexU, double ExitU)
{
    public CornerNoteState State;
    public bool Announced;
    public int LastBucketM = int.MaxValue;
}

/// <summary>The race at one step of the scheduler.</summary>
public readonly record struct CornerNoteSnapshot(int RouteKey, int GeometryRevision, int VehicleKey, uint TeleportRevision)
{
    public float WrappedProgressM { get; init; }
    public float RouteSpeedMps { get; init; }
    public float PhysicalSpeedMps { get; init; }

    /// <summary>To the finish. What bends behind it is not called.</summary>
    public float MetresLeft { get; init; } = float.PositiveInfinity;
    public bool ProgressValid { get; init; }
    public CornerNoteSuppression Suppression { get; init; }

    public bool GuidanceAllowed => Suppression == CornerNoteSuppression.None;
}

/// <param name="DistanceM">0 hides the distance.</param>
/// <param name="Approach01">0 when the note appears, 1 at the corner.</param>
public readonly record struct CornerNoteCardModel(
    bool Shown, long Key, int Direction, CornerNoteShape Shape, int Grade, CornerNoteState State, int DistanceM, float Approach01,
    float EntryM);

public readonly record struct CornerNoteViewModel(
    bool Shown, CornerNoteCardModel Primary, CornerNoteCardModel Secondary, CornerNoteLink Link, CornerNoteSuppression Suppression)
{
    public static CornerNoteViewModel Hidden => default;
}
