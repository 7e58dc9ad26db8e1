using Vantor.Audio;
using Vantor.Environment;

namespace Vantor.Track;

/// <summary>The baked road of a level: its centre line as a polyline, with all that is known along it. Distances are raw.</summary>
public sealed class LevelPath : Asset
{
    public const int RoadLayer = Layers.DrivingSurface, WallLayer = Layers.Wall, CameraBlockLayer = Layers.CameraBlock;

    /// <summary>The codes of <see cref="speedBank"/>.</summary>
    public const byte SlowBank = 0, NeutralBank = 1, FastBank = 2;

    const float ShortestSpan = 0.0001f;

    public string sourceHash = "";
    public bool closedLoop;
    public float length, baseHalfWidth, lowestY, wallOffset;
    public float farPlane = 1000f;

    // One entry a sample.
    public Vector3[] position = [], tangent = [], right = [];
    public float[] distance = [], halfLeft = [], halfRight = [], crossSlope = [];
    public byte[] speedBank = [];

    /// <summary>A negative entry has no distance of its own and takes that of the point before it.</summary>
    public float[] controlPointDistance = [];

    public Vector2[] tunnelSpans = [];
    public float[] tunnelCrown = [];
    public float tunnelPortalDepth;

    /// <summary>Flat (start, end) pairs: the stretches under a roof, and those whose surface is drawn dry.</summary>
    public float[] coveredSpans = [], coveredSpansSurface = [];

    public RockShedGallery[] galleries = [];

    /// <summary>Openings in the boundary wall as (start, end, side).</summary>
    public Vector3[] mouths = [];

    /// <summary>Those of them, each by itself, that look as if a car could drive in, as (start, end, side). Towns have kerbs.</summary>
    public Vector3[] closings = [];

    public FogZoneSet fogZones;
    public TrackSpeedBakeData speedBake;
    public AmbienceProfile ambience;
    public Mesh roadCollision, wallCollision, cameraBlock;

    public int SampleCount => position.Length;
    public int SegmentCount => SampleCount < 2 ? 0 : closedLoop ? SampleCount : SampleCount - 1;

    public int SegmentEnd(int segment) => segment + 1 < SampleCount ? segment + 1 : 0;
    public float SegmentEndDistance(int segment) => segment + 1 < SampleCount ? distance[segment + 1] : length;

    public float Wrap(float raw) => closedLoop && length > ShortestSpan ? Maths.Repeat(raw, length) : Math.Clamp(raw, 0f, length);

    /// <summary>The segment that holds a wrapped distance, and the share of it that lies before that distance.</summary>
    public int SegmentAt(float raw, out float t)
    {
        int low = 0, high = SegmentCount - 1;
        while (low < high)
        {
            int middle = (low + high) / 2;
            if (raw <= SegmentEndDistance(middle)) high = middle;
            else low = middle + 1;
        }
        float span = SegmentEndDistance(low) - distance[low];
        t = span > ShortestSpan ? Maths.Clamp01((raw - distance[low]) / span) : 0f;
        return low;
    }

    public void Sample(float raw, out Vector3 point, out Vector3 forward, out Vector3 rightward) =>
        Frame(SegmentAt(Wrap(raw), out float t), t, out point, out forward, out rightward);

    public Vector3 Point(float raw) => Blend(position, SegmentAt(Wrap(raw), out float t), t);
    public float HalfWidth(float raw, float side) => ValueAt(side < 0f ? halfLeft : halfRight, raw);
    public float CrossSlope(float raw) => ValueAt(crossSlope, raw);

    public float SpeedBankFactor(float raw)
    {
        if (speedBank is not { Length: > 0 } || speedBank.Length != SampleCount) return 1f;
        int segment = SegmentAt(Wrap(raw), out float t);
        return speedBank[t <= 0.5f ? segment : SegmentEnd(segment)] switch { SlowBank => 0.95f, FastBank => 1.05f, _ => 1f };
    }

    /// <summary>The point nearest to a world position on a run of segments; false when the run holds none.</summary>
    public bool Nearest(Vector3 world, int firstSegment, int segments, bool horizontal,
        out float raw, out Vector3 point, out Vector3 forward, out Vector3 rightward)
    {
        int count = SegmentCount, best = -1;
        float bestSquared = float.MaxValue, bestT = 0f;
        var axes = horizontal ? new Vector3(1f, 0f, 1f) : Vector3.One;
        for (int step = 0; step < Math.Min(segments, count); step++)
        {
            int segment = closedLoop ? Maths.Wrap(firstSegment + step, count) : firstSegment + step;
            if (segment < 0 || segment >= count) continue;
            var run = (position[SegmentEnd(segment)] - position[segment]) * axes;
            var offset = (world - position[segment]) * axes;
            float t = run.LengthSquared() > 1e-8f ? Maths.Clamp01(Vector3.Dot(offset, run) / run.LengthSquared()) : 0f;
            float squared = (offset - run * t).LengthSquared();
            if (squared < bestSquared) (best, bestSquared, bestT) = (segment, squared, t);
        }
        if (best < 0)
        {
            raw = 0f;
            point = Vector3.Zero;
            forward = Vector3.UnitZ;
            rightward = Vector3.UnitX;
            return false;
        }
        raw = distance[best] + bestT * (SegmentEndDistance(best) - distance[best]);
        Frame(best, bestT, out point, out forward, out rightward);
        return true;
    }

    public float ControlPointDistance(int id)
    {
        for (int point = Math.Min(Math.Max(id, 0), controlPointDistance.Length - 1); point >= 0; point--)
            if (controlPointDistance[point] >= 0f) return controlPointDistance[point];
        return 0f;
    }

    /// <summary>The tunnel that holds a distance with some clearance from its portals, or -1.</summary>
    public int TunnelAt(float raw, float clearance)
    {
        for (int tunnel = 0; tunnel < tunnelSpans.Length; tunnel++)
        {
            float start = tunnelSpans[tunnel].X + clearance, end = tunnelSpans[tunnel].Y - clearance;
            if (raw >= start && raw <= end) return tunnel;
            if (closedLoop && raw + length >= start && raw + length <= end) return tunnel;
        }
        return -1;
    }

    void Frame(int segment, float t, out Vector3 point, out Vector3 forward, out Vector3 rightward)
    {
        point = Blend(position, segment, t);
        forward = Blend(tangent, segment, t).Normalized();
        rightward = Blend(right, segment, t).Normalized();
    }

    Vector3 Blend(Vector3[] values, int segment, float t) => values[segment] + (values[SegmentEnd(segment)] - values[segment]) * t;

    float ValueAt(float[] values, float raw)
    {
        int segment = SegmentAt(Wrap(raw), out float t);
        return values[segment] + (values[SegmentEnd(segment)] - values[segment]) * t;
    }
}
