/*
 * Fills one buffer a material with the merged meshes of the plants in each resident sector. The
 * base class decides which sectors load; for each it calls Measure, takes a range in every buffer,
 * then calls Fill for the ranges that hold vertices. Needs and Fill must pick the same part and
 * set for a plant, because the first sizes what the second writes. The windows merge plants in one
 * static scratch buffer, so one fill must end before the next begins.
 */
namespace Vantor.Environment;

/// <summary>
/// Streams ground cover, one buffer a material. The near window draws every plant, the far one those that tell from afar.
/// </summary>
public sealed class CoverWindow : BufferedWindow
{
    /// <summary>
    /// Position 12, normal 12, colour 4 and uv 8 bytes make 36; it must change together with Vertex
    /// and Layout.
    /// </summary>
    public const int VertexBytes = 36;

    public readonly record struct Vertex(Vector3 Position, Vector3 Normal, Color32 Colour, Vector2 Uv);

    public static readonly VertexLayout Layout = new(
        new(VertexChannel.Position, VertexFormat.Float, 3), new(VertexChannel.Normal, VertexFormat.Float, 3),
        new(VertexChannel.Color, VertexFormat.UNorm8, 4), new(VertexChannel.Uv0, VertexFormat.Float, 2));

    /// <summary>
    /// The starting size when no measured one fits; the base class asks for growth when a sector
    /// finds no room.
    /// </summary>
    static readonly BufferSize Unmeasured = new(2048, 4096);
    static readonly ScatterMeshBuilder.Buffers Buffers = new();

    readonly FoliageBuild build;
    readonly GroundPlantField.Variant[] variants;
    readonly bool far;

    /// <summary>
    /// The base constructor runs before the fields are set, so buffers and range come from static
    /// methods that read only the arguments.
    /// </summary>
    public CoverWindow(Node parent, FoliageBuild build, GroundPlantField.Variant[] variants, bool far, FoliageCapacity? capacity)
        : base(MakeBuffers(parent, build.style, far, capacity), RangeOf(build.style, far))
    {
        (this.build, this.variants, this.far) = (build, variants, far);
        if (capacity != null) Buffers.Reserve(capacity.coverSectorVertices, capacity.coverSectorIndices);
    }

    protected override int SectorCount => build.cover.Length;

    public static float ReachOf(FoliageStyle style, bool far) => RangeOf(style, far).W;

    /// <summary>
    /// In the far tier a variant without farTier shows its farPart; where that is null, the plant
    /// is left out.
    /// </summary>
    public static GroundPlantField.Part? PartOf(GroundPlantField.Variant model, bool far) =>
        !far || model.farTier ? model.part : model.farPart;

    /// <summary>What some plants need in each cover set.</summary>
    public static void Needs(GroundPlantField.Placement[] plants, GroundPlantField.Variant[] variants, bool far, BufferSize[] into)
    {
        // BufferedWindow passes the same array for sector after sector, so the old sums must go
        // first.
        Array.Clear(into);
        foreach (var plant in plants)
        {
            var model = VariantOf(plant, variants);
            if (PartOf(model, far) is { HasGeometry: true } part)
                into[SetOf(model, into.Length)] += new BufferSize(part.positions.Length, part.indices.Length);
        }
    }

    protected override int Count(int sector) => build.CoverCount(sector);

    protected override Bounds BoundsOf(int sector) => build.coverBounds[sector];

    protected override void Measure(int sector, BufferSize[] into) => Needs(build.cover[sector], variants, far, into);

    protected override void Fill(int sector, int bufferIndex, WindowBuffer buffer, in WindowBuffer.Range range)
    {
        Buffers.Clear();
        foreach (var plant in build.cover[sector])
        {
            var model = VariantOf(plant, variants);
            if (SetOf(model, WindowBuffers.Count) == bufferIndex && PartOf(model, far) is { } part)
                GroundPlantMeshBuilder.Append(Buffers, part, plant.position, plant.Rotation, plant.scale, plant.tintSeed, plant.shade);
        }

        var vertices = buffer.WriteVertices<Vertex>(range);
        for (int i = 0; i < vertices.Length; i++)
            vertices[i] = new Vertex(Buffers.positions[i], Buffers.normals[i], Buffers.colors[i], Buffers.uvs[i]);
        int[] indices = buffer.Indices(range.aCount);
        // Merged indices count from 0 but the sector's vertices begin at vStart: with vStart 300,
        // index 2 becomes 302.
        for (int i = 0; i < range.aCount; i++) indices[i] = range.vStart + Buffers.indices[i];
        buffer.WriteIndices(0, range);
    }

    static GroundPlantField.Variant VariantOf(in GroundPlantField.Placement plant, GroundPlantField.Variant[] variants) =>
        variants[Math.Min(plant.variant, variants.Length - 1)];

    /// <summary>
    /// Sets beyond the last one share it: with 3 buffers, materialSet 5 lands in set 2.
    /// </summary>
    static int SetOf(GroundPlantField.Variant model, int setCount) => Math.Min(model.materialSet, setCount - 1);

    static Vector4 RangeOf(FoliageStyle style, bool far) => far ? style.CoverFarRange : style.CoverNearRange;

    static IEnumerable<WindowBuffer> MakeBuffers(Node parent, FoliageStyle style, bool far, FoliageCapacity? capacity)
    {
        var (name, materials, sizes) = far
            ? ("Cover Far ", style.coverFar, capacity?.coverFar)
            : ("Cover ", style.coverNear, capacity?.coverNear);
        // Measured sizes are used only when there is one for each material, which also keeps sizes
        // and capacity from being null below.
        bool fits = capacity?.FitsCover(far, materials.Length) == true;
        return materials.Select((material, set) =>
            new WindowBuffer(parent, name + set, Layout, [material], fits ? sizes![set] : Unmeasured,
                fits ? capacity!.coverSectorIndices : 0)
            { Measured = fits });
    }
}
