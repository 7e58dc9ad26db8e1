using Vantor.Environment;
using Vantor.Vehicle;

namespace Vantor.Car.Preview;

public enum SteerSide { FaceCamera, Left, Right }

/// <summary>Holds the front wheels of a car on show turned to one side, as a rule so that the nearer rim faces the camera.</summary>
public sealed class DisplaySteerPose : Component
{
    const float SameTurn = 0.999999f;

    readonly Quaternion[] unsteered = new Quaternion[2];
    readonly Quaternion?[] written = new Quaternion?[2];
    CarController_V2 car;
    float resolvedSign;

    public float Degrees => resolvedSign * Magnitude;
    public float Magnitude { get; set => field = MathF.Abs(value); }

    public SteerSide Side
    {
        get;
        set => (field, resolvedSign) = (value, value switch { SteerSide.Left => -1f, SteerSide.Right => 1f, _ => 0f });
    }

    public void FaceRimTo(Vector3 cameraPosition) => Side = RimFacingSign(cameraPosition) >= 0f ? SteerSide.Right : SteerSide.Left;

    public float RimFacingSign(Vector3 cameraPosition)
    {
        Vector3 seen = Node.PointToLocal(cameraPosition);
        return seen.X * seen.Z <= 0f ? 1f : -1f;
    }

    public void Apply()
    {
        if ((car ??= Node.Get<CarController_V2>()!) == null) return;
        ApplyWheel(0, car.FrontLeftWheel);
        ApplyWheel(1, car.FrontRightWheel);
    }

    /// <summary>How a front wheel stood before this pose turned it; false if it is not turned by it now.</summary>
    public bool TryGetUnsteeredRotation(WheelController wheel, out Quaternion rotation)
    {
        rotation = default;
        if (car == null || wheel == null || (wheel != car.FrontLeftWheel && wheel != car.FrontRightWheel)) return false;
        int index = wheel == car.FrontLeftWheel ? 0 : 1;
        if (!Matches(wheel.Anchor.LocalRotation, written[index])) return false;
        rotation = unsteered[index];
        return true;
    }

    protected override void OnEnable()
    {
        if (Side == SteerSide.FaceCamera) resolvedSign = 0f;
    }

    protected override void OnLateFrame()
    {
        if (resolvedSign == 0f && EnvironmentCameraResolver.Resolve(this) is { } camera) resolvedSign = RimFacingSign(camera.Node.Position);
        Apply();
    }

    static bool Matches(Quaternion turn, Quaternion? other) => other != null && Quaternion.Dot(turn, other.Value) > SameTurn;

    void ApplyWheel(int index, WheelController wheel)
    {
        if (wheel.OrNull()?.Anchor is not { } anchor) return;
        Quaternion current = anchor.LocalRotation;

        // Whoever else has turned the wheel meant that as its rest.
        if (!Matches(current, written[index])) unsteered[index] = current;
        written[index] = Turn.AboutUp(Degrees) * unsteered[index];
        if (!Matches(current, written[index])) anchor.LocalRotation = written[index]!.Value;
    }
}
