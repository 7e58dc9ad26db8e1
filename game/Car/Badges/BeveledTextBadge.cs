/*
 * Gives a badge's letters their chrome when the component is enabled. All badges without an
 * override share one material and one ramp texture, which EnsureChromeMaterial builds on first use
 * and refills when the lettering palette's revision has changed. The colour of a single badge goes
 * into its renderer's property block, so the shared material stays the same for the others.
 */
using Vantor.Rendering;

namespace Vantor.Car.Badges;

/// <summary>Raised chrome letters on a car. Their shape is built with the car; the chrome follows the game's own lettering.</summary>
public sealed class BeveledTextBadge : Component
{
    const int RampSize = 64;
    const string ShaderName = "Vantor/Vehicle/BadgeLite";

    static readonly ShaderId RampTex = "_RampTex", Tint = "_Tint", SpecColor = "_SpecColor2", SpecPower = "_SpecPower";
    static readonly ShaderId SpecStrength = "_SpecStrength", RimColor = "_RimColor", RimStrength = "_RimStrength";

    // One for all badges, so that a car's letters are drawn together.
    static Material? generatedMaterial;
    static Texture? generatedRamp;
    static int builtPaletteRevision = -1;

    [Authored] public string text = "VANTOR";
    [Authored] public Color tint = new(141 / 255f, 141 / 255f, 141 / 255f);
    [Authored(Optional = true)] public Material materialOverride;

    /// <summary>
    /// Forgetting the revision along with the objects makes the next enabled badge build everything
    /// afresh.
    /// </summary>
    static BeveledTextBadge() => GameLoop.Resetting += () => (generatedMaterial, generatedRamp, builtPaletteRevision) = (null, null, -1);

    public string Text => text;

    protected override void OnEnable()
    {
        if (Node.Get<MeshRenderer>() is not { } letters) return;
        EnsureChromeMaterial();
        letters.Material = materialOverride ?? generatedMaterial;
        letters.Block.Set(Tint, tint);
    }

    static void EnsureChromeMaterial()
    {
        // The palette is compared only here, so a change shows once some badge is enabled.
        // Material and ramp are then refilled in place, which updates the badges that already wear
        // them.
        if (generatedMaterial != null && builtPaletteRevision == ArcadeTextPalette.PaletteRevision) return;
        if (Shader.Find(ShaderName) is not { } shader)
        {
            Log.Error($"[TextBadge] Shader '{ShaderName}' is missing.");
            // The revision is left unset, so the next badge to be enabled tries again.
            return;
        }
        ArcadeTextPalette palette = ArcadeTextPalette.Current;
        generatedRamp ??= new Texture(RampSize, 1) { Name = "ChromeBadgeRamp", Wrap = TextureWrap.Clamp };
        var texels = generatedRamp.Edit<Color32>();
        // Dividing by RampSize - 1 makes the first and last texels sample exactly 0 and 1.
        for (int i = 0; i < RampSize; i++) texels[i] = palette.chromeEnvironment.Evaluate(i / (RampSize - 1f));
        generatedMaterial ??= new Material(shader) { Name = "ChromeBadge" };
        generatedMaterial.Properties.Set(RampTex, generatedRamp);
        generatedMaterial.Properties.Set(SpecColor, palette.chromeSpecularColor);
        generatedMaterial.Properties.Set(SpecPower, palette.chromeSpecularPower);
        generatedMaterial.Properties.Set(SpecStrength, palette.chromeSpecularStrength);
        generatedMaterial.Properties.Set(RimColor, palette.chromeRimColor);
        generatedMaterial.Properties.Set(RimStrength, palette.chromeRimStrength);
        builtPaletteRevision = palette.Revision;
    }
}
