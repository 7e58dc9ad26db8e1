/*
 * Uploads the batches of a canvas and draws them. Each vertex layout has its own Buffer, whose
 * Write gives every batch of that layout a sub-mesh and lets Writer copy the pieces in, already
 * moved to screen pixels and tinted. Draw then goes through the batches in order and takes the
 * mesh that fits each one. It can run for many frames on one upload, as long as the batches and
 * buffers come from the same Build.
 */
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Vantor.Engine.UI;

sealed partial class CanvasBatches
{
    static readonly PropertyBlock block = new();

    readonly Buffer slim = new(SlimVertex.Layout), wide = new(UiVertex.Layout);

    public void Draw()
    {
        int spared = Graphics.SparedLevels;
        foreach (ref var batch in CollectionsMarshal.AsSpan(batches))
        {
            var kind = batch.Kind;
            // Batches outlive the frame in which they were built, so a material or texture may
            // have been destroyed since. Without its material a batch is skipped; without its
            // texture it is still drawn, with the shared block cleared of the texture before.
            if (!kind.Material.IsAlive()) continue;
            if (kind.Texture.IsAlive())
            {
                kind.Texture.UnseenLevels = spared;
                block.Set(Font.MainTextureId, kind.Texture);
            }
            else block.Clear();
            var item = new DrawItem((kind.Wide ? wide : slim).Mesh, kind.Material, Matrix4x4.Identity);
            Graphics.SetScissor(kind.Clip);
            Graphics.DrawNow(item with { SubMesh = batch.SubMesh, Block = block }, StencilOf(kind.Stencil));
        }
        // Lifts the last clip, which would otherwise cut whatever is drawn next.
        Graphics.SetScissor(null);
    }

    public void Release()
    {
        slim.Mesh.DestroyNow();
        wide.Mesh.DestroyNow();
    }

    /// <summary>
    /// Writing touches only the bits in Mask and ignores what is there; reading draws where all the
    /// bits in Mask equal Value. With Mask 3 and Value 1, a pixel needs the first bit set and the
    /// second clear.
    /// </summary>
    static Stencil StencilOf(StencilUse use) =>
        use.Mask == 0 ? default
        : use.Writes ? new Stencil(Compare.Always, use.Value, StencilAction.Replace, IgnoredBits: (byte)~use.Mask)
        : new Stencil(Compare.Equal, use.Value, StencilAction.Keep, IgnoredBits: (byte)~use.Mask);

    /// <summary>The vertices of all batches of one layout, in screen pixels, with a sub-mesh for each batch.</summary>
    sealed class Buffer(VertexLayout layout)
    {
        readonly List<SubMesh> subMeshes = [];

        public Mesh Mesh { get; } = new();

        /// <summary>
        /// The first pass numbers the sub-meshes and sums the sizes, the second fills the mesh.
        /// Both must visit the batches in the same order, or the index ranges point at the wrong
        /// pieces: batches of 6 and 12 indices get the ranges 0 to 5 and 6 to 17.
        /// </summary>
        public void Write<T>(CanvasBatches owner, ReadOnlySpan<CanvasItem> items, bool wide) where T : unmanaged
        {
            var batches = CollectionsMarshal.AsSpan(owner.batches);
            int vertexCount = 0, indexCount = 0;
            subMeshes.Clear();
            foreach (ref var batch in batches)
            {
                if (batch.Kind.Wide != wide) continue;
                batch.SubMesh = subMeshes.Count;
                subMeshes.Add(new SubMesh(indexCount, batch.IndexCount));
                (vertexCount, indexCount) = (vertexCount + batch.VertexCount, indexCount + batch.IndexCount);
            }
            // The mesh then keeps its old content, but no batch refers to it.
            if (indexCount == 0) return;

            Mesh.AllocateVertices(layout, vertexCount);
            Mesh.AllocateIndices(IndexFormat.Bits32, indexCount);
            Mesh.SetSubMeshes(CollectionsMarshal.AsSpan(subMeshes));
            var writer = new Writer<T>(Mesh.EditVertices<T>(0, vertexCount), Mesh.EditIndices<int>(0, indexCount));
            foreach (ref var batch in batches)
            {
                for (int i = batch.First; i >= 0 && batch.Kind.Wide == wide; i = owner.pieces[i].Next)
                    writer.Add(items[owner.pieces[i].Item], owner.pieces[i].Section);
            }
        }
    }

    /// <typeparam name="T">A vertex that begins with the fields of a <see cref="SlimVertex"/>.</typeparam>
    ref struct Writer<T>(Span<T> vertices, Span<int> indices) where T : unmanaged
    {
        readonly Span<T> vertices = vertices;
        readonly Span<int> indices = indices;
        int vertexCount, indexCount;

        public void Add(in CanvasItem item, int sectionIndex)
        {
            var mesh = item.Mesh!;
            var section = mesh.Sections[sectionIndex];
            // Indices come before vertices, while vertexCount is still the place of the section's
            // first vertex. Index 10 in a section that starts at vertex 8 becomes 22 when 20
            // vertices are already written.
            foreach (int index in mesh.Indices.Slice(section.FirstIndex, section.IndexCount))
                indices[indexCount++] = index - section.FirstVertex + vertexCount;

            // Moving the vertices here lets graphics of different nodes share a draw call with an
            // identity matrix. In return, a moved node needs a new Build.
            var toScreen = item.Graphic.Node.LocalToWorld.Flattened();
            Color32 tint = item.Tint;
            bool tinted = tint != Color32.White;
            var source = mesh.Vertices;
            for (int i = section.FirstVertex; i < section.FirstVertex + section.VertexCount; i++)
            {
                ref var target = ref vertices[vertexCount++];
                // Copies the whole wide vertex first; the slim fields at its head are then written
                // again below.
                if (typeof(T) == typeof(UiVertex)) Unsafe.As<T, UiVertex>(ref target) = mesh[i];
                ref var vertex = ref Unsafe.As<T, SlimVertex>(ref target);
                vertex = source[i];
                vertex.Position = new Vector3(Vector2.Transform(vertex.Position.AsVector2(), toScreen), vertex.Position.Z);
                if (tinted) vertex.Color = Multiply(vertex.Color, tint);
            }
        }

        static Color32 Multiply(Color32 a, Color32 b) => new(Scale(a.R, b.R), Scale(a.G, b.G), Scale(a.B, b.B), Scale(a.A, b.A));

        /// <summary>
        /// Adding 127 rounds to the nearest value, and a factor of 255 changes nothing: 200 by 128
        /// gives 25727 / 255 = 100.
        /// </summary>
        static byte Scale(byte value, byte factor) => (byte)((value * factor + 127) / 255);
    }
}
