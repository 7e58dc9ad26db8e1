namespace Vantor.Story;

/// <summary>The dice of one draw. The same seed always gives the same offer.</summary>
public struct SideRng(int seed)
{
    const int InPlaceOfZero = 24301;

    Xorshift state = new((uint)seed | 1);

    public static int Mix(int a, int b)
    {
        uint mixed = (uint)b ^ ((uint)a * 0x9E3779B1);
        mixed = (mixed ^ (mixed >> 16)) * 0x85EBCA6B;
        mixed = (mixed ^ (mixed >> 13)) * 0xC2B2AE35;
        return (int)(mixed ^ (mixed >> 16));
    }

    /// <summary>In the save, a seed of 0 means "not yet".</summary>
    public static int NonZero(int value) => value == 0 ? InPlaceOfZero : value;

    public static int StableHash(string text) => (int)(Fnv.Hash32(text.AsSpan()) & int.MaxValue);

    /// <summary>Below the bound; with a bound of 0, anything.</summary>
    public int Next(int bound) => (int)(bound > 0 ? state.Next() % (uint)bound : state.Next());

    /// <summary>An index, each as likely as its weight.</summary>
    public int Weighted(ReadOnlySpan<int> weights)
    {
        int total = 0;
        foreach (int weight in weights) total += weight;
        int roll = Next(total);
        for (int index = 0; index < weights.Length; index++)
        {
            roll -= weights[index];
            if (roll < 0) return index;
        }
        return weights.Length - 1;
    }
}
