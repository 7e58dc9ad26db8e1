namespace Vantor.Economy;

/// <summary>Arithmetic for anything that the player holds or pays: it stops at zero and at the largest amount, and never wraps.</summary>
public static class Amounts
{
    public static int Clamp(long amount) => (int)Math.Clamp(amount, 0, int.MaxValue);

    public static int Sum(int held, long change) => Clamp(held + change);

    /// <summary>The nearest multiple of a step, halves going to the even one.</summary>
    public static int Nearest(float amount, int step) => Clamp((long)Maths.RoundToInt(amount / step) * step);
}
