/*
 * Holds a tyre's four descriptions and turns them into one mesh that views share. The setters for
 * the tyre go through TryConfigure, which checks all four values before it stores them and calls
 * RebuildNow. That compares them with what was last applied, runs the builder, uploads its arrays
 * and raises Changed. Views read SharedMesh and SharedMaterial again on that event, so an old mesh
 * is destroyed only after it has been raised.
 */
namespace Vantor.Car.Look;

/// <summary>Owns one tyre's mesh, builds it again only when the tyre has changed, and tells the views that show it.</summary>
public sealed class TireMeshSource : Component
{
    const float BoundsPadding = 0.002f;

    [Authored] TireSpec spec = TireSpec.Default;
    [Authored] TireShape shape = TireShape.Default;
    [Authored] TireAppearance appearance = TireAppearance.Default;
    [Authored] TireQuality quality = TireQuality.Balanced;
    [Authored] bool dynamicBuffers = true;
    [Authored] Material? sharedMaterial;

    readonly TireMeshBuilder builder = new();
    (TireSpec, TireShape, TireAppearance, TireQuality)? applied;

    /// <summary>After every build and change of material, and when the source is destroyed.</summary>
    public event Action<TireMeshSource> Changed;

    public Mesh SharedMesh { get; private set; }
    public Material? SharedMaterial => sharedMaterial;
    public TireSpec Spec => spec;
    public TireShape Shape => shape;
    public TireAppearance Appearance => appearance;
    public TireQuality Quality => quality;
    public TireDimensions Dimensions => builder.Dimensions;
    public int VertexCount => builder.VertexCount;
    public int TriangleCount => builder.TriangleCount;
    public int BuildCount { get; private set; }
    public string? LastError { get; private set; }

    /// <summary>Nothing is stored unless all four are valid.</summary>
    public bool TryConfigure(
        TireSpec nextSpec, TireShape nextShape, TireAppearance nextAppearance, TireQuality nextQuality, [NotNullWhen(false)] out string? error)
    {
        // A refusal here is reported only to the caller; LastError speaks of the stored values and
        // is set by RebuildNow.
        error = FirstFault(nextSpec, nextShape, nextAppearance, nextQuality);
        if (error != null) return false;
        spec = nextSpec;
        shape = nextShape;
        appearance = nextAppearance;
        quality = nextQuality;
        RebuildNow();
        return true;
    }

    /// <summary>
    /// The stored values are checked along with the new one, so this and the two setters below also
    /// throw if an authored value among the others is invalid.
    /// </summary>
    public void Configure(TireSpec nextSpec) => Require(nextSpec, shape, appearance, quality);

    public void SetAppearance(TireAppearance value) => Require(spec, shape, value, quality);

    public void SetQuality(TireQuality value) => Require(spec, shape, appearance, value);

    public void SetMaterial(Material? material)
    {
        if (material == sharedMaterial) return;
        sharedMaterial = material;
        Changed.Raise(this);
    }

    /// <summary>False for a tyre that stays as it is. A mesh cannot change its buffers, so a new one takes its place.</summary>
    public void SetDynamicBuffers(bool value)
    {
        dynamicBuffers = value;
        RebuildNow();
    }

    public void ApplyPreset(TirePreset preset)
    {
        ArgumentNullException.ThrowIfNull(preset);
        // This throws before the material is touched, so a bad preset changes nothing. A good one
        // can raise Changed twice, once for the mesh and once for the material.
        Require(preset.Spec, preset.Shape, preset.Appearance, preset.Quality);
        if (preset.Material != null) SetMaterial(preset.Material);
    }

    public void RebuildNow()
    {
        LastError = FirstFault(spec, shape, appearance, quality);
        // Without a mesh the left side is null, which equals neither true nor false, so the first
        // build and a changed buffer kind both lead to a new mesh.
        bool hasBuffers = SharedMesh?.IsDynamic == dynamicBuffers;
        // With invalid values the last good mesh stays on show, and only LastError tells of it.
        if (LastError != null || hasBuffers && applied == (spec, shape, appearance, quality)) return;

        builder.Build(spec, shape, appearance, quality);
        Mesh? last = hasBuffers ? null : SharedMesh;
        if (!hasBuffers) SharedMesh = new Mesh { Name = "Vantor Tire (Runtime)", IsDynamic = dynamicBuffers };
        Upload(SharedMesh!);
        applied = (spec, shape, appearance, quality);
        BuildCount++;
        Changed.Raise(this);
        last?.Destroy();
    }

    protected override void OnEnable() => RebuildNow();

    protected override void OnDestroy()
    {
        Mesh last = SharedMesh;
        // Cleared before the event, so that views let go of the mesh before it is destroyed.
        SharedMesh = null!;
        Changed.Raise(this);
        last?.Destroy();
    }

    void Upload(Mesh mesh)
    {
        mesh.SetVertices<TireVertex>(TireVertex.Layout, builder.Vertices);
        // A new mesh has no indices yet, even when the builder's topology is the same as in its
        // last build.
        if (builder.TopologyChanged || mesh.IndexCount == 0)
        {
            mesh.SetIndices(builder.Indices);
            mesh.SetSubMeshes(new SubMesh(0, builder.Indices.Length));
        }
        // X is the axle and takes the width; the other two axes both take the diameter.
        var size = new Vector3(Dimensions.OuterDiameterMeters).WithX(Dimensions.MaximumWidthMeters);
        mesh.Bounds = new Bounds(Vector3.Zero, size + new Vector3(BoundsPadding));
    }

    void Require(TireSpec nextSpec, TireShape nextShape, TireAppearance nextAppearance, TireQuality nextQuality)
    {
        if (!TryConfigure(nextSpec, nextShape, nextAppearance, nextQuality, out string? error)) throw new ArgumentException(error);
    }

    static string? FirstFault(TireSpec spec, TireShape shape, TireAppearance appearance, TireQuality quality) =>
        !spec.TryValidate(out string? error) || !shape.TryValidate(out error) || !appearance.TryValidate(out error) ? error
        : Enum.IsDefined(quality) ? null
        : "Unknown tire quality.";
}
