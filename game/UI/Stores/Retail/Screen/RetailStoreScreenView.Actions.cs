/*
 * Runs the two buttons beside BUY and the try-on of a part on the player's car. RefreshActions
 * dresses the buttons for the details panel, and RefreshPreviewActions redresses them while a part
 * is being tried on. The same two buttons change meaning with storeView and the item's department,
 * so the click handlers test both before they act. A try-on starts in ShowPartPreview, which asks
 * the area for the preview and leaves the panel to ShowPanel at the cut.
 */
using Vantor.Audio;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Stores;

// Beside BUY: a rim is saved as a favourite, and what shows on a car from outside is tried on. A hanger goes to either end.
public sealed partial class RetailStoreScreenView
{
    static readonly Color Blue = Color.FromRgb(0x59C8FF);

    [Authored] Node actionRow;
    [Authored] Button leftActionButton, rightActionButton;
    [Authored] KitPlate leftActionPlate, rightActionPlate;
    [Authored] Image leftActionIcon, rightActionIcon;
    [Authored] Text leftActionLabel, rightActionLabel;
    [Authored] Sprite saveIcon, tryOnIcon, frontIcon, rearIcon;

    /// <summary>
    /// ShowPartPreview puts this back to Front at each start, and SetMount changes it.
    /// RefreshPreviewActions reads it to decide which of the two plates is lit.
    /// </summary>
    HangerMountPosition previewHangerMount;

    static string TryOnLabel => LocalizationService.Get(LocKey.UiStoreActionTryOn, "TRY ON");

    /// <summary>
    /// CanBuy comes before the department test because it is false for null, which keeps
    /// item.Department from being read on nothing.
    /// </summary>
    static bool CanTryOn(RetailStoreItem? item) =>
        ContextCar != null && CanBuy(item) && item.Department is RetailDepartment.Wheels or RetailDepartment.Hangers;

    static void Paint(KitPlate plate, bool selected) => plate.Paint(selected ? Cyan : Blue, selected ? 0.8f : 0f, selected ? 0.12f : 0f);

    void RefreshActions(RetailStoreItem item)
    {
        actionRow.Active = true;
        SetShown(buyButton, CanBuy(item));
        WriteBuy(item);
        ShowSaveAction(item);
        ShowRightAction(CanTryOn(item), tryOnIcon, TryOnLabel);
        Paint(rightActionPlate, selected: false);
    }

    /// <summary>
    /// For departments other than rims the button is hidden, though its icon and label are still
    /// written. RefreshPreviewActions may show it again for a hanger and then writes its own.
    /// </summary>
    void ShowSaveAction(RetailStoreItem item)
    {
        leftActionButton.Node.Active = item.Department == RetailDepartment.Wheels;
        leftActionIcon.ShowSprite(saveIcon);
        SetText(leftActionLabel, RimShopService.IsFavorite(item.Id)
            ? LocalizationService.Get(LocKey.UiStoreActionSaved, "SAVED")
            : LocalizationService.Get(LocKey.UiStoreActionSave, "SAVE"));
        Paint(leftActionPlate, selected: false);
    }

    void ShowRightAction(bool shown, Sprite icon, string label)
    {
        rightActionButton.Node.Active = shown;
        rightActionIcon.ShowSprite(icon);
        SetText(rightActionLabel, label);
    }

    void ShowPartPreview()
    {
        if (FocusedItem is not { } item) return;
        // The button may have been drawn before the stock or the car changed, so the test is
        // repeated here. On failure the panel is redrawn and no preview begins.
        if (!CanTryOn(item))
        {
            Refresh();
            return;
        }
        previewHangerMount = HangerMountPosition.Front;
        // A missing area gives null, which is not true, so it ends in the same message as a
        // refused preview. The view's state is still untouched at this point.
        if (area?.BeginPartPreview(item, ContextCar, previewHangerMount) != true)
        {
            ShowStatus(LocalizationService.Get(LocKey.UiStoreStatusPreviewFailed, "THIS PART COULD NOT BE PREVIEWED ON YOUR CAR"));
            return;
        }
        // The state must change before AtCut is given ShowPanel, because ShowPanel takes any other
        // state to mean that the preview has been left.
        storeView = StoreView.PartPreview;
        FreezeWorldCatalog(true);
        area.AtCut(ShowPanel);
        MenuNavigator.RefreshBackState();
    }

    /// <summary>
    /// Called back at the camera's cut. If the player has gone back by then, it redraws the
    /// ordinary screen instead of putting the preview's panel over it.
    /// </summary>
    void ShowPanel()
    {
        if (storeView != StoreView.PartPreview)
        {
            Refresh();
            return;
        }
        RetailStoreItem item = FocusedItem;
        previousButton.Node.Active = nextButton.Node.Active = false;    // nobody would see them slide out
        SetShown(boughtStamp, false);
        ShowOnlyFocusPanel(TryOnLabel);
        ShowFacts(SplitName(item).Model, item.Department == RetailDepartment.Hangers
            ? LocalizationService.Get(LocKey.UiStoreItemChooseFrontRear, "CHOOSE FRONT OR REAR")
            : CarInventory.DefinitionOf(ContextCar)?.DisplayName ?? LocalizationService.Get(LocKey.UiStoreItemYourCar, "YOUR CAR"), "");
        RefreshPreviewActions(item);
    }

    void RefreshPreviewActions(RetailStoreItem item)
    {
        // This writes the ordinary buttons first, and the lines below overwrite what differs. A
        // rim thus keeps its SAVE button and loses only TRY ON.
        RefreshActions(item);
        bool hanger = item.Department == RetailDepartment.Hangers;
        ShowRightAction(hanger, rearIcon, LocalizationService.Get(LocKey.UiStoreActionRear, "REAR"));
        // A hanger with a silver price, unlocked and not yet owned, gets an empty status. With one
        // copy owned, or a gold price, FocusStatus is shown, as it is for a rim.
        bool tells = !hanger || OwnedCount(item) > 0 || IsLevelLocked(item) || item.GoldPrice > 0;
        ShowStatus(tells ? FocusStatus(item) : "");
        if (!hanger) return;
        leftActionButton.Node.Active = true;
        leftActionIcon.ShowSprite(frontIcon);
        SetText(leftActionLabel, LocalizationService.Get(LocKey.UiStoreActionFront, "FRONT"));
        Paint(leftActionPlate, previewHangerMount == HangerMountPosition.Front);
        Paint(rightActionPlate, previewHangerMount == HangerMountPosition.Rear);
    }

    void OnLeftAction()
    {
        if (storeView == StoreView.PartPreview && FocusedItem?.Department == RetailDepartment.Hangers) SetMount(HangerMountPosition.Front);
        else ToggleFavorite();
    }

    /// <summary>
    /// Outside the preview this starts one. Inside it, a hanger moves to the rear and a rim does
    /// nothing.
    /// </summary>
    void OnRightAction()
    {
        if (storeView != StoreView.PartPreview) ShowPartPreview();
        else if (FocusedItem?.Department == RetailDepartment.Hangers) SetMount(HangerMountPosition.Rear);
    }

    void SetMount(HangerMountPosition mount)
    {
        // Stored before the refresh, which lights the plate of the chosen end from this field.
        previewHangerMount = mount;
        area?.SetPreviewHangerMount(mount);
        RefreshPreviewActions(FocusedItem);
    }

    void ToggleFavorite()
    {
        if (FocusedItem is not { Department: RetailDepartment.Wheels } rim) return;
        RimShopService.ToggleFavorite(rim.Id);
        UIAudio.Play(UICue.Favourite);
        RefreshFocusedItem();
    }

    /// <summary>
    /// Redraws after a change to the item without leaving a running preview, where Refresh would
    /// bring back the ordinary panel.
    /// </summary>
    void RefreshFocusedItem()
    {
        if (storeView == StoreView.PartPreview) RefreshPreviewActions(FocusedItem);
        else Refresh();
    }
}
