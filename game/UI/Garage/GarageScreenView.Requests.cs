/*
 * Takes the player straight to a page that was asked for before the garage opened. A start
 * argument goes through OpenDirectView, the map's wish through OpenRequestedPerformance, and a
 * stored part or coupon through OpenStorageRequest. Each clears its request before it acts, so it
 * is followed once. The direct view skips the gates, while the other two go through Push and can
 * be refused.
 */
using Vantor.UI.Framework;

namespace Vantor.UI.Garage;

// Going straight to the page that the map or the storage has asked for.
public sealed partial class GarageScreenView : IOpensDirectly
{
    GarageView? directView;

    /// <summary>"--view NAME" opens on that view, whatever its gate says.</summary>
    public void PrepareDirectOpen(Arguments arguments) =>
        directView = Enum.TryParse(arguments.Get("view", ""), ignoreCase: true, out GarageView view) ? view : null;

    static void ClearStorageRequest()
    {
        PendingStoragePart = null;
        PendingStorageCoupon = null;
        PendingStorageCarId = null;
        PendingStorageCopyId = null;
    }

    static GarageView ViewFor(CouponCategory coupon) => coupon switch
    {
        CouponCategory.Performance => GarageView.Performance,
        CouponCategory.Rim => GarageView.Wheels,
        CouponCategory.Tire => GarageView.Tires,
        CouponCategory.Paint => GarageView.Paint,
        CouponCategory.Sticker => GarageView.Stickers,
        CouponCategory.BodyPart => GarageView.Spoiler,
        CouponCategory.SteeringWheel => GarageView.SteeringWheel,
        CouponCategory.Hanger => GarageView.FrontHangers,
        CouponCategory.Underglow => GarageView.Underglow,
        _ => GarageView.GaugeCategories,
    };

    /// <summary>
    /// Kinds without an arm lead to Suspension, which suits the SuspensionKit that
    /// OpenStorageRequest assumes when no part is named.
    /// </summary>
    static GarageView ViewFor(ItemKind kind) => kind switch
    {
        ItemKind.Rim => GarageView.Wheels,
        ItemKind.SteeringWheel => GarageView.SteeringWheel,
        ItemKind.Hanger => GarageView.FrontHangers,
        ItemKind.Spoiler => GarageView.Spoiler,
        ItemKind.Exhaust => GarageView.Exhaust,
        ItemKind.Sticker => GarageView.Stickers,
        ItemKind.GaugeFace => GarageView.GaugeCategories,
        _ => GarageView.Suspension,
    };

    void OpenDirectView()
    {
        if (directView is not { } view) return;
        directView = null;
        // The starter choice needs its mode switched on and the history reset, which a push alone
        // wouldn't do. The quiet push doesn't refresh, so the view shows with the next
        // RefreshView.
        if (view == GarageView.StarterCarPick) EnterStarterSelection();
        else if (view != Current) PushViewQuiet(view);
    }

    void OpenRequestedPerformance()
    {
        // Cleared even when the request is then dropped, for want of an active car or during the
        // starter choice, so it can't come up later.
        PendingPerformance = false;
        if (starterSelectionMode || CarInventory.ActiveCar == null) return;
        Focus(CarInventory.ActiveCar);
        Stage.SpawnPreviewCar(0);
        Push(GarageView.Performance);
    }

    void OpenStorageRequest()
    {
        // A coupon decides the view if there is one. The kind is still needed at the end, to judge
        // whether the copy may be fitted.
        ItemKind kind = PendingStoragePart ?? ItemKind.SuspensionKit;
        GarageView view = PendingStorageCoupon is { } coupon ? ViewFor(coupon) : ViewFor(kind);
        OwnedCarData? car = CarInventory.GetByInstanceId(PendingStorageCarId);
        OwnedItemData? copy = ItemInventory.Get(PendingStorageCopyId);
        // All four values have been read by now, and clearing them ahead of the early returns
        // keeps a refused request from being repeated.
        ClearStorageRequest();
        if (starterSelectionMode) return;
        // Without a named car the one already in focus stays.
        if (car != null)
        {
            Focus(car);
            Stage.SpawnPreviewCar(0);
        }
        if (InventoryOwnedCar == null) return;
        PushUnlessHeld(view);
        // A steering wheel or hanger goes straight onto the named car, provided the copy is free
        // and of the kind asked for. A rim just gets its page opened.
        if (IsEditing(car) && kind is ItemKind.SteeringWheel or ItemKind.Hanger && copy is { IsFitted: false } && copy.kind == kind)
            FitPart(new PartEntry(copy, "", "", PartPlacement.Free, null), deliberate: true);
    }
}
