namespace Vantor.App;

/// <summary>The world's countries and their regions, for the regional boards.</summary>
public static class RegionDatabase
{
    public readonly record struct Country(string Code, string Name);

    public readonly record struct Region(string Code, string Name);

    const int ShortestPartialMatch = 4;

    static readonly string[] GenericWords =
    [
        "COUNTY", "PROVINCE", "PREFECTURE", "STATE", "REGION", "DISTRICT", "GOVERNORATE", "VOIVODESHIP", "OBLAST", "DEPARTMENT",
        "MUNICIPALITY", "PARISH", "DIVISION", "TERRITORY", "EMIRATE", "CANTON", "JUDETUL", "MEGYE",
    ];

    static readonly List<Country> countries = [];
    static readonly Dictionary<string, List<Region>> regionsByCountry = [];
    static readonly Dictionary<char, char> withoutAccent = [];

    // An explicit one, so that the file is read on first use and no sooner.
    static RegionDatabase()
    {
        if (Assets.Load<DataAsset>("Geo/regions") is { } file) Array.ForEach(file.Text.Split('\n', StringSplitOptions.TrimEntries), Read);
        else Log.Error("[RegionDatabase] Geo/regions.txt missing; locale pickers will be empty.");
    }

    public static IReadOnlyList<Country> Countries => countries;

    public static IReadOnlyList<Region> RegionsFor(string countryCode) => regionsByCountry.GetValueOrDefault(Tidy(countryCode)) ?? [];

    /// <summary>The code itself for a country that is not known.</summary>
    public static string CountryName(string countryCode) => countries.Find(country => country.Code == Tidy(countryCode)).Name ?? Tidy(countryCode);

    /// <summary>The region that a name from elsewhere means: the same but for accents and words like "province", else the longest in it.</summary>
    public static bool TryMatchRegion(string countryCode, string geocodedName, out Region region)
    {
        string simplified = Simplify(geocodedName), key = StripGenericWords(simplified).OrIfEmpty(simplified);
        var known = RegionsFor(countryCode).Select(region => (region, name: StripGenericWords(Simplify(region.Name))))
            .Where(entry => entry.name != "" && key != "").ToList();
        region = known.Where(entry => entry.name == simplified || entry.name == key)
            .Concat(known.Where(entry => entry.name.Length >= ShortestPartialMatch && (key.Contains(entry.name) || entry.name.Contains(key)))
                .OrderByDescending(entry => entry.name.Length))
            .FirstOrDefault().region;
        return region.Code != null;
    }

    public static string Simplify(string value) =>
        string.Concat((value ?? "").Select(letter => withoutAccent.GetValueOrDefault(letter, letter)).Where(char.IsAsciiLetterOrDigit))
            .ToUpperInvariant();

    public static string StripGenericWords(string simplified) => GenericWords.Aggregate(simplified, (name, word) => name.Replace(word, ""));

    static string Tidy(string code) => (code ?? "").Trim().ToUpperInvariant();

    static void Read(string line)
    {
        switch (line.Split('|'))
        {
            case ["C", var code, var name]:
                countries.Add(new Country(code, name));
                regionsByCountry[code] = [];
                break;
            case ["R", var country, var code, var name]:
                regionsByCountry.GetValueOrDefault(country)?.Add(new Region(code, name));
                break;
            case ["A", [var plain], var accented]:
                foreach (char letter in accented) withoutAccent[letter] = plain;
                break;
        }
    }
}
