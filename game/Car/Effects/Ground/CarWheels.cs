using Vantor.Vehicle;

namespace Vantor.Car.Effects;

/// <summary>The order in which effects count a car's wheels: front left, front right, rear left, rear right. Any may be missing.</summary>
static class CarWheels
{
    public const int Count = CarController_V2.WheelCount;

    public static bool IsFront(int index) => index < 2;

    public static WheelController[] Of(CarController_V2? car) =>
        car == null ? new WheelController[Count] : [car.FrontLeftWheel, car.FrontRightWheel, car.RearLeftWheel, car.RearRightWheel];

    public static WheelController[] Of(ITyreEffectSource source) =>
        [source.FrontLeftWheel!, source.FrontRightWheel!, source.RearLeftWheel!, source.RearRightWheel!];
}
