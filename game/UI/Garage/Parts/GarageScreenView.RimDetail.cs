namespace Vantor.UI.Garage;

public sealed partial class GarageScreenView
{
    static string OnThisCar => Text(LocKey.UiGarageRimOnThisCar, "ON THIS CAR");
    static string InStorage => Text(LocKey.UiGarageRimInStorage, "IN STORAGE");
    static string Stock => Text(LocKey.UiGarageRimStockTire, "STOCK");

    /// <summary>What the selected car stands on.</summary>
    public Sprite? RimPicture => SelectionState.SelectedWheelForCurrentCar?.PictureIn(
        SelectionState.SelectedRimFinishForCurrentCar, SelectionState.SelectedRimColorForCurrentCar,
        GarageCustomizationStore.GetRimLip(SelectionState.SelectedCar));

    RimDetail DescribeRim(object item)
    {
        if (item is WheelDefinition authored) return DescribeAuthoredRim(authored);
        bool fitted = IsSelected(item);
        if (item is PartEntry { Item: var copy } part)
        {
            string status = fitted ? OnThisCar : part.Holder != null ? OnCar(part.Holder) : InStorage;
            return Detail(
                DescribeRimName(part.Title, part.Artwork), status, fitted, RimInventory.FinishOf(copy), RimInventory.ColorOf(copy),
                TireInventory.SettingsOn(copy));
        }
        WheelDefinition? wheel = StockWheelOfSelectedCar;
        RimDetail stock = Detail(
            DescribeStockRim(wheel), fitted ? OnThisCar : Text(LocKey.UiGarageRimFactory, "FACTORY WHEELS"),
            fitted, wheel?.DefaultRimFinish ?? RimFinishCatalog.Default, wheel?.DefaultRimColor ?? RimColorCatalog.Default,
            TireSettings.Default);
        return stock with { ShowRows = false };
    }

    static RimDetail DescribeAuthoredRim(WheelDefinition wheel) => Detail(
        DescribeRimName(wheel.DisplayName, wheel.PreviewImage), OnThisCar, fitted: true, SelectionState.SelectedRimFinishForCurrentCar,
        SelectionState.SelectedRimColorForCurrentCar, SelectionState.SelectedTiresForCurrentCar);

    static RimDetail Detail(CardVisual rim, string status, bool fitted, PaintPreset finish, PaintColor color, TireSettings tires) => new(
        rim.Artwork, rim.BrandLogo, OneLine(rim.Title), status, fitted, ShowRows: fitted, color.Color, Capitals(finish.DisplayName),
        TirePreviewCatalog.Get(tires.CompoundId), TireInventory.IsStock(tires.Compound) ? Stock : Capitals(tires.Compound.DisplayName));
}
