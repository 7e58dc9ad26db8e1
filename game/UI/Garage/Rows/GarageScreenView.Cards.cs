/*
 * Puts the items of the current garage view onto selection cards, in a row or in one of three
 * grids. FillCards makes enough cards, pairs them with items by index and sends the pairs, store
 * links aside, through FillCard with the CardVisual from Describe. FillCard sets what the card
 * kinds share, then a step for the concrete card type runs last and may overwrite title, artwork
 * or lock. RefreshPartCards repeats only that last step for the part grid, so states can change
 * without new preview handles.
 */
using Vantor.Car.Preview;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

public sealed partial class GarageScreenView
{
    [Authored(Optional = true)] HorizontalCarousel garageRow;
    [Authored(Optional = true)] VerticalCardGrid garageGrid, rimGrid, partGrid;
    [Authored(Optional = true)] Template carCard, storeLinkCard, rimShopCard;
    [Authored(Optional = true)] Sprite noSteeringCardArt, noSpoilerCardArt;

    /// <summary>
    /// Handles of the previews that the present cards use; FillCards fills the list anew and
    /// releases the former ones.
    /// </summary>
    readonly List<CarPreviewHandle> previewHandles = [];

    /// <summary>
    /// The rim and part grids are optional, so a view whose own grid is missing uses garageGrid.
    /// </summary>
    VerticalCardGrid ActiveGrid => (IsRimGridView(Current) ? rimGrid : IsPartGridView(Current) ? partGrid : null) ?? garageGrid;

    IReadOnlyList<SelectionCard> FillCards(bool isGrid)
    {
        // Let go only after the new ones are held: the cars that stay keep their pictures, however many there are.
        List<CarPreviewHandle> before = [.. previewHandles];
        previewHandles.Clear();
        // Only a store link in first place gets a lead card of another template: storeLinkCard in
        // garageGrid, rimShopCard in the other grids.
        Template? lead = items is not [StoreLinkEntry, ..] ? null : ActiveGrid == garageGrid ? storeLinkCard : rimShopCard;
        if (isGrid) ActiveGrid?.EnsureCardCount(items.Count, lead);
        else garageRow?.EnsureCardCount(items.Count, Current == GarageView.CarList ? carCard : null);
        var cards = (isGrid ? ActiveGrid?.Cards : garageRow?.Cards) ?? [];
        int detail = RuntimeCarPreviewService.DetailForMany(items.Count);
        foreach (var (item, card) in items.Zip(cards))
        {
            if (item is not StoreLinkEntry) FillCard(card, item, Describe(item), detail);
        }
        CarPreviewCards.ReleaseAll(before);
        return cards;
    }

    void FillCard(SelectionCard card, object item, in CardVisual visual, int photoDetail)
    {
        // A car card binds an owned car directly, so it uses Header and Title from the visual only
        // for other items.
        if (card is not GarageCarSelectionCard car) card.SetDetails(visual.Header, visual.Title);
        else if (item is OwnedCarData owned) car.Bind(owned);
        else car.ShowStandardContent(visual.Header, visual.Title);
        card.SetBrandLogo(visual.BrandLogo);
        // A points quote needs both the flag and a price. Otherwise a null price is passed on as
        // null, and only the affordability check counts it as 0.
        if (visual is { TakesWorkshopPoints: true, Price: { } silver }) card.SetPartPrice(new WorkshopPoints.PartQuote((int)silver));
        else card.SetPrice(visual.Price, StoryEconomy.CanAfford((int)(visual.Price ?? 0)));
        card.SetArtwork(visual.Artwork, asStickerBag: item is StickerDefinition);
        // A level still to be reached takes precedence over Dimmed; once it is unlocked, Dimmed
        // alone decides the lock.
        if (visual.RequiredLevel is { } level && !ContentLocks.IsUnlocked(level)) card.SetRequiredLevel(level);
        else card.SetLocked(visual.Dimmed);

        if (visual.PreviewRequest is { } request) CarPreviewCards.Bind(card, request.WithDetail(photoDetail), previewHandles);
        else if (visual.PreviewOwned != null) CarPreviewCards.BindOwnedCar(card, visual.PreviewOwned, previewHandles, photoDetail);
        else CarPreviewCards.BindLocalSetup(card, visual.PreviewCar, previewHandles, photoDetail);

        switch (card)
        {
            case GarageGridSelectionCard grid when visual.Specs is { } specs:
                grid.SetRimSpecs(specs.TireName, specs.TirePreview, specs.FinishName, specs.Color);
                break;
            case GarageGridSelectionCard grid: grid.HideRimSpecs(); break;
            case GarageRowCard row: BindRowCard(row, item); break;
            case RimGridCard rim: BindRimCard(rim, item, visual); break;
            case PartGridCard part: BindPartCard(part, item); break;
        }
    }

    static void BindRowCard(GarageRowCard card, object item)
    {
        card.SetAction(item switch
        {
            PerfUpgradeEntry or PerfSlotEntry { ChoosesPath: false } => Text("ui.garage.card.install", "INSTALL"),
            CategoryEntry or PerfConvertEntry => Text("ui.garage.card.open", "OPEN"),
            _ => Text("ui.garage.card.choose", "CHOOSE"),
        });
        card.SetShowsCar(item is StarterOfferEntry or BotCarEntry or SplashCarEntry);
        if (item is PerfSlotEntry slot) card.ShowSlot(slot.Slot, slot.Level);
        else card.HideSlot();
    }

    void BindRimCard(RimGridCard card, object item, in CardVisual visual)
    {
        // IsSelected applies to both entry types, since the pattern's or binds before the &&.
        bool fitted = item is PartEntry or StockRimEntry && IsSelected(item), hasLogo = visual.BrandLogo != null;
        string? status = fitted ? Text(LocKey.UiGarageTireOnCar, "ON CAR") : null;
        if (item is not PartEntry { Item: { kind: ItemKind.Rim } rim } part)
        {
            card.SetDetails(null, OneLine(visual.Title));
            card.SetRim(status ?? (item is StockRimEntry ? Stock : null), fitted, null, null, hasLogo);
            return;
        }
        // The tag names the car that wears it, so the title need not.
        card.SetDetails(null, DescribeRimName(part.Title, null).Title);
        // One differing id, finish or color, is enough for a swatch; a rim without a definition
        // gets none.
        bool repainted = RimInventory.DefinitionOf(rim) is { } wheel
            && (RimInventory.FinishOf(rim).Id != wheel.DefaultRimFinish.Id || RimInventory.ColorOf(rim).Id != wheel.DefaultRimColor.Id);
        card.SetRim(
            part.Placement == PartPlacement.OtherCar ? OnCar(part.Holder) : status ?? NumberOfSet(part), fitted, repainted ? visual.Specs?.Color : null,
            TireInventory.HasCustomTires(rim) ? visual.Specs?.TirePreview : null, hasLogo);
    }

    /// <summary>Tells equal rims apart, so that nobody takes two sets for one that is listed twice.</summary>
    string? NumberOfSet(PartEntry part)
    {
        // Copies that are fitted or on another car count too: of two equal titles with the first
        // one fitted, the second reads SET 2 OF 2.
        List<PartEntry> sets = items.OfType<PartEntry>().Where(other => other.Title == part.Title).ToList();
        return sets.Count < 2 ? null : LocalizationService.Format(
            "ui.garage.copies.set", "SET {number} OF {count}", new { number = sets.IndexOf(part) + 1, count = sets.Count });
    }

    void BindPartCard(PartGridCard card, object item)
    {
        // Clears the lock that FillCard may have just set; on this card the part state is shown
        // instead.
        card.SetLocked(false, immediate: true);
        card.SetAccent(item is GaugeLayoutEntry ? gaugePage.CardArt : null, Color.White);
        card.SetNone(item is NoSteeringWheelEntry or StockSpoilerEntry);
        // The cases below adjust this pair for SetPart at the end; those that return leave the
        // state to another method.
        var (onCar, otherwise) = (IsSelected(item), PartGridCard.State.Owned);
        switch (item)
        {
            case GaugeThemeEntry entry:
                gaugePage.BindGaugeThemeCard(card, entry.Theme);
                return;
            case ExhaustDefinition or SpoilerDefinition:
                BoltOn part = BoltOn.Of(item)!;
                card.SetDetails(null, Capitals(part.Name));
                SetBoltOnState(card, part);
                return;
            case NoSteeringWheelEntry:
                card.SetArtwork(noSteeringCardArt);
                otherwise = PartGridCard.State.None;
                break;
            case StockSpoilerEntry:
                // The card reads Stock when no factory spoiler is known for the car and NONE when
                // there is one. While a bolt-on is previewed, the card is not marked as on the
                // car.
                card.SetDetails(null, SelectedCar?.StockSpoiler == null ? Stock : Text(LocKey.UiGarageCardNone, "NONE"));
                card.SetArtwork(noSpoilerCardArt);
                (onCar, otherwise) = (onCar && previewedBoltOn == null, PartGridCard.State.None);
                break;
            case PartEntry copy: card.SetDetails(null, Capitals(OneLine(copy.Title))); break;
            // A hanger card never gets the on-car state here, even when IsSelected finds it
            // chosen.
            case HangerDefinition: (onCar, otherwise) = (false, PartGridCard.State.None); break;
        }
        card.SetPart(onCar ? PartGridCard.State.OnCar : otherwise, null, picked: false, copies: 0);
    }

    public void RefreshPartCards()
    {
        if (partGrid != null && IsPartGridView(Current))
        {
            foreach (var (item, card) in items.Zip(partGrid.Cards))
            {
                if (card is PartGridCard part) BindPartCard(part, item);
            }
        }
        SyncPartDock();
    }
}
