namespace Vantor.UI.Stores;

/// <summary>Shelves side by side that a shopper walks along. Unless they are all of one department and in one line, nobody can.</summary>
public sealed class StoreShelfBrowseRow : Component
{
    const float StraightWithin = 0.08f;    // metres

    [Authored] RetailDepartment department = RetailDepartment.Steering;
    [Authored] List<StoreShelfController> shelves = [];

    /// <summary>The camera stands on the other side of the row.</summary>
    [Authored] bool reverseBrowseSide;

    public RetailDepartment Department => department;
    public bool ReverseBrowseSide => reverseBrowseSide;
    public StoreShelfController[] ValidShelves => [.. shelves.Where(shelf => shelf.IsAlive() && !shelf.IsSection).Distinct()];
    public bool AllShelvesMatchDepartment =>
        ValidShelves is { Length: > 0 } valid && Array.TrueForAll(valid, shelf => shelf.Department == department);
    public bool IsReady => department != RetailDepartment.Wheels && AllShelvesMatchDepartment && ShelvesAreInOneLine(StraightWithin);

    public bool ShelvesAreInOneLine(float tolerance)
    {
        Vector3[] places = Array.ConvertAll(ValidShelves, shelf => shelf.Node.Position);
        return Array.TrueForAll(places, place => (place - places[0] - (place - places[0]).Project(Node.Right)).Length() <= tolerance);
    }
}
