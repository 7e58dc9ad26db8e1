namespace Vantor.Engine.Signal;

/// <summary>A xorshift generator for noise and for chance.</summary>
public struct Dice(uint seed)
{
    uint state = seed * 2654435761u | 1u;

    uint Next()
    {
        state ^= state << 13;
        state ^= state >> 17;
        return state ^= state << 5;
    }

    public float Unit() => (Next() >> 8) * (1f / (1 << 24));
    public float Signed() => (int)Next() * (1f / int.MaxValue);

    /// <summary>Even noise of variance 1.</summary>
    public float White() => Signed() * 1.7320508f;

    /// <summary>Bell-shaped, of variance 1, never beyond 3.</summary>
    public float Bell() => Signed() + Signed() + Signed();
}
