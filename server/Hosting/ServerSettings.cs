using Microsoft.Extensions.Configuration;

namespace Vantor.Server;

/// <summary>
/// From "server.json" in the data folder, or from variables such as VANTOR_MinBuild. The first two count at the start only.
/// </summary>
public sealed class ServerSettings
{
    public const string FileName = "server.json";

    /// <summary>A PostgreSQL connection string; empty for SQLite.</summary>
    public string Database { get; set; } = "";

    /// <summary>A PEM file with a publicly trusted certificate and its key; empty for one of the server's own making.</summary>
    public string Certificate { get; set; } = "";

    /// <summary>The address of a proxy whose X-Forwarded-For is believed.</summary>
    public string TrustedProxy { get; set; } = "";

    public int MinBuild { get; set; }
    public int LatestBuild { get; set; }
    public bool Maintenance { get; set; }
    public string[] FeaturesOff { get; set; } = [];
    public Dictionary<string, string> RemoteValues { get; } = new() { ["ads_enabled"] = "1" };

    public static ServerSettings Read(string file)
    {
        try
        {
            return new ConfigurationBuilder().AddJsonFile(file, optional: true).AddEnvironmentVariables("VANTOR_").Build()
                .Get<ServerSettings>() ?? new();
        }
        catch (Exception exception) when (exception is InvalidOperationException or InvalidDataException)
        {
            // The first says which file or setting, the last what is wrong with it.
            throw new InvalidDataException($"{exception.Message} {exception.GetBaseException().Message}", exception);
        }
    }
}
