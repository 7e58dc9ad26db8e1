using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.AI;

// Whether the road ahead is long enough to get past another car.
public sealed partial class BotDriver
{
    const float LongestRunSeconds = 4f, RoadLookStep = 0.1f;

    /// <summary>Before a car is out of the other's wake and can use its nitro.</summary>
    const float PullOutSeconds = 1f;

    /// <summary>Metres to be won on a car ahead, with the nitro that there is.</summary>
    float GainBy(float from, float to, CarController_V2 target)
    {
        NitroController nitro = car.Nitro;
        float burn = Difficulty.nitro == RivalNitroPolicy.Full ? nitro.ActiveRemainingSeconds + nitro.ReadyShots * nitro.ShotSeconds : 0f;
        float seconds = MathF.Max(0f, to - MathF.Max(from, PullOutSeconds)), burning = MathF.Min(seconds, burn);
        return (car.ActualSpeed - target.ActualSpeed) * to + nitro.Thrust * burning * (seconds - burning / 2f);
    }

    /// <summary>
    /// The stretch on which lanes can be changed, in seconds from now: from the end of the present bend until the road bends again
    /// or has to be braked for.
    /// </summary>
    (float From, float To) NextStraight()
    {
        float speed = MathF.Max(car.ActualSpeed, MinimumRaceSpeed), from = NoLimit, to = LongestRunSeconds;
        if (geometry == null) return MathF.Abs(car.UpcomingCurvature) > SharpestPassingBend ? (0f, 0f) : (0f, to);
        for (float seconds = 0f; seconds < to; seconds += RoadLookStep)
        {
            float metres = seconds * speed;
            int index = geometry.Wrap(roadCursor + (int)(metres / geometry.Step));
            bool bends = MathF.Abs(geometry.TurnRate[index]) > SharpestPassingBend;
            if (from > seconds && bends) continue;
            from = MathF.Min(from, seconds);
            float corner = MathF.Min(speed, trackData.CornerSpeedAt(geometry.DistanceAt(index)));
            if (bends) to = seconds;
            else if (corner < speed) to = MathF.Min(to, (metres - (Square(speed) - Square(corner)) / (2f * BrakingDeceleration)) / speed);
        }
        return to > from ? (from, to) : (0f, 0f);
    }
}
