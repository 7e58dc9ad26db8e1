using Vantor.AI;
using Vantor.Audio;
using Vantor.Vehicle;

namespace Vantor.Replay;

/// <summary>What ghosts and replayed cars share: a recording moves them, and they touch nothing.</summary>
static class Puppet
{
    const float ShortestInterval = 0.0001f;

    static readonly string[] Presenting = ["Vantor.Car.Look", "Vantor.Car.Effects", "Vantor.Rendering"];

    /// <summary>Where the physics has the car; its node shows a pose between two steps.</summary>
    public static GhostRecordingFrame PoseOf(CarController_V2 car) => car.Rigidbody is { IsKinematic: false } body
        ? new(body.Position, body.Rotation, car.Nitro.Active)
        : new(car.Node.Position, car.Node.Rotation, car.Nitro.Active);

    /// <summary>Call it once the car has woken: its controller frees the body at that moment, even when disabled.</summary>
    public static void Freeze(Node car)
    {
        foreach (Body body in car.FindAllInChildren<Body>())
        {
            body.IsKinematic = true;
            body.UseGravity = false;
            body.DetectCollisions = false;
            body.Interpolate = false;
            (body.Frozen, body.Enabled) = (FrozenAxes.All, false);
        }
        foreach (Collider collider in car.FindAllInChildren<Collider>()) collider.Enabled = false;
    }

    /// <summary>Whether a part of a car belongs to its driving, and not to how it looks and sounds.</summary>
    public static bool Drives(Component part) => part.GetType().Assembly == typeof(Puppet).Assembly
        && part is not (ProceduralEngineAudio or ProceduralTyreAudio or RivalDetail)
        && !Array.Exists(Presenting, part.GetType().Namespace!.StartsWith);

    /// <summary>In radians a second, by the shorter way round.</summary>
    public static Vector3 AngularVelocity(Quaternion from, Quaternion to, float seconds)
    {
        float degrees = Maths.DeltaAngle(0f, Turn.ToAxisAngle(to * from.Inverted(), out Vector3 axis));
        return float.IsFinite(degrees) ? axis.Normalized() * (degrees * Maths.Deg2Rad / Interval(seconds)) : Vector3.Zero;
    }

    /// <summary>A span of time that is safe to divide by.</summary>
    public static float Interval(float seconds) => MathF.Max(seconds, ShortestInterval);
}
