/*
 * Supplies the headlights' part of the glow: the opacity to aim for, and a one-time setup that
 * colours the shells and attaches the flares. The base class calls Initialize before it first
 * applies an opacity, and both setters here go through ShowTarget, so a change shows at once.
 */
namespace Vantor.Car.Effects;

/// <summary>The glow over a car's headlights, in the colour of its bulbs.</summary>
public sealed class HeadLightGlowController : LampGlowController
{
    static readonly ShaderId CoreColorId = "_CoreColor", EdgeColorId = "_EdgeColor";

    HeadLightGlowSettings? settings;
    float intensityScale = 1;

    protected override float TargetOpacity => lightsOn && settings != null ? settings.GlowOpacity * intensityScale * lightWeaveScale : 0;

    /// <summary>
    /// Has no upper limit, so a scale above 1 can lift the opacity over GlowOpacity.
    /// </summary>
    public void SetIntensityScale(float scale)
    {
        intensityScale = Math.Max(scale, 0);
        ShowTarget();
    }

    public void SetLightWeaveScale(float scale)
    {
        if (Maths.Approximately(Maths.Clamp01(scale), lightWeaveScale)) return;
        lightWeaveScale = Maths.Clamp01(scale);
        ShowTarget();
    }

    protected override VehicleLightFlareEmitter? Initialize()
    {
        settings = HeadLightGlowSettings.Load();
        // Without settings there are no flares, and TargetOpacity stays 0.
        if (settings == null) return null;
        // The tint is read only in this setup, so a later change of profile does not reach the
        // shells from here.
        Color tint = CarLightController.ResolveHeadlightTint(Node.Get<CarLightController>()?.Profile);
        foreach (var shell in glowRenderers.Where(shell => shell.IsAlive()))
        {
            shell.Block.Set(CoreColorId, settings.ShellCoreColor(tint));
            shell.Block.Set(EdgeColorId, settings.ShellEdgeColor(tint));
        }
        return VehicleLightFlareEmitter.Ensure(Node, VehicleLightFlareEmitter.LampKind.Headlight, glowRenderers, tint);
    }
}
