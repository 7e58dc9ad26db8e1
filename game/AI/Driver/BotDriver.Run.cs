using static Vantor.Engine.Maths;

namespace Vantor.AI;

// Where the road is open enough to get past another car.
public sealed partial class BotDriver
{
    const float LongestRunSeconds = 4f, RoadLookStep = 0.1f, SharpestPassingBend = 0.008f;

    /// <summary>
    /// The stretch on which lanes can be changed, in seconds from now: from the end of the present bend until the road bends again
    /// or has to be braked for.
    /// </summary>
    internal (float From, float To) NextStraight()
    {
        float speed = MathF.Max(car.ActualSpeed, MinimumRaceSpeed), from = NoLimit, to = LongestRunSeconds;
        if (solver == null) return MathF.Abs(car.UpcomingCurvature) > SharpestPassingBend ? (0f, 0f) : (0f, to);
        BotRoadGeometry geometry = solver.Geometry;
        for (float seconds = 0f; seconds < to; seconds += RoadLookStep)
        {
            float metres = seconds * speed;
            int index = geometry.Wrap(solver.Cursor + (int)(metres / geometry.Step));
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
