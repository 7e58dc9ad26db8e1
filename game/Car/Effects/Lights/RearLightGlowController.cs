using Vantor.Car.Look;
using Vantor.Vehicle;

namespace Vantor.Car.Effects;

/// <summary>The glow over a car's tail lamps, which swells when it brakes.</summary>
public sealed class RearLightGlowController : LampGlowController
{
    /// <summary>Seconds for which a released brake stays lit, so that a fluttering one does not flicker.</summary>
    const float BrakeHoldDuration = 0.2f;
    const float LeastPressure = 0.01f;

    CarController_V2? car;
    RearLightGlowSettings? settings;
    bool brakeLit;
    float brakeOffTimer, brakeHeldPressure;
    float? currentOpacity, replayBrakePressure;

    public float CurrentOpacity => currentOpacity ?? 0;

    /// <summary>0 for a running light, 1 under full braking.</summary>
    public float BrakeBlend => settings is { BrakeOpacityBoost: > 1.001f }
        ? Maths.InverseLerp(settings.GlowOpacity, settings.GlowOpacity * settings.BrakeOpacityBoost, CurrentOpacity)
        : brakeLit ? 1 : 0;

    /// <summary>The part of the glow that does not come from braking.</summary>
    public float RunningOpacity => Boost(BrakeBlend) > 0.001f ? CurrentOpacity / Boost(BrakeBlend) : CurrentOpacity;

    protected override float TargetOpacity =>
        lightsOn && settings != null ? lightWeaveScale * settings.GlowOpacity * Boost(brakeLit ? brakeHeldPressure : 0) : 0;

    protected override float ShownOpacity => currentOpacity ?? TargetOpacity;

    /// <summary>The glow fades to it over the next frames.</summary>
    public void SetLightWeaveScale(float scale) => lightWeaveScale = Maths.Clamp01(scale);

    public void SetReplayBrakeSignal(bool on) => SetReplayBrakePressure(on ? 1 : 0);

    /// <summary>From now on the car's own brake is not asked.</summary>
    public void SetReplayBrakePressure(float pressure) => replayBrakePressure = Maths.Clamp01(pressure);

    protected override void OnFrame()
    {
        if (settings == null || glowRenderers.Count == 0) return;
        float pressure = replayBrakePressure ?? car.OrNull()?.Brake ?? 0;
        if (pressure > LeastPressure) (brakeLit, brakeOffTimer, brakeHeldPressure) = (true, 0, Math.Min(pressure, 1));
        else if (brakeLit) brakeLit = (brakeOffTimer += Time.Frame) < BrakeHoldDuration;
        if (Maths.Approximately(TargetOpacity, CurrentOpacity)) return;

        float rate = settings.GlowOpacity * Math.Max(settings.BrakeOpacityBoost - 1, 1) / Math.Max(settings.BrakeFadeDuration, 0.01f);
        Apply(Maths.MoveTowards(CurrentOpacity, TargetOpacity, rate * Time.Frame));
    }

    protected override VehicleLightFlareEmitter? Initialize()
    {
        (car, settings) = (Node.FindInParents<CarController_V2>(), RearLightGlowSettings.Load());
        if (settings == null) return null;
        if (settings.HidePositionSprites && Node.FindDescendant("Position") is { } sprites)
            foreach (var sprite in sprites.FindAllInChildren<GlowSprite>()) sprite.Renderer?.Enabled = false;
        return VehicleLightFlareEmitter.Ensure(Node, VehicleLightFlareEmitter.LampKind.RearLight, glowRenderers, settings.PoolTint);
    }

    protected override void Apply(float opacity)
    {
        currentOpacity = opacity;
        if (settings != null) base.Apply(opacity);
    }

    float Boost(float braking) => Maths.Lerp(1, settings?.BrakeOpacityBoost ?? 1, braking);
}
