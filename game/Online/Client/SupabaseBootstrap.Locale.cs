using static Vantor.Online.SupabaseLog;

namespace Vantor.Online;

// The country and region whose boards the player stands on.
public sealed partial class SupabaseBootstrap
{
    const string GeoCountryKey = "geo_country", GeoRegionCodeKey = "geo_region_code", GeoRegionNameKey = "geo_region_name";
    const string SyncedLocalePrefix = "lb_locale_synced_v1_";
    const int CountryLength = 2, LongestRegionCode = 8;

    public string CountryCode { get; private set; } = "";
    public string RegionCode { get; private set; } = "";
    public string RegionName { get; private set; } = "";

    public static string NormalizeCode(string value, int maxLen) =>
        string.Concat((value ?? "").ToUpperInvariant().Where(char.IsLetterOrDigit).Take(maxLen));

    public void SetLocaleManual(string countryCode, string regionCode, string regionName, Action<bool> onComplete)
    {
        bool taken = NormalizeCode(countryCode, CountryLength).Length == CountryLength;
        if (taken)
        {
            AdoptLocale(countryCode, regionCode, regionName);
            PersistLocale();
            InvalidateLeaderboardCache("locale changed");
            RequestSync("locale changed");
        }
        else Warn(Geo, $"Rejecting the pick: {Quote(countryCode)} does not normalise to a 2-letter country code.");
        onComplete?.Invoke(taken);
    }

    // Awaits MobileLocationProvider: RequestGpsLocale resolves the location, matches its region and goes on as SetLocaleManual

    void LoadStoredLocale()
    {
        // Awaits CountryRegions: without a stored country, take DetectCountry and persist it
        AdoptLocale(Preferences.GetString(GeoCountryKey), Preferences.GetString(GeoRegionCodeKey), Preferences.GetString(GeoRegionNameKey));
    }

    void AdoptLocale(string country, string regionCode, string regionName) => (CountryCode, RegionCode, RegionName) =
        (NormalizeCode(country, CountryLength), NormalizeCode(regionCode, LongestRegionCode), regionName?.Trim() ?? "");

    void PersistLocale()
    {
        Preferences.SetString(GeoCountryKey, CountryCode);
        Preferences.SetString(GeoRegionCodeKey, RegionCode);
        Preferences.SetString(GeoRegionNameKey, RegionName);
        Preferences.Save();
    }

    void ForgetLocale()
    {
        foreach (string key in (string[])[GeoCountryKey, GeoRegionCodeKey, GeoRegionNameKey]) Preferences.Delete(key);
        AdoptLocale("", "", "");
    }

    IEnumerator SyncLocaleRoutine()
    {
        string stamp = $"{CountryCode}|{RegionCode}|{RegionName}", key = SyncedLocalePrefix + UserId;
        if (CountryCode.Length == 0 || Preferences.GetString(ServerScope.Key(key)) == stamp) yield break;

        var locale = new SetLocaleRequest { p_country = CountryCode, p_region = RegionCode, p_region_name = RegionName };
        NetResponse response = NetResponse.None;
        yield return Ask("set_locale", locale, r => response = r, Geo);
        NoteSyncResponse(response);
        if (!response.Ok) yield break;
        Remember(key, stamp);
        InvalidateLeaderboardCache("locale accepted by the server");
        Ok(Geo, $"Locale accepted by the server: {locale.p_country} / {locale.p_region} ({locale.p_region_name}).");
    }
}
