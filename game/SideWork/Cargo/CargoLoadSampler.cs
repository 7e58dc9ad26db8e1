/*
 * Differentiates the bed's velocity from step to step into an acceleration, splits it into a
 * smoothed part and the shock left over, and scales both into a load in the bed's own axes. Sample
 * does this and keeps the previous velocity and the smoothed value between calls, so it has to see
 * consecutive steps. The first good step only seeds that memory, and bad input clears it through
 * Invalidate. Apply puts a finished frame on a cargo body as an acceleration, turned from the
 * bed's axes to the world's.
 */
namespace Vantor.Story;

/// <summary>One step's load, in m/s² along the bed's axes.</summary>
public readonly record struct CargoLoadFrame(
    Vector3 GravityLocal, Vector3 SmoothAccelerationLocal, Vector3 ShockAccelerationLocal, Vector3 EffectiveAcceleration);

/// <summary>Turns the motion of a truck's bed into what its cargo feels: a share only, since the handling is an arcade's.</summary>
public sealed class CargoLoadSampler
{
    const float LongestStep = 0.05f, ShortestSeconds = 0.01f;

    public float TransportScale = 0.3f, ShockScale = 0.3f, VerticalScale = 0.3f;
    public float GripGain = 1.05f, ControlledDriftGain = 0.85f;
    public float SmoothSeconds = 0.1f, IntentBlendSeconds = 0.2f;
    public float MaximumRawAcceleration = 100f;
    public float LowSpeedGain = 1f, HighSpeedGain = 1f;
    public float GainLowSpeed = 8f, GainHighSpeed = 28f;    // m/s

    bool seeded;
    uint revision;
    Vector3 previousVelocity, smoothWorld;

    public float DriftBlend { get; private set; }
    public Vector3 LastRawLocal { get; private set; }
    public Vector3 LastMappedLocal { get; private set; }

    public static void Apply(Body cargo, Node proxySpace, in CargoLoadFrame frame)
    {
        if (cargo is not { IsKinematic: false } || proxySpace == null || !frame.EffectiveAcceleration.IsFinite()) return;
        cargo.AddAcceleration(proxySpace.DirectionToWorld(frame.EffectiveAcceleration));
    }

    /// <summary>The next change of velocity is no load.</summary>
    public void Invalidate() => (seeded, DriftBlend, smoothWorld) = (false, 0f, Vector3.Zero);

    /// <summary>False for the first step, after a teleport and for bad input.</summary>
    public bool Sample(
        Vector3 worldBedVelocity, Quaternion worldBedRotation, Vector3 worldGravity, uint teleportRevision, float sustainedDrift01,
        float dt, out CargoLoadFrame frame)
    {
        frame = default;
        bool sound = worldBedVelocity.IsFinite() && worldGravity.IsFinite() && float.IsFinite(sustainedDrift01)
            && dt is > 0f and <= LongestStep && worldBedRotation.LengthSquared() is >= 0.5f and <= 1.5f;
        // Rejecting also drops the seed, so the next good step returns false as well and a load
        // comes back only on the one after.
        if (!sound) return Reject();
        if (!seeded || revision != teleportRevision)
        {
            seeded = true;
            revision = teleportRevision;
            previousVelocity = worldBedVelocity;
            smoothWorld = Vector3.Zero;
            return false;
        }

        Vector3 raw = (worldBedVelocity - previousVelocity) / dt;
        previousVelocity = worldBedVelocity;
        if (!raw.IsFinite()) return Reject();
        raw = raw.ClampLength(MathF.Max(MaximumRawAcceleration, 1f));
        // With dt 0.02 s and 0.1 s of smoothing, Share is 1 - e^-0.2, about 0.18, so a sudden 10
        // m/s² enters as 1.8 smooth and 8.2 shock.
        smoothWorld += (raw - smoothWorld) * Share(dt, SmoothSeconds);
        DriftBlend += (Maths.Clamp01(sustainedDrift01) - DriftBlend) * Share(dt, IntentBlendSeconds);

        Quaternion toBed = worldBedRotation.Normalized().Inverted();
        Vector3 smooth = toBed * smoothWorld, shock = toBed * (raw - smoothWorld), gravity = toBed * worldGravity;
        (LastRawLocal, LastMappedLocal) = (toBed * raw, Map(smooth, shock, worldBedVelocity.Length()));
        // The bed's acceleration is subtracted because cargo feels it reversed: when the bed
        // slows, the load is pushed onward.
        frame = new(gravity, smooth, shock, gravity - LastMappedLocal);
        return frame.EffectiveAcceleration.IsFinite();
    }

    static float Share(float dt, float seconds) => 1f - MathF.Exp(-dt / MathF.Max(seconds, ShortestSeconds));

    bool Reject()
    {
        Invalidate();
        return false;
    }

    Vector3 Map(Vector3 smooth, Vector3 shock, float speed)
    {
        float grip = Maths.Lerp(GripGain, ControlledDriftGain, DriftBlend);
        float gain = Maths.SmoothStep(LowSpeedGain, HighSpeedGain, (speed - GainLowSpeed) / MathF.Max(GainHighSpeed - GainLowSpeed, 0.1f));
        Vector3 level = gain * (grip * TransportScale * smooth + ShockScale * shock);
        // Vertical load skips the speed and grip gains, so a bump weighs the same in a drift or at
        // speed.
        return level.WithY((smooth.Y + shock.Y) * VerticalScale);
    }
}
