/*
 * Holds the authored data of the club store: offers with their tiles, and gifts tied to a server
 * badge. The public fields carry the authored values, and the properties give the rest of the
 * economy code a read-only view of them. The properties also fill gaps, so readers such as the
 * bundle and teaser code need no null checks on the arrays.
 */
namespace Vantor.Economy;

public enum ClubOfferKind { Bundle, Cosmetic, FreeClaim }

public enum ClubStoreSection { Evergreen, Featured }

/// <summary>Something that the club store sells for Gold.</summary>
public sealed class ClubOffer : IIdentified
{
    public string id;
    public string displayName;
    public string description;
    public int goldPrice;
    public ClubOfferKind kind;
    public bool visible = true;
    /// <summary>
    /// An offer that sets no section is Featured, although Evergreen is the enum's zero value; an
    /// unset kind is Bundle.
    /// </summary>
    public ClubStoreSection section = ClubStoreSection.Featured;
    public int sortOrder;
    public string marketingLabel;
    public string[] contentIds = [];
    public ClubRewardDisplay[] rewards = [];

    public string Id => id;
    public string DisplayName => displayName;
    public string Description => description;
    public int GoldPrice => goldPrice;
    public ClubOfferKind Kind => kind;
    public bool Visible => visible;
    public ClubStoreSection Section => section;
    public int SortOrder => sortOrder;
    public string MarketingLabel => marketingLabel;
    /// <summary>
    /// Never null, so callers can read Length directly.
    /// </summary>
    public string[] ContentIds => contentIds ?? [];
    public ClubRewardDisplay[] Rewards => rewards ?? [];
}

/// <summary>One tile on an offer's card.</summary>
public sealed class ClubRewardDisplay
{
    public string contentId;
    public string displayName;
    public Sprite sprite;
    public Texture texture;

    public string ContentId => contentId;
    /// <summary>
    /// A tile without a name of its own shows its content id.
    /// </summary>
    public string DisplayName => displayName.OrIfBlank(contentId);
    public Sprite Sprite => sprite;
    public Texture Texture => texture;
}

/// <summary>What the club gives, once, to a player who holds a badge on the server.</summary>
public sealed class ClubGift
{
    public string id;
    /// <summary>
    /// BadgeGifts grants the gift when the server reports this code as held.
    /// </summary>
    public int serverBadgeCode;
    public string[] unlimitedContentIds = [];
    public int gold;

    public string Id => id;
    public int ServerBadgeCode => serverBadgeCode;
    public string[] UnlimitedContentIds => unlimitedContentIds ?? [];
    public int Gold => gold;
}
