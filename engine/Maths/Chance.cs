namespace Vantor.Engine;

/// <summary>Unseeded draws, safe on any thread. What must repeat uses a <see cref="Xorshift"/> or a seeded <see cref="Random"/>.</summary>
public static class Chance
{
    /// <summary>From 0 up to, but never, 1.</summary>
    public static float Value => Random.Shared.NextSingle();

    public static float Range(float min, float max) => Random.Shared.Range(min, max);

    public static int Range(int min, int maxExclusive) => maxExclusive <= min ? min : Random.Shared.Next(min, maxExclusive);

    public static bool Roll(float probability) => Value < probability;

    public static T Pick<T>(IReadOnlyList<T> choices) => choices[Range(0, choices.Count)];

    public static Vector2 InsideCircle() => NewSource().InsideCircle();

    public static Vector3 OnSphere() => NewSource().OnSphere();

    public static Vector3 InsideSphere() => NewSource().InsideSphere();

    public static Xorshift NewSource() => new((uint)Random.Shared.NextInt64());

    /// <summary>One draw of a seeded source, spread between two values.</summary>
    public static float Range(this Random random, float min, float max) => Maths.LerpUnclamped(min, max, (float)random.NextDouble());
}
