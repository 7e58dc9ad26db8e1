/*
 * Carries what a garage card shows of one item, from the code that describes it to the code that
 * fills the card. A nullable member left null means there is nothing of that sort to show.
 * RimSpecs holds the tyre and finish block, which Of reads from an owned rim and Stock from a
 * wheel's factory defaults.
 */
using Vantor.Car.Preview;

namespace Vantor.UI.Garage;

/// <summary>All that a card shows of its item.</summary>
public readonly record struct CardVisual(string Title, Sprite? Artwork = null, string? Header = null)
{
    public Sprite? BrandLogo { get; init; }
    public bool Dimmed { get; init; }
    public long? Price { get; init; }
    /// <summary>
    /// Matters only together with Price, which is then shown as a workshop points quote.
    /// </summary>
    public bool TakesWorkshopPoints { get; init; }
    public int? RequiredLevel { get; init; }
    public RimSpecs? Specs { get; init; }

    // The first of these three that is given is photographed.
    public CarPreviewRequest? PreviewRequest { get; init; }
    public OwnedCarData PreviewOwned { get; init; }
    public CarDefinition? PreviewCar { get; init; }
}

/// <summary>The tyres and the finish of a set of rims.</summary>
public readonly record struct RimSpecs(string TireName, Sprite? TirePreview, string FinishName, Color Color)
{
    static string StockTires => LocalizationService.Get(LocKey.UiGarageCardSpecsStockTires, "STOCK TIRES");

    public static RimSpecs Of(OwnedItemData rim)
    {
        TireCompound compound = TireInventory.CompoundOn(rim);
        return new RimSpecs(
            TireInventory.HasCustomTires(rim) ? compound.DisplayName : StockTires, TirePreviewCatalog.Get(compound.Id),
            RimInventory.FinishOf(rim).DisplayName.ToUpperInvariant(), RimInventory.ColorOf(rim).Color);
    }

    /// <summary>
    /// A null wheel falls back to the catalogue's default finish and color.
    /// </summary>
    public static RimSpecs Stock(WheelDefinition? wheel) => new(
        StockTires, TirePreviewCatalog.Get(TireSettings.Default.CompoundId),
        (wheel?.DefaultRimFinish ?? RimFinishCatalog.Default).DisplayName.ToUpperInvariant(),
        (wheel?.DefaultRimColor ?? RimColorCatalog.Default).Color);
}
