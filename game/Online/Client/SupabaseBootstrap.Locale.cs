/*
 * Keeps the player's country and region in memory, in Preferences and on the server. AdoptLocale
 * sets the three properties, PersistLocale stores them, and SyncLocaleRoutine sends them unless
 * the server has accepted the same values for this player. A pick by hand and one from the
 * device's position both go through SetLocaleManual, which also clears the cached boards.
 */
using Vantor.App;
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

    /// <summary>
    /// Filters before it cuts, so signs and spaces take up no room: "u.s.a" with a length of 2
    /// gives "US". Null gives an empty text.
    /// </summary>
    public static string NormalizeCode(string value, int maxLen) =>
        string.Concat((value ?? "").ToUpperInvariant().Where(char.IsLetterOrDigit).Take(maxLen));

    public void SetLocaleManual(string countryCode, string regionCode, string regionName, Action<bool>? onComplete)
    {
        // Tested before anything changes, so a refused pick leaves the old place standing. The
        // callback reports this test; the server hears of the place in a later sync.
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

    /// <summary>Takes the place that the machine is at. The answer says whether one was found.</summary>
    public void RequestGpsLocale(Action<bool> onComplete) => StartRoutine(new MobileLocationProvider(logDebug: false).Resolve(place =>
    {
        RegionDatabase.TryMatchRegion(place.Country, place.RegionName, out RegionDatabase.Region region);
        if (place.HasCountry)
        {
            // Where the region has no Code, the place's own name is used and cut to eight
            // characters: "North Rhine-Westphalia" becomes "NORTHRHI".
            SetLocaleManual(place.Country, region.Code ?? place.RegionName, region.Name ?? place.RegionName, onComplete);
            return;
        }
        Warn(Geo, $"The device could not produce a usable country ({place.Status}); the stored locale is kept.");
        onComplete?.Invoke(false);
    }));

    void LoadStoredLocale()
    {
        AdoptLocale(Preferences.GetString(GeoCountryKey), Preferences.GetString(GeoRegionCodeKey), Preferences.GetString(GeoRegionNameKey));
        // The guess is used when no country is stored. It is stored in turn, so later starts read
        // it back and don't guess again.
        if (CountryCode != "" || CountryRegions.DetectCountry() is not { Length: > 0 } guess) return;
        AdoptLocale(guess, "", "");
        PersistLocale();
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

    /// <summary>
    /// Does not save; ForgetAccountOnDevice does so right after this call.
    /// </summary>
    void ForgetLocale()
    {
        foreach (string key in (string[])[GeoCountryKey, GeoRegionCodeKey, GeoRegionNameKey]) Preferences.Delete(key);
        AdoptLocale("", "", "");
    }

    IEnumerator SyncLocaleRoutine()
    {
        // The stamp is taken before the request. If the player picks another place during the
        // wait, the stored stamp differs from the new one and the next sync sends again. The key
        // holds the owner, so another player's place is sent anew.
        string stamp = $"{CountryCode}|{RegionCode}|{RegionName}", key = SyncedLocalePrefix + OnlineOwnerId;
        if (CountryCode.Length == 0 || Preferences.GetString(CareerScope.Key(key)) == stamp) yield break;

        var locale = new SetLocaleRequest { p_country = CountryCode, p_region = RegionCode, p_region_name = RegionName };
        NetResponse response = NetResponse.None;
        yield return Ask("set_locale", locale, r => response = r, Geo);
        syncPass.NoteResponse(response);
        if (!response.Ok) yield break;
        Remember(key, stamp);
        // Boards fetched since the pick may still have been answered for the old place.
        InvalidateLeaderboardCache("locale accepted by the server");
        Ok(Geo, $"Locale accepted by the server: {locale.p_country} / {locale.p_region} ({locale.p_region_name}).");
    }
}
