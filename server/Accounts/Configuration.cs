/*
 * Hands the server's settings, the features switched off and the catalogue's record resets to a
 * game.
 */
namespace Vantor.Server;

/// <summary>What a game may learn before it has an account.</summary>
public static class Configuration
{
    /// <summary>
    /// The epoch grows with the list of resets: none gives 1, two give 3.
    /// </summary>
    public static ClientConfig Client(Call call) => new()
    {
        min_online_build = call.Backend.Settings.MinBuild,
        latest_build = call.Backend.Settings.LatestBuild,
        store_url = "",
        records_epoch = 1 + call.Catalogue.resets.Length,
        record_resets =
            Array.ConvertAll(call.Catalogue.resets, reset => new RecordReset { k = reset.key, t = reset.timesAt, d = reset.driftsAt }),
        maintenance = call.Backend.Settings.Maintenance,
        features_off = call.Backend.FeaturesOff,
    };

    public static object Remote(Call call) => new { values = call.Backend.Settings.RemoteValues };
}
