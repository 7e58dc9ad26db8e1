namespace Vantor.Economy;

/// <summary>The price of work that is bought by degrees: a little is cheap, and what was paid for once stays paid.</summary>
public static class ProgressiveCost
{
    public const float Exponent = 2.2f;
    public const int PriceStep = 50;

    public static int Total(float amount01, int fullPrice) =>
        fullPrice < 1 ? 0 : RoundTo(MathF.Pow(Maths.Clamp01(amount01), Exponent) * fullPrice, PriceStep);

    /// <summary>Any work at all costs at least one step.</summary>
    public static int RoundTo(float value, int step) => step < 2 || value > 0 ? StoryPricing.RoundTo(value, step) : 0;

    public static int Charge(float paidUpTo01, float target01, int fullPrice) =>
        Math.Max(0, Total(target01, fullPrice) - Total(paidUpTo01, fullPrice));

    public static float Advance(float paidUpTo01, float target01) => Maths.Clamp01(Math.Max(paidUpTo01, target01));

    public static float Snap01(float amount01, int steps) =>
        steps < 1 ? Maths.Clamp01(amount01) : MathF.Round(Maths.Clamp01(amount01) * steps) / steps;
}
