using System.Globalization;

namespace Vantor.Localization;

/// <summary>The texts of one locale by key, and its way of writing numbers. It lies at "Localization/Tables/LOCALE/NAME".</summary>
public sealed class StringTable : Asset
{
    public Dictionary<string, string> entries = [];
    public string groupSeparator = ",", decimalSeparator = ".";

    public NumberFormatInfo Numbers =>
        field ??= new NumberFormatInfo { NumberGroupSeparator = groupSeparator, NumberDecimalSeparator = decimalSeparator };

    public static string PathOf(string locale, string name) => $"Localization/Tables/{locale}/{name}";
}
