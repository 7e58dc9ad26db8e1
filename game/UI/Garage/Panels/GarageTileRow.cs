namespace Vantor.UI.Garage;

/// <summary>The lowest row of a menu. While it leads nowhere new, its tiles are mere names, and the car gets the room.</summary>
public sealed class GarageTileRow : Component
{
    const float LowHeight = 126f;

    [Authored] UiRect above;

    float? fullHeight;

    public bool IsLow { get; private set; }

    public void SetLow(bool low)
    {
        UiRect row = Node.Rect();
        fullHeight ??= row.Height;
        IsLow = low;
        row.Height = low ? LowHeight : fullHeight.Value;
        above.Position = new Vector2(0f, row.Height - fullHeight.Value);
        foreach (GarageMenuTile tile in Node.FindAllInChildren<GarageMenuTile>())
        {
            tile.Node.Rect().Height = row.Height;
            tile.SetLow(low);
        }
    }
}
