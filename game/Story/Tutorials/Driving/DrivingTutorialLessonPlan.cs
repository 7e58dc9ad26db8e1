/*
 * Turns the analysed corners of a road into at most four lessons, in the order of Plan. Build
 * walks the corners in the order given, has MeasureCorner cut each down to the stretch that really
 * bends, and takes those that turn enough and have enough clear road before them. Each pick
 * carries its own checkpoint, set back from the entry but kept clear of earlier bends where the
 * road allows.
 */
using Vantor.Track;

namespace Vantor.Story;

/// <summary>Picks the four corners on which driving is taught. Distances are metres from the start of the race.</summary>
public static class DrivingTutorialLessonPlan
{
    public enum Kind { Steer, Drift }

    /// <param name="Checkpoint">Where the lesson begins, and begins again.</param>
    public readonly record struct Pick(Kind Kind, int Direction, float Entry, float Exit, float Checkpoint, bool RedWalls);

    public sealed class Settings
    {
        public float firstCornerMinDistance = 60f;
        public float checkpointLead = 45f;
        public float lessonCornerMinTurn = 60f;    // degrees
        public float cornerCoreCurvature = 0.008f;    // per metre
        public float lessonRunUp = 22f;
        public float exitMargin = 4f;
        public float chaseMinRoad = 550f;
    }

    public const float MinCheckpointRunway = 25f, ChaseExitRoll = 100f, SampleStep = 2f;

    const float EarliestExit = 5f;

    public static readonly IReadOnlyList<Kind> Plan = [Kind.Steer, Kind.Steer, Kind.Drift, Kind.Drift];
    public static readonly IReadOnlyList<bool> PlanRedWalls = [true, true, false, true];

    /// <summary>Beyond it too little road would be left for the chase.</summary>
    public static float LastUsableExit(RaceTrack road, Settings settings) =>
        road.RaceLength - settings.chaseMinRoad - settings.exitMargin - ChaseExitRoll;

    public static int Build(RaceTrack road, IReadOnlyList<CornerAnalyzer.CornerInfo> corners, Settings settings, List<Pick> into)
    {
        into.Clear();
        if (road == null || corners == null || settings == null) return 0;
        // On a 3000 m race with the default settings, the last usable exit is 3000 - 550 - 4 - 100
        // = 2346 m.
        float usableExit = LastUsableExit(road, settings), previousExit = float.NegativeInfinity, highestExit = EarliestExit;
        // The count is tested before each corner, so the walk stops as soon as the plan is full.
        foreach (var corner in corners.TakeWhile(_ => into.Count < Plan.Count))
        {
            if (!MeasureCorner(road, corner, settings, out float entry, out float exit, out float turn) || exit <= 0f || exit > usableExit)
                continue;
            bool sharp = turn >= settings.lessonCornerMinTurn;
            // The first corner passes the run-up test because previousExit starts at minus
            // infinity.
            if (sharp && entry >= settings.firstCornerMinDistance && entry - previousExit >= settings.lessonRunUp)
            {
                // Wants 45 m of lead, but starts 1 m past the point where the bend before is
                // judged. Entry 200 m after an exit at 170 m gives the larger of 155 and 175.
                // After an exit at 180 m it would be 185, and the 25 m runway below pulls it back
                // to 175.
                float clear = Math.Max(entry - settings.checkpointLead, highestExit + settings.exitMargin + 1f);
                into.Add(new(Plan[into.Count], corner.direction, entry, exit, Math.Min(clear, entry - MinCheckpointRunway), PlanRedWalls[into.Count]));
            }
            // A sharp corner that was not picked still uses up the run-up of the next. A gentle
            // one only moves highestExit, which affects the checkpoint.
            if (sharp) previousExit = exit;
            highestExit = Math.Max(highestExit, exit);
        }
        return into.Count;
    }

    /// <summary>Finds the corner's core, where the road really bends.</summary>
    public static bool MeasureCorner(
        RaceTrack road, CornerAnalyzer.CornerInfo corner, Settings settings, out float entry, out float exit, out float turnDegrees)
    {
        float turned = 0f;
        (float? first, float? last) = (null, null);
        for (float raw = corner.entryDistance; raw <= corner.exitDistance; raw += SampleStep)
        {
            float curvature = CornerAnalyzer.SampleCurvature(road, raw, SampleStep);
            // The core reaches from the first to the last sample that bends enough, so a weaker
            // stretch in between belongs to it.
            if (Math.Abs(curvature) >= settings.cornerCoreCurvature) (first, last) = (first ?? raw, raw);
            // Curvature times length is an angle in radians, summed over the whole corner with its
            // sign, so opposite bends cancel. Thirty samples of 0.02 give 30 * 0.02 * 2 = 1.2 rad,
            // about 69 degrees.
            turned += curvature * SampleStep;
        }
        turnDegrees = Math.Abs(turned) * Maths.Rad2Deg;
        (entry, exit) = first == null ? (0f, 0f) : (road.RaceDistanceFromStart(first.Value), road.RaceDistanceFromStart(last!.Value));
        // False when no sample, or just a single one, bends enough to make a core.
        return exit > entry;
    }
}
