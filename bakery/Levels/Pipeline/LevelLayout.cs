using Vantor.Environment;

namespace Vantor.Bakery.Levels;

/// <summary>A level's road, sampled, measured and banked: all that planners, meshers and checks start from.</summary>
public sealed class LevelLayout
{
    /// <summary>The sampled road cuts its bends a little, so the end of its legs may lie this far past its length.</summary>
    const float EndSlack = 0.5f;

    readonly Dictionary<int, int> nodeOfId;

    /// <summary>Also writes the banking into the level's nodes.</summary>
    public LevelLayout(LevelData data)
    {
        Data = data;
        nodeOfId = data.nodes.Index().ToDictionary(entry => entry.Item.id, entry => entry.Index);
        Geometry = new LevelGeometry(data);
        Geometry.RebuildAll();
        Sectors = [.. Geometry.Sectors.Select(RecordOf)];
        Context.Build(Geometry, RoadStyle, Sectors);

        // Banking moves no point of the centre line, so the distances and the corners stand.
        Banking.Apply(this);
        Geometry.RebuildAll();
    }

    public LevelData Data { get; }
    public LevelGeometry Geometry { get; }
    public RoadSurfaceContext Context { get; } = new();
    public List<SectorBuild> Sectors { get; }

    /// <summary>The level's road style, or the default measures for a level without one.</summary>
    public RoadStyle RoadStyle => field ??= Data.roadStyle ?? new RoadStyle();

    public float Length => Context.total;

    /// <summary>The length of a loop; 0 for an open road.</summary>
    public float Lap => Data.closedLoop ? Length : 0f;

    /// <summary>The sample that stands on a node, given by its index.</summary>
    public int SampleOfNode(int node) => node < Geometry.SegmentCount ? Geometry.SegmentStart(node) : Geometry.SampleCount - 1;

    /// <summary>The end of a loop stays its end: wrapped to 0, a range over the whole road would be empty.</summary>
    public float Along(int nodeId, float offset)
    {
        float along = Context.along[SampleOfNode(nodeOfId[nodeId])] + offset;
        bool overSeam = Data.closedLoop && (along < 0f || along > Length + EndSlack);
        return overSeam ? Maths.Repeat(along, Length) : Math.Clamp(along, 0f, Length);
    }

    public float Along(RoadPlace place) => Along(place.Node, place.Offset);

    /// <summary>A range that runs over the seam of a loop ends beyond the lap.</summary>
    public (float start, float end) Range(int startNode, float startOffset, int endNode, float endOffset)
    {
        float start = Along(startNode, startOffset), end = Along(endNode, endOffset);
        return (start, end < start ? end + Lap : end);
    }

    /// <summary>The last sample at or before a distance.</summary>
    public int SampleAt(float along)
    {
        int found = Array.BinarySearch(Context.along, Data.closedLoop ? Maths.Repeat(along, Length) : along);
        return found >= 0 ? found : Math.Max(0, ~found - 1);
    }

    public int SectorAt(float along) => Geometry.SectorOfSegment(Geometry.SegmentOf(SampleAt(along)));

    /// <summary>The forest beside a sample: that of the last zone that holds it, or the level's own; none on a bare level.</summary>
    public FoliageMix MixAt(int sample, int side) => Data.foliage?.zones.FindLast(zone =>
    {
        var (start, end) = Range(zone.fromNode, zone.fromOffset, zone.toNode, zone.toOffset);
        return zone.side != -side && Laps.Inside(Context.along[sample], start, end, Lap);
    }).mix ?? Data.foliage?.defaultMix;

    /// <summary>The point of the asphalt's edge on one side, or of the centre line for side 0.</summary>
    public Vector3 Point(float along, int side = 0)
    {
        Vector3 OnSample(in RoadSample s) => s.position + RoadFrame.Across(s) * (side * s.Width(side));

        int before = SampleAt(along), after = Geometry.Wrap(before + 1);
        float from = Context.along[before];
        float share = Maths.InverseLerp(0f, Context.Delta(from, Context.along[after]), Context.Delta(from, along));
        return Vector3.Lerp(OnSample(Geometry.Sample(before)), OnSample(Geometry.Sample(after)), share);
    }

    SectorBuild RecordOf(Sector sector)
    {
        int next = sector.firstSegment + sector.segmentCount;
        return new SectorBuild
        {
            startNodeId = sector.startNodeId,
            alongStart = Geometry.Distance(Geometry.SegmentStart(sector.firstSegment)),
            alongEnd = next < Geometry.SegmentCount ? Geometry.Distance(Geometry.SegmentStart(next)) : Geometry.Length,
        };
    }
}
