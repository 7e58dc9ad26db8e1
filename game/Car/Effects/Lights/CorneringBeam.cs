using Vantor.Vehicle;

namespace Vantor.Car.Effects;

/// <summary>Swivels a headlight beam towards the road ahead, which a sliding car's nose would leave in the dark.</summary>
public sealed class CorneringBeam : Component
{
    const float LookAheadMetres = 22f, MostDegrees = 42f, FollowRate = 8f;

    /// <summary>The beam keeps some of the nose's swing, so that it still sweeps the verge.</summary>
    const float RoadShare = 0.7f;

    /// <summary>Kept with the car, since a copy of it is made while the beam is turned.</summary>
    [Authored] Quaternion straight;

    CarController_V2? car;
    float swivel;

    protected override void OnCreate()
    {
        car = Node.FindInParents<CarController_V2>();
        if (straight == default) straight = Node.LocalRotation;
    }

    protected override void OnLateFrame()
    {
        swivel = Smooth.Towards(swivel, Maths.ClampSigned(RoadShare * DegreesToRoad(), MostDegrees), FollowRate, Time.Frame);
        Node.LocalRotation = Turn.AboutUp(swivel) * straight;
    }

    float DegreesToRoad()
    {
        // A scripted car does not slide, and may be turning off the road.
        if (car is not { HasRoadSample: true, ScriptedPoseActive: false } || GroundFx.FindRoad() is not { } road) return 0f;
        if (!road.GetPointAtDistance(car.RoadDistance + LookAheadMetres, out Vector3 ahead, out _, out _)) return 0f;
        float degrees = Turn.Heading(car.Node.DirectionToLocal(ahead - car.Node.Position));
        return MathF.Abs(degrees) < 120f ? degrees : 0f;
    }
}
