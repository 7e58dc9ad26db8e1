namespace Vantor.Engine;

/// <summary>Work on single numbers and on angles in degrees. Rounding takes halves to the even neighbour.</summary>
public static class Maths
{
    public const float Pi = MathF.PI;
    public const float Tau = MathF.Tau;
    public const float Deg2Rad = Pi / 180f;
    public const float Rad2Deg = 180f / Pi;

    /// <summary>Never throws: with crossed limits, a value below <paramref name="min"/> gives that limit.</summary>
    public static float Clamp(float value, float min, float max) => value < min ? min : value > max ? max : value;

    public static int Clamp(int value, int min, int max) => value < min ? min : value > max ? max : value;

    public static float Clamp01(float value) => Clamp(value, 0f, 1f);

    /// <summary>Keeps a value within the same limit on either side of zero.</summary>
    public static float ClampSigned(float value, float limit = 1f) => Clamp(value, -limit, limit);

    public static float Lerp(float from, float to, float t) => from + (to - from) * Clamp01(t);

    public static float LerpUnclamped(float from, float to, float t) => from + (to - from) * t;

    /// <summary>Where a value lies between two ends, in 0..1; 0 when the ends are equal.</summary>
    public static float InverseLerp(float from, float to, float value) => from == to ? 0f : Clamp01((value - from) / (to - from));

    /// <summary>Carries a value from one range to another, stopping at the ends.</summary>
    public static float Remap(float value, float inFrom, float inTo, float outFrom, float outTo) =>
        Lerp(outFrom, outTo, InverseLerp(inFrom, inTo, value));

    /// <summary>3t² - 2t³ of a clamped t.</summary>
    public static float SmoothStep(float t)
    {
        t = Clamp01(t);
        return t * t * (3f - 2f * t);
    }

    /// <summary>
    /// Blends from one value to another with soft ends. For the shader function of this name see <see cref="SmoothRamp"/>.
    /// </summary>
    public static float SmoothStep(float from, float to, float t) => LerpUnclamped(from, to, SmoothStep(t));

    /// <summary>Rises softly from 0 to 1 while the value goes from one edge to the other.</summary>
    public static float SmoothRamp(float edge0, float edge1, float value) => SmoothStep(InverseLerp(edge0, edge1, value));

    /// <summary>6t⁵ - 15t⁴ + 10t³ of a clamped t.</summary>
    public static float SmootherStep(float t)
    {
        t = Clamp01(t);
        return t * t * t * (t * (t * 6f - 15f) + 10f);
    }

    public static float SmootherStep(float from, float to, float t) => LerpUnclamped(from, to, SmootherStep(t));

    public static float MoveTowards(float current, float target, float maxStep) =>
        MathF.Abs(target - current) <= maxStep ? target : current + Sign(target - current) * maxStep;

    /// <summary>Wraps a value, negative ones too, into 0..length.</summary>
    public static float Repeat(float value, float length) => Clamp(value - MathF.Floor(value / length) * length, 0f, length);

    /// <summary>Wraps an index, negative ones too, into 0..count - 1.</summary>
    public static int Wrap(int index, int count) => (index % count + count) % count;

    /// <summary>Runs from 0 to length and back again as the value grows.</summary>
    public static float PingPong(float value, float length) => length - MathF.Abs(Repeat(value, length * 2f) - length);

    /// <summary>The shortest turn from one angle to another, in -180..180.</summary>
    public static float DeltaAngle(float from, float to)
    {
        float delta = Repeat(to - from, 360f);
        return delta > 180f ? delta - 360f : delta;
    }

    public static float LerpAngle(float from, float to, float t) => from + DeltaAngle(from, to) * Clamp01(t);

    public static float MoveTowardsAngle(float current, float target, float maxStep)
    {
        float delta = DeltaAngle(current, target);
        return MathF.Abs(delta) < maxStep ? target : MoveTowards(current, current + delta, maxStep);
    }

    public static bool Approximately(float a, float b) =>
        MathF.Abs(a - b) < MathF.Max(1e-6f * MathF.Max(MathF.Abs(a), MathF.Abs(b)), 8f * float.Epsilon);

    /// <summary>-1 or 1; zero counts as positive.</summary>
    public static float Sign(float value) => value >= 0f ? 1f : -1f;

    public static float Square(float value) => value * value;

    public static int RoundToInt(float value) => (int)MathF.Round(value);

    public static int RoundToInt(double value) => (int)Math.Round(value);

    public static int FloorToInt(float value) => (int)MathF.Floor(value);

    public static int CeilToInt(float value) => (int)MathF.Ceiling(value);

    public static int NextPowerOfTwo(int value) => (int)BitOperations.RoundUpToPowerOf2((uint)Math.Max(value, 0));

    /// <summary>The cubic from one value to another with the given slopes, both per unit of t.</summary>
    public static float Hermite(float from, float fromSlope, float to, float toSlope, float t)
    {
        float rise = to - from;
        return from + t * (fromSlope + t * (3f * rise - 2f * fromSlope - toSlope + t * (fromSlope + toSlope - 2f * rise)));
    }
}
