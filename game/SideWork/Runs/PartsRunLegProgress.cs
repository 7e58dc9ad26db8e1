/*
 * Sums the signed road steps between physics steps, keeping the last station and teleport revision
 * as its state. The director looks for an arrival only after a step that counted and once half the
 * leg is driven.
 */
namespace Vantor.Story;

/// <summary>The metres really driven along a leg: teleports and jumps do not count, and reversing takes them back.</summary>
public struct PartsRunLegProgress
{
    const float ShortestJump = 5f;

    float previousStation;
    uint revision;
    bool initialized;

    public float Distance { get; set; }

    public void Begin(float station, uint teleportRevision)
    {
        previousStation = station;
        revision = teleportRevision;
        Distance = 0f;
        initialized = true;
    }

    /// <summary>True if the step counted.</summary>
    public bool Step(float station, uint teleportRevision, float speed, float length, bool closed, float dt, out float before)
    {
        before = Distance;
        // Bad input is turned away before the state changes, so the next good step is measured
        // from the last good station.
        if (!float.IsFinite(station) || !float.IsFinite(speed) || !CargoMath.ValidStep(dt) || !PartsRunRouteMath.ValidLength(length))
            return false;
        if (!initialized)
        {
            Begin(station, teleportRevision);
            return false;
        }
        bool teleported = teleportRevision != revision;
        float moved = PartsRunRouteMath.SignedStep(previousStation, station, length, closed);
        (previousStation, revision) = (station, teleportRevision);
        // At 30 m/s and 0.02 s the formula gives 3.8 m, so the 5 m floor applies; at 100 m/s it
        // gives 8 m. The station has already been moved on, so a jump is left out once and
        // counting resumes from where it landed.
        if (teleported || MathF.Abs(moved) > MathF.Max(ShortestJump, MathF.Abs(speed) * dt * 3f + 2f)) return false;
        Distance = MathF.Max(Distance + moved, 0f);
        return true;
    }
}
