namespace Vantor.Data;

/// <summary>While it is open, the garage and performance stores work under a prefix, away from the player's own cars.</summary>
public readonly struct StoreScope : IDisposable
{
    readonly string previousPrefix;

    public StoreScope(string prefix)
    {
        previousPrefix = CarLoadoutKey.AuthoringPrefix;
        CarLoadoutKey.AuthoringPrefix = prefix;
    }

    public void Dispose() => CarLoadoutKey.AuthoringPrefix = previousPrefix ?? "";

    internal static string Prefix(string root, string? owner) => string.IsNullOrEmpty(owner) ? root : $"{root}{owner}::";
}
