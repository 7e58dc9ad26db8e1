namespace Vantor.UI.Popups;

public partial class PopupContentView
{
    /// <summary>How far beside its letters a link still takes a tap.</summary>
    public const float LinkTapPadding = 28f;

    /// <summary>The id of the link under a pixel, or else of the nearest one within reach.</summary>
    public static string? LinkAt(Text label, Vector2 pixel) =>
        label.LinkAt(pixel) ?? (NearLink(label.Layout, label.Rect.ScreenToLocal(pixel)) is { } link ? label.LinkId(link) : null);

    public virtual void OnClick(PointerEvent pointer)
    {
        if (Request?.LinkClicked == null || messageLabel is not { IsRunning: true }) return;
        if (LinkAt(messageLabel, pointer.Position) is { } id) Request.LinkClicked(id);
    }

    static int? NearLink(TextLayout layout, Vector2 point)
    {
        (int? nearest, float least) = (null, float.MaxValue);
        for (int i = 0; i < layout.Characters.Length; i++)
        {
            if (layout.Characters[i] is not { Link: >= 0, Line: >= 0 } character) continue;
            Rect box = layout.BoxOf(i);
            float distance = Vector2.Distance(box.Center, point);
            if (distance < least && box.Grown(LinkTapPadding).Contains(point)) (nearest, least) = (character.Link, distance);
        }
        return nearest;
    }
}
