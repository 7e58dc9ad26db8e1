using Vantor.Rendering;

namespace Vantor.UI.Widgets;

/// <summary>
/// Makes a label draw in arcade dress. Glows and outlines reach far past a letter, so its quads are stretched to tile the line and
/// each is told where its right neighbour lies in the atlas: the shader sees both letters, and no pixel is drawn twice.
/// </summary>
public sealed partial class ArcadeTextSdfRenderer(Text target) : IDisposable
{
    const float DesignSize = ArcadeTextRenderer.DesignSize;
    const string LogTag = "[ArcadeText SDF]";

    readonly Text label = target ?? throw new ArgumentNullException(nameof(target));
    readonly HashSet<(Font, string)> warnedFonts = [];

    MaterialLease? lease;
    Material? originalMaterial;
    Font? originalFont;
    ArcadeTextEffect effect;
    bool active, disposed, fitInk;
    float lean, cropMargin;

    /// <summary>Whether a material draws the arcade look.</summary>
    public static bool IsArcade(Material? material) =>
        material.IsAlive() && material.Shader.FullName.StartsWith("Vantor/UI/Arcade Text SDF", StringComparison.Ordinal);

    /// <param name="fitVisualEnvelope">Scales and centres the text so that it just fits the label's rect together with its effects.</param>
    public void Configure(ArcadeTextEffect effect, bool fitVisualEnvelope, float slantDegrees, float legacyResolution)
    {
        var before = (this.effect, fitInk, lean, cropMargin);
        (this.effect, fitInk) = (effect, fitVisualEnvelope);
        lean = MathF.Tan(slantDegrees * Maths.Deg2Rad);
        cropMargin = 360f / Math.Max(24f, legacyResolution);
        Activate();
        RefreshMaterial();
        if (before != (effect, fitInk, lean, cropMargin)) Dirty();
    }

    public void Activate()
    {
        if (active || disposed || !label.IsAlive()) return;
        active = true;

        // A label that was cloned while it wore an arcade material has no claim on that material.
        (originalFont, originalMaterial) = (label.Font, IsArcade(label.Material) ? null : label.Material);
        label.MeshBuilt += OnPreRenderText;
        Canvases.BeforeDraw += BeforeCanvas;
        ArcadeTextPalette.GpuPaletteChanged += Dirty;
        ArcadeTextPalette.PushCurrentToGpu();
        Dirty();
    }

    public void Deactivate()
    {
        if (!active) return;
        active = false;
        label.MeshBuilt -= OnPreRenderText;
        Canvases.BeforeDraw -= BeforeCanvas;
        ArcadeTextPalette.GpuPaletteChanged -= Dirty;
        if (lease != null && label.Material == lease.Material)
            label.Material = label.Font == originalFont ? originalMaterial.OrNull() : null;
        Dirty();
        MaterialLease.Release(lease);
        lease = null;
    }

    public void Dispose()
    {
        Deactivate();
        disposed = true;
    }

    public void Dirty() => label.MarkMeshDirty();

    void BeforeCanvas()
    {
        if (label.IsRunning) RefreshMaterial();
    }

    void RefreshMaterial()
    {
        if (!active || !label.IsAlive() || label.Font is not { } font) return;
        var source = label.Material;
        if (lease != null && source == lease.Material)
        {
            if (lease.Font == font && lease.Effect == effect) return;
            source = lease.Source;
        }
        if (!source.IsAlive() || IsArcade(source) || source.Properties.GetTexture(Font.MainTextureId) != font.Pages[0])
            source = font.Material;
        if (!source.Has(Font.GradientScaleId))
        {
            WarnOnce(font, "A bitmap/non-SDF font keeps its native material.");
            return;
        }
        if (MaterialLease.Acquire(font, source, effect) is not { } acquired) return;

        // Released last, so that a material which only this label uses survives being acquired again.
        (var previous, lease) = (lease, acquired);
        label.Material = lease.Material;
        MaterialLease.Release(previous);
    }

    void WarnOnce(Font font, string text)
    {
        if (warnedFonts.Add((font, text))) Log.Warning($"{LogTag} {text}");
    }
}
