/*
 * Turns a club offer's rewards into values that the store's cards can draw and rank. Build
 * resolves each row to a name, a kind and a picture, then sorts the result with Compare. The other
 * factories serve callers that already hold the artwork. All of them end in the private
 * constructor, which sets the fallbacks, the label and the rank.
 */
using Kind = Vantor.Economy.WheelSpinPrizeKind;

namespace Vantor.UI.Stores;

/// <summary>One reward as the stores show it: its picture, its words, and what ranks it among others.</summary>
public readonly struct ClubRewardVisual
{
    public static readonly Rect FullUv = new(0f, 0f, 1f, 1f);

    public readonly Texture? Texture;
    public readonly Rect Uv;
    public readonly Sprite? StickerSprite;
    public readonly string Name, KindLabel;
    public readonly int Amount;
    public readonly PrizeRarity Rarity;
    public readonly int Precedence;

    /// <param name="kind">None for content that the game does not know.</param>
    ClubRewardVisual(Texture? texture, Rect uv, string? name, Kind? kind, Sprite? sticker = null, int? money = null, string otherLabel = "ITEM")
    {
        (Texture, Uv, StickerSprite) = (texture, uv, sticker);
        Name = name.OrIfBlank("REWARD").ToUpperInvariant();
        // Things that are not money count as one, and no amount falls below 1, so callers can take
        // 2 or more as a pile.
        Amount = Math.Max(money ?? 1, 1);
        KindLabel = otherLabel;
        // Unknown content keeps otherLabel and the default rarity and precedence.
        if (kind is not { } known) return;
        KindLabel = PrizeTaxonomy.LabelOf(known).ToUpperInvariant();
        // Money is rated by how much of it there is, other rewards by their kind alone.
        Rarity = money is { } amount ? PrizeTaxonomy.RarityOfCurrency(known, amount) : PrizeTaxonomy.RarityOf(known);
        Precedence = PrizeTaxonomy.PrecedenceOf(known);
    }

    public bool IsSticker => StickerSprite != null;
    public bool HasArtwork => IsSticker || Texture != null;

    public static ClubRewardVisual ForCurrency(Kind kind, int amount)
    {
        CurrencyArtwork.TryResolve(kind, amount, out Texture? texture, out Rect uv);
        return new(texture, uv, amount.ToString("N0"), kind, money: amount);
    }

    public static ClubRewardVisual ForItem(Sprite? sprite, string name, Kind kind) => FromSprite(sprite, name, kind);

    public static ClubRewardVisual ForPicture(Texture texture, Rect uv, string name, Kind kind) => new(texture, uv, name, kind);

    /// <summary>An offer's rewards, the best first.</summary>
    public static List<ClubRewardVisual> Build(ClubOffer? offer)
    {
        // A null offer gives an empty list, not null.
        List<ClubRewardVisual> visuals = [.. offer?.Rewards.Select(Resolve) ?? []];
        Sort(visuals);
        return visuals;
    }

    /// <summary>Parts are photographed while the game runs, so the catalogue cannot name their pictures.</summary>
    public static Sprite? PictureOf(string? contentId) => ContentRegistry.GetWheelById(contentId)?.PreviewImage
        ?? ContentRegistry.GetSpoilerById(contentId)?.PreviewImage
        ?? ContentRegistry.GetExhaustById(contentId)?.PreviewImage;

    /// <summary>
    /// The sides are swapped so that higher comes first: rarity decides, then precedence, then
    /// amount. With the first two equal, 500 stands before 200.
    /// </summary>
    public static int Compare(ClubRewardVisual a, ClubRewardVisual b) =>
        (b.Rarity, b.Precedence, b.Amount).CompareTo((a.Rarity, a.Precedence, a.Amount));

    /// <summary>Equals keep their order.</summary>
    public static void Sort(List<ClubRewardVisual> visuals)
    {
        // Order is stable, which List.Sort is not. The result must be complete before the list is
        // cleared, since it is read from that list.
        ClubRewardVisual[] sorted = [.. visuals.Order(Comparer<ClubRewardVisual>.Create(Compare))];
        visuals.Clear();
        visuals.AddRange(sorted);
    }

    static ClubRewardVisual FromSprite(Sprite? sprite, string name, Kind? kind) => new(sprite?.Texture, sprite?.Uv ?? FullUv, name, kind);

    static ClubRewardVisual Resolve(ClubRewardDisplay row)
    {
        // A null row still takes its place, as a plain REWARD with no label and no picture.
        if (row == null) return new(null, FullUv, null, null, otherLabel: "");
        Kind? kind = PrizeTaxonomy.TryClassify(row.ContentId, out Kind found, out string ownName) ? found : null;
        // A display name equal to the id is no real name, so the classifier's name is preferred
        // and the id is the last resort.
        string name = row.DisplayName != row.ContentId ? row.DisplayName : ownName.OrIfBlank(row.DisplayName);
        // A sticker's registered sprite goes before the row's. With neither, it falls through and
        // is treated like other items.
        if (kind == Kind.Sticker && (ContentRegistry.GetStickerById(row.ContentId)!.Sprite ?? row.Sprite) is { } sticker)
            return new(null, FullUv, name, kind, sticker);
        // A bare texture counts only when the row has no sprite.
        if (row is { Sprite: null, Texture: { } texture }) return new(texture, FullUv, name, kind);
        // The registry is searched for a part's picture only when the row brings none.
        return FromSprite(row.Sprite ?? PictureOf(row.ContentId), name, kind);
    }
}
