namespace Vantor.UI.Widgets;

/// <summary>For strips whose content has its pivot at its left edge.</summary>
static class StripScrolling
{
    /// <summary>Scrolls no further than it takes to see a stretch of the content, and leaves some room on the side it came from.</summary>
    public static void RevealSideways(
        this ScrollView scroll, float left, float right, float roomLeft = 0f, float roomRight = 0f, bool glides = true)
    {
        float view = scroll.Viewport.Width, offset = -scroll.Content.Position.X;
        float target = left < offset ? left - roomLeft : right > offset + view ? right + roomRight - view : offset;
        scroll.ScrollBy(Vector2.Right * (offset - Maths.Clamp(target, 0f, Math.Max(0f, scroll.Content.Width - view))), glides);
    }
}
