namespace Vantor.App;

/// <summary>Guesses the player's country from the machine's settings. A guess that fails is empty.</summary>
public static class CountryRegions
{
    static Dictionary<string, string>? zoneToCountry;

    static CountryRegions() => GameLoop.Resetting += () => Machine = default;

    /// <summary>The program sets this. Tools and tests leave it unknown, so that they run alike everywhere.</summary>
    public static (string TimeZone, string Region) Machine { get; set; }

    static Dictionary<string, string> ZoneToCountry => zoneToCountry ??= (
        from line in Assets.Load<DataAsset>("Geo/zones")!.Text.Split('\n', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries)
        from zone in line[3..].Split(',', StringSplitOptions.TrimEntries)
        select (zone, line[..2])).ToDictionary(StringComparer.OrdinalIgnoreCase);

    /// <summary>By the time zone. Those of Windows, such as "W. Europe Standard Time", span countries, and there the region goes first.</summary>
    public static string DetectCountry()
    {
        string byZone = DetectCountryByTimeZone(), byRegion = DetectCountryByLocale();
        bool isShared = Machine.TimeZone?.Contains('/') == false;
        return byZone == "" || (isShared && byRegion != "") ? byRegion : byZone;
    }

    public static string DetectCountryByTimeZone() => Machine.TimeZone is { } zone ? ZoneToCountry.GetValueOrDefault(zone, "") : "";

    public static string DetectCountryByLocale() =>
        Machine.Region is { Length: 2 } region && region.All(char.IsAsciiLetter) ? region.ToUpperInvariant() : "";

    public static string GetCountryDisplayName(string countryCode) =>
        string.IsNullOrWhiteSpace(countryCode) ? "COUNTRY" : RegionDatabase.CountryName(countryCode).ToUpperInvariant();
}
