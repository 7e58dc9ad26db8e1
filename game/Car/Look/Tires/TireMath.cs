namespace Vantor.Car.Look;

/// <summary>The checks that tyre values must pass.</summary>
public static class TireMath
{
    public const float MmPerInch = 25.4f;

    /// <summary>False for what is not a number, too.</summary>
    public static bool InRange(float value, float least, float most) => value >= least && value <= most;

    internal static string? Unless(float value, float least, float most, string complaint) => InRange(value, least, most) ? null : complaint;
}
