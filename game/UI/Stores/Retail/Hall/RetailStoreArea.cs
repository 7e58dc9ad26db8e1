using Vantor.Environment;

namespace Vantor.UI.Stores;

/// <summary>
/// The hall behind the parts store's screen: the shelves and their goods, the car on the plinth, and the camera before them. The
/// screen names the department or the item to look at, and hears of it when that has changed.
/// </summary>
public sealed partial class RetailStoreArea : MenuArea
{
    [Authored(Optional = true)] Node storeRoot;

    public event Action<RetailDepartment> DepartmentChanged;

    /// <summary>Raised with the item's place in its department's list, also when the camera leaves it.</summary>
    public event Action<int> ItemTapped;

    protected override void OnActivated()
    {
        ResetFocusInteraction();
        suppressShelfSelectionThroughFrame = -1;
        DiscoverShelves();
        StockAllShelves();
        SpawnDailyCarDisplay();
        // Where the screen begins, so that the picture does not jump once the rim catalogue has faded from before it.
        if (UsesAuthoredShelfCatalog(ActiveDepartment)) StandBeforeRow(immediate: true);
    }

    protected override void OnDeactivated()
    {
        ClearPartPreviewCar();
        ClearDailyCarDisplay();
        ResetFocusInteraction();
        StopCameraMove();
        ClearProducts();
        foreach (var shelf in wheelShelves) shelf.OrNull()?.ClearRuntime();
        foreach (var shelf in storeShelves) shelf.OrNull()?.ClearRuntime();
    }
}
