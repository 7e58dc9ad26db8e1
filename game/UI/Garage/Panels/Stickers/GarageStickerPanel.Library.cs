/*
 * Fills the library with the stickers that suit the present car and hands a picked one on to be
 * placed or swapped in. RefreshLibrary reads Source, rebuilds the filters, sorts what passes
 * Matches and gives each card its state. ReadyLibrary spreads the first making of cards over
 * several frames. On a car that is not the player's own, Owned, IsFavorite and IsNew report
 * nothing, so the cards show neither counts nor prices.
 */
using Vantor.UI.Widgets;
using static Vantor.UI.Widgets.StickerGridCard;

namespace Vantor.UI.Garage;

// All stickers that the player knows or could buy.
public sealed partial class GarageStickerPanel
{
    const string NoneLeft = "NONE LEFT";
    const int CardsAFrame = 3;

    [Authored] VerticalCardGrid libraryGrid;
    [Authored] Node libraryEmpty;

    readonly List<StickerDefinition> libraryItems = [];
    /// <summary>
    /// Null until ReadyLibrary first runs; empty once all the cards have been prepared.
    /// </summary>
    List<StickerDefinition> unready;

    /// <summary>
    /// On the player's own car a sticker is listed if it is free, can be bought for Silver or Gold,
    /// or has been discovered. Other cars get all of them, the crew stickers too.
    /// </summary>
    IEnumerable<StickerDefinition> Source => OwnedCar
        ? ContentRegistry.Stickers.Where(sticker => sticker.IsFree || sticker.IsPurchasable
            || (ClubContentAccess.IsClubItem(sticker.Id) && ClubContentAccess.GoldPrice(sticker.Id) > 0)
            || StickerInventory.HasDiscovered(sticker.Id))
        : ContentRegistry.Stickers.Concat(ContentRegistry.CrewStickers);

    /// <summary>Those that pass the library's filter and search.</summary>
    public IEnumerable<StickerDefinition> VisibleStickers(IEnumerable<StickerDefinition> stickers) =>
        stickers?.Where(sticker => sticker != null && Matches(sticker)) ?? [];

    /// <summary>What a card in the garage's own row says below a sticker's name.</summary>
    public string? CardStatus(StickerDefinition sticker) => sticker switch
    {
        null => null,
        { IsFree: true } => "FREE",
        _ when !OwnedCar => null,
        _ when Owned(sticker) is >= 1 and var count => Copies(count),
        _ => sticker.IsPurchasable ? null : NoneLeft,
    };

    public void RefreshLibrary()
    {
        if (view != View.Library) return;
        StickerDefinition[] source = [.. Source];
        // Must come before Matches is applied, because it may set a vanished filter back to ALL.
        BuildFilters(source);
        libraryItems.Clear();
        libraryItems.AddRange(source.Where(Matches).OrderBy(SortKey).ThenBy(sticker => sticker.DisplayName, StringComparer.OrdinalIgnoreCase));
        libraryEmpty.Active = libraryItems.Count == 0;
        libraryGrid.EnsureCardCount(libraryItems.Count);
        // Zip stops at the shorter sequence, so cards beyond the number of stickers are left as
        // they are.
        foreach (var (sticker, card) in libraryItems.Zip(libraryGrid.Cards))
        {
            FillCard(card, TitleOf(sticker), sticker.Sprite);
            if (card is not StickerGridCard tile) continue;
            var (state, detail) = StateOf(sticker);
            // While a swap goes on, the sticker in hand is marked among its possible replacements.
            tile.SetSticker(state, detail, IsNew(sticker), picked: hand is { Swapping: true } && sticker.Id == Edited?.StickerId);
            tile.SetFavorite(IsFavorite(sticker));
        }
        libraryGrid.Select(VerticalCardGrid.NoSelection, immediate: true);
    }

    // A few a frame before the player asks for them; all at once they would hold up the frame in which the library opens.
    void ReadyLibrary()
    {
        unready ??= [.. Source];
        if (unready.Count == 0) return;
        StickerDefinition[] next = [.. unready.Take(CardsAFrame)];
        unready.RemoveRange(0, next.Length);
        // Reading the sprite is the whole purpose here: it is fetched now, not when the library
        // opens.
        Array.ForEach(next, static sticker => _ = sticker.Sprite);
        // The grid grows by what was just prepared. Ten stickers take four frames, with 3, 3, 3
        // and 1 cards, and the pills are built in the last.
        libraryGrid.EnsureCardCount(libraryGrid.Cards.Count + next.Length);
        if (unready.Count == 0) BuildFilters([.. Source]);
    }

    static string Copies(int count) => $"×{count:N0}";

    /// <summary>
    /// Counts the copies in the drawer over all finishes, while the bill asks for one finish only.
    /// A sticker can thus show as owned and still have to be bought.
    /// </summary>
    int Owned(StickerDefinition sticker) => OwnedCar ? StickerInventory.AvailableCount(sticker.Id) : 0;

    bool IsFavorite(StickerDefinition sticker) => OwnedCar && StickerInventory.IsFavorite(sticker.Id);

    /// <summary>A copy lies in storage that the player has not looked at yet.</summary>
    bool IsNew(StickerDefinition sticker) => OwnedCar && !sticker.IsFree
        && ItemInventory.All.Any(item => StickerInventory.IsCopyOf(item, sticker.Id) && item is { IsFitted: false, storageSeen: false });

    void MarkSeen(StickerDefinition sticker)
    {
        if (OwnedCar)
            ItemInventory.MarkStorageSeen([.. ItemInventory.All.Where(item => StickerInventory.IsCopyOf(item, sticker.Id)).Select(item => item.instanceId)]);
    }

    /// <summary>Favourites, then what is new and what else lies in the drawer, what is free, what can be bought, and what is locked.</summary>
    int SortKey(StickerDefinition sticker) =>
        IsFavorite(sticker) ? -1
        : !sticker.IsFree && Owned(sticker) > 0 ? IsNew(sticker) ? 0 : 1
        : sticker.IsFree ? 2
        : ContentLocks.IsUnlocked(sticker) ? 3 : 4;

    (State State, string? Detail) StateOf(StickerDefinition sticker)
    {
        // The first case that fits decides: copies in the drawer count even if the sticker is
        // locked, a lock hides the price, and a Gold price goes before one in Silver.
        if (sticker.IsFree || !OwnedCar) return (State.Free, null);
        if (Owned(sticker) is > 0 and var count) return (State.Owned, Copies(count));
        if (!ContentLocks.IsUnlocked(sticker)) return (State.Locked, LevelText(ContentLocks.RequiredLevel(sticker)));
        if (ClubContentAccess.GoldPrice(sticker.Id) is > 0 and var gold) return (State.Price, GoldText(gold));
        return sticker.IsPurchasable
            ? (State.Price, CurrencyIcons.Silver(StoryPricing.StickerPrice(sticker, StickerFinishCatalog.Default.Id)))
            : (State.Locked, NoneLeft);
    }

    void OnLibraryPicked(int index)
    {
        // A pick can name no sticker, such as a negative index when the selection is cleared, and
        // is then ignored.
        if (view != View.Library || libraryItems.ElementAtOrDefault(index) is not { } sticker) return;
        MarkSeen(sticker);
        if (hand is { Swapping: true }) SwapTo(sticker);
        else PlaceNew(sticker);
    }
}
