/*
 * Pulls a body towards a fixed bed anchor with a spring and damper, and wears the strap down while
 * it is overloaded. Each step, Tick measures the stretch, asks Tension for a force, lets ApplyWear
 * charge the overload against health, and only then applies the force. The caller owns one
 * StrapState per strap and passes it by reference; it carries health and overload time from step
 * to step.
 */
namespace Vantor.Story;

public sealed class StrapDefinition
{
    public Vector3 BedAnchor, CargoAttachment;
    public float RestLength = 0.5f;
    public float Stiffness = 60000f;    // N/m
    public float Damping = 1800f;    // N s/m
    public float RatedTension = 2500f;    // N
    public float OverloadGrace = 0.25f;    // seconds of overload before it frays
    public float WearRate = 0.12f;    // health a second, for each square of overload
    public float MaximumWearPerSecond = 0.6f;
}

public struct StrapState
{
    public float Health, Tension, Stress, OverloadSeconds, StrainHold, Extension;
    public bool Broken;

    /// <summary>
    /// A default StrapState has zero health and would snap on its first overloaded step, so states
    /// have to start here.
    /// </summary>
    public static StrapState Fresh => new() { Health = 1f };

    public void Snap()
    {
        Health = 0f;
        Tension = 0f;
        Stress = 0f;
        Broken = true;
    }
}

/// <summary>A strap: a damped spring that only pulls, frays under a lasting overload, and snaps.</summary>
public static class FlatbedCableMath
{
    const float RecoveryRate = 3f, HighestStress = 6f, LeastMass = 0.001f;

    /// <summary>True only in the step in which the strap snaps.</summary>
    public static bool Tick(StrapDefinition strap, ref StrapState state, Body cargo, Node stationaryBed, float dt, bool wear)
    {
        if (strap == null || cargo is not { IsKinematic: false } || stationaryBed == null || !CargoMath.ValidStep(dt)) return false;
        if (state.Broken || strap.RestLength <= 0f || !IsSound(strap)) return false;

        Vector3 point = cargo.Position + cargo.Rotation * strap.CargoAttachment;
        Vector3 toAnchor = stationaryBed.PointToWorld(strap.BedAnchor) - point;
        float length = toAnchor.Length();
        state.Extension = length - strap.RestLength;
        if (length < 1e-4f || state.Extension <= 0f)
        {
            state.Tension = state.Stress = 0f;
            Recover(ref state, dt);
            return false;
        }

        Vector3 direction = toAnchor / length;
        float tension = Tension(strap, state.Extension, cargo, point, direction, dt);
        if (!float.IsFinite(tension)) return false;
        (state.Tension, state.Stress) = (tension, tension / strap.RatedTension);
        // A strap that snaps in this step exerts no force in it.
        if (wear && ApplyWear(strap, ref state, dt)) return true;
        cargo.AddForceAt(direction * tension, point);
        return false;
    }

    public static bool IsSound(StrapDefinition strap) =>
        strap is { Stiffness: > 0f, RatedTension: > 0f } && strap.BedAnchor.IsFinite() && strap.CargoAttachment.IsFinite();

    // Softened by how readily the body gives way there, so that one step cannot overshoot.
    static float Tension(StrapDefinition strap, float extension, Body cargo, Vector3 point, Vector3 direction, float dt)
    {
        // Moving towards the anchor eases the pull: 0.05 m of stretch gives 3000 N, and closing at
        // 0.5 m/s takes off 900 N, leaving 2100 N.
        float pull = MathF.Max(strap.Stiffness * extension - strap.Damping * Vector3.Dot(direction, cargo.VelocityAt(point)), 0f);
        // For a 1200 kg body pulled through its centre of mass at dt 0.02 s, this is 1 + 4 / 1200
        // * (36 + 24) = 1.2, so 3000 N becomes 2500 N.
        float softening = 1f + 4f * AnchorInverseMass(cargo, point, direction) * (strap.Damping * dt + strap.Stiffness * dt * dt);
        return MathF.Min(pull / MathF.Max(softening, 1f), HighestStress * strap.RatedTension);
    }

    /// <summary>
    /// A pull off centre also spins the body, so the point yields more readily. The lever is turned
    /// into the inertia's own axes, where each component is divided by its own moment.
    /// </summary>
    static float AnchorInverseMass(Body body, Vector3 point, Vector3 direction)
    {
        Vector3 lever = (body.Rotation * body.InertiaRotation).Inverted() * Vector3.Cross(point - body.WorldCenterOfMass, direction);
        return 1f / MathF.Max(body.Mass, LeastMass) + Vector3.Dot(lever, lever / Vector3.Max(body.Inertia, new Vector3(LeastMass)));
    }

    static bool ApplyWear(StrapDefinition strap, ref StrapState state, float dt)
    {
        if (state.Stress <= 1f)
        {
            Recover(ref state, dt);
            return false;
        }
        state.OverloadSeconds += dt;
        // Only the part of the step past the grace counts: at 0.26 s overloaded with 0.25 s of
        // grace and dt 0.02 s, 0.01 s wears.
        float wearing = Maths.Clamp(state.OverloadSeconds - strap.OverloadGrace, 0f, dt);
        state.Health -= wearing * MathF.Min(strap.MaximumWearPerSecond, Maths.Square(state.Stress - 1f) * strap.WearRate);
        if (state.Health <= 0f) state.Snap();
        return state.Broken;
    }

    /// <summary>
    /// Overload time drains three times as fast as it builds; lost health does not return.
    /// </summary>
    static void Recover(ref StrapState state, float dt) => state.OverloadSeconds = MathF.Max(state.OverloadSeconds - RecoveryRate * dt, 0f);
}
