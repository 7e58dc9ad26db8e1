/*
 * Puts a chosen ground and background on one renderer as two materials, and writes one set of fade
 * figures into the ground materials. Configure, Select and SetFade each store their values and
 * then go through Apply, which ends in ApplyFade. The fade is written to the material objects
 * themselves, so whatever else uses those materials shows it too.
 */
namespace Vantor.Car.Preview;

/// <summary>Dresses a stage mesh in one of the sixteen pairs of ground and background, and keeps their distance fades in step.</summary>
public sealed class UsedCarStagePreviewSelector : Component
{
    const float LatestFadeStart = 7f, LatestFadeEnd = 8.75f, ShortestFade = 0.25f;    // metres
    const float FlattestCurve = 0.25f, SteepestCurve = 3f, Unchanged = 1e-4f;

    static readonly ShaderId FadeStartId = "_FadeStartMeters", FadeEndId = "_FadeEndMeters", FadeCurveId = "_FadeCurve";

    [Authored] GroundType ground = GroundType.DarkAsphalt;
    [Authored] BackgroundType background = BackgroundType.OldHomeGarage;
    [Authored] float fadeStartMeters = 3.5f, fadeEndMeters = 7.5f, fadeCurve = 0.55f;
    [Authored(Optional = true)] Renderer stageRenderer;
    [Authored(Optional = true)] Material[] groundAndBackgroundMaterials = [], domeMaterials = [];

    public enum GroundType { ConcreteSlabs, DarkAsphalt, ParkingBay, GrassDirtTracks }

    public enum BackgroundType { ReferenceLot, Workshop, Hillside, OldHomeGarage }

    public GroundType Ground => ground;
    public BackgroundType Background => background;
    public float FadeStartMeters => fadeStartMeters;
    public float FadeEndMeters => fadeEndMeters;
    public float FadeCurve => fadeCurve;
    /// <summary>
    /// The array holds all four backgrounds of the first ground, then those of the next:
    /// DarkAsphalt (1) with OldHomeGarage (3) is 3 + 4 * 1 = 7. Reordering either enum would pick
    /// wrong materials.
    /// </summary>
    public Material? CurrentGroundMaterial => VariantAt((int)background + UsedStageLook.BackgroundCount * (int)ground);
    public Material? CurrentDomeMaterial => DomeAt((int)background);

    /// <summary>
    /// Null for a missing array, an index outside it or an empty slot; Apply then changes nothing.
    /// </summary>
    public Material? VariantAt(int index) => groundAndBackgroundMaterials?.ElementAtOrDefault(index);

    public Material? DomeAt(int index) => domeMaterials?.ElementAtOrDefault(index);

    public void Configure(Renderer renderer, Material[] combinations, Material[] domes)
    {
        (stageRenderer, groundAndBackgroundMaterials, domeMaterials) = (renderer, combinations, domes);
        Apply();
    }

    public void Select(GroundType newGround, BackgroundType newBackground)
    {
        (ground, background) = (newGround, newBackground);
        Apply();
    }

    public void SetFade(float startMeters, float endMeters, float curve)
    {
        fadeStartMeters = Maths.Clamp(startMeters, 0f, LatestFadeStart);
        // Measured from the start as already clamped, so the order matters: a start of 9 and an
        // end of 5 become 7 and 7.25.
        fadeEndMeters = Maths.Clamp(endMeters, fadeStartMeters + ShortestFade, LatestFadeEnd);
        fadeCurve = Maths.Clamp(curve, FlattestCurve, SteepestCurve);
        Apply();
    }

    public void Apply()
    {
        if (stageRenderer == null || CurrentGroundMaterial is not { } floor || CurrentDomeMaterial is not { } dome) return;
        // Slot 0 takes the ground and slot 1 the dome; an unchanged pair is not assigned again.
        if (!stageRenderer.Materials.SequenceEqual([floor, dome])) stageRenderer.Materials = [floor, dome];
        ApplyFade();
    }

    public void ApplyFade()
    {
        // Covers every pair and not just the one on show, so a later Select finds the same fade.
        foreach (Material material in groundAndBackgroundMaterials ?? [])
        {
            if (material?.Properties.Has(FadeStartId) != true) continue;
            Write(material, FadeStartId, fadeStartMeters);
            Write(material, FadeEndId, fadeEndMeters);
            Write(material, FadeCurveId, fadeCurve);
        }
    }

    static void Write(Material material, ShaderId property, float value)
    {
        if (MathF.Abs(material.Properties.GetFloat(property) - value) >= Unchanged) material.Properties.Set(property, value);
    }
}
