namespace Vantor.AI;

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
}
