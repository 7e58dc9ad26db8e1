using Vantor.Car.Look;
using Vantor.Car.Preview;

namespace Vantor.Places;

/// <summary>
/// Beside the camera of a menu area: starts it on one of its place's views, and has the cars before it drawn as finely as can be
/// seen. In software a car looks no better in its Show version, but for a wheel that is close by.
/// </summary>
public sealed class StageCamera : Component
{
    /// <summary>A view that is narrower than this at a wheel, in metres, is close.</summary>
    const float CloseWidth = 2.4f;

    [Authored(Optional = true)] CameraPoint view;

    Camera eye;

    protected override int Order => HookOrder.Cameras + 1;

    protected override void OnCreate()
    {
        eye = Node.Get<Camera>()!;
        view?.ApplyTo(eye);
    }

    protected override void OnLateFrame()
    {
        float widthAMetre = 2f * MathF.Tan(eye.fieldOfView / 2f * Maths.Deg2Rad) * eye.Aspect;
        for (int i = 0; i < DisplayCar.Running.Count; i++)
        {
            DisplayCar car = DisplayCar.Running[i];
            if (!car.Node.IsWithin(Node.Parent)) continue;
            car.Detail.Level = Graphics.IsSoftware ? CarDetailLevel.Race : CarDetailLevel.Show;
            car.Detail.CloseWheel = car.WheelFacing(Node.Position, CloseWidth / widthAMetre);
        }
    }
}
