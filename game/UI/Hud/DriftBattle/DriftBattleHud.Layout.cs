/*
 * Finds how far the tug bar must drop to clear the elements in keepClearOf, and lowers the watch
 * label equally. A resize only clears placed; PlaceBar does the measuring, from heights remembered
 * at its first call.
 */
namespace Vantor.UI.Hud;

// The tug bar moves down below whatever else stands in its place at the top, and the watch label with it.
public sealed partial class DriftBattleHud : IResizeHandler
{
    [Authored] UiRect[] keepClearOf = [];
    [Authored] float clearGap = 16f;

    float? barHeight, watchHeight;
    bool placed;

    void IResizeHandler.OnResized() => placed = false;

    void PlaceBar()
    {
        UiRect bar = tugBar.Node.Rect(), watch = watchRoot.Rect();
        (barHeight, watchHeight, placed) = (barHeight ?? bar.Position.Y, watchHeight ?? watch.Position.Y, true);
        // The bar returns to its first height before measuring, or an earlier drop would count
        // again.
        bar.Position = bar.Position.WithY(barHeight.Value);

        Rect place = bar.Local;
        float top = place.YMax, drop = 0f;
        for (int i = 0; i < bar.Node.ChildCount; i++)
            if (bar.Node.Child(i).Get<UiRect>() is { } part) top = MathF.Max(top, part.BoundsIn(bar).YMax);
        foreach (UiRect other in keepClearOf)
        {
            // With top at 40 and an overlapping element reaching down to 20, the drop is 20 plus
            // the gap of 16.
            Rect taken = other.BoundsIn(bar);
            if (taken.XMin < place.XMax && taken.XMax > place.XMin && taken.YMax > top) drop = MathF.Max(drop, top - taken.YMin + clearGap);
        }
        bar.Position = bar.Position.WithY(barHeight.Value - drop);
        watch.Position = watch.Position.WithY(watchHeight.Value - drop);
    }
}
