using Vantor.Vehicle;

namespace Vantor.Car.Look;

/// <summary>How large a wheel fits under each axle's arches, where their tops are, and how far a tyre may tuck in. In metres.</summary>
public sealed class CarWheelFitment : Component
{
    [Authored] public float frontMaxRadius = 0.34f, frontArchHeight = 0.34f, frontTuckAllowance = 0.05f;
    [Authored] public float rearMaxRadius = 0.34f, rearArchHeight = 0.34f, rearTuckAllowance = 0.05f;

    public float FrontMaxRadius => frontMaxRadius;
    public float RearMaxRadius => rearMaxRadius;
    public float FrontArchHeight => frontArchHeight;
    public float RearArchHeight => rearArchHeight;
    public float FrontTuckAllowance => frontTuckAllowance;
    public float RearTuckAllowance => rearTuckAllowance;

    public static bool IsFrontWheel(CarController_V2? car, WheelController wheel) =>
        car != null && wheel != null && (wheel == car.FrontLeftWheel || wheel == car.FrontRightWheel);

    /// <summary>The radius of the wheels that a car was modelled on; that of its physics is the same for all cars.</summary>
    public static float ModelledRadius(CarController_V2 car, WheelController wheel) =>
        car.Node.Get<CarWheelFitment>()?.GetMaxRadius(IsFrontWheel(car, wheel)) * StanceTuning.StockWheelScale ?? wheel.Radius;

    public float GetMaxRadius(bool front) => front ? frontMaxRadius : rearMaxRadius;

    /// <summary>Above the body node.</summary>
    public float GetArchHeight(bool front) => front ? frontArchHeight : rearArchHeight;

    public float GetTuckAllowance(bool front) => front ? frontTuckAllowance : rearTuckAllowance;

    public CarController_V2? ResolveCar() => Node.Get<CarController_V2>();

    public Node? ResolveBody() => Node.FindInChildren<BodyController>()?.Node;

    public float GetBodyLocalY() => ResolveBody() is { } body ? Node.PointToLocal(body.Position).Y : 0;

    /// <summary>The top of the arch over a wheel. On a body that stands nose down, the front ones are lower.</summary>
    public Vector3 GetArchReferenceRootLocal(CarController_V2 car, WheelController wheel)
    {
        float height = GetArchHeight(IsFrontWheel(car, wheel));
        if (ResolveBody() is not { } body) return AnchorOf(wheel).WithY(height);
        Vector3 inBody = wheel == null ? Vector3.Zero : body.PointToLocal(wheel.Anchor.Position);
        return AnchorOf(wheel).WithY(Node.PointToLocal(body.PointToWorld(inBody.WithY(height))).Y);
    }

    /// <summary>The hub of a wheel that touches its arch and has this share of the largest size.</summary>
    public Vector3 GetDerivedWheelCenterLocal(CarController_V2 car, WheelController wheel, float size01) =>
        GetArchReferenceRootLocal(car, wheel) + Vector3.Down * (GetMaxRadius(IsFrontWheel(car, wheel)) * Maths.Clamp01(size01));

    public float GetDefaultVerticalOffset(CarController_V2 car, WheelController wheel, float size01) =>
        wheel == null ? 0 : GetDerivedWheelCenterLocal(car, wheel, size01).Y - AnchorOf(wheel).Y;

    Vector3 AnchorOf(WheelController? wheel) => wheel == null ? Vector3.Zero : Node.PointToLocal(wheel.Anchor.Position);
}
