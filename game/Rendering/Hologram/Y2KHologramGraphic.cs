/*
 * Lends the graphic on this node a hologram material while the component is enabled, and gives the
 * former one back afterwards. Setters only mark the mesh dirty; the target's MeshDirtied event
 * then leads to Refresh, which installs what FindMaterial picks or calls Restore. Pictures get
 * their material from an entry of a Y2KHologramSource, text from one prepared material that must
 * suit its font. Refresh and its helpers share entry, previousMaterial and installedMaterial, and
 * Restore clears all three.
 */
namespace Vantor.Rendering;

public enum Y2KHologramPalette { Cyan, Shadow, Green, Gold, Tint }

/// <summary>
/// Draws the image, raw image or text on its node as a hologram, by lending it a prepared material and rewriting its mesh. A
/// picture that was not prepared keeps its own look.
/// </summary>
public sealed partial class Y2KHologramGraphic : Component, IMeshEffect
{
    public const string TextShaderName = "Vantor/Y2K Hologram/Text SDF Lite";
    public const string DefaultSourcePath = "Y2KHologram/DefaultSource";

    [Authored(Optional = true)] Y2KHologramSource? preparedSource;
    [Authored(Optional = true)] Material preparedTextMaterial;
    [Authored] float amount = 1f, phase;
    [Authored] Y2KHologramPalette palette;

    /// <summary>
    /// The first is what Restore puts back; the second is the one lent last, by which a material
    /// set from elsewhere is told apart.
    /// </summary>
    Material? previousMaterial, installedMaterial;
    [AllowNull] Y2KHologramSource.Entry entry;
    bool refreshing, warned;

    public Graphic Target => field ??= Node.Get<Graphic>()!;
    public Y2KHologramSource? PreparedSource => preparedSource;
    public Material PreparedTextMaterial => preparedTextMaterial;
    public float Amount { get => amount; set => Change(ref amount, Maths.Clamp01(value)); }
    /// <summary>
    /// Wraps round instead of stopping at the end, so 1.25 is kept as 0.25.
    /// </summary>
    public float Phase { get => phase; set => Change(ref phase, Maths.Repeat(value, 1f)); }
    public Y2KHologramPalette Palette { get => palette; set => Change(ref palette, value); }
    /// <summary>
    /// For pictures this asks the assigned source only; the default one that FindMaterial can fall
    /// back on does not count.
    /// </summary>
    public bool IsPrepared => Target is Text label ? SuitsFontOf(label) : preparedSource?.TryGet(SourceKey, out _) == true;

    Asset? SourceKey => Target is Image image ? image.Sprite : Target?.Texture;

    public static bool Supports(Graphic graphic) => graphic is Image or RawImage or Text;

    public void SetPreparedSource(Y2KHologramSource? source)
    {
        (preparedSource, entry, warned) = (source, null, false);
        Target?.MarkMeshDirty();
    }

    public void SetPreparedTextMaterial(Material material)
    {
        (preparedTextMaterial, warned) = (material, false);
        Target?.MarkMeshDirty();
    }

    protected override void OnEnable()
    {
        Y2KHologramClock.Register(this);
        Target?.MeshDirtied += Refresh;
        // Marked after subscribing, so that the mark reaches Refresh and the material is
        // installed.
        Target?.MarkMeshDirty();
    }

    protected override void OnDisable()
    {
        Y2KHologramClock.Unregister(this);
        // Unsubscribed before Restore, since putting the old material back marks the mesh and
        // Refresh would install the hologram again.
        Target?.MeshDirtied -= Refresh;
        Restore();
    }

    void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        Target?.MarkMeshDirty();
    }

    // Changing the material marks the mesh, which would call this again.
    void Refresh()
    {
        if (refreshing) return;
        refreshing = true;
        try
        {
            if (FindMaterial() is { } candidate) Install(candidate);
            else Restore();
        }
        finally
        {
            refreshing = false;
        }
    }

    Material? FindMaterial()
    {
        if (!IsSupported) return null;
        if (Target is Text label) return SuitsFontOf(label) ? preparedTextMaterial : null;

        // The default source serves only a graphic without a picture. A picture with no assigned
        // source gets null here and so keeps its own look.
        var source = preparedSource ?? (SourceKey == null ? Assets.Load<Y2KHologramSource>(DefaultSourcePath) : null);
        // TryGet writes the field entry even when it returns false.
        return source?.TryGet(SourceKey, out entry) == true ? entry.material : null;
    }

    bool IsSupported => Supports(Target) && Node.Get<ShapeClip>() == null;

    // A material that names no atlas suits every font, since the canvas hands it the label's.
    bool SuitsFontOf(Text label) => preparedTextMaterial?.Shader.FullName == TextShaderName
        && preparedTextMaterial.Properties.GetTexture(Font.MainTextureId) is var atlas
        && (atlas == null || atlas == Texture.White || atlas == label.Texture);

    void Install(Material candidate)
    {
        if (Target.Material == candidate) return;
        // Going from hologram A to B, the target still wears A, which equals installedMaterial, so
        // the material from before A stays remembered. Otherwise Restore would bring back A.
        if (installedMaterial == null || Target.Material != installedMaterial) previousMaterial = Target.Material;
        Target.Material = installedMaterial = candidate;
    }

    void Restore()
    {
        // A material that someone else has set in the meantime is left in place.
        if (installedMaterial != null && Target.Material == installedMaterial) Target.Material = previousMaterial;
        (entry, previousMaterial, installedMaterial) = (null, null, null);
    }

    // Only when it is drawn, since callers set the picture and its source one after the other.
    void WarnOnce()
    {
        if (warned) return;
        warned = true;
        Log.Warning("Y2K Hologram: " + (IsSupported
            ? "This source has not been prepared. For cross-sheet runtime swaps, assign the matching PreparedSource with "
                + "SetPreparedSource(). No runtime blur or readback is performed."
            : "The effect is for an image, a static raw image or SDF text, and for the children of a mask rather than the mask itself."));
    }
}
