namespace Vantor.Data;

/// <summary>Who decides that a badge is held.</summary>
public enum BadgeProof { Server, Phone }

public enum BadgeRule { None, StoryComplete }

/// <summary>A badge that a driver can wear beside their name.</summary>
public sealed class BadgeDefinition
{
    public int code;    // in saves and on the wire: never renumber
    public string displayName;
    public string howToEarn;
    public string rowSprite;    // paths, so that the pictures are loaded only when one is shown
    public string caseSprite;
    public float nameOffset = 61;    // from the badge's left edge to the name
    public BadgeProof proof;
    public BadgeRule rule;
    public string entitlementId;    // owning this product shows the badge offline too
    public bool limited;    // never returns, and is hidden from those without it
    public bool showWhenLocked;

    public int Code => code;
    public string DisplayName => displayName;
    public string HowToEarn => howToEarn;
    public Sprite? RowSprite => Assets.Load<Sprite>(rowSprite);
    public Sprite? CaseSprite => Assets.Load<Sprite>(caseSprite);
    public float NameOffset => nameOffset;
    public BadgeProof Proof => proof;
    public BadgeRule Rule => rule;
    public string EntitlementId => entitlementId;
    public bool Limited => limited;
    public bool ShowWhenLocked => showWhenLocked;
}

/// <summary>The authored list of badges.</summary>
public sealed class BadgeCatalogAsset : Asset
{
    public List<BadgeDefinition> badges = [];

    public IReadOnlyList<BadgeDefinition> Badges => badges;
}

/// <summary>All badges, by code.</summary>
public static class BadgeCatalog
{
    public const float RowPixelsPerUnit = 23f / 15;

    const string ResourcePath = "Badges/BadgeCatalog";

    static readonly KeptAsset<BadgeCatalogAsset> Kept = new(ResourcePath);
    static bool reportedMissing;

    public static IReadOnlyList<BadgeDefinition> All
    {
        get
        {
            if (Kept.Load() is { } asset) return asset.Badges;
            if (!reportedMissing) Log.Error($"[Badges] The badge catalogue \"{ResourcePath}\" is missing; no badges will show.");
            reportedMissing = true;
            return [];
        }
    }

    public static BadgeDefinition? Find(int code) => code <= 0 ? null : All.FirstOrDefault(badge => badge?.Code == code);
}
