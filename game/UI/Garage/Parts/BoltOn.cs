namespace Vantor.UI.Garage;

/// <summary>An exhaust or a spoiler, which the garage treats alike.</summary>
public sealed record BoltOn(ItemKind Kind, object Definition, string Id, string Name, int RequiredLevel)
{
    /// <summary>As it would be on the selected car. Only cards ask for it, as with <see cref="PartEntry.Artwork"/>.</summary>
    public Sprite? Art => Definition is ExhaustDefinition exhaust
        ? exhaust.PictureIn(GarageCustomizationStore.GetExhaustFinishOf(exhaust, SelectionState.SelectedCar))
        : (Definition as SpoilerDefinition)?.PictureOn(SelectionState.SelectedCar);

    public string Word => Kind == ItemKind.Spoiler ? "Spoiler" : "Exhaust";
    public int Price => BoltOnInventory.Price(Kind);

    /// <summary>The selected car came with it, and needs no copy of it.</summary>
    public bool IsStock => BoltOnInventory.IsStock(SelectionState.SelectedCar, Kind, Id);

    /// <summary>It can be fitted without paying or robbing another car.</summary>
    public bool IsReady => IsStock || BoltOnInventory.FirstLoose(Kind, Id) != null;

    public static BoltOn Of(ExhaustDefinition part) =>
        new(ItemKind.Exhaust, part, part.Id, part.DisplayName, ContentLocks.RequiredLevel(part));

    public static BoltOn? Of(object definition) => definition switch
    {
        ExhaustDefinition part => Of(part),
        SpoilerDefinition part => new(ItemKind.Spoiler, part, part.Id, part.DisplayName, ContentLocks.RequiredLevel(part)),
        _ => null,
    };

    public bool IsOn(OwnedCarData car) => BoltOnInventory.FittedItem(car, Kind) is { } fitted
        ? fitted.definitionId == Id
        : IsStock && (Kind != ItemKind.Spoiler || SelectionState.SelectedSpoilerForCurrentCar != null);

    public BoltOnInventory.CopyCount CopiesFor(OwnedCarData? car) => BoltOnInventory.Count(Kind, Id, car);

    public OwnedCarData? OtherHolder(OwnedCarData car) =>
        BoltOnInventory.FirstOnOtherCar(Kind, Id, car) is { } copy ? BoltOnInventory.HolderOf(copy) : null;
}
