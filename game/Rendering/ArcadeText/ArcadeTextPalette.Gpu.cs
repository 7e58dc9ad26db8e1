/*
 * Sends the palette to the shaders as globals plus one lookup texture that holds the gradients and
 * the glow curve. PushCurrentToGpu is the lazy path and skips the work when the pushed id and
 * revision still match; PushToGpu is the explicit path after an edit, and also raises the revision
 * and the event. Both end in PushToGpuInternal, which records what was pushed. The texture and
 * that record are static, shared by all palettes.
 */
namespace Vantor.Rendering;

public sealed partial class ArcadeTextPalette
{
    const int LutRows = 4;

    [AllowNull] static Texture _gpuPaletteLut;
    /// <summary>
    /// Null until the first push and after a reset; null equals no id and revision, so the next
    /// PushCurrentToGpu goes through.
    /// </summary>
    static (int Owner, int Revision)? pushed;

    static ArcadeTextPalette() => GameLoop.Resetting += ResetGpuStatics;

    /// <summary>Raised after changed values have reached the shaders.</summary>
    public static event Action? GpuPaletteChanged;

    /// <summary>Gives the shaders the palette in use, unless they have this revision of it.</summary>
    public static void PushCurrentToGpu()
    {
        if (pushed != (Current.Id, Current.Revision) || !_gpuPaletteLut.IsAlive()) Current.PushToGpuInternal();
    }

    /// <summary>
    /// Drops the subscribers too, so listeners have to subscribe again after a reset.
    /// </summary>
    public static void ResetGpuStatics() => (_gpuPaletteLut, GpuPaletteChanged, pushed) = (null, null, null);

    /// <summary>Publishes values that were changed at run time.</summary>
    public void PushToGpu()
    {
        // Raised before the push so that the record holds the new number, and texture keys built
        // from PaletteRevision stop matching older lettering.
        Revision++;
        PushToGpuInternal();
        GpuPaletteChanged.Raise();
    }

    void PushToGpuInternal()
    {
        FillGpuPaletteLut();
        var globals = Shader.Globals;
        globals.Set("_ArcadePaletteLUT", _gpuPaletteLut);
        globals.Set("_ArcadeGlowColor", glowColor);
        globals.Set("_ArcadeDarkOutlineColor", darkOutlineColor);
        globals.Set("_ArcadeLightOutlineColor", lightOutlineColor);
        globals.Set("_ArcadeShadowColor", shadowColor);
        globals.Set("_ArcadeChromeSpecularColor", chromeSpecularColor);
        globals.Set("_ArcadeChromeRimColor", chromeRimColor);
        globals.Set("_ArcadeChromeContourColor", chromeContourColor);
        // The range goes along because the glow row is stored over 0 to GlowLutRange; the defaults
        // give 5.5 + 5.5 * 2.9 = 21.45.
        globals.Set("_ArcadeGlow", new Vector4(glowWidth, glowBlur, glowStrength, GlowLutRange));
        globals.Set("_ArcadeOutlineWidths", new Vector4(outerOutlineWidth, lightOutlineWidth, innerOutlineWidth, chromeContourWidth));
        globals.Set("_ArcadeShadow", new Vector4(shadowOffset, shadowWidth, shadowOpacity));
        globals.Set("_ArcadeFineEdge", new Vector3(fineEdgeOffset, fineEdgeWidth, fineEdgeOpacity));
        globals.Set("_ArcadeChrome0", new Vector4(chromeBevelWidth, chromeRoundness, chromeBevelHeight, chromeEnvTilt));
        globals.Set("_ArcadeChrome1", new Vector4(chromeSpecularPower, chromeSpecularStrength, chromeRimStrength, chromeSmoothing));
        globals.Set("_ArcadeChromeHalfVector", ChromeHalfVector(chromeLightAngle, chromeLightElevation));
        globals.Set("_ArcadeShineStrength", shineStrength);
        pushed = (Id, Revision);
    }

    /// <summary>
    /// Rows from the bottom: fill, shine, chrome environment, glow. The glow ends in 0, so that it stops beyond its range.
    /// </summary>
    void FillGpuPaletteLut()
    {
        _gpuPaletteLut = _gpuPaletteLut.OrNull() ?? new Texture(LutSize, LutRows) { Name = "ArcadeText Palette + Glow LUT" };
        var texels = _gpuPaletteLut.Edit<Color32>();
        for (int x = 0; x < LutSize; x++)
        {
            // Dividing by LutSize - 1 puts the first and last texels exactly on 0 and 1.
            float t = x / (LutSize - 1f);
            texels[x] = fillGradient.Evaluate(t);
            texels[LutSize + x] = shineGradient.Evaluate(t);
            texels[2 * LutSize + x] = chromeEnvironment.Evaluate(t);
            // Without blur, the range ends on the band's own edge, where EvaluateBlurredGlow still
            // returns full strength; hence the forced 0 in the last texel.
            texels[3 * LutSize + x] = Color.White * (x < LutSize - 1 ? EvaluateBlurredGlow(GlowLutRange * t) : 0f);
        }
    }
}
