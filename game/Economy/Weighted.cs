namespace Vantor.Economy;

/// <summary>Draws one of several things, each as likely as its weight.</summary>
internal static class Weighted
{
    /// <summary>Takes one draw from the source, and none when nothing has any weight.</summary>
    public static T? Pick<T>(IReadOnlyList<T> choices, Func<T, float> weightOf, Random random) where T : class
    {
        float total = 0;
        for (int index = 0; index < choices.Count; index++) total += weightOf(choices[index]);
        if (total <= 0) return null;

        double left = random.NextDouble() * total;
        T? picked = null;
        for (int index = 0; index < choices.Count && (picked == null || left > 0); index++)
        {
            float weight = weightOf(choices[index]);
            if (weight <= 0) continue;
            picked = choices[index];
            left -= weight;
        }
        return picked;
    }
}
