/*
 * Adds timed bursts of colour to the fading glow of RayGlow. The glow is lit while highlighted or
 * while a burst runs, and the base class fades it towards that state each frame. The mesh is
 * padded to hold the longest ray that the material's settings allow.
 */
namespace Vantor.UI.Widgets;

/// <summary>
/// Rings a button or tile that wants the player's attention with light and wandering rays, and can flash in another colour.
/// </summary>
public sealed class UiAttentionGlow : RayGlow
{
    public const string RequiredShaderName = "Vantor/UI/Attention Glow Mobile";

    const float ShortestBurst = 0.05f;

    [Authored] float effectPadding = 52f, raySpacingJitter = 0.34f, burstTintFadeSeconds = 0.22f;
    [Authored] int rayCount = 20;

    float burstUntil;
    Color burstTint = Color.White;

    protected override bool IsLit => highlighted || Time.UnscaledNow < burstUntil;
    /// <summary>
    /// With 0.11 of the default 0.22 seconds left the factor is 0.5, half way back to the glow's
    /// own colour.
    /// </summary>
    protected override Color Light => Color.Lerp(Color, burstTint, (burstUntil - Time.UnscaledNow) / Math.Max(burstTintFadeSeconds, 0.01f));

    public override void SetHighlighted(bool value, bool immediate = false)
    {
        // A running burst would keep IsLit true, and the base call would then show the glow
        // instead of hiding it.
        if (immediate && !value) burstUntil = 0f;
        base.SetHighlighted(value, immediate);
    }

    /// <summary>Never shortens a burst that is running.</summary>
    public void Burst(Color tint, float seconds)
    {
        burstTint = tint;
        // With a burst due to end at 10.5, one of 0.2 seconds begun at 10 leaves the end at 10.5,
        // though its tint takes over.
        burstUntil = Math.Max(burstUntil, Time.UnscaledNow + Math.Max(seconds, ShortestBurst));
        Show(1f);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        burstUntil = 0f;
    }

    protected override void BuildMesh(UiMesh mesh)
    {
        if (!CanDrawWith(RequiredShaderName)) return;
        // With the fallback values the rays need about 71.5 units and the halo 44.8, so the
        // padding is 71.5 and not the authored 52.
        float longest = 1.18f * Setting("_RayLength", 34f) * (1f + Maths.Clamp01(Setting("_RayLengthVariation", 0.45f)));
        float rays = longest + 0.6f * Setting("_RayWidth", 13f) + Setting("_RayRootInset", 2.5f) + 3f;
        float padding = Math.Max(effectPadding, Math.Max(2.2f * Setting("_GlowWidth", 19f) + 3f, rays));
        AddGlowAndRays(mesh, padding, Math.Clamp(rayCount, 8, 32), raySpacingJitter, default);
    }

    float Setting(ShaderId id, float fallback) => Material!.Properties.Has(id) ? Material.Properties.GetFloat(id) : fallback;
}
