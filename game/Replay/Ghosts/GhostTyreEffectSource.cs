/*
 * Holds the last motion it was given for a ghost and answers the smoke's questions from it.
 * SetMotion switches the slide effects on, even for a car at rest, and they stay on until
 * ResetMotion.
 */
using Vantor.Car;
using Vantor.Vehicle;

namespace Vantor.Replay;

/// <summary>Tells a ghost's tyre smoke how the recorded car moved.</summary>
public sealed class GhostTyreEffectSource : Component, ISlideSmokeSource
{
    public const float UsualWheelRadius = 0.295f;

    Vector3 sampledVelocity, sampledAngularVelocity;

    public bool SlideEffectsActive { get; private set; }

    public float Speed => sampledVelocity.Flat.Length();

    public float WheelRadius { get; private set; } = UsualWheelRadius;

    /// <summary>
    /// A turning car's corners move differently from its middle: at 10 along z with a turn of 1
    /// rad/s about y, a point 1 m along x moves at 9.
    /// </summary>
    public Vector3 GetContactPointVelocity(Vector3 worldPoint) =>
        sampledVelocity + Vector3.Cross(sampledAngularVelocity, worldPoint - Node.Position);

    public void SetMotion(Vector3 velocity, Vector3 angularVelocity) =>
        (sampledVelocity, sampledAngularVelocity, SlideEffectsActive) = (velocity, angularVelocity, true);

    public void ResetMotion() => (sampledVelocity, sampledAngularVelocity, SlideEffectsActive) = (Vector3.Zero, Vector3.Zero, false);

    protected override void OnCreate()
    {
        // Without a controller, or with a radius of 0.01 or less, the usual radius stays.
        if (Node.FindInChildren<CarController_V2>() is { WheelRadius: > 0.01f } car) WheelRadius = car.WheelRadius;
    }
}
