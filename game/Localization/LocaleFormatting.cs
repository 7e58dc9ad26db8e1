using System.Globalization;

namespace Vantor.Localization;

/// <summary>Prints numbers the way the chosen locale writes them.</summary>
public static class LocaleFormatting
{
    public static IFormatProvider Provider => LocalizationService.CurrentTable?.Numbers ?? NumberFormatInfo.InvariantInfo;

    /// <summary>With digit grouping.</summary>
    public static string Integer(long value) => value.ToString("N0", Provider);

    public static string Number(double value, string format) => value.ToString(format, Provider);
}
