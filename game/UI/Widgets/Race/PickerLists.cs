namespace Vantor.UI.Widgets;

/// <summary>What the pickers' lists of cards and chips share.</summary>
static class PickerLists
{
    /// <summary>Shows so many widgets of a pool, making those that it lacks, and hides the rest.</summary>
    public static void Fit<T>(this List<T> pool, int count, Template template, Node parent, Action<T> bind) where T : Component
    {
        while (pool.Count < count)
        {
            pool.Add(template.Instantiate<T>(parent));
            bind(pool[^1]);
        }
        for (int i = 0; i < pool.Count; i++) pool[i].Node.Active = i < count;
    }

    public static void ScrollToCell(this ScrollView scroll, GridLayout grid, int index, int count)
    {
        int columns = grid.Columns > 0 ? grid.Columns : 3, lastRow = (count - 1) / columns, row = index / columns;
        scroll.NormalizedPosition = new Vector2(0f, lastRow < 1 ? 1f : 1f - Maths.Clamp01(row / (float)lastRow));
    }
}
