using System.Runtime.InteropServices;

namespace Vantor.Bakery.Levels;

public enum RailState : byte { Track, Bridge, Tunnel, Hidden, Crossing, Outside }

/// <summary>
/// Turns a level's railway lines into smooth runs of samples, says what each sample is to the road, eases the rails onto it at level
/// crossings, and cuts the lines into pieces of track.
/// </summary>
public static partial class RailSpans
{
    public const int TrackRun = -1, DeckRun = -2;
    public const float MaxStep = 2.5f, MaxTurn = 4f, MaxStretch = 0.05f, Reach = 150f, CrossingRise = 3f, EdgeClear = 1f, RadiusBase = 5f;

    public struct Sample
    {
        public Vector3 position;    // of the rail's top
        public Vector3 tangent;
        public float distance;      // from the line's start
        public int segment;
        public RailState state;
        public bool bed;            // lies on ballast
        public bool ribbons;        // whose bed reaches past the clear roadside
        public int sector;          // -1 away from any road
        public RailRoadPoint road;
    }

    /// <summary>A line that was resolved. Its samples and anchors are ranges of the level's lists.</summary>
    public struct Line
    {
        public int record, kind, first, count;
        public float length;
        public int anchorFirst, anchorCount;
    }

    /// <summary>Where a line runs over the road. The angle is that between the two, in degrees.</summary>
    public readonly record struct Crossing(
        int Line, int FirstSample, int LastSample, float Enter, float Leave, float Along, float Angle, int RoadSample);

    /// <summary>A piece of track, or of a row beside it, between two distances of its line.</summary>
    public struct Piece
    {
        public int line, run;       // -1 is the track itself, -2 a deck over the road
        public float lateral, drop;
        public float start, length;
        public float stretch;       // metres of line to a metre of the model
        public float cut;           // how much of the model is kept
        public int sector;
        public float along;         // decides which sector owns it; none when that is not a number
        public int firstSample, lastSample;
        public bool startCap, endCap;
    }

    /// <summary>The samples between two anchors, kept for as long as the four points round them stay.</summary>
    sealed class Segment
    {
        public uint key;
        public readonly List<Vector3> points = new(16);
    }

    sealed class State
    {
        public readonly List<Line> lines = [];
        public readonly List<Sample> samples = [];
        public readonly List<Piece> pieces = [];
        public readonly List<Crossing> crossings = [];
        public readonly List<Vector3> anchorPoints = [];
        public readonly List<float> anchorDistances = [];
        public readonly Dictionary<int, List<Segment>> cache = [];
        public RailStyle style;
        public int lastResampled, lastSegments, totalResampled;
    }

    public static List<Line> Lines => Level.lines;
    public static List<Sample> Samples => Level.samples;
    public static List<Piece> Pieces => Level.pieces;
    public static List<Crossing> Crossings => Level.crossings;
    public static List<Vector3> AnchorPoints => Level.anchorPoints;
    public static List<float> AnchorDistances => Level.anchorDistances;
    public static RailStyle Style => Level.style;
    public static int LastResampled => Level.lastResampled;
    public static int LastSegments => Level.lastSegments;
    public static int TotalResampled => Level.totalResampled;

    static State Level => LevelScope.State<State>();

    public static void Clear()
    {
        Lines.Clear();
        Samples.Clear();
        Pieces.Clear();
        Crossings.Clear();
        AnchorPoints.Clear();
        AnchorDistances.Clear();
        (Level.lastResampled, Level.lastSegments) = (0, 0);
    }

    /// <summary>Without a road, tied anchors stay where they were, and no track is laid.</summary>
    public static void Resolve(LevelData data, IRailRoad road)
    {
        Clear();
        Level.style = data.railStyle;
        foreach (var (record, line) in data.rails.Index())
            if (line is { anchors.Count: >= 2 }) ResolveLine(record, line, road);

        var kept = data.rails.Where(line => line is { anchors.Count: >= 2 }).Select(line => line.id).ToHashSet();
        foreach (int gone in Level.cache.Keys.Where(id => !kept.Contains(id)).ToArray()) Level.cache.Remove(gone);
    }

    /// <summary>The point, the direction and the sample before a distance of a line; its ends for what lies beyond them.</summary>
    public static Vector3 PointAt(in Line line, float distance, out Vector3 tangent, out int sample)
    {
        var samples = SamplesOf(line);
        int low = 0, high = samples.Length - 1;
        if (distance <= samples[low].distance) high = low;
        else if (distance >= samples[high].distance) low = high;
        while (high - low > 1)
        {
            int middle = (low + high) / 2;
            if (samples[middle].distance <= distance) low = middle;
            else high = middle;
        }
        sample = line.first + low;
        ref readonly Sample a = ref samples[low], b = ref samples[high];
        if (low == high)
        {
            tangent = a.tangent;
            return a.position;
        }
        float t = Maths.Clamp01((distance - a.distance) / MathF.Max(b.distance - a.distance, 1e-5f));
        tangent = Vector3.Slerp(a.tangent, b.tangent, t);
        return Vector3.Lerp(a.position, b.position, t);
    }

    /// <summary>Seen from above; endless on a straight and at the line's ends.</summary>
    public static float RadiusAt(in Line line, int sample)
    {
        float distance = Samples[sample].distance;
        if (distance < RadiusBase || distance > line.length - RadiusBase) return float.PositiveInfinity;
        Vector2 a = PointAt(line, distance - RadiusBase, out _, out _).XZ, b = Samples[sample].position.XZ;
        Vector2 c = PointAt(line, distance + RadiusBase, out _, out _).XZ, ab = b - a, ac = c - a;
        float area = MathF.Abs(ab.X * ac.Y - ab.Y * ac.X);
        return area < 1e-6f ? float.PositiveInfinity : ac.Length() * ab.Length() * Vector2.Distance(b, c) / (2f * area);
    }

    public static float DistanceAt(in Line line, int anchor, float offset)
    {
        int index = line.anchorFirst + Math.Clamp(anchor, 0, line.anchorCount - 1);
        return Math.Clamp(AnchorDistances[index] + offset, 0f, line.length);
    }

    /// <summary>1 when the road lies to the right of the line's direction, and also when there is none.</summary>
    public static int RoadSide(in Sample sample)
    {
        if (sample.sector < 0) return 1;
        static Vector3 RightOf(Vector3 way) => new(way.Z, 0f, -way.X);
        return Vector3.Dot(RightOf(sample.tangent), -sample.road.side * RightOf(sample.road.forward)) >= 0f ? 1 : -1;
    }

    public static float ModelLength(in Piece piece, in RailKind kind) => piece.run switch
    {
        DeckRun => Style.deckLength,
        TrackRun => kind.segmentLength,
        _ => kind.sideRuns[piece.run].step,
    };

    public static float WorstStretch(int line) =>
        Pieces.Where(piece => piece.line == line).Select(piece => MathF.Abs(piece.stretch - 1f)).DefaultIfEmpty().Max();

    /// <summary>Folds the samples of a sector into a hash.</summary>
    public static void Mix(ref uint h, int sector)
    {
        foreach (Line line in Lines)
        {
            foreach (ref readonly Sample sample in SamplesOf(line))
            {
                if (sample.sector != sector) continue;
                BuildHash.MixU(ref h, line.record);
                BuildHash.MixU(ref h, line.kind);
                BuildHash.MixF(ref h, sample.position);
                BuildHash.MixF(ref h, sample.distance);
                BuildHash.MixU(ref h, (int)sample.state);
                BuildHash.MixU(ref h, sample.bed ? 1 : 0);
            }
        }
    }

    /// <summary>Those of one line, which may be changed.</summary>
    public static Span<Sample> SamplesOf(in Line line) => CollectionsMarshal.AsSpan(Samples).Slice(line.first, line.count);
}
