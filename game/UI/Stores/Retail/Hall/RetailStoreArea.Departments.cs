/*
 * Opens a department of the hall, divides its goods into pages and sends the camera there.
 * ShowDepartment looks the shelves up anew, sets the department, its corner and its goods, and
 * counts the pages; ShowPage then stocks the shelves and arms their goods for tapping. Goods
 * without shelves are left to SyncWorldCatalogLayout, which builds them from worldCatalogItems.
 * PageCapacity reads both ActiveDepartment and worldCatalogItems, so these must be set before the
 * pages are counted.
 */
using Vantor.Places;

namespace Vantor.UI.Stores;

// A department's goods stand on its shelves, a page at a time. Without shelves they hang before the camera in a corner of the hall.
public sealed partial class RetailStoreArea
{
    /// <summary>The corner of a department: where its camera stands, and what that looks at.</summary>
    public sealed class DepartmentBinding
    {
        public RetailDepartment department;
        public Node cameraSocket, lookAtSocket;

        public bool HasSockets => cameraSocket.IsAlive() && lookAtSocket.IsAlive();
    }

    [Authored] DepartmentBinding[] departments = [];

    /// <summary>
    /// Null for a shelved department that has no corner of its own, so DepartmentPose must not be
    /// read for one.
    /// </summary>
    DepartmentBinding activeBinding;
    IReadOnlyList<RetailStoreItem> worldCatalogItems = [];
    int selectedItemIndex;

    public RetailDepartment ActiveDepartment { get; private set; }
    public int ActivePage { get; private set; }
    public int PageCount { get; private set; } = 1;

    /// <summary>How many products one page shows.</summary>
    public int PageCapacity
    {
        get
        {
            // Goods without shelves all count as one page. The floor of 1 below keeps the
            // divisions by PageCapacity valid when there is nothing to show.
            int slots = ActiveDepartment == RetailDepartment.Wheels
                ? BrowsableWheelShelves.Sum(shelf => shelf.SlotCount)
                : ShelvesFor(ActiveDepartment) is { Length: > 0 } shelves ? shelves.Sum(shelf => shelf.SlotCount) : worldCatalogItems.Count;
            return Math.Max(slots, 1);
        }
    }

    CameraPose DepartmentPose =>
        CameraPose.LookingAt(activeBinding.lookAtSocket.Position, activeBinding.cameraSocket.Position, defaultFieldOfView);

    int LastItemIndex => Math.Max(worldCatalogItems.Count - 1, 0);

    public bool HasSockets(RetailDepartment department) => BindingOf(department)?.HasSockets == true;

    /// <summary>Steering wheels that have neither shelves nor models to show are only listed on the screen.</summary>
    public bool UsesUiCatalog(RetailDepartment department) =>
        department == RetailDepartment.Steering && !HasStoreShelves(department) && UsesUiCatalog(department, RetailStoreCatalog.For(department));

    public bool UsesWorldCatalog(RetailDepartment department) => !UsesUiCatalog(department);

    public void ShowDepartment(RetailDepartment department, int page, bool immediate)
    {
        EndPartPreview(restoreFocusedItem: false);
        DiscoverShelves();
        bool shelved = department == RetailDepartment.Wheels || HasStoreShelves(department);
        // With neither shelves nor sockets the former department stays active and no event is
        // raised, though a part preview has ended by then.
        if (!shelved && !HasSockets(department)) return;

        ClearProducts();
        (ActiveDepartment, activeBinding) = (department, BindingOf(department)!);
        worldCatalogItems = ItemsOf(department);
        // Rounds up: 25 goods on 10 slots give (25 + 9) / 10 = 3 pages. An empty list still has
        // one.
        PageCount = HasStoreShelves(department) ? Math.Max((worldCatalogItems.Count + PageCapacity - 1) / PageCapacity, 1) : 1;
        ShowPage(page);
        if (shelved) StandBeforeRow(immediate);
        else StartCameraMove(DepartmentPose, immediate);
        DepartmentChanged.Raise(department);
    }

    /// <summary>The pages wrap round.</summary>
    public void ChangePage(int delta)
    {
        if (PageCount < 2) return;
        ShowPage(Maths.Wrap(ActivePage + delta, PageCount));
        DepartmentChanged.Raise(ActiveDepartment);
    }

    public void ShowItem(RetailDepartment department, int itemIndex, bool immediate)
    {
        // ActiveDepartment holds the enum's default before anything is opened, so a match must
        // also have a corner or shelves to count as shown.
        bool shown = department == ActiveDepartment && (activeBinding != null || HasStoreShelves(department));
        if (!shown) ShowDepartment(department, 0, immediate);
        SelectItem(itemIndex);
    }

    bool UsesUiCatalog(RetailDepartment department, IReadOnlyList<RetailStoreItem> items) =>
        department == RetailDepartment.Steering && !HasStoreShelves(department)
        && (!HasSockets(department) || items?.Any(item => item.DisplayTemplate != null) != true);

    DepartmentBinding? BindingOf(RetailDepartment department) => Array.Find(departments, binding => binding?.department == department);

    IReadOnlyList<RetailStoreItem> ItemsOf(RetailDepartment department)
    {
        if (department == RetailDepartment.Wheels) return RetailStoreCatalog.DailyWheelStock;
        var items = RetailStoreCatalog.For(department);
        // The empty list keeps the hall from building models of steering wheels that the screen
        // lists by itself.
        return UsesUiCatalog(department, items) ? [] : items;
    }

    // The camera stays where it is.
    void ShowPage(int page)
    {
        ActivePage = Math.Clamp(page, 0, PageCount - 1);
        // Cleared before SelectItem runs below, which draws the focused product first.
        focusedItemIndex = NoItem;
        // The old goods are disarmed before the shelves are stocked, so that worldProducts starts
        // empty for this page.
        ReleaseShelfProducts();
        int first = ActivePage * PageCapacity;
        if (ActiveDepartment == RetailDepartment.Wheels) StockWheelShelves(worldCatalogItems, RegisterShelfProduct);
        else StockStoreShelves(ActiveDepartment, worldCatalogItems, first, RegisterShelfProduct);
        SelectItem(Math.Min(first, LastItemIndex));
    }
}
