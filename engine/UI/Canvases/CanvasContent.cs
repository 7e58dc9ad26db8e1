using System.Runtime.InteropServices;

namespace Vantor.Engine.UI;

/// <summary>The stencil bits that a graphic needs to find, or that the shape of a clip writes.</summary>
readonly record struct StencilUse(byte Mask, byte Value, bool Writes);

/// <summary>All that decides how one mesh appears on the screen: while every item stays equal, nothing needs uploading.</summary>
readonly record struct CanvasItem(
    Graphic Graphic, UiMesh? Mesh, int MeshVersion, int PoseVersion, Color Tint, Rect Clip, StencilUse Stencil, bool Touchable);

/// <summary>What one canvas shows, in order, and whether that has changed since it was last drawn.</summary>
sealed class CanvasContent
{
    readonly List<CanvasItem> items = [];

    CanvasBatches? batches;
    int count;
    bool changed;

    public void Begin() => count = 0;

    public void Add(in CanvasItem item)
    {
        if (count == items.Count) items.Add(default);
        ref var known = ref CollectionsMarshal.AsSpan(items)[count++];
        if (known == item) return;
        known = item;
        changed = true;
    }

    public void End()
    {
        changed |= count < items.Count;
        items.RemoveRange(count, items.Count - count);
    }

    public void Raycast(Vector2 pixel, List<Graphic> hits)
    {
        for (int i = items.Count - 1; i >= 0; i--)
        {
            if (items[i] is not { Touchable: true, Graphic: var graphic } || !items[i].Clip.Contains(pixel)) continue;
            if (Matrix3x2.Invert(graphic.Rect.ToScreen, out var back) && graphic.Catches(Vector2.Transform(pixel, back))) hits.Add(graphic);
        }
    }

    public void FindTouchable(List<(Graphic Graphic, Rect Seen)> found)
    {
        var screen = new Rect(Vector2.Zero, Screen.Size);
        foreach (var item in items)
        {
            if (!item.Touchable) continue;
            Rect seen = item.Graphic.Rect.ScreenRect, clip = item.Clip.Overlaps(screen) ? item.Clip.Intersection(screen) : screen;
            if (seen.Overlaps(clip)) found.Add((item.Graphic, seen.Intersection(clip)));
        }
    }

    /// <summary>The draw calls for what it shows now.</summary>
    public CanvasBatches Batches()
    {
        batches ??= new CanvasBatches();
        if (changed) batches.Build(CollectionsMarshal.AsSpan(items));
        changed = false;
        return batches;
    }

    public void Release() => batches?.Release();
}
