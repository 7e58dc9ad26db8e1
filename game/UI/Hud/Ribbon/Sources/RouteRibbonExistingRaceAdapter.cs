/*
 * Turns race progress in metres into a lap and a share of that lap, for the player, the other
 * entrants and a ghost. As route source it does the reverse, turning a distance within the raced
 * stretch into a point on the road. The values are worked out on each call; only the ghost tracker
 * keeps state.
 */
using Vantor.Race;
using Vantor.Replay;
using Vantor.Story;
using Vantor.Track;

namespace Vantor.UI.Hud;

/// <summary>An ordinary race: the ribbon shows the raced stretch, one lap at a time.</summary>
public sealed class RouteRibbonExistingRaceAdapter(RaceTrack road) : IRouteRibbonRouteSource, IRouteRibbonProgressSource
{
    /// <summary>For so long after GO a ghost near the end of a full loop is still on its way up to the line.</summary>
    const float GridSeconds = 5f;

    GhostTracker ghost;

    public float TotalLength => road.IsAlive() ? road.RaceLength : 0f;
    public bool IsClosedLoop => road.ClosedLoop;
    public int TotalLaps => FinishLineTrigger.LapsOf(StoryRaceContext.Active, road.OrNull());
    public bool RaceFinished => FinishLineTrigger.Instance is { State: FinishLineTrigger.RunState.Finished };
    /// <summary>
    /// Held to the last lap unless the race is endless: at 3000 m of three 1000 m laps LapAt gives
    /// 3, but the index stays 2 and the share reads 1, not 0.
    /// </summary>
    public int PlayerLapIndex => GoesRoundForEver ? LapAt(Progress) : Math.Min(TotalLaps - 1, LapAt(Progress));
    public float RemainingDistance => MathF.Max(0f, TotalLength * TotalLaps - Progress);

    /// <summary>
    /// A finished race that has reached the line reads exactly 1, whatever small remainder the
    /// division would leave.
    /// </summary>
    public float PlayerLapProgress01 =>
        RaceFinished && FinishLineTrigger.HasReachedFinish(Progress, TotalLength * TotalLaps) ? 1f : ShareOfLap(Progress, PlayerLapIndex);

    static float Progress => FinishLineTrigger.Instance?.RaceProgress ?? 0f;

    bool GoesRoundForEver => road.RaceIsFullLoop && FinishLineTrigger.Instance is { Endless: true };

    public bool EvaluateByDistance(float raceDistance, out Vector3 position, out Vector3 tangent) =>
        road.GetPointAtDistance(OnRoad(raceDistance), out position, out tangent, out _);

    public bool IsTunnelAtDistance(float raceDistance) =>
        road.IsTunnelInteriorAtDistance(road.RawDistance(OnRoad(raceDistance)), portalRingClearance: 0f);

    public int CopyRacers(Span<RacerRibbonProgress> destination)
    {
        if (destination.IsEmpty) return 0;
        destination[0] = new(RacerRibbonProgress.PlayerId, PlayerLapIndex, PlayerLapProgress01, IsPlayer: true, IsPrimaryRival: false);
        int count = 1;
        IReadOnlyList<Entrant> entrants = RaceSession.Instance?.Entrants ?? [];
        for (int i = 0; i < entrants.Count && count < destination.Length; i++)
        {
            Entrant entrant = entrants[i];
            if (entrant.IsPlayer || !entrant.Car.IsAlive()) continue;
            int lap = LapAt(entrant.Progress);
            // The slot after the player's is the primary rival, so it goes to the first living
            // opponent in entrant order, and to the ghost only when there is none.
            destination[count] = new(entrant.Car.GetHashCode(), lap, ShareOfLap(entrant.Progress, lap), false, IsPrimaryRival: count == 1);
            count++;
        }
        if (count < destination.Length && ghost.TryLocate(road, out float distance, out _))
        {
            float share = ShareOfLap(road.RaceDistanceFromStart(distance), lap: 0);
            // On a full loop the grid may lie behind the line, where a ghost reads about 0.98 of a
            // lap; early in the run that is shown as 0.
            if (share > 0.5f && FinishLineTrigger.Instance is { RunElapsed: < GridSeconds }) share = 0f;
            destination[count] = new(RacerRibbonProgress.GhostId, 0, share, IsPlayer: false, IsPrimaryRival: count == 1);
            count++;
        }
        return count;
    }

    /// <summary>
    /// Clamped to one lap's length, so distances beyond it stay at the end of the stretch.
    /// </summary>
    float OnRoad(float raceDistance) => road.AdvanceRaceDistance(road.RaceStartDistance, Maths.Clamp(raceDistance, 0f, TotalLength));

    /// <summary>
    /// The cast cuts towards zero, so a car slightly behind the start is still on lap 0.
    /// </summary>
    int LapAt(float progress) => TotalLength > 0f ? (int)(progress / TotalLength) : 0;

    float ShareOfLap(float progress, int lap) => TotalLength > 0f ? Maths.Clamp01(progress / TotalLength - lap) : 0f;
}
