/*
 * Turns the events of a CarDamageTracker into scratches in its wear field, which it draws on the
 * car but does not store. Configure subscribes it to the tracker; each hit only marks the wear
 * dirty, and OnLateFrame draws it at most once per ApplyInterval, however many hits came in
 * between.
 */
using Vantor.Car.Look;
using Vantor.Vehicle;

namespace Vantor.Story;

/// <summary>Shows a race's damage as scratches on the body. They last only as long as the race.</summary>
public sealed class CarDamageScuffs : Component
{
    const float ScratchPerBudget = 1.8f;
    const float MinScratchPerHit = 0.05f;
    const float ApplyInterval = 0.1f;

    CarController_V2 car;
    CarDamageTracker tracker;
    VehicleWearSettings wear;
    bool dirty;
    float nextApply;

    public VehicleWearSettings Wear => wear;

    public void Configure(CarController_V2 scuffedCar, CarDamageTracker damageTracker, VehicleWearSettings baseWear)
    {
        // Without this, a second Configure with the same tracker would scratch twice for each hit.
        tracker?.Damaged -= OnDamaged;
        car = scuffedCar;
        tracker = damageTracker;
        wear = baseWear.Sanitized();
        dirty = false;
        tracker?.Damaged += OnDamaged;
    }

    protected override void OnLateFrame()
    {
        if (!dirty || !car.IsAlive() || Time.UnscaledNow < nextApply) return;
        (dirty, nextApply) = (false, Time.UnscaledNow + ApplyInterval);
        CarVisualCustomizationApplicator.ApplyWear(car, wear);
    }

    protected override void OnDestroy() => tracker?.Damaged -= OnDamaged;

    void OnDamaged(CarDamageEvent damage)
    {
        if (!car.IsAlive()) return;
        // A tenth of the budget gives 0.18; a share below about 0.028 is lifted to 0.05.
        float amount = Math.Max(damage.Share01 * ScratchPerBudget, MinScratchPerHit);
        WallDamage.Scratch(ref wear, car.Node.PointToLocal(damage.WorldPoint), amount);
        dirty = true;
    }
}
