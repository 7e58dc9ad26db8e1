using static Vantor.Engine.Maths;

namespace Vantor.AI;

// Held on the inside of a bend by another car. The car's own brake counts on the fastest line; this one is tighter, and he would run wide.
public sealed partial class BotDriver
{
    /// <summary>As late as a tuned car can brake, and with the headroom that it allows itself: any earlier costs the driver his passes.</summary>
    const float LatestBraking = 17f, InsideHeadroom = 1.05f;
    const float InsideLookStep = 4f, KmhPerMps = 3.6f;

    /// <summary>Whether another car is level on that side, or nearly.</summary>
    bool isLeftTaken, isRightTaken;

    /// <summary>The highest speed from which the driver still holds his own lane through the bends in which he is on the inside.</summary>
    float InsideSpeedLimit(float speed)
    {
        float limit = NoLimit;
        if (!(isLeftTaken || isRightTaken) || car.AdaptiveTrackSpeedProfile is not { } profile) return limit;
        for (float metres = 0f; metres < BrakingZoneSeconds * speed; metres += InsideLookStep)
        {
            float distance = trackData.WrapDistance(car.RoadDistance + metres);
            int index = trackData.CornerIndexAt(distance, 0f);
            if (index < 0 || !(Corners[index].direction > 0 ? isLeftTaken : isRightTaken)) continue;
            if (!profile.TrySampleCorneringLimit(trackData.Road.DriveReversed, distance, car.LateralOffset, out float kmh)) continue;
            float corner = InsideHeadroom * car.ExternalPaceMultiplier * kmh / KmhPerMps;
            limit = MathF.Min(limit, MathF.Sqrt(Square(corner) + 2f * LatestBraking * metres));
        }
        return limit;
    }
}
