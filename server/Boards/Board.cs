namespace Vantor.Server;

/// <summary>The times or drift scores of one record key, for one car or for all.</summary>
public readonly record struct Board(string Kind, string Track, string Car)
{
    public const string Time = "time", Drift = "drift", AllCars = "*";
    public const int HighestScore = 10_000_000;

    /// <summary>Follows from the names, so reading a board needs no look-up.</summary>
    public long Id { get; } = Convert.ToInt64(Digest.Sha256Hex($"{Kind}|{Track}|{Car}")[..16], 16);

    /// <summary>Turns a time or score into a number that is better when lower, and that number back.</summary>
    public static int Flip(string kind, int value) => kind == Drift ? HighestScore - value : value;
}

/// <summary>The part of a board that a scope shows: the world, a country or a region.</summary>
/// <param name="Filter">Narrows the records "r".</param>
public sealed record Area(string Name, FormattableString Filter)
{
    public static readonly Area World = new("", $"");

    public static Area Country(string country) => new(country, $"and r.country = {country}");

    public static Area Region(string region) => new(region, $"and r.region = {region}");
}
