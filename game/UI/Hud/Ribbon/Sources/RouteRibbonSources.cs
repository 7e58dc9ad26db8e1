namespace Vantor.UI.Hud;

/// <summary>A road that the ribbon can measure.</summary>
public interface IRouteRibbonRouteSource
{
    float TotalLength { get; }
    bool IsClosedLoop { get; }

    bool EvaluateByDistance(float raceDistance, out Vector3 position, out Vector3 tangent);

    bool IsTunnelAtDistance(float raceDistance);
}

/// <summary>A race as the ribbon sees it.</summary>
public interface IRouteRibbonProgressSource
{
    int PlayerLapIndex { get; }
    float PlayerLapProgress01 { get; }
    int TotalLaps { get; }
    bool RaceFinished { get; }
    float RemainingDistance { get; }

    /// <returns>How many racers were written, the player first.</returns>
    int CopyRacers(Span<RacerRibbonProgress> destination);
}

public readonly record struct RacerRibbonProgress(int StableId, int LapIndex, float LapProgress01, bool IsPlayer, bool IsPrimaryRival)
{
    public const int PlayerId = 0, FinishId = -1, GhostId = -2, NobodyId = int.MinValue;

    public float LapProgress01 { get; } = Maths.Clamp01(LapProgress01);
}
