/*
 * Sorts what a canvas shows into batches that can each be drawn at once. Build cuts the items into
 * pieces, one for each visible mesh section, and gives each a Kind number and its bounds on the
 * screen. The sorted order then goes to Join, which chains neighbours of the same kind, and both
 * buffers are written from those chains. A piece is known by its index in pieces, so pieces and
 * order must be added to in step.
 */
using System.Runtime.InteropServices;

namespace Vantor.Engine.UI;

/// <summary>Joins the meshes of a canvas into few draw calls: one for each run with the same material, texture and clip.</summary>
sealed partial class CanvasBatches
{
    readonly List<Piece> pieces = [];
    readonly List<Batch> batches = [];
    readonly List<Kind> kinds = [];
    readonly DrawOrder order = new();

    public int Count => batches.Count;

    public void Build(ReadOnlySpan<CanvasItem> items)
    {
        pieces.Clear();
        batches.Clear();
        kinds.Clear();
        order.Clear();
        for (int i = 0; i < items.Length; i++)
        {
            // Items without a mesh are in the list only to be touched.
            if (items[i].Mesh is { } mesh) AddSections(items[i], i, mesh);
        }
        Join(order.Sort());
        slim.Write<SlimVertex>(this, items, wide: false);
        wide.Write<UiVertex>(this, items, wide: true);
    }

    void AddSections(in CanvasItem item, int itemIndex, UiMesh mesh)
    {
        var toScreen = item.Graphic.Node.LocalToWorld.Flattened();
        for (int i = 0; i < mesh.Sections.Length; i++)
        {
            ref readonly var section = ref mesh.Sections[i];
            // A clear section is invisible but must still mark the stencil when it is the shape of
            // a clip.
            if (section.IndexCount == 0 || (section.IsClear && !item.Stencil.Writes)) continue;
            var bounds = section.Bounds.Transformed(toScreen);
            if (!bounds.Overlaps(item.Clip)) continue;

            var material = item.Stencil.Writes ? UiMaterials.Stencil : section.Material.OrNull() ?? UiMaterials.For(section.Texture);

            // What its clip does not cut can share a batch with everything outside that clip.
            bool uncut = item.Stencil.Mask == 0 && item.Clip.Contains(bounds.Min) && item.Clip.Contains(bounds.Max);
            var clip = uncut ? new Rect(Vector2.Zero, Screen.Size) : item.Clip;
            int kind = NumberOf(new Kind(material, section.Texture, clip, item.Stencil, mesh.IsWide));
            pieces.Add(new Piece(itemIndex, i, kind, section.VertexCount, section.IndexCount));
            // Passes on only the part that shows, so that what the clip cuts away does not count
            // in the order.
            order.Add(kind, bounds.Intersection(item.Clip));
        }
    }

    int NumberOf(in Kind kind)
    {
        int number = kinds.IndexOf(kind);
        if (number >= 0) return number;
        kinds.Add(kind);
        return kinds.Count - 1;
    }

    /// <summary>
    /// Kinds A, A, B, A make three batches: the second piece is linked to the first, while the last
    /// starts anew because it comes after B.
    /// </summary>
    void Join(ReadOnlySpan<int> sorted)
    {
        for (int i = 0; i < sorted.Length; i++)
        {
            var piece = pieces[sorted[i]];
            if (i == 0 || piece.Kind != pieces[sorted[i - 1]].Kind) batches.Add(new Batch { Kind = kinds[piece.Kind], First = sorted[i] });
            else CollectionsMarshal.AsSpan(pieces)[sorted[i - 1]].Next = sorted[i];

            // Fetched again for each piece, since adding a batch may move the list's storage. The
            // sums later give the sizes of the meshes.
            ref var batch = ref CollectionsMarshal.AsSpan(batches)[^1];
            batch.VertexCount += piece.VertexCount;
            batch.IndexCount += piece.IndexCount;
        }
    }

    /// <summary>
    /// Whatever must be equal within one draw call. Wide belongs here because the two layouts live
    /// in different meshes.
    /// </summary>
    readonly record struct Kind(Material Material, Texture? Texture, Rect Clip, StencilUse Stencil, bool Wide);

    /// <summary>One section of one item's mesh, linked to the next of its batch.</summary>
    record struct Piece(int Item, int Section, int Kind, int VertexCount, int IndexCount, int Next = -1);

    struct Batch
    {
        public Kind Kind;
        public int First, VertexCount, IndexCount, SubMesh;
    }
}
