namespace Vantor.Online;

/// <summary>What a server can switch off by itself.</summary>
public enum OnlineFeature { None, Records, Friends, DailyRace, Ranked, Lobbies, Profile }

/// <summary>The features' names on the wire and their bits in a mask.</summary>
public static class OnlineFeatures
{
    public static int Bit(OnlineFeature feature) => feature == OnlineFeature.None ? 0 : 1 << (int)feature;

    public static OnlineFeature FromServerId(string id) => id switch
    {
        "records" => OnlineFeature.Records,
        "friends" => OnlineFeature.Friends,
        "daily" => OnlineFeature.DailyRace,
        "ranked" => OnlineFeature.Ranked,
        "lobbies" => OnlineFeature.Lobbies,
        "profile" => OnlineFeature.Profile,
        _ => OnlineFeature.None,
    };

    public static int MaskOf(IEnumerable<string> ids) => ids?.Aggregate(0, (mask, id) => mask | Bit(FromServerId(id))) ?? 0;
}
