/*
 * Places the player and the rivals on the stretch of road the chase director currently allows.
 * Read passes on the director's live window, while progress and racers are measured against the
 * length last captured.
 */
using Vantor.Race;
using Vantor.Track;

namespace Vantor.UI.Hud;

/// <summary>The road that is left for catching the present rival.</summary>
public sealed class RouteRibbonChaseWindow(RaceTrack? road, ChaseSessionDirector director) : RouteRibbonWindow(road)
{
    public override float PlayerLapProgress01 => TotalLength > 0f ? Maths.Clamp01(director.ChaseDistanceUsed / TotalLength) : 0f;

    public override void Read(out float start, out float length, out int windowKey) =>
        (start, length, windowKey) = (director.RoadWindowStart, director.RoadWindowLength, director.RoadWindowRevision);

    public override bool RoadAlarmThresholds(out float redLeft, out float redFullLeft)
    {
        (redLeft, redFullLeft) = (director.RoadAlarmLeft, director.RoadAlarmFullLeft);
        // Without a window the answer is false, and the ribbon's own distances apply.
        return director.RoadWindowLength > 0f;
    }

    public override int CopyRacers(Span<RacerRibbonProgress> destination)
    {
        int count = base.CopyRacers(destination);
        if (RaceSession.Instance is not { PlayerCar: { } player } session || Road == null || TotalLength <= 0f) return count;
        for (int i = 0; i < session.Entrants.Count && count < destination.Length; i++)
        {
            Entrant entrant = session.Entrants[i];
            if (entrant.IsPlayer || !entrant.Car.IsAlive()) continue;
            float gap = ChaseLoopMath.SignedGap(player.RoadDistance, entrant.Car.RoadDistance, Road.SplineLength);
            bool hunted = entrant.Car.Node == director.ActiveRival;
            // Rivals are placed relative to the player, not by station: with the player at 0.4 of
            // a 2000 m window, a gap of 300 m gives 0.55. RacerRibbonProgress clamps whatever
            // falls outside 0 to 1.
            destination[count++] = new(entrant.Car.GetHashCode(), 0, PlayerLapProgress01 + gap / TotalLength, IsPlayer: false, hunted);
        }
        return count;
    }
}
