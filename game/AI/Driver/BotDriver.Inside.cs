using static Vantor.Engine.Maths;

namespace Vantor.AI;

// Held on the inside of a bend by another car. The car's own brake counts on the fastest line; this one is tighter, and he would run wide.
public sealed partial class BotDriver
{
    /// <summary>As late as a tuned car can brake, and with the headroom that it allows itself: any earlier costs the driver his passes.</summary>
    const float LatestBraking = 17f, InsideHeadroom = 1.05f;
    const float InsideLookStep = 4f, KmhPerMps = 3.6f;

    /// <summary>The highest speed from which the driver still holds his own lane through the bends in which he is on the inside.</summary>
    float InsideSpeedLimit(float speed)
    {
        float limit = NoLimit;
        if (!(traffic.Now.IsLeftTaken || traffic.Now.IsRightTaken) || car.AdaptiveTrackSpeedProfile is not { } profile) return limit;
        // Whoever has ground to make up is faster than his car, but not here: he would leave the bend in the other's lane.
        float share = InsideHeadroom * MathF.Min(1f, car.ExternalPaceMultiplier);
        for (float metres = 0f; metres < BrakingZoneSeconds * speed; metres += InsideLookStep)
        {
            float distance = trackData.WrapDistance(car.RoadDistance + metres);
            int index = trackData.CornerIndexAt(distance, 0f);
            if (index < 0 || !(Corners[index].direction > 0 ? traffic.Now.IsLeftTaken : traffic.Now.IsRightTaken)) continue;
            if (!profile.TrySampleCorneringLimit(trackData.Road.DriveReversed, distance, car.LateralOffset, out float kmh)) continue;
            limit = MathF.Min(limit, MathF.Sqrt(Square(share * kmh / KmhPerMps) + 2f * LatestBraking * metres));
        }
        return limit;
    }
}
