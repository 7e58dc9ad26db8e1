namespace Vantor.Save;

/// <summary>Who the driver is, and how long they have played.</summary>
public sealed class PlayerProfileSaveData
{
    public string displayName = "";
    public string selectedCarId = "";
    public long totalPlaySeconds;
    public long startedUnixSeconds = TimeProvider.System.GetUtcNow().ToUnixTimeSeconds();
    public List<int> earnedBadges = [];
    public int wornBadge;    // 0 for none
    public List<GiftRecordData> gifts = [];

    internal PlayerProfileSaveData Clone() => (PlayerProfileSaveData)MemberwiseClone();

    internal void Normalize()
    {
        displayName ??= "";
        selectedCarId ??= "";
        earnedBadges ??= [];
        gifts ??= [];
    }
}

/// <summary>A gift that the player has received.</summary>
public sealed class GiftRecordData
{
    public string id = "";
    public long at;    // Unix seconds
    public bool shown;
}
