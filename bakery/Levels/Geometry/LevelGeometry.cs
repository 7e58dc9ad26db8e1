namespace Vantor.Bakery.Levels;

/// <summary>
/// A level's road as a dense run of samples, grouped into segments (node to node) and sectors.
/// While it is not being rebuilt, any number of threads may ask it questions.
/// </summary>
public sealed partial class LevelGeometry(LevelData data)
{
    [ThreadStatic] static List<int> nearby;

    readonly List<RoadSample[]> segmentSamples = [];
    readonly List<Sector> sectors = [];
    readonly PlanGrid grid = new();
    RoadSample[] samples = [];
    float[] distance = [];
    int[] segmentStart = [], sectorOfSegment = [];

    public LevelData Data { get; } = data;
    public LevelSettings Settings => Data.settings;
    public bool Loop => Data.closedLoop;
    public int SampleCount => samples.Length;
    public int SegmentCount => segmentSamples.Count;
    public IReadOnlyList<Sector> Sectors => sectors;

    /// <summary>Metres along the centre line, the closing gap of a loop included.</summary>
    public float Length { get; private set; }

    public ref readonly RoadSample Sample(int i) => ref samples[i];

    public float Distance(int i) => distance[i];

    /// <summary>The sample after this one; -1 after the last of an open road.</summary>
    public int Next(int i) => i + 1 < SampleCount ? i + 1 : Loop ? 0 : -1;

    public int Wrap(int i) => Loop ? (i % SampleCount + SampleCount) % SampleCount : Math.Clamp(i, 0, SampleCount - 1);

    public int SegmentStart(int segment) => segmentStart[segment];

    public int SegmentSampleCount(int segment) => segmentSamples[segment].Length;

    public int SectorOfSegment(int segment) => sectorOfSegment[segment];

    /// <summary>
    /// A sector's samples, with the first one of the next sector (to be wrapped on a loop) so that the two share their seam.
    /// </summary>
    public void SectorSamples(int sector, out int first, out int count)
    {
        int lastSegment = sectors[sector].firstSegment + sectors[sector].segmentCount - 1;
        int end = SegmentStart(lastSegment) + SegmentSampleCount(lastSegment);
        first = SegmentStart(sectors[sector].firstSegment);
        count = end - first + (Loop || end < SampleCount ? 1 : 0);
    }

    public int SegmentOf(int sample)
    {
        int found = Array.BinarySearch(segmentStart, sample);
        return found >= 0 ? found : Math.Max(0, ~found - 1);
    }

    public int SegmentOfSample(int sample) => SegmentOf(sample);

    public float SegmentLength(int s) => (s + 1 < SegmentCount ? distance[segmentStart[s + 1]] : Length) - distance[segmentStart[s]];

    /// <summary>Plan distance between two samples.</summary>
    public float Step(int a, int b) => Vector2.Distance(samples[a].Plan, samples[b].Plan);

    /// <summary>Route distance from a sample to the next.</summary>
    public float Step(int i) => (i + 1 < SampleCount ? distance[i + 1] : Length) - distance[i];

    /// <summary>Route distance between two samples, the shorter way round on a loop.</summary>
    public float RouteGap(int i, int j)
    {
        float gap = MathF.Abs(distance[i] - distance[j]);
        return Loop ? MathF.Min(gap, Length - gap) : gap;
    }

    public float RouteDistance(int i, int j) => RouteGap(i, j);

    public void SamplesNear(Vector2 p, float radius, List<int> into) => grid.Query(p, radius, into);

    /// <summary>Scans the whole road; -1 when it has no samples.</summary>
    public int NearestSample(Vector2 p)
    {
        int nearest = -1;
        float nearestSq = float.MaxValue;
        for (int i = 0; i < samples.Length; i++)
        {
            float distanceSq = Vector2.DistanceSquared(samples[i].Plan, p);
            if (distanceSq < nearestSq) (nearest, nearestSq) = (i, distanceSq);
        }
        return nearest;
    }

    /// <summary>The samples near one, in a list that lasts until this thread asks again.</summary>
    List<int> Neighbours(int i, float radius)
    {
        List<int> found = nearby ??= new List<int>(512);
        found.Clear();
        grid.Query(samples[i].Plan, radius, found);
        return found;
    }
}
