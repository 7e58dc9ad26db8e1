using Vantor.UI.Widgets;

namespace Vantor.UI.FrontEnd;

/// <summary>Fits a story picture so that it covers its frame.</summary>
public static class ChapterIconArt
{
    public static Sprite? CurrentChapterIcon => StoryMenuArtwork.Current;

    /// <summary>A raw image crops the picture by itself; an image is made large enough to cover its parent.</summary>
    public static void Apply(Graphic target, Sprite? sprite)
    {
        if (target == null) return;
        target.ShowSprite(sprite);
        if (target is RawImage raw) raw.Cover = true;
        if (sprite == null || target is not Image { Rect.Parent: { } frame } image) return;

        image.PreserveAspect = false;
        Vector2 middle = image.Rect.Pivot = new Vector2(0.5f);
        image.Rect.Set(middle, middle, Vector2.Zero, Vector2.Max(frame.Size, Vector2.One).CoverAspect(sprite.Aspect));
    }
}
