namespace Vantor.Data;

public enum PreviewArtworkId { Records, Garage, CustomMode, TimeTrial, DriftTrial, Sprint, VantorBattle, LocalVersus = 8, Career, Play }

/// <summary>The picture of one menu tile.</summary>
public struct PreviewArtworkEntry
{
    public PreviewArtworkId id;

    /// <summary>A sprite's path, so that only the tiles that are shown are loaded.</summary>
    public string artwork;
}

/// <summary>The pictures of the menu tiles.</summary>
public sealed class PreviewArtworkCatalog : Asset
{
    static readonly KeptAsset<PreviewArtworkCatalog> Kept = new("UI/PreviewArtworkCatalog");

    public List<PreviewArtworkEntry> entries = [];

    public static Sprite? Get(PreviewArtworkId id) => Assets.Load<Sprite>(Kept.Load()?.entries.Find(entry => entry.id == id).artwork);
}
