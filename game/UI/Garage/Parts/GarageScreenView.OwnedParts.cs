using Vantor.Audio;
using Vantor.UI.Popups;

namespace Vantor.UI.Garage;

// Rims, steering wheels and hangers are owned copy by copy: loose, on this car, or on another.
public sealed partial class GarageScreenView
{
    static string? TitleOf(OwnedItemData? copy) => copy?.kind switch
    {
        ItemKind.Rim => RimInventory.DefinitionOf(copy)?.DisplayName,
        ItemKind.SteeringWheel => SteeringWheelInventory.DefinitionOf(copy)?.DisplayName,
        ItemKind.Hanger => HangerInventory.DefinitionOf(copy)?.DisplayName,
        _ => null,
    };

    // Through the inventory of the kind, which first makes items of what cars wear without one: it would be lost when something else is fitted.
    static List<OwnedItemData> CopiesOf(ItemKind kind) => kind switch
    {
        ItemKind.Rim => RimInventory.Owned,
        ItemKind.SteeringWheel => SteeringWheelInventory.Owned,
        _ => HangerInventory.Owned,
    };

    static int CompareParts(PartEntry a, PartEntry b) =>
        string.Compare(a.Title, b.Title, StringComparison.OrdinalIgnoreCase) is not 0 and var order
            ? order
            : string.CompareOrdinal(a.Item.instanceId, b.Item.instanceId);

    ILookup<PartPlacement, PartEntry> OwnedPartsOf(ItemKind kind)
    {
        var parts = new List<PartEntry>();
        foreach (OwnedItemData copy in CopiesOf(kind))
        {
            if (TitleOf(copy) is not { } title) continue;
            OwnedCarData? holder = CarInventory.GetByInstanceId(copy.fittedCarInstanceId);
            if (holder == null) parts.Add(new(copy, title, null, PartPlacement.Free, null));
            else if (IsEditing(holder))
                parts.Add(new(copy, title, kind == ItemKind.Hanger ? null : Text(LocKey.UiGarageCardFitted, "FITTED"), PartPlacement.Fitted, null));
            else parts.Add(new(copy, title, OnCar(holder), PartPlacement.OtherCar, holder));
        }
        parts.Sort(CompareParts);
        return parts.ToLookup(part => part.Placement);
    }

    IEnumerable<object> BuildSteeringWheelItems()
    {
        if (InventoryOwnedCar == null) return [NoSteeringWheelEntry.Instance, .. ContentRegistry.SteeringWheels];
        var parts = OwnedPartsOf(ItemKind.SteeringWheel);
        object[] rows = [NoSteeringWheelEntry.Instance, .. Enum.GetValues<PartPlacement>().SelectMany(placement => parts[placement])];
        return rows.Length > 1 ? WithStoreLink(StoreLinkEntry.SteeringWheels, rows) : rows;    // a lone card has the way to the shop beside it
    }

    IEnumerable<object> BuildHangerItems(HangerMountPosition mount)
    {
        if (InventoryOwnedCar == null) return WithStoreLink(StoreLinkEntry.Hangers, ContentRegistry.Hangers);
        var parts = OwnedPartsOf(ItemKind.Hanger);
        var here = parts[PartPlacement.Fitted].Where(part => HangerInventory.MountOf(part.Item) == mount);
        return WithStoreLink(StoreLinkEntry.Hangers, here.Concat(parts[PartPlacement.Free]));
    }

    IEnumerable<object> WithStoreLink(StoreLinkEntry link, IEnumerable<object> rows) => storeLinkCard == null ? rows : rows.Prepend(link);

    static bool FitOwnedPart(OwnedItemData item, OwnedCarData car) =>
        item.kind == ItemKind.Rim ? RimInventory.Fit(item, car) : SteeringWheelInventory.Fit(item, car);

    static bool SwapOwnedPart(OwnedItemData item, OwnedCarData car) =>
        item.kind == ItemKind.Rim ? RimInventory.Swap(item, car) : SteeringWheelInventory.Swap(item, car);

    void FitPart(PartEntry part, bool deliberate)
    {
        if (InventoryOwnedCar is not { } car || part?.Item is not { } copy) return;
        if (copy.kind == ItemKind.Hanger) FitHanger(part, car);
        else if (part.Placement == PartPlacement.OtherCar && deliberate) AskToSwapPart(part, car);
        else if (part.Placement == PartPlacement.Free && FitOwnedPart(copy, car))
        {
            if (deliberate) UIAudio.Play(UICue.Equip);
            ApplyFittedPart(rebuild: UsesGridPicker(Current));
        }
    }

    void FitHanger(PartEntry part, OwnedCarData car)
    {
        HangerMountPosition mount = HangerMountFor(Current);
        if (part.Placement == PartPlacement.Free)
        {
            if (!HangerInventory.Fit(part.Item, car, mount)) return;
            UIAudio.Play(UICue.Equip);
            Stage.ApplySelectedCustomizationToPreview();
        }
        ShowHangerPlacement(mount);
    }

    void ApplyFittedPart(bool rebuild)
    {
        Stage.ApplySelectedCustomizationToPreview();
        if (!rebuild) return;
        RefreshView(immediateCamera: false);
        // What is on the car stands first, so another card may now lie under the finger.
        Pointers.EndDoubleClick();
    }

    void RemoveFittedPart()
    {
        if (InventoryOwnedCar is not { } car) return;
        bool removed = IsRimGridView(Current)
            ? RimInventory.RemoveFrom(car)
            : Current == GarageView.SteeringWheel && SteeringWheelInventory.RemoveFrom(car);
        if (removed) ApplyFittedPart(rebuild: true);
    }

    void AskToSwapPart(PartEntry part, OwnedCarData car)
    {
        GarageView askedIn = Current;
        ShowSwapQuestion(part, car, Stage.ApplySelectedCustomizationToPreview, _ =>
        {
            if (IsStaying && Current == askedIn) RefreshView(immediateCamera: false);
        });
    }

    bool ShowSwapQuestion(PartEntry part, OwnedCarData car, Action swapped, Action<PopupCloseReason> closed)
    {
        if (PopupService.Instance is not { } popups || part.Holder == null) return false;
        popups.Show(new PopupRequest(
            Text(LocKey.UiGaragePopupSwapTitle, "Swap Parts"),
            SwapMessage(Capitals(part.Title), part.Holder, car, FittedPartName(part.Item, car)),
            [
                new(Text(LocKey.UiGaragePopupSwap, "SWAP"), Swap, style: PopupButtonStyle.Act),
                new(Text(LocKey.UiGaragePopupCancel, "CANCEL"), style: PopupButtonStyle.Cancel),
            ], closed: closed));
        return true;

        void Swap(PopupActionContext context)
        {
            if (SwapOwnedPart(part.Item, car)) swapped();
        }
    }

    string SwapMessage(string incoming, OwnedCarData holder, OwnedCarData car, string outgoing) => LocalizationService.Format(
        LocKey.UiGaragePopupSwapBody, "{incoming} is on {holder}.\n\nFit it to {car} and put {outgoing} on {holder}?",
        new { incoming, holder = HolderName(holder), car = CarName(car), outgoing });

    static string FittedPartName(OwnedItemData item, OwnedCarData car)
    {
        if (TitleOf(ItemInventory.FittedTo(car.instanceId, item.kind)) is { } fitted) return Capitals(fitted);
        return item.kind == ItemKind.Rim
            ? Text(LocKey.UiGaragePopupStockWheels, "ITS STOCK WHEELS")
            : Text(LocKey.UiGaragePopupNothing, "NOTHING");
    }
}
