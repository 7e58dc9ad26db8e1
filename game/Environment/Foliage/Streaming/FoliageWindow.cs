/*
 * Writes the trees of each resident sector into the buffer of their draw group, leaving out
 * silhouettes. The base class calls Measure, which sums the needs by group, takes the ranges and
 * then calls Fill for each group with vertices. Needs and Fill must skip the same trees and choose
 * the same variant and group, or the writes would not match the range taken.
 */
namespace Vantor.Environment;

/// <summary>Streams the meshes of near trees: one buffer a draw group, trunks in its region A and canopies in B.</summary>
public sealed class FoliageWindow(Node parent, FoliageBuild build, TreeField.Variant[] variants, FoliageCapacity? capacity)
    : BufferedWindow(MakeBuffers(parent, build.style, capacity), build.style.RealRange)
{
    static readonly BufferSize Unmeasured = new(4096, 2048, 8192);

    readonly TreeWindow.SetStyle[] styles = build.style.SetStyles();

    protected override int SectorCount => build.sectors.Length;

    public static float ReachOf(FoliageStyle style) => style.RealRange.W;

    /// <summary>What some trees need in each draw group.</summary>
    public static void Needs(TreeField.Placement[] trees, TreeField.Variant[] variants, TreeWindow.SetStyle[] styles, BufferSize[] into)
    {
        Array.Clear(into);
        foreach (var tree in trees)
        {
            if (tree.silhouette) continue;
            var model = variants[Math.Min(tree.variant, variants.Length - 1)];
            // Trunk and canopy share one vertex range, while their indices are counted apart for
            // the two regions.
            into[StyleOf(model, styles).group] +=
                new BufferSize(model.trunk.positions.Length + model.canopy.positions.Length, model.trunk.indices.Length,
                    model.canopy.indices.Length);
        }
    }

    protected override int Count(int sector) => build.Count(sector);

    protected override Bounds BoundsOf(int sector) => build.bounds[sector];

    protected override void Measure(int sector, BufferSize[] into) => Needs(build.sectors[sector], variants, styles, into);

    protected override void Fill(int sector, int bufferIndex, WindowBuffer buffer, in WindowBuffer.Range range)
    {
        var vertices = buffer.WriteVertices<TreeWindow.Vertex>(range);
        // One array serves both regions in turn, so it must be as long as the larger.
        int[] indices = buffer.Indices(Math.Max(range.aCount, range.bCount));
        for (int region = 0; region < 2; region++)
        {
            int first = 0, written = 0;
            foreach (var tree in build.sectors[sector])
            {
                var model = variants[Math.Min(tree.variant, variants.Length - 1)];
                var style = StyleOf(model, styles);
                if (tree.silhouette || style.group != bufferIndex) continue;
                // This writes trunk and canopy vertices together, so the second pass repeats only
                // the walk over the offsets.
                if (region == 0) TreeWindow.WriteTree(vertices, first, tree, model, style);

                // A tree's canopy vertices follow its trunk's. With vStart 1000 and trees of 40
                // trunk and 100 canopy vertices, the first canopy starts at 1040, the second trunk
                // at 1140 and its canopy at 1180.
                var (part, partStart) = region == 0 ? (model.trunk, first) : (model.canopy, first + model.trunk.positions.Length);
                foreach (int index in part.indices) indices[written++] = range.vStart + partStart + index;
                first += model.trunk.positions.Length + model.canopy.positions.Length;
            }
            buffer.WriteIndices(region, range);
        }
    }

    static TreeWindow.SetStyle StyleOf(TreeField.Variant model, TreeWindow.SetStyle[] styles) =>
        styles[Math.Min(model.materialSet, styles.Length - 1)];

    static IEnumerable<WindowBuffer> MakeBuffers(Node parent, FoliageStyle style, FoliageCapacity? capacity)
    {
        // Without one measured size for each bark the buffers start at Unmeasured and may grow.
        bool fits = capacity?.FitsTrees(style.bark.Length) == true;
        // The barks set the number of groups; each needs a leaf material at the same index.
        return style.bark.Select((bark, group) => new WindowBuffer(parent, "Trees " + group, TreeWindow.Layout, [bark, style.leaves[group]],
            fits ? capacity!.trees[group] : Unmeasured, fits ? capacity!.treeSectorIndices : 0)
        { Measured = fits });
    }
}
