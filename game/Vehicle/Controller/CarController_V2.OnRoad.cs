/*
 * Keeps the car's road distance and its road sample flag readable from outside but settable only
 * within this class.
 */
namespace Vantor.Vehicle;

// What the track reads of a car.
public sealed partial class CarController_V2 : Component
{
    public bool HasRoadSample { get; private set; }
    public float RoadDistance { get; private set; }
    public float TargetSpeed { get; private set; }

    public AdaptiveDrivingAssistMath.CornerCommitPlan EvaluateCornerCommitPlan(float signedCurvature, float plannedSpeed) => default;
}
