/*
 * Puts the ghost at a chosen spot on the road instead of on its recorded path. StageOnRoad ends
 * playback, fixes the look and stands the car still, while CinematicPlaceOnRoad moves it only in a
 * ranked race. Both go through PlaceOnRoad, which sets pose and wheels. The staged look holds
 * until OnRunStarted sets it back to None.
 */
using Vantor.Race;
using Vantor.Track;

namespace Vantor.Replay;

// The ghost as a member of the cast: it rolls on to a ranked grid, and parks behind the results.
public sealed partial class GhostCar
{
    public enum StagedLook { None, Real, Shell }

    StagedLook stagedLook;

    public bool CanStageFinish => ghostGO.IsAlive() && run != null;

    public bool CanStageRankedIntro => RankedContext.IsActive && CanStageFinish;

    public Node? StageTransform => ghostGO.OrNull();

    public Node? IntroTransform => StageTransform;

    public void StageOnRoad(RaceTrack road, float distance, float lateral, bool asShell)
    {
        if (!CanStageFinish) return;
        // Otherwise OnFrame would go on advancing playback and pull the car back to its recorded
        // path.
        Stop();
        (vanishing, stagedLook) = (false, asShell ? StagedLook.Shell : StagedLook.Real);
        PlaceOnRoad(road, distance, lateral, speedMs: 0f);
        ghostWheels?.Stand(ghostGO);
        // The picture cuts to it, and would show it turn from glass into a car.
        (ghostFade, cameraProximity) = (asShell ? 1f : 0f, 0f);
        // With no time passed the fades stay as just set, and the look is applied at once.
        UpdateAppearance(dt: 0f);
    }

    public void CinematicPlaceOnRoad(RaceTrack? road, float distance, float lateral, float speedMs)
    {
        if (CanStageRankedIntro) PlaceOnRoad(road, distance, lateral, speedMs);
    }

    public void PlaceOnRoad(RaceTrack? road, float distance, float lateral, float speedMs)
    {
        if (!ghostGO.IsAlive() || !road.IsAlive() || !road.GetPointAtDistance(distance, out _, out Vector3 tangent, out _)) return;
        FinishStage.MarkSurface(road, new StageMark(0, distance, lateral), out Vector3 point, out Vector3 up);
        // Where the road's tangent has almost no level part (under 1 cm), there is no heading to
        // take, so the ghost keeps its own.
        Quaternion heading = tangent.Flat.LengthSquared() > 0.0001f ? Turn.Look(tangent.Flat) : ghostGO.Rotation;
        Vector3 velocity = tangent * MathF.Max(speedMs, 0f);

        ghostGO.Active = true;
        ghostSurfacePlacer.PlaceOnRoadSurface(point, Turn.FromTo(Vector3.Up, up) * heading, velocity);
        float dt = Puppet.Interval(Time.Frame);
        // The start of the step is worked back from the speed: at 20 m/s and 0.02 s it lies 0.4 m
        // behind the point.
        ghostWheels?.Update(ghostGO, point - velocity * dt, point, dt);
    }
}
