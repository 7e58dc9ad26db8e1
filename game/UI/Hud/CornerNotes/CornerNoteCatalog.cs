/*
 * Turns the measured corners of a road into graded and shaped definitions, which the scheduler
 * later walks through lap by lap. Build replaces the whole list: it filters the corners, and
 * Describe takes heading and radius, judges a severity from the speeds or else from the radius
 * alone, and derives first the grade and then the shape from it. RouteKey and GeometryRevision
 * tell which build the list belongs to, and Valid must hold before the list is used for laps.
 */
using Vantor.Track;
using static Vantor.Track.CornerAnalyzer;

namespace Vantor.UI.Hud;

/// <summary>The corners of a road, each graded by how much speed it takes away.</summary>
public sealed partial class CornerNoteCatalog
{
    const float Grade1Severity = 0.5f, Grade2Severity = 0.38f, Grade3Severity = 0.27f, Grade4Severity = 0.17f, Grade5Severity = 0.08f;
    const float FlatSeverity = 0.05f, SpeedSeverityWeight = 0.3f;
    const float HairpinDegrees = 140f, AcuteDegrees = 110f, SquareDegrees = 70f, FlatMaxDegrees = 60f;
    const float HairpinMaxRadiusM = 25f, SquareMaxRadiusM = 20f;
    const int HairpinMaxGrade = 2, SquareMaxGrade = 3;
    const float ShortestCornerM = 0.5f, ArrivalLookbackM = 200f;

    readonly List<CornerNoteDefinition> definitions = [];

    public IReadOnlyList<CornerNoteDefinition> Definitions => definitions;
    public int RouteKey { get; private set; }
    public int GeometryRevision { get; private set; }
    public float RouteLengthM { get; private set; }
    public bool ClosedLoop { get; private set; }
    /// <summary>
    /// The scheduler divides by the number of definitions, so an empty list has to count as
    /// invalid.
    /// </summary>
    public bool Valid => definitions.Count > 0 && RouteLengthM > 1f;

    /// <summary>Changes when the road, its direction, its corners or the speeds do.</summary>
    public static int SignatureOf(RaceTrack road, IReadOnlyList<CornerInfo> corners, TrackSpeedBakeData? speedProfile)
    {
        if (road == null) return 0;
        (float first, float last) = corners is { Count: > 0 } ? (corners[0].entryDistance, corners[^1].exitDistance) : (0f, 0f);
        // The corners enter by their count, the first entry and the last exit. HashCode is seeded
        // anew in each process, so the result can be compared within one run but not stored.
        return HashCode.Combine(road.SplineLength, road.ClosedLoop, road.DriveReversed, corners?.Count ?? 0, first, last, speedProfile);
    }

    /// <summary>
    /// The arms are tried from the highest threshold down, so their order matters: 0.3 fails 0.5
    /// and 0.38, passes 0.27 and gives 3. NaN passes none and gives 6.
    /// </summary>
    public static int GradeFor(float severity) => severity switch
    {
        >= Grade1Severity => 1,
        >= Grade2Severity => 2,
        >= Grade3Severity => 3,
        >= Grade4Severity => 4,
        >= Grade5Severity => 5,
        _ => 6,
    };

    public static CornerNoteShape ClassifyShape(float headingDegrees, float radius, int grade, float severity)
    {
        bool tight = grade <= HairpinMaxGrade && radius <= HairpinMaxRadiusM;
        // Expects an unsigned heading. At grade 2 and 25 m radius, 150 degrees gives Hairpin and
        // 120 gives Acute, but 90 gives Numbered, since Square needs 20 m or less. Wide corners of
        // 110 degrees or more fall through to Numbered as well.
        return headingDegrees switch
        {
            >= HairpinDegrees when tight => CornerNoteShape.Hairpin,
            >= AcuteDegrees when tight => CornerNoteShape.Acute,
            >= SquareDegrees and < AcuteDegrees when radius <= SquareMaxRadiusM && grade <= SquareMaxGrade => CornerNoteShape.Square,
            < FlatMaxDegrees when severity < FlatSeverity => CornerNoteShape.Flat,
            _ => CornerNoteShape.Numbered,
        };
    }

    public bool Matches(int routeKey, int geometryRevision) => Valid && routeKey == RouteKey && geometryRevision == GeometryRevision;

    public void Clear() => Build(null, null, null, 0, 0);

    /// <param name="speedProfile">Null for the road's own.</param>
    public void Build(
        RaceTrack? road, IReadOnlyList<CornerInfo>? corners, TrackSpeedBakeData? speedProfile, int routeKey, int geometryRevision)
    {
        definitions.Clear();
        (RouteKey, GeometryRevision) = (routeKey, geometryRevision);
        (RouteLengthM, ClosedLoop) = (road?.SplineLength ?? 0f, road?.ClosedLoop ?? false);
        if (road == null || corners is not { Count: > 0 }) return;

        var speeds = new RouteSpeeds(road, speedProfile ?? TrackSpeedBaker.ResolveRuntimeGeometry(road, CornerVisualizerSettings.InForce));
        // On a loop the last corner comes before the first: an exit at 2950 m on a 3000 m road
        // becomes -50. On an open road nothing comes before, so the lookback alone limits the
        // approach.
        float previousExit = ClosedLoop ? corners[^1].exitDistance - RouteLengthM : float.NegativeInfinity;
        for (int i = 0; i < corners.Count; i++)
        {
            // The id is the index in the source list. Once a corner has been left out, it no
            // longer equals the position in definitions.
            if (IsUsable(corners[i])) definitions.Add(Describe(road, i, corners[i], speeds, previousExit));
            if (float.IsFinite(corners[i].exitDistance)) previousExit = corners[i].exitDistance;
        }
    }

    static float LengthOf(CornerInfo corner) => corner.exitDistance - corner.entryDistance;

    /// <summary>
    /// The range pattern also turns away NaN and infinite lengths, because every comparison with
    /// NaN fails.
    /// </summary>
    static bool IsUsable(CornerInfo corner) => corner.direction is 1 or -1 && LengthOf(corner) is > ShortestCornerM and < float.MaxValue
        && corner.apexDistance >= corner.entryDistance && corner.apexDistance <= corner.exitDistance;

    static CornerNoteDefinition Describe(RaceTrack road, int id, CornerInfo corner, RouteSpeeds speeds, float previousExit)
    {
        float heading = MathF.Abs(AccumulatedHeadingDegrees(road, corner)), radius = TightestRadius(road, corner);
        var (cornerKmh, arrivalKmh, severity) = speeds.Valid ? JudgeBySpeeds(corner, speeds, previousExit) : JudgeByRadius(radius);
        int grade = GradeFor(severity);
        CornerNoteShape shape = ClassifyShape(heading, radius, grade, severity);
        return new CornerNoteDefinition(id, corner.entryDistance, corner.apexDistance, corner.exitDistance, corner.direction, shape, grade)
        {
            Modifier = ClassifyModifier(road, corner),
            CornerSpeedKmh = cornerKmh,
            ArrivalSpeedKmh = arrivalKmh,
            Severity = severity,
            HeadingDegrees = heading,
            RadiusM = radius,
        };
    }

    static (float CornerKmh, float ArrivalKmh, float Severity) JudgeBySpeeds(CornerInfo corner, RouteSpeeds speeds, float previousExit)
    {
        float slowest = speeds.SlowestCorneringLimit(corner.entryDistance, corner.exitDistance, out float slowestAt);
        // The approach starts no earlier than the previous exit: with an entry at 500 m and an
        // exit at 420 m before it, from 420 and not from 300.
        float approachFrom = MathF.Max(previousExit, corner.entryDistance - ArrivalLookbackM);
        float arrival = MathF.Max(slowest, speeds.ArrivalSpeed(approachFrom, slowestAt));
        float loss = arrival > 1f ? 1f - slowest / arrival : 0f;
        // Slowing from 200 to 100 km/h loses 0.5, which is grade 1. Slowness cannot exceed 0.3, so
        // a slow corner reached without braking gets grade 3 at the most severe.
        return (slowest, arrival, MathF.Max(loss, Slowness(slowest, speeds.TopSpeedKmh)));
    }

    static (float CornerKmh, float ArrivalKmh, float Severity) JudgeByRadius(float radius)
    {
        const float LateralAcceleration = 20.0124f, UsualTopKmh = 220f, WeightWithoutLoss = 1.6f;
        // The cap keeps an infinite radius finite. A radius of 25 m gives about 80 km/h and a
        // severity near 0.30, grade 3; grade 2 takes a radius of about 8 m or less. Arrival speed
        // stays 0 because none is known here.
        float kmh = MathF.Sqrt(MathF.Min(radius, 1000f) * LateralAcceleration) * 3.6f;
        return (kmh, 0f, Slowness(kmh, UsualTopKmh) * WeightWithoutLoss);
    }

    static float Slowness(float kmh, float topKmh) => (1f - Maths.Clamp01(kmh / topKmh)) * SpeedSeverityWeight;
}
