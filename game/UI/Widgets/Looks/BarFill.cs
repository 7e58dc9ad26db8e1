namespace Vantor.UI.Widgets;

/// <summary>Fills a progress bar: a <see cref="LeaningBar"/> by its value, any other graphic by stretching it across its parent.</summary>
public static class BarFill
{
    public static void SetShare(Graphic? fill, float share, bool hideWhenEmpty = false) => SetShare(fill?.Rect, share, hideWhenEmpty);

    /// <summary>A small share is raised until a sliced sprite's ends draw whole.</summary>
    public static void SetShare(UiRect? fill, float share, bool hideWhenEmpty = false)
    {
        if (fill == null) return;
        share = Maths.Clamp01(share);
        if (fill.Node.Get<LeaningBar>() is { } bar)
        {
            // It draws its own track, so it stays in sight when empty.
            bar.Value = share;
            return;
        }

        if (hideWhenEmpty) fill.Node.Active = share > 0f;
        if (share > 0f && fill.Parent is { Width: > 0f } parent && MinWidth(fill) is > 0f and var minimum)
            share = Math.Max(share, Maths.Clamp01(fill.AnchorMin.X + (minimum - fill.SizeOffset.X) / parent.Width));
        fill.AnchorMax = fill.AnchorMax.WithX(share);
    }

    public static float MinWidth(UiRect fill) =>
        fill?.Node.Get<Image>() is { Type: ImageType.Sliced or ImageType.Tiled, Sprite: { } sprite, PixelsPerUnit: > 0f } image
            ? (sprite.Border.X + sprite.Border.Z) / image.PixelsPerUnit
            : 0f;
}
