using System.Runtime.InteropServices;

namespace Vantor.Engine.UI;

/// <summary>
/// Joins the meshes of a canvas into few draw calls. A piece moves back into the earliest batch of its kind that it can reach
/// without passing anything it overlaps, so a screen costs about one call for each kind in each layer of its design.
/// </summary>
sealed partial class CanvasBatches
{
    readonly List<Piece> pieces = [];
    readonly List<Batch> batches = [];

    public int Count => batches.Count;

    public void Build(ReadOnlySpan<CanvasItem> items)
    {
        pieces.Clear();
        batches.Clear();
        for (int i = 0; i < items.Length; i++)
        {
            if (items[i].Mesh is { } mesh) AddSections(items[i], i, mesh);
        }
        slim.Write<SlimVertex>(this, items, wide: false);
        wide.Write<UiVertex>(this, items, wide: true);
    }

    void AddSections(in CanvasItem item, int itemIndex, UiMesh mesh)
    {
        var toScreen = item.Graphic.Node.LocalToWorld.Flattened();
        for (int i = 0; i < mesh.Sections.Length; i++)
        {
            ref readonly var section = ref mesh.Sections[i];
            if (section.IndexCount == 0 || (section.IsClear && !item.Stencil.Writes)) continue;
            var bounds = section.Bounds.Transformed(toScreen);
            if (!bounds.Overlaps(item.Clip)) continue;

            var material = item.Stencil.Writes ? UiMaterials.Stencil : section.Material.OrNull() ?? UiMaterials.For(section.Texture);

            // What its clip does not cut can share a batch with everything outside that clip.
            bool uncut = item.Stencil.Mask == 0 && item.Clip.Contains(bounds.Min) && item.Clip.Contains(bounds.Max);
            var clip = uncut ? new Rect(Vector2.Zero, Screen.Size) : item.Clip;
            var kind = new Kind(material, section.Texture, clip, item.Stencil, mesh.IsWide);
            Place(kind, new Piece(itemIndex, i, bounds.Intersection(item.Clip), Next: -1), section);
        }
    }

    void Place(in Kind kind, in Piece piece, in UiSection section)
    {
        int home = -1, below = batches.Count - 1;
        for (; below >= 0; below--)
        {
            ref var passed = ref CollectionsMarshal.AsSpan(batches)[below];
            if (passed.Kind == kind) home = below;
            if (Overlaps(passed, piece.Bounds)) break;
        }

        // A new batch goes as low as it may, so that what covers it can still join the batches above.
        if (home < 0) batches.Insert(home = below + 1, new Batch { Kind = kind, Bounds = piece.Bounds, First = pieces.Count, Last = -1 });

        ref var batch = ref CollectionsMarshal.AsSpan(batches)[home];
        if (batch.Last >= 0) pieces[batch.Last] = pieces[batch.Last] with { Next = pieces.Count };
        batch.Last = pieces.Count;
        batch.Bounds = batch.Bounds.Union(piece.Bounds);
        batch.VertexCount += section.VertexCount;
        batch.IndexCount += section.IndexCount;
        pieces.Add(piece);
    }

    bool Overlaps(in Batch batch, in Rect bounds)
    {
        if (!batch.Bounds.Overlaps(bounds)) return false;
        var all = CollectionsMarshal.AsSpan(pieces);
        for (int i = batch.First; i >= 0; i = all[i].Next)
        {
            if (all[i].Bounds.Overlaps(bounds)) return true;
        }
        return false;
    }

    readonly record struct Kind(Material Material, Texture? Texture, Rect Clip, StencilUse Stencil, bool Wide);

    /// <summary>One section of one item's mesh, linked to the next of its batch.</summary>
    readonly record struct Piece(int Item, int Section, Rect Bounds, int Next);

    struct Batch
    {
        public Kind Kind;
        public Rect Bounds;
        public int First, Last, VertexCount, IndexCount, SubMesh;
    }
}
