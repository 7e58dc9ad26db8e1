namespace Vantor.UI.Widgets;

/// <summary>Fills a frame with key art, cropped to cover it.</summary>
public static class KeyArtBackdrop
{
    /// <param name="focusY">The height in the art that stays in the middle where it can: 0 its bottom, 1 its top.</param>
    /// <param name="focusX">The same from side to side: 0 its left edge, 1 its right one.</param>
    public static void Show(RawImage target, Sprite? art, float focusY = 0.5f, float focusX = 0.5f)
    {
        if (target == null) return;
        (target.Cover, target.Focus) = (true, new Vector2(focusX, focusY));
        target.ShowSprite(art);
    }
}
