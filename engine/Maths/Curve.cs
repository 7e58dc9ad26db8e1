namespace Vantor.Engine;

/// <summary>A point of a <see cref="Curve"/>. Tangents are slopes; a key without them is flat.</summary>
public struct CurveKey(float time, float value, float inTangent = 0f, float outTangent = 0f)
{
    public float time = time;
    public float value = value;
    public float inTangent = inTangent;
    public float outTangent = outTangent;
}

/// <summary>A cubic through keys in order of time, level before the first and after the last.</summary>
public sealed class Curve
{
    public CurveKey[] keys = [];

    public Curve()
    {
    }

    public Curve(params CurveKey[] keys) => this.keys = [.. keys.OrderBy(key => key.time)];

    public bool IsEmpty => keys.Length == 0;

    public static Curve Constant(float value) => new(new CurveKey(0f, value));

    public static Curve Linear(float fromTime, float fromValue, float toTime, float toValue) =>
        Polyline(new(fromTime, fromValue), new(toTime, toValue));

    public static Curve EaseInOut(float fromTime, float fromValue, float toTime, float toValue) =>
        new(new CurveKey(fromTime, fromValue), new CurveKey(toTime, toValue));

    /// <summary>Straight lines between points of (time, value).</summary>
    public static Curve Polyline(params ReadOnlySpan<Vector2> points)
    {
        var curve = new Curve([.. points.ToArray().Select(point => new CurveKey(point.X, point.Y))]);
        var keys = curve.keys;
        for (int i = 1; i < keys.Length; i++)
        {
            float span = keys[i].time - keys[i - 1].time;
            keys[i - 1].outTangent = keys[i].inTangent = span > 0f ? (keys[i].value - keys[i - 1].value) / span : 0f;
        }
        return curve;
    }

    /// <summary>The value at a time, or the fallback when there are no keys. An infinite tangent makes a step.</summary>
    public float Evaluate(float time, float fallback = 0f)
    {
        if (IsEmpty) return fallback;
        if (time <= keys[0].time) return keys[0].value;
        for (int i = 1; i < keys.Length; i++)
        {
            if (time < keys[i].time) return Between(keys[i - 1], keys[i], time);
        }
        return keys[^1].value;
    }

    static float Between(in CurveKey from, in CurveKey to, float time)
    {
        if (float.IsInfinity(from.outTangent) || float.IsInfinity(to.inTangent)) return from.value;
        float span = to.time - from.time;
        return Maths.Hermite(from.value, from.outTangent * span, to.value, to.inTangent * span, (time - from.time) / span);
    }
}
