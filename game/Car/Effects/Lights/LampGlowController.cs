/*
 * Carries an opacity from a subclass to the glow shells and the flare emitter. The subclass gives
 * TargetOpacity and Initialize; the setters here store their value, run the setup if it is still
 * due, and call Apply, which multiplies in the fade. Setup must come before Apply, or the emitter
 * would still be missing.
 */
namespace Vantor.Car.Effects;

/// <summary>Drives the glow shells over the lamps at one end of a car, and the flares that go with them.</summary>
public abstract class LampGlowController : Component
{
    static readonly ShaderId OpacityId = "_RuntimeOpacity", DistanceMapId = "_DistanceMap";
    static readonly ShaderId PlaneCountId = "_GlowLampPlaneCount", PlanesId = "_GlowLampPlanes";

    [Authored] public List<MeshRenderer> glowRenderers = [];

    protected bool lightsOn = true;
    protected float lightWeaveScale = 1;

    VehicleLightFlareEmitter? flareEmitter;
    float fadeMultiplier = 1;
    bool initialized;

    public IReadOnlyList<MeshRenderer> GlowRenderers => glowRenderers;

    protected abstract float TargetOpacity { get; }

    /// <summary>What the glow shows just now, before any fade.</summary>
    protected virtual float ShownOpacity => TargetOpacity;

    public void SetLightsOn(bool on)
    {
        lightsOn = on;
        ShowTarget();
    }

    /// <summary>
    /// Applies the shown opacity, not the target, so that fading does not make a moving glow jump.
    /// Shown at 1.6 on its way to 2.5, it becomes 0.8 with a fade of 0.5.
    /// </summary>
    public void SetFadeMultiplier(float multiplier)
    {
        fadeMultiplier = Maths.Clamp01(multiplier);
        InitializeOnce();
        Apply(ShownOpacity);
    }

    protected override void OnCreate() => ShowTarget();

    /// <summary>Loads the settings, and answers the flares' emitter if there are any.</summary>
    protected abstract VehicleLightFlareEmitter? Initialize();

    protected void ShowTarget()
    {
        InitializeOnce();
        Apply(TargetOpacity);
    }

    protected virtual void Apply(float opacity)
    {
        flareEmitter?.SetLightsOn(lightsOn);
        flareEmitter?.SetRuntimeMultiplier(fadeMultiplier * opacity);
        flareEmitter?.SetFade(fadeMultiplier);
        foreach (var shell in glowRenderers) shell.OrNull()?.Block.Set(OpacityId, fadeMultiplier * opacity);
    }

    void InitializeOnce()
    {
        if (initialized) return;
        // Set first, so that a call back into a setter from Initialize cannot start the setup
        // again.
        initialized = true;
        flareEmitter = Initialize();
        foreach (var shell in glowRenderers)
        {
            if (shell.OrNull()?.Node.Get<LampGlowMap>() is not { } map) continue;
            if (map.DistanceMap != null) shell.Block.Set(DistanceMapId, map.DistanceMap);
            if (map.LampPlaneCount > 0) shell.Block.Set(PlanesId, map.LampPlanes);
            // Written even when it is 0, while the planes are written only if there are some.
            shell.Block.Set(PlaneCountId, map.LampPlaneCount);
        }
    }
}
