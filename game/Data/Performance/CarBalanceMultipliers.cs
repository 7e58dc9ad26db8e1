/*
 * Holds one set of balance factors for a car, where 1 leaves a figure unchanged, and mixes two
 * sets according to how far the car is built. Lerp fills in missing sets and sends each factor
 * through Blend, which limits both ends before mixing them.
 */
namespace Vantor.Data;

/// <summary>Factors that even out one car against the rest of the roster.</summary>
public sealed class CarBalanceMultipliers
{
    public float drive = 1;
    public float lowSpeedPull = 1;
    public float highSpeedPull = 1;
    public float topSpeed = 1;
    public float corneringGrip = 1;
    public float gripTurning = 1;
    public float driftTurning = 1;
    public float cornerSpeedRetention = 1;
    public float driftSpeedRetention = 1;
    public float speedRecovery = 1;
    public float driftExitAcceleration = 1;
    public float uphillPower = 1;
    public float postShiftRecovery = 1;

    /// <summary>
    /// Gives a new object on each read, since the fields can be written and a shared one could be
    /// altered by any caller.
    /// </summary>
    public static CarBalanceMultipliers Neutral => new();

    /// <summary>
    /// Limits a factor to a quarter either way, however extreme the data is.
    /// </summary>
    public static float Clamp(float value) => Maths.Clamp(value, 0.75f, 1.25f);

    /// <summary>
    /// Clamping comes before mixing. From 1.5 to 0.75 at half way, the ends become 1.25 and 0.75
    /// and the result is 1, where mixing first would give 1.125.
    /// </summary>
    public static float Blend(float from, float to, float t) => Maths.Lerp(Clamp(from), Clamp(to), t);

    public static CarBalanceMultipliers Lerp(CarBalanceMultipliers? stock, CarBalanceMultipliers? fullSpec, float buildProgress)
    {
        var from = stock ?? Neutral;
        // Without a full set the stock one serves as both ends, so the balance stays the same as
        // the build grows.
        var to = fullSpec ?? from;
        // A new factor needs its own line here, or the mixed set leaves it at 1 whatever the two
        // sources say.
        return new()
        {
            drive = Blend(from.drive, to.drive, buildProgress),
            lowSpeedPull = Blend(from.lowSpeedPull, to.lowSpeedPull, buildProgress),
            highSpeedPull = Blend(from.highSpeedPull, to.highSpeedPull, buildProgress),
            topSpeed = Blend(from.topSpeed, to.topSpeed, buildProgress),
            corneringGrip = Blend(from.corneringGrip, to.corneringGrip, buildProgress),
            gripTurning = Blend(from.gripTurning, to.gripTurning, buildProgress),
            driftTurning = Blend(from.driftTurning, to.driftTurning, buildProgress),
            cornerSpeedRetention = Blend(from.cornerSpeedRetention, to.cornerSpeedRetention, buildProgress),
            driftSpeedRetention = Blend(from.driftSpeedRetention, to.driftSpeedRetention, buildProgress),
            speedRecovery = Blend(from.speedRecovery, to.speedRecovery, buildProgress),
            driftExitAcceleration = Blend(from.driftExitAcceleration, to.driftExitAcceleration, buildProgress),
            uphillPower = Blend(from.uphillPower, to.uphillPower, buildProgress),
            postShiftRecovery = Blend(from.postShiftRecovery, to.postShiftRecovery, buildProgress),
        };
    }
}
