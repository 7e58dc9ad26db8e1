/*
 * Each physics step counts down the hold after a shift and, unless the car is scripted, mid-shift
 * or already had its gear written, moves it by at most one gear.
 */
namespace Vantor.Vehicle;

/// <summary>The automatic gearbox: always the lowest gear that has room to pull.</summary>
public sealed class CarTransmissionController_V2 : Component
{
    const float downshiftUpshiftHeadroomRpm = 250f;
    const float postShiftHoldSeconds = 0.35f;

    CarController_V2 car;
    float shiftHoldTimer;

    protected override int Order => HookOrder.Input;

    /// <summary>
    /// The margin keeps a downshift from landing where ChooseGear would shift straight back up:
    /// with an upshift at 7000 rpm, the lower gear must come in at 6750 or less.
    /// </summary>
    public static bool HasSafeDownshiftHeadroom(float lowerGearRpm, float upshiftRpm) =>
        lowerGearRpm <= upshiftRpm - downshiftUpshiftHeadroomRpm;

    protected override void OnCreate() => car = Node.Get<CarController_V2>()!;

    protected override void OnPhysicsStep()
    {
        // Runs down even in steps that may not shift.
        shiftHoldTimer = MathF.Max(0f, shiftHoldTimer - Time.Step);
        // While a script moves the car, no step would end the shift.
        if (car == null || car.ScriptedPoseActive || car.GearWrittenThisStep || car.IsShifting || shiftHoldTimer > 0f) return;

        int gear = ChooseGear();
        if (gear == car.Gear) return;
        car.SetGear(gear);
        shiftHoldTimer = postShiftHoldSeconds;
    }

    int ChooseGear()
    {
        if (car.Gear < car.MaximumGear && car.Rpm >= car.UpshiftRpm) return car.Gear + 1;
        bool lowerFits = car.Gear > car.MinimumGear
            && HasSafeDownshiftHeadroom(car.GetCoupledRpmForGear(car.Gear - 1, car.ForwardSpeed), car.UpshiftRpm);
        return lowerFits ? car.Gear - 1 : car.Gear;
    }
}
