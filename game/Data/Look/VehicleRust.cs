/*
 * Ages a body's rust by elapsed time, region by region, with the scratches of a region as the
 * ceiling for its rust.
 */
namespace Vantor.Data;

/// <summary>Rust creeps over scratched paint, and never beyond it.</summary>
public static class VehicleRust
{
    public const double SecondsToFullRust = 7 * 24 * 60 * 60;

    public static long NowUnixSeconds => TimeProvider.System.GetUtcNow().ToUnixTimeSeconds();

    /// <summary>
    /// The wear is a struct passed by value, so callers must keep the result. With scratches 0.8,
    /// no rust and half a week gone, the share is 0.5 and rust becomes 0.4.
    /// </summary>
    public static VehicleWearSettings Grow(VehicleWearSettings wear, double elapsedSeconds)
    {
        if (elapsedSeconds <= 0) return wear;
        float share = (float)Math.Min(elapsedSeconds / SecondsToFullRust, 1);
        foreach (var region in VehicleWearSettings.RegionOrder)
        {
            var amounts = wear.Get(region);
            if (amounts.Rust >= amounts.Scratches) continue;
            wear.Set(region, VehicleWearKind.Rust, Math.Min(amounts.Scratches, amounts.Rust + amounts.Scratches * share));
        }
        return wear;
    }
}
