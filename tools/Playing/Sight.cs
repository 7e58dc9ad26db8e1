/*
 * Walks the node trees below the running root canvases and lists the graphics that show, each with
 * its clip and final opacity. All starts the walk at each root, and Visit recurses, handing clip
 * and opacity down by value so that siblings don't affect each other. Frontmost then cuts that
 * list where a cover or the top popup begins.
 */
using System.Text.RegularExpressions;
using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.Tools;

/// <summary>A graphic that is drawn, and the part of the screen that it is confined to.</summary>
public readonly record struct Seen(Graphic Graphic, Rect Clip, float Alpha);

/// <summary>What the canvases show at this moment.</summary>
public static class Sight
{
    const float FaintestAlpha = 0.05f;

    /// <summary>From back to front.</summary>
    public static List<Seen> All()
    {
        Canvases.UpdateNow();
        var seen = new List<Seen>();
        foreach (Canvas canvas in Canvases.Running.Where(canvas => canvas.Parent == null).OrderBy(canvas => canvas.SortingOrder))
            Visit(canvas.Node, new Rect(Vector2.Zero, Screen.Size), 1f, seen);
        return seen;
    }

    /// <summary>Without what lies below the top popup or a full cover.</summary>
    public static List<Seen> Frontmost()
    {
        List<Seen> seen = All();
        Node popup = PopupService.Instance?.Top?.Node;
        int cover = seen.FindLastIndex(item => item.Alpha > 0.99f
            && item.Graphic is Image { Sprite: null, Material: null } or Plate { Top.A: 1f, Bottom.A: 1f }
            && item.Graphic.Rect.ScreenRect.Grown(1f).Intersection(item.Clip) == new Rect(Vector2.Zero, Screen.Size));
        // A search that finds nothing gives -1, so with neither cover nor popup the whole list
        // stays. Otherwise the later of the two wins.
        return seen[Math.Max(0, Math.Max(cover, seen.FindIndex(item => item.Graphic.Node.IsWithin(popup))))..];
    }

    /// <summary>
    /// No-break spaces become plain ones, so that a search typed with ordinary spaces still
    /// matches.
    /// </summary>
    public static string WordsOf(Text text) => (text.RichText ? Regex.Replace(text.Value, "<[^>]*>", "") : text.Value).Replace('\u00A0', ' ').Trim();

    static void Visit(Node node, Rect clip, float alpha, List<Seen> seen)
    {
        if (!node.Active || node.Get<Canvas>() is { Enabled: false }) return;
        // A group at 0.5 inside another at 0.5 leaves 0.25, or 0.5 if it ignores its parents.
        if (node.Get<OpacityGroup>() is { Enabled: true } group) alpha = group.Alpha * (group.IgnoreParents ? 1f : alpha);
        if (node.Get<Graphic>() is { Enabled: true } graphic and not TouchArea)
        {
            float opacity = alpha * graphic.Alpha * graphic.Color.A;
            if (opacity > FaintestAlpha && graphic.Rect.ScreenRect.Grown(1f).Overlaps(clip)) seen.Add(new Seen(graphic, clip, opacity));
        }
        // Narrowed only after the node's own graphic was added, so the clip binds the children
        // alone.
        if (node.Get<RectClip>() is { Enabled: true }) clip = clip.Intersection(node.Rect().ScreenRect);
        foreach (Node child in node.Children) Visit(child, clip, alpha, seen);
    }
}
