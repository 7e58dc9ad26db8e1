/*
 * Feeds a reward's picture and the part of it to use into the glow and ray mesh of RayGlow.
 * Lighting and fading come from the base class, but without a texture the glow counts as unlit and
 * builds no mesh.
 */
namespace Vantor.UI.Widgets;

/// <summary>Blooms a reward's picture outwards, with rays in its colours. Lay it behind the picture, on the same rect.</summary>
public sealed class UiRewardBurstGlow : RayGlow
{
    public const string RequiredShaderName = "Vantor/UI/Reward Burst Glow Mobile";

    [Authored] float effectPadding = 250f, raySpacingJitter = 0.28f;
    [Authored] int rayCount = 24;
    [Authored(Optional = true)] Texture sourceTexture;
    [Authored] Rect sourceUv = new(0f, 0f, 1f, 1f);

    public override Texture? Texture => sourceTexture.OrNull();

    protected override bool IsLit => highlighted && Texture != null;

    public void SetSource(Texture texture) => SetSource(texture, new Rect(0f, 0f, 1f, 1f));

    /// <summary>
    /// The single bar runs both changes; a double one would skip the second whenever the first
    /// reported true.
    /// </summary>
    public void SetSource(Texture texture, Rect uv) => _ = Change(ref sourceTexture, texture) | Change(ref sourceUv, uv);

    protected override void BuildMesh(UiMesh mesh)
    {
        if (Texture != null && CanDrawWith(RequiredShaderName))
            AddGlowAndRays(mesh, effectPadding, Math.Clamp(rayCount, 12, 32), raySpacingJitter, sourceUv);
    }
}
