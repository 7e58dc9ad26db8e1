namespace Vantor.Engine;

/// <summary>
/// A small, fast, repeatable source of chance: 32 bits, shifted by 13, 17 and 5. Keep it in a field that is not read-only.
/// </summary>
public struct Xorshift(uint seed)
{
    // A state of zero would stay zero for ever.
    const uint InPlaceOfZero = 0x9E3779B9;

    public uint State = seed;

    public uint Next()
    {
        if (State == 0) State = InPlaceOfZero;
        State ^= State << 13;
        State ^= State >> 17;
        State ^= State << 5;
        return State;
    }

    /// <summary>From 0 up to, but never, 1; made of the top 24 bits.</summary>
    public float Next01() => (Next() >> 8) / 16777216f;

    public float NextSigned() => Next01() * 2f - 1f;

    public float Range(float min, float max) => Maths.LerpUnclamped(min, max, Next01());

    public int Range(int min, int maxExclusive) => maxExclusive <= min ? min : min + (int)(Next() % (uint)(maxExclusive - min));

    public Vector2 InsideCircle() => Vector2.FromAngle(Next01() * 360f) * MathF.Sqrt(Next01());

    public Vector3 OnSphere()
    {
        float height = NextSigned();
        return (Vector2.FromAngle(Next01() * 360f) * MathF.Sqrt(1f - height * height)).AtHeight(height);
    }

    public Vector3 InsideSphere() => OnSphere() * MathF.Cbrt(Next01());
}
