/*
 * Picks a racing line for each corner by trying many shapes and timing each with a simple model of
 * the car. BuildVehicleOptimizedLines builds and times the candidates of all corners in parallel,
 * then chooses in driving order, because the price of a candidate also depends on the line chosen
 * for the corner before. EstimateTraversalTime does the timing: CornerSpeed caps the speed at each
 * point, a backward pass makes room for braking and a forward pass limits the acceleration.
 * Without a vehicle, road or corners, BuildLines takes over.
 */
using Vantor.Vehicle;
using static Vantor.Track.TrackSpeedVehicleModel;
using CornerInfo = Vantor.Track.CornerAnalyzer.CornerInfo;

namespace Vantor.Track;

// Lines shaped for one car: of 81 shapes for each corner, the one that a point mass drives fastest.
public static partial class RacingLineAnalyzer
{
    const float SidestepSeconds = 0.035f;       // the price of a square metre of sidestep, per metre there is to make it in

    public static List<CornerRacingLine> BuildVehicleOptimizedLines(RaceTrack road, IReadOnlyList<CornerInfo> corners,
        float maxLateralOffset, RacingLineSettings settings, TrackSpeedVehicleModel vehicle)
    {
        if (vehicle == null || road == null || corners == null) return BuildLines(road, corners, maxLateralOffset, settings);
        NormalizeSettings(ref settings);
        // A car that answers slowly gets a longer lead-in: a response of 1.5 asks for at least 20
        // metres. This must precede CandidateShapes, which copies the settings into each shape.
        settings.leadInDistance = Math.Max(settings.leadInDistance, 30f / vehicle.TransitionResponse);
        var shapes = CandidateShapes(settings);
        var candidates = new (CornerRacingLine Line, float Seconds)[corners.Count][];
        Parallel.For(0, corners.Count, i =>
        {
            // Each task writes only its own slot, but road, corners and vehicle are read by
            // several at once and must not change meanwhile. For the last corner, GapBefore is
            // asked with an index equal to the count.
            float gapBefore = GapBefore(corners, i), gapAfter = GapBefore(corners, i + 1);
            candidates[i] = [.. shapes.Select(shape => BuildLine(road, corners[i], maxLateralOffset, shape, gapBefore, gapAfter))
                .Select(line => (line, EstimateTraversalTime(line.points, vehicle)))];
        });

        List<CornerRacingLine> lines = [];
        for (int i = 0; i < corners.Count; i++)
        {
            float gap = GapBefore(corners, i);
            // The penalty reads the last line added, so this loop can't run in parallel or out of
            // order. Each choice is final; a later corner doesn't revise it.
            lines.Add(candidates[i].MinBy(candidate => candidate.Seconds + SidestepPenalty(candidate.Line, gap)).Line);
        }
        return lines;

        float SidestepPenalty(CornerRacingLine line, float gap)
        {
            if (lines.Count == 0) return 0f;
            float sidestep = line.points[0].lateralOffset - lines[^1].points[^1].lateralOffset;
            // A sidestep of 4 metres with a gap of 24 and a lead-in of 16 costs 16 / 40 * 0.035,
            // or 0.014 seconds.
            return sidestep * sidestep / Math.Max(1f, gap + settings.leadInDistance) * SidestepSeconds;
        }
    }

    /// <summary>A narrow, the authored and the full share of the width.</summary>
    public static float[] CandidateWidths(float authored, float minimum)
    {
        float share = Maths.Clamp01(authored);
        // An authored 0.9 with a minimum of 0.62 gives 0.648, 0.9 and 1. Equal values are kept, so
        // there are three in any case.
        return [Math.Min(Math.Max(minimum, 0.72f * share), 1f), Math.Max(minimum, share), 1f];
    }

    /// <summary>The seconds that a car needs for a run of points; infinite for fewer than three.</summary>
    public static float EstimateTraversalTime(IReadOnlyList<RacingLinePoint> points, TrackSpeedVehicleModel vehicle)
    {
        int count = points?.Count ?? 0;
        if (count < 3) return float.PositiveInfinity;
        float[] speeds = new float[count], commits = new float[count];
        for (int i = 0; i < count; i++)
        {
            float curvature = SignedHorizontalCurvature(Place(Math.Max(0, i - 1)), Place(i), Place(Math.Min(count - 1, i + 1)));
            speeds[i] = CornerSpeed(vehicle, curvature, out commits[i]);
        }

        float braking = Math.Min(vehicle.peakBrakeForceN / vehicle.Mass, vehicle.automaticBrakeDeceleration);
        braking = Math.Max(0.5f, vehicle.BrakeFactor * braking);
        // Runs from the end, because each speed depends on the next one, already lowered. With 20
        // m/s ahead, braking at 10 over 5 metres allows about 22.4 here.
        for (int i = count - 2; i >= 0; i--) speeds[i] = Math.Min(speeds[i], Reach(speeds[i + 1], braking, i));

        float seconds = 0f;
        for (int i = 0; i < count - 1; i++)
        {
            float speed = Math.Max(4f, speeds[i]);
            // How far the car commits to a slide decides how much of the drift's exit factor
            // applies: a factor of 1.2 at half commitment multiplies the engine's pull by 1.1.
            float slideExit = Maths.Lerp(1f, Math.Clamp(vehicle.driftExitAcceleration, 0.5f, 1.5f), commits[i]);
            float drive = vehicle.EngineAcceleration(speed) * slideExit - vehicle.Resistance(speed);
            // The drive never falls below 0.1, so a steep resistance can't stall the estimate. The
            // first point has no such limit: the car arrives at whatever speed its bend and the
            // braking allow.
            speeds[i + 1] = Math.Min(speeds[i + 1], Reach(speed, Math.Max(0.1f, drive), i));
            seconds += Length(i) / Math.Max(2f, (speeds[i] + speeds[i + 1]) / 2f);
        }
        return seconds;

        Vector3 Place(int point) => points![point].worldPosition;
        float Length(int segment) => Math.Max(0.01f, Vector3.Distance(Place(segment), Place(segment + 1)));
        float Reach(float speed, float acceleration, int segment) => MathF.Sqrt(speed * speed + 2f * acceleration * Length(segment));
    }

    /// <summary>Positive when the three points turn left, unlike the corner analysis.</summary>
    public static float SignedHorizontalCurvature(Vector3 a, Vector3 b, Vector3 c) => TrackSpeedBaker.HorizontalCurvature(a, b, c);

    /// <summary>
    /// Three values for each of four traits make 81 shapes. The authored apex bias is a lower
    /// bound, so 0.2 yields 0.2, 0.2 and 0.28.
    /// </summary>
    static List<RacingLineSettings> CandidateShapes(RacingLineSettings settings) =>
    [
        .. from entry in CandidateWidths(settings.entryWidth, 0.62f)
           from apex in CandidateWidths(settings.apexDepth, 0.68f)
           from exit in CandidateWidths(settings.exitWidth, 0.58f)
           from lateness in new[] { 0f, 0.14f, 0.28f }
           select settings with
           {
               entryWidth = entry,
               apexDepth = apex,
               exitWidth = exit,
               lateApexBias = Math.Max(settings.lateApexBias, lateness),
           },
    ];

    /// <summary>
    /// The speed at which the bend uses up the grip, v = sqrt(grip / curvature): 10 m/s² at 0.025
    /// gives 20 m/s. A curvature of almost zero takes the top speed instead, which avoids dividing
    /// by zero.
    /// </summary>
    static float CornerSpeed(TrackSpeedVehicleModel car, float curvature, out float commit)
    {
        float load = MathF.Pow(car.LoadRatio, Math.Clamp(car.tyreLoadSensitivity, 0f, 0.25f));
        float grip = Math.Min(Math.Max(0.1f, car.tyreFriction) * load * Gravity, Math.Max(1f, car.plannedCornerLateralAcceleration));
        float speed = Math.Abs(curvature) <= 1e-5f ? car.TopSpeed : MathF.Sqrt(grip / Math.Abs(curvature));
        commit = AdaptiveDrivingAssistMath.CalculateCarCornerCommitPlan(speed * speed * curvature, speed,
            car.headingResponse, car.zeroCommitHeadingInfluence, car.fullCommitHeadingInfluence, car.maximumDriftAngle,
            car.driftEntryThreshold, car.driftTurningRate, car.driftAngleGain, car.driftStability, car.driftSpeedRetention,
            car.cornerSpeedRetention, car.understeerBias, car.oversteerBias, car.corneringTuneMultiplier).PreferredCommit01;
        // Retention blends from cornering to drifting with the commitment and acts on the square
        // of the speed, so 0.81 leaves 0.9 of it. The top speed is applied last, as retention and
        // headroom may exceed 1.
        float retention = Math.Clamp(Maths.Lerp(car.cornerSpeedRetention, car.driftSpeedRetention, commit), 0.5f, 1.5f);
        return Math.Min(car.TopSpeed, speed * MathF.Sqrt(retention) * Math.Max(0.1f, car.automaticSpeedHeadroom));
    }
}
