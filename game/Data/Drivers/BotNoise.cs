namespace Vantor.Data;

/// <summary>Repeatable chance for opponents: the same seed always gives the same driver.</summary>
public static class BotNoise
{
    public static int StringHash(string text) => (int)Fnv.Hash32(text.AsSpan());

    /// <summary>From 0 up to, but never, 1.</summary>
    public static float Hash01(int seed, int index)
    {
        uint hash = (uint)(seed * 374761393 + index * 668265263);
        hash = (hash ^ (hash >> 13)) * 1274126177;
        return ((hash & 0xFFFFFF) ^ (hash >> 16)) / 16777216f;
    }

    public static float HashSigned(int seed, int index) => 2f * Hash01(seed, index) - 1f;

    /// <summary>Wanders smoothly between -1 and 1, with a new value at every whole x.</summary>
    public static float Value(int seed, float x)
    {
        int cell = Maths.FloorToInt(x);
        return Maths.SmoothStep(HashSigned(seed, cell), HashSigned(seed, cell + 1), x - cell);
    }

    public static float Fbm2(int seed, float x) => (Value(seed, x) + 0.5f * Value(seed + 101, 2.17f * x)) / 1.5f;
}
