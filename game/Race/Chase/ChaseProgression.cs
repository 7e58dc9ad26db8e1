namespace Vantor.Race;

/// <summary>How a chase gets harder from rival to rival.</summary>
public static class ChaseProgression
{
    public static float Difficulty01(int rivalNumber, int maximumAtRival, float exponent) =>
        maximumAtRival < 2 ? 1f : Shape(Maths.InverseLerp(1f, maximumAtRival, rivalNumber), exponent);

    /// <summary>One ramp over all the rivals of all the levels.</summary>
    public static float CareerDifficulty01(int level, int rivalNumber, int rivalsPerLevel, int levelCount, float exponent)
    {
        (int rivals, int levels) = (Math.Max(1, rivalsPerLevel), Math.Max(1, levelCount));
        int number = (Math.Clamp(level, 1, levels) - 1) * rivals + Math.Clamp(rivalNumber, 1, rivals);
        return Difficulty01(number, rivals * levels, exponent);
    }

    /// <summary>An index into the cars from the weakest up. The strongest take turns, and none comes twice in a row.</summary>
    public static int CarIndex(ChaseModeSettings settings, int rivalNumber, int carCount, int lastIndex)
    {
        int top = carCount - 1, pool = Math.Clamp(settings.topCarPoolSize, 1, carCount);
        float tier = Difficulty01(rivalNumber, settings.maximumCarTierAtRival, settings.difficultyRampExponent);
        if (tier < 1f) return Maths.RoundToInt(tier * top);
        int index = top - rivalNumber % pool;
        return index == lastIndex ? top - (rivalNumber + 1) % pool : index;
    }

    static float Shape(float share, float exponent) => MathF.Pow(share, MathF.Max(0.01f, exponent));
}
