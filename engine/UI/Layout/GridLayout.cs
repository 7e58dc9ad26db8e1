/*
 * Sizes and places children in uniform cells. Measure and Arrange refresh Members first, because
 * ColumnsInUse and Extent count them. With neither columns nor rows set, wrapping follows the
 * rect's current width, so heights need final widths.
 */
namespace Vantor.Engine.UI;

/// <summary>Children in equal cells, row by row: in a fixed number of columns, or else of rows, or else as many as fit.</summary>
public sealed class GridLayout : LayoutGroup
{
    [Authored] Vector2 cellSize = new(100f), spacing;
    [Authored] int columns, rows;

    public Vector2 CellSize { get => cellSize; set => Change(ref cellSize, value); }
    public Vector2 Spacing { get => spacing; set => Change(ref spacing, value); }
    public int Columns { get => columns; set => Change(ref columns, value); }
    public int Rows { get => rows; set => Change(ref rows, value); }

    /// <summary>
    /// Fitting n cells takes n - 1 gaps, hence the added spacing: room 320, cells 100 and gaps 10
    /// give 330.01 / 110, so 3.
    /// </summary>
    int ColumnsInUse =>
        columns > 0 ? columns
        : rows > 0 ? Math.Max(1, (Members.Count + rows - 1) / rows)
        : Math.Max(1, (int)((RoomOn(0) + spacing.X + 0.01f) / Math.Max(1f, cellSize.X + spacing.X)));

    public override LayoutWish Measure(int axis)
    {
        FindMembers();
        float size = Extent(axis) + PaddingOn(axis);
        bool mayNarrow = axis == 0 && columns <= 0 && rows <= 0;
        // A grid free to wrap can shrink to one column.
        return new LayoutWish(mayNarrow ? cellSize.X + PaddingOn(0) : size, size, -1f);
    }

    protected internal override void Arrange(int axis)
    {
        FindMembers();
        float start = Lead(axis, RoomOn(axis) - Extent(axis));
        int perRow = ColumnsInUse;
        for (int i = 0; i < Members.Count; i++)
            Place(Members[i], axis, start + (axis == 0 ? i % perRow : i / perRow) * (cellSize + spacing)[axis], cellSize[axis]);
    }

    float Extent(int axis)
    {
        int cells = axis == 0 ? ColumnsInUse : (Members.Count + ColumnsInUse - 1) / ColumnsInUse;
        // Zero rows would otherwise yield minus one spacing.
        return Math.Max(0f, cells * (cellSize + spacing)[axis] - spacing[axis]);
    }
}
