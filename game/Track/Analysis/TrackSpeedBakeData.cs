/*
 * Stores the outcome of a speed bake and answers questions about the speed at a distance and
 * offset. Each direction has its own set of lines, and the samplers pick the set, read each line
 * at the distance and then blend, or take the best or worst. A speed of 0 stands for no data
 * throughout, and the Try methods return false for it. CopyGeometry makes a copy whose speeds can
 * be replaced without touching the source.
 */
namespace Vantor.Track;

/// <summary>How fast a car can go at each metre of a road, on a few lines across it and in both directions.</summary>
public sealed class TrackSpeedBakeData
{
    public const int CurrentVersion = 2;

    /// <summary>
    /// The initialiser marks new bakes as current; after CurrentVersion is raised, a stored bake
    /// with the older number no longer counts as complete.
    /// </summary>
    public int version = CurrentVersion;
    public int sourceSignature;
    public float trackLength, sampleSpacing;
    public TrackSpeedVehicleModel? vehicle;
    public TrackSpeedLineData[]? forwardLines = [], reverseLines = [];

    internal bool IsComplete => version == CurrentVersion && forwardLines is { Length: > 0 } && reverseLines is { Length: > 0 };

    /// <summary>
    /// Stricter than IsComplete: the signature must match as well, and the length must agree to
    /// within 5 cm, which leaves room for rounding.
    /// </summary>
    public bool IsUsable(RaceTrack road, int signature) =>
        IsComplete && road != null && signature == sourceSignature && Math.Abs(trackLength - road.SplineLength) < 0.05f;

    public TrackSpeedLineData[]? Lines(bool reversed) => reversed ? reverseLines : forwardLines;

    public bool TrySampleAllowedSpeed(bool reversed, float trackDistance, float lateralOffset, out float speedKmh) =>
        TrySampleLineValue(reversed, trackDistance, lateralOffset, useCorneringLimit: false, out speedKmh);

    public bool TrySampleCorneringLimit(bool reversed, float trackDistance, float lateralOffset, out float speedKmh) =>
        TrySampleLineValue(reversed, trackDistance, lateralOffset, useCorneringLimit: true, out speedKmh);

    public bool TrySampleBestCorneringLimit(bool reversed, float trackDistance, out float speedKmh)
    {
        speedKmh = 0f;
        // The lines are compared by their cornering limits, whatever their offsets. Missing lines
        // count as 0 and so cannot win.
        foreach (var line in Lines(reversed) ?? [])
            speedKmh = Math.Max(speedKmh, SampleLineValue(line, trackDistance, useCorneringLimit: true));
        return speedKmh > 0f;
    }

    /// <summary>The allowed speeds of the fastest and the slowest line: how much the choice of line matters here.</summary>
    public bool TrySampleLineSpeedSpread(bool reversed, float trackDistance, out float bestKmh, out float worstKmh)
    {
        bestKmh = worstKmh = 0f;
        foreach (var line in Lines(reversed) ?? [])
        {
            float speed = SampleLineValue(line, trackDistance, useCorneringLimit: false);
            // A line without data would otherwise make the worst speed 0.
            if (speed <= 0f) continue;
            // A best speed of 0 means that no line has counted yet, so the first one sets both
            // values. Speeds of 120, 100 and 140 end as best 140 and worst 100.
            worstKmh = bestKmh > 0f ? Math.Min(worstKmh, speed) : speed;
            bestKmh = Math.Max(bestKmh, speed);
        }
        return bestKmh > 0f;
    }

    /// <summary>
    /// A missing line gives 0, and so does a line whose speeds have not been simulated yet, because
    /// Sample returns 0 for a null array.
    /// </summary>
    public static float SampleLineValue(TrackSpeedLineData? line, float trackDistance, bool useCorneringLimit) =>
        line?.Sample(useCorneringLimit ? line.corneringLimitKmh : line.speedKmh, trackDistance) ?? 0f;

    public TrackSpeedBakeData CopyGeometry() => new()
    {
        sourceSignature = sourceSignature,
        trackLength = trackLength,
        sampleSpacing = sampleSpacing,
        vehicle = vehicle?.Copy(),
        forwardLines = CopyLines(forwardLines),
        reverseLines = CopyLines(reverseLines),
    };

    /// <summary>
    /// The copies share the shape of the road, which never changes, and leave the bank factors behind: a car's own profile counts every
    /// bank as neutral.
    /// </summary>
    public static TrackSpeedLineData[]? CopyLines(TrackSpeedLineData[]? lines) => lines?.Select(line => CopyLine(line)).ToArray();

    [return: NotNullIfNotNull(nameof(values))]
    public static float[]? Clone(float[]? values) => values?.ToArray();

    /// <summary>
    /// Only the two speed arrays are cloned. The others are the same objects in both lines, so
    /// writing into one of them would change the source as well.
    /// </summary>
    [return: NotNullIfNotNull(nameof(line))]
    static TrackSpeedLineData? CopyLine(TrackSpeedLineData? line) => line == null ? null : new()
    {
        normalizedOffset = line.normalizedOffset,
        distance = line.distance,
        lateralOffset = line.lateralOffset,
        curvature = line.curvature,
        grade = line.grade,
        verticalCurvature = line.verticalCurvature,
        corneringLimitKmh = Clone(line.corneringLimitKmh),
        speedKmh = Clone(line.speedKmh),
    };

    /// <summary>
    /// Finds the nearest line on either side of the offset and blends their speeds. With lines at 0
    /// m and 3 m holding 90 and 120 km/h, an offset of 1 m gives 100.
    /// </summary>
    bool TrySampleLineValue(bool reversed, float trackDistance, float lateralOffset, bool useCorneringLimit, out float value)
    {
        TrackSpeedLineData? left = null, right = null;
        float leftOffset = float.NegativeInfinity, rightOffset = float.PositiveInfinity;
        foreach (var line in Lines(reversed) ?? [])
        {
            // An empty line would sample as offset 0 and pass for one on the centre.
            if (line is not { Count: > 0 }) continue;
            // Offsets are read at this distance because a line moves in and out with the road's
            // width.
            float offset = line.Sample(line.lateralOffset, trackDistance);
            if (offset <= lateralOffset && offset > leftOffset) (left, leftOffset) = (line, offset);
            if (offset >= lateralOffset && offset < rightOffset) (right, rightOffset) = (line, offset);
        }
        // Beyond the outermost line just one side is found, and its value is used as it is,
        // without extrapolation.
        value = SampleLineValue(left ?? right, trackDistance, useCorneringLimit);
        // An offset exactly on a line makes that line both left and right; the check then avoids
        // dividing zero by zero.
        if (left != null && right != null && rightOffset - leftOffset >= 1e-4f)
        {
            float share = (lateralOffset - leftOffset) / (rightOffset - leftOffset);
            value = Maths.Lerp(value, SampleLineValue(right, trackDistance, useCorneringLimit), share);
        }
        return value > 0f;
    }
}
