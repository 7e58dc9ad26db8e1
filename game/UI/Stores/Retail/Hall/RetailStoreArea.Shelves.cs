namespace Vantor.UI.Stores;

// All shelves carry goods as long as the hall is open. Those of the department on show can be tapped; the rest is scenery.
public sealed partial class RetailStoreArea
{
    /// <summary>The day's rims fill two shelves.</summary>
    const int ActiveWheelShelfCount = 2;

    static readonly RetailDepartment[] AllDepartments = Enum.GetValues<RetailDepartment>();

    RimShelfController[] wheelShelves = [];
    StoreShelfController[] storeShelves = [];
    StoreShelfBrowseRow[] storeBrowseRows = [];

    public IEnumerable<RimShelfController> BrowsableWheelShelves => wheelShelves.Take(ActiveWheelShelfCount).Where(shelf => shelf.IsAlive());

    public StoreShelfBrowseRow? BrowseRowFor(RetailDepartment department) =>
        Array.Find(storeBrowseRows, row => row.IsAlive() && row.Department == department);

    public StoreShelfController[] ShelvesFor(RetailDepartment department) => BrowseRowFor(department) is { } row
        ? row.ValidShelves
        : Array.FindAll(storeShelves, shelf => shelf.IsAlive() && shelf.Department == department);

    /// <summary>A row that is badly laid out hides its department's shelves.</summary>
    public bool HasStoreShelves(RetailDepartment department) =>
        BrowseRowFor(department)?.IsReady != false && ShelvesFor(department).Length > 0;

    public bool UsesAuthoredShelfCatalog(RetailDepartment department) =>
        department == RetailDepartment.Wheels ? BrowsableWheelShelves.Any() : HasStoreShelves(department);

    void DiscoverShelves()
    {
        // Rims line the west wall, so the first shelf is the one on the shopper's left.
        wheelShelves = [.. Node.FindAllInChildren<RimShelfController>().OrderBy(shelf => shelf.Node.Position.Z)];
        storeBrowseRows = [.. Node.FindAllInChildren<StoreShelfBrowseRow>()];
        storeShelves =
        [
            .. Node.FindAllInChildren<StoreShelfController>().Where(shelf => !shelf.IsSection)
                .OrderBy(shelf => shelf.Node.Position.Y).ThenBy(shelf => shelf.Node.Position.X).ThenBy(shelf => shelf.Node.Position.Z),
        ];
    }

    void StockAllShelves()
    {
        StockWheelShelves(RetailStoreCatalog.DailyWheelStock, RegisterShelfScenery);
        foreach (var department in AllDepartments.Where(HasStoreShelves))
            StockStoreShelves(department, RetailStoreCatalog.For(department), startIndex: 0, RegisterShelfScenery);
    }

    void StockWheelShelves(IReadOnlyList<RetailStoreItem> items, Action<Node, int> placed)
    {
        for (int i = 0; i < wheelShelves.Length; i++)
        {
            if (i < ActiveWheelShelfCount) wheelShelves[i].PopulateDailyStock(items, RimShopService.CurrentStock, i, placed);
            else wheelShelves[i].ClearRuntime();
        }
    }

    void StockStoreShelves(RetailDepartment department, IReadOnlyList<RetailStoreItem> items, int startIndex, Action<Node, int> placed)
    {
        foreach (var shelf in ShelvesFor(department))
        {
            shelf.PopulateCatalogPage(items, startIndex, placed, RegisterShelfDecoration);
            startIndex += shelf.SlotCount;
        }
    }
}
