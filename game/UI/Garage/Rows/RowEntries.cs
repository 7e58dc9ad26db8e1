using Vantor.UI.Stores;

namespace Vantor.UI.Garage;

// What stands behind the garage's cards, besides owned cars and the catalogues' definitions.

public sealed record CategoryEntry(string Key, string English, GarageView Target)
{
    public string Label => LocalizationService.Get(Key, English);
}

public sealed record StoreLinkEntry(StoreIntent Intent)
{
    public static readonly StoreLinkEntry Rims = new(StoreIntent.Rims), Hangers = new(StoreIntent.Hangers);
    public static readonly StoreLinkEntry SteeringWheels = new(StoreIntent.SteeringWheels);
}

public sealed class StockRimEntry
{
    public static readonly StockRimEntry Instance = new();
}

public sealed class StockSpoilerEntry
{
    public static readonly StockSpoilerEntry Instance = new();
}

public sealed class NoSteeringWheelEntry
{
    public static readonly NoSteeringWheelEntry Instance = new();
}

public enum PartPlacement { Free, Fitted, OtherCar }

/// <summary>One owned copy of a rim, a steering wheel or a hanger. Its holder is the other car that wears it.</summary>
public sealed record PartEntry(OwnedItemData Item, string Title, string? Header, PartPlacement Placement, OwnedCarData? Holder)
{
    /// <summary>Pictures are drawn in the order in which they are first asked for, so the cards ask, from the top.</summary>
    public Sprite? Artwork => Item.kind switch
    {
        ItemKind.Rim => RimInventory.PictureOf(Item),
        ItemKind.SteeringWheel => SteeringWheelInventory.DefinitionOf(Item)?.Image,
        _ => HangerInventory.DefinitionOf(Item)?.PreviewImage,
    };
}

public sealed record SoldCarEntry(SoldCarData Sold);

public sealed record GaugeLayoutEntry(GaugeClusterLayout Layout);

public sealed record GaugeThemeEntry(GaugeClusterTheme Theme);

public sealed record StarterOfferEntry(StarterCarOffer Offer);

public sealed record BotDriverEntry(BotDriverDefinition Driver);

public sealed record BotCarEntry(CarDefinition Car);

public sealed record SplashCarEntry(CarDefinition Car);
