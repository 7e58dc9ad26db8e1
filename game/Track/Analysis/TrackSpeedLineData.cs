namespace Vantor.Track;

/// <summary>One baked line along a road. Every array has an entry for each sample, in rising driven distance.</summary>
public sealed class TrackSpeedLineData
{
    /// <summary>-1 near the left edge, 0 on the centre line, +1 near the right edge.</summary>
    public float normalizedOffset;

    public float[] distance, lateralOffset;

    /// <summary>Per metre and positive to the left, unlike the corner analysis.</summary>
    public float[] curvature;

    /// <summary>The sine of the slope, and how fast the pitch changes: positive in a dip, negative over a crest.</summary>
    public float[] grade, verticalCurvature;

    /// <summary>What grip alone allows, and what is left of it after braking and accelerating.</summary>
    public float[] corneringLimitKmh, speedKmh;

    /// <summary>Where it is missing, 1.</summary>
    public float[] bankFactor;

    public int Count => distance?.Length ?? 0;

    /// <summary>One of the line's arrays read at a distance; the end values hold beyond the ends.</summary>
    public float Sample(float[]? values, float trackDistance)
    {
        int low = 0, high = Math.Min(values?.Length ?? 0, Count) - 1;
        if (values == null || high < 0) return 0f;
        if (trackDistance <= distance[0]) return values[0];
        if (trackDistance >= distance[high]) return values[high];
        while (high - low > 1)
        {
            int middle = (low + high) / 2;
            if (distance[middle] <= trackDistance) low = middle;
            else high = middle;
        }
        float span = distance[high] - distance[low];
        return Maths.Lerp(values[low], values[high], span > 1e-4f ? (trackDistance - distance[low]) / span : 0f);
    }
}
