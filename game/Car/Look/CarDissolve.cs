using Vantor.Car.Effects;

namespace Vantor.Car.Look;

/// <summary>Lets a car dissolve together with its shadow, its flames and the light that its lamps leave on it, on the road and in the air.</summary>
public sealed class CarDissolve(Node car)
{
    readonly Renderer[] renderers = [.. car.FindAllInChildren<Renderer>()];
    readonly CarGroundShadowController? shadow = car.FindInChildren<CarGroundShadowController>();
    readonly RearLightGroundGlowController? pools = car.FindInChildren<RearLightGroundGlowController>();
    readonly HeadlightMirrorController? mirror = car.FindInChildren<HeadlightMirrorController>();
    readonly CarUnderglowController? underglow = car.FindInChildren<CarUnderglowController>();
    readonly PositionLightTrailController? trails = car.FindInChildren<PositionLightTrailController>();
    readonly ExhaustFlameVfx[] flames = [.. car.FindAllInChildren<ExhaustFlameVfx>()];
    readonly LampGlowController[] glows = [.. car.FindAllInChildren<LampGlowController>()];

    /// <summary>Lamps that were built on to the car have flares, but no glow.</summary>
    readonly VehicleLightFlareEmitter[] flares = [.. car.FindAllInChildren<VehicleLightFlareEmitter>()];

    /// <summary>Unknown at first, since another may have left the car half dissolved.</summary>
    float shown = float.NaN;

    /// <param name="fade">0 is the whole car, and 1 leaves nothing of it.</param>
    public void Show(float fade)
    {
        if (fade == shown) return;
        shown = fade;
        CarDitherFade.Set(renderers, fade);
        shadow.OrNull()?.SetOpacityScale(1f - fade);
        pools.OrNull()?.SetOpacityScale(1f - fade);
        underglow.OrNull()?.SetOpacityScale(1f - fade);
        mirror.OrNull()?.SetOpacityScale(1f - fade);
        trails.OrNull()?.SetOpacityScale(1f - fade);
        foreach (ExhaustFlameVfx flame in flames) flame.OrNull()?.SetOpacityScale(1f - fade);
        foreach (LampGlowController glow in glows) glow.OrNull()?.SetFadeMultiplier(1f - fade);
        foreach (VehicleLightFlareEmitter flare in flares) flare.OrNull()?.SetFade(1f - fade);
    }
}
