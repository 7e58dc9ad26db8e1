namespace Vantor.App;

/// <summary>Whether the player may be somewhere in which nothing is collected before they agree.</summary>
public static class AnalyticsConsentRegion
{
    static readonly HashSet<string> OptInCountries = new(
        ("AT BE BG HR CY CZ DK EE FI FR DE GR HU IE IT LV LT LU MT NL PL PT RO SK SI ES SE "
            + "AX GF GP MQ RE YT MF IS LI NO GB GG JE IM GI CH").Split(' '), StringComparer.OrdinalIgnoreCase);

    public static bool OptInRequired => CountryRegions.DetectCountry() == ""
        || InOptInSet(CountryRegions.DetectCountryByTimeZone()) || InOptInSet(CountryRegions.DetectCountryByLocale());

    public static bool InOptInSet(string country) => country != null && OptInCountries.Contains(country);
}
