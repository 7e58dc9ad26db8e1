namespace Vantor.Data;

/// <summary>The shop picture of one tyre.</summary>
public struct TirePreviewEntry
{
    public string compoundId;
    public Sprite preview;
}

/// <summary>The shop pictures of the tyres.</summary>
public sealed class TirePreviewCatalog : Asset
{
    static readonly KeptAsset<TirePreviewCatalog> Kept = new("UI/TirePreviewCatalog");

    public List<TirePreviewEntry> entries = [];

    public static Sprite? Get(string compoundId) => string.IsNullOrEmpty(compoundId)
        ? null
        : Kept.LoadOnce()?.entries.Find(entry => Ids.SameIgnoringCase(entry.compoundId, compoundId)).preview;
}
