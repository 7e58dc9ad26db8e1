using System.Globalization;

namespace Vantor.Save;

/// <summary>A driver's name with the server's four digits behind it, such as "Eru#0042".</summary>
public static class DriverHandle
{
    public static string NameOf(string? handle) => handle?.LastIndexOf('#') is > 0 and int mark ? handle[..mark] : handle ?? "";

    /// <summary>0 when the handle has none.</summary>
    public static int TagOf(string? handle)
    {
        if (handle?.LastIndexOf('#') is not (> 0 and int mark)) return 0;
        return int.TryParse(handle.AsSpan(mark + 1), CultureInfo.InvariantCulture, out int tag) && IsTag(tag) ? tag : 0;
    }

    public static string Format(string? name, int tag) => IsTag(tag) ? $"{name}#{tag:0000}" : name ?? "";

    static bool IsTag(int tag) => tag is >= 1 and <= 9999;
}
