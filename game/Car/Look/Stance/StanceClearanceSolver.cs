/*
 * Weighs the room under the arches against the room above the road, separately for each axle.
 * AxleOf joins the sizes in CarWheelFitment with the clearance in CarVisualStanceState, SolveAxle
 * derives sink and room from them, and Solve merges both axles into the StanceLimits by which
 * ClampToCar trims a stance. CarVisualStanceState.Capture must have measured the car first, or the
 * fixed limits of Unmeasured apply.
 */
using Vantor.Vehicle;
using static Vantor.Data.StanceTuning;

namespace Vantor.Car.Look;

/// <summary>Works out how low a car can go on wheels of some size, and keeps a stance within that.</summary>
public static class StanceClearanceSolver
{
    /// <summary>The drop and the clearance of a car that cannot be measured.</summary>
    public const float GroundSafetyMargin = FallbackMaxBodyDrop;

    const float ScrapingMargin = 0.002f;

    /// <param name="Sink">How far the body comes down with smaller wheels.</param>
    /// <param name="HeldBack">How much further it would have come but for the road.</param>
    public readonly record struct Axle(float Sink, float HeldBack, float ArchRoom, float GroundRoom)
    {
        public float SafeDrop => Math.Max(0, Math.Min(ArchRoom, GroundRoom - SafeGroundMargin));
        /// <summary>
        /// With less than 0.002 of ground room the inner result is negative; SafeDrop, which is at
        /// least 0, then takes over.
        /// </summary>
        public float MaxDrop => Math.Max(SafeDrop, Math.Min(ArchRoom + AggressiveTuckExtra, GroundRoom - ScrapingMargin));
    }

    public static Axle SolveAxle(CarWheelFitment fitment, bool front, float scale, float restClearance)
    {
        float radius = fitment.GetMaxRadius(front);
        // Below the stock scale each lost bit of radius counts twice, as the tyre's top falls by
        // the diameter. Were StockWheelScale 0.9 and the radius 0.34, scale 0.9 would want 0.034,
        // just the stock sink, and 0.8 would want 0.102. Large wheels make it negative, which
        // raises the body.
        float stockSink = (1 - StockWheelScale) * radius, wanted = (1 + StockWheelScale - 2 * scale) * radius;
        // The road caps the sink, but the cap is never less than the stock sink, even on a car
        // that is already low.
        float sink = Math.Min(wanted, Math.Max(stockSink, restClearance - MinSizingGroundClearance));
        float heldBack = wanted - sink;
        // What the road held back is added to the arch room, because a body that stayed higher
        // leaves that gap over the tyre.
        return new Axle(sink, heldBack, Math.Max(0, stockSink + fitment.GetTuckAllowance(front)) + heldBack, restClearance - sink);
    }

    public static StanceLimits Solve(CarController_V2? car, StanceSettings stance)
    {
        float frontDrop = Math.Abs(stance.FrontBodyDrop), rearDrop = Math.Abs(stance.RearBodyDrop);
        // One axle without measurements is enough to make the whole car unmeasured.
        if (AxleOf(car, true, stance.FrontWheelScale) is not { } front || AxleOf(car, false, stance.RearWheelScale) is not { } rear)
            return Unmeasured(frontDrop, rearDrop);

        (frontDrop, rearDrop) = (Math.Min(frontDrop, front.MaxDrop), Math.Min(rearDrop, rear.MaxDrop));
        return new StanceLimits(front.MaxDrop, rear.MaxDrop, front.SafeDrop, rear.SafeDrop,
            Math.Max(0, front.ArchRoom - frontDrop), Math.Max(0, rear.ArchRoom - rearDrop),
            Math.Min(front.GroundRoom - frontDrop, rear.GroundRoom - rearDrop), Measured: true);
    }

    public static StanceLimits Unmeasured(float frontDrop, float rearDrop)
    {
        const float most = GroundSafetyMargin;
        float front = Math.Max(most - frontDrop, 0), rear = Math.Max(most - rearDrop, 0);
        return new StanceLimits(most, most, most, most, front, rear, Math.Min(front, rear), Measured: false);
    }

    public static StanceSettings ClampToCar(CarController_V2? car, StanceSettings stance)
    {
        stance = stance.Normalized();
        // Solved before the loop, yet valid for the scales set in it, since AxleOf passes them
        // through the same ClampWheelScale.
        var limits = Solve(car, stance);
        foreach (bool front in (ReadOnlySpan<bool>)[true, false])
        {
            stance.SetCamber(front, ClampCamber(stance.CamberFor(front)));
            stance.SetOffset(front, ClampOffset(stance.OffsetFor(front)));
            stance.SetWheelScale(front, ClampWheelScale(stance.WheelScaleFor(front)));
            stance.SetBodyDrop(front, ClampBodyDrop(stance.BodyDropFor(front), limits.MaxBodyDropFor(front)));
        }
        return stance;
    }

    public static bool TryGetSizingSink(CarController_V2 car, bool front, float wheelScale, out float sink, out float heldBack)
    {
        var axle = AxleOf(car, front, wheelScale);
        (sink, heldBack, _, _) = axle.GetValueOrDefault();
        // Without an axle both outputs are 0, so only this result tells an unmeasured car from one
        // that does not sink.
        return axle != null;
    }

    public static float AxleRadius(CarController_V2 car, bool front) => car?.Node.Get<CarWheelFitment>()?.GetMaxRadius(front) ?? 0;

    static Axle? AxleOf(CarController_V2? car, bool front, float wheelScale) =>
        car != null && car.Node.TryGet(out CarWheelFitment? fitment) && car.Node.TryGet(out CarVisualStanceState? state)
        && state.TryGetRestGroundClearance(out float clearance)
            ? SolveAxle(fitment, front, ClampWheelScale(wheelScale), clearance)
            : null;
}
