/*
 * Holds the counts and the time of one rebuild and words them twice, briefly in Summary and in
 * full in ToString.
 */
namespace Vantor.Bakery.Levels;

/// <summary>How much work a rebuild of the road's geometry was.</summary>
public struct EditReport
{
    public bool structural;
    public int segmentsResampled, edgeSamplesSolved, sectorsDirty, totalSegments, totalSamples;
    public double milliseconds;

    public readonly string Summary
    {
        get
        {
            // A report that was never filled in has no segments, which sets it apart from a
            // rebuild that found nothing to do.
            if (totalSegments == 0) return "nothing yet";
            // Tested before the sector count, so a full rebuild is never reported as no change.
            if (structural) return $"rebuilt the whole level ({sectorsDirty} sectors) in {milliseconds:0} ms";
            return sectorsDirty == 0
                ? "no change"
                : $"rebuilt {sectorsDirty} sectors ({segmentsResampled} segments) in {milliseconds:0} ms";
        }
    }

    public override readonly string ToString() =>
        $"{(structural ? "full rebuild (nodes added or removed)" : "local update")}: "
        + $"{segmentsResampled}/{totalSegments} segments resampled, {edgeSamplesSolved}/{totalSamples} edge samples solved, "
        + $"{sectorsDirty} sectors dirty, {milliseconds:0.00} ms";
}
