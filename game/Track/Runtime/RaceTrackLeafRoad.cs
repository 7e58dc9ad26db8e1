using Vantor.Environment;

namespace Vantor.Track;

/// <summary>Tells the leaf wind about a road: its frame at a raw distance, and whether leaves blow there. None blow under a roof.</summary>
public sealed class RaceTrackLeafRoad(RaceTrack track, IReadOnlyList<float> leafSpans, IReadOnlyList<float> covered) : ILeafWindRoad
{
    readonly float[] mask = Subtract(leafSpans, covered);

    public float Length => track.SplineLength;
    public int Spans => mask.Length / 2;

    public bool TryFrame(float raw, out LeafWindFrame frame)
    {
        frame = default;
        float distance = track.RawDistance(raw);
        if (!track.GetPointAtDistance(distance, out var centre, out _, out var right)) return false;
        (frame.centre, frame.right, frame.crossSlope) = (centre, right, track.GetCrossSlopeAtDistance(distance));
        track.GetHalfWidthsAtDistance(distance, out frame.halfLeft, out frame.halfRight);
        frame.surfaceY = track.GetRenderSurfaceHeightAtDistance(distance, out float height) ? height : centre.Y;
        return InMask(raw);
    }

    /// <summary>What is left of some flat (start, end) pairs when others are cut out of them.</summary>
    public static float[] Subtract(IReadOnlyList<float> spans, IReadOnlyList<float> covered)
    {
        List<float> left = [];
        var covers = Pairs(covered).OrderBy(cover => cover.Start).ToList();
        foreach (var (start, end) in Pairs(spans))
        {
            float reached = start;
            foreach (var cover in covers)
            {
                if (reached >= cover.End || cover.Start >= end) continue;
                if (reached < cover.Start) left.AddRange(reached, cover.Start);
                reached = cover.End;
            }
            if (reached < end) left.AddRange(reached, end);
        }
        return [.. left];
    }

    bool InMask(float raw)
    {
        // The mask rises throughout, so a distance that is not one of its ends lies inside when an odd number of them lie before it.
        int index = Array.BinarySearch(mask, raw);
        return index >= 0 || ~index % 2 == 1;
    }

    static IEnumerable<(float Start, float End)> Pairs(IReadOnlyList<float> flat) =>
        Enumerable.Range(0, (flat?.Count ?? 0) / 2).Select(pair => (flat![2 * pair], flat[2 * pair + 1]));
}
