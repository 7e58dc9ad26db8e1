namespace Vantor.UI.Widgets;

/// <summary>Fills a frame with key art, cropped to cover it.</summary>
public static class KeyArtBackdrop
{
    /// <param name="focusY">The height in the art that stays in the middle where it can: 0 its bottom, 1 its top.</param>
    /// <param name="focusX">The same from side to side: 0 its left edge, 1 its right one.</param>
    public static void Show(RawImage target, Sprite? art, float focusY = 0.5f, float focusX = 0.5f)
    {
        if (target == null || art == null)
        {
            target?.Enabled = false;
            return;
        }

        float excess = art.Aspect / (target.Rect.Width / Math.Max(target.Rect.Height, 1f));
        var size = excess > 1f ? new Vector2(1f / excess, 1f) : new Vector2(1f, excess);
        target.ShowSprite(art, new Rect(new Vector2(Start(focusX, size.X), Start(focusY, size.Y)), size));

        static float Start(float focus, float length) => Maths.Clamp(focus - length / 2f, 0f, 1f - length);
    }
}
