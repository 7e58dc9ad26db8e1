namespace Vantor.App;

/// <summary>Finds where the player is, when asked. A computer has no receiver, so its settings answer: a country and no region.</summary>
public sealed class MobileLocationProvider(bool logDebug)
{
    public readonly record struct Result(string Country, string RegionName, string Status)
    {
        public bool HasCountry => !string.IsNullOrEmpty(Country);
    }

    public IEnumerator Resolve(Action<Result> onDone)
    {
        string country = CountryRegions.DetectCountry();
        var result = new Result(country, "", country == "" ? "geocode_empty" : "ok");
        if (logDebug) Log.Info($"[MobileLocation] Reverse geocode: {result.Status} -> {result.Country} / {result.RegionName}");
        onDone?.Invoke(result);
        yield break;
    }
}
