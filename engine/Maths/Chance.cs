namespace Vantor.Engine;

/// <summary>Unseeded draws, safe on any thread. What must repeat uses a <see cref="Xorshift"/> or a seeded <see cref="Random"/>.</summary>
public static class Chance
{
    [ThreadStatic] static Random? repeatable;

    public static Random Source => repeatable ?? Random.Shared;

    /// <summary>Lets a tool repeat a whole run: all further draws of this thread follow from the seed. Null ends that.</summary>
    public static void Seed(int? seed) => repeatable = seed is { } value ? new Random(value) : null;

    /// <summary>From 0 up to, but never, 1.</summary>
    public static float Value => Source.NextSingle();

    public static float Range(float min, float max) => Source.Range(min, max);

    public static int Range(int min, int maxExclusive) => maxExclusive <= min ? min : Source.Next(min, maxExclusive);

    public static bool Roll(float probability) => Value < probability;

    public static Vector3 InsideSphere() => NewSource().InsideSphere();

    public static Xorshift NewSource() => new((uint)Source.NextInt64());

    /// <summary>One draw of a seeded source, spread between two values.</summary>
    public static float Range(this Random random, float min, float max) => Maths.LerpUnclamped(min, max, (float)random.NextDouble());
}
