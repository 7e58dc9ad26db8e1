/*
 * Picks the sound pack for the car, makes a voice from it once it is open, and hands that voice
 * the engine's state. UpdateSoundCore is the way in: a change of pack drops the old voice, then a
 * voice that exists is fed and a missing one is tried for. The mixer's thread reads _core, so a
 * new voice gets its gears and first state before it is stored there.
 */
using Vantor.Audio.Synth;
using Vantor.Car.Effects;
using Vantor.Environment;

namespace Vantor.Audio;

// Choosing the pack, making the voice once the pack is open, and feeding it.
public sealed partial class ProceduralEngineAudio
{
    const ulong Seed = 21;

    volatile CoreEngineVoice? _core;
    SoundCorePackStore.Pack? _packRef;
    string? _corePack;
    bool _coreTried;
    GroundFx.RoadLink roadLink;

    public bool UsesSoundCore => _core != null;
    public string? SoundCoreStatus => _core == null ? null : $"{_corePack}: {_core.Parts}";

    void UpdateSoundCore()
    {
        string? wanted = Definition != null ? SoundCorePacks.ForCar(Definition.Id) : SoundCorePacks.ForVariant(engineVariant);
        if (wanted != _corePack)
        {
            // This must come before the new pack is acquired, because it releases the one that
            // _packRef still holds. Clearing _coreTried gives the new pack its own attempt.
            DropCore();
            (_packRef, _corePack, _coreTried) = (wanted == null ? null : SoundCorePackStore.Acquire(wanted), wanted, false);
        }
        if (_core != null) Feed(_core);
        else if (!_coreTried) TryCreateCore();
    }

    void DropCore()
    {
        _core?.Dispose();
        SoundCorePackStore.Release(_packRef);
        (_core, _packRef) = (null, null);
    }

    void TryCreateCore()
    {
        // While the pack is still opening, _coreTried stays false, so the next update tries again.
        if (_packRef is { Ready: false, Failed: false })
        {
            SoundCorePackStore.Pump();
            return;
        }
        if (!_coreInductionKnown) ApplyCoreInduction(InferredInduction, flutter: false, TurboAudioArchitecture.Auto);
        // Set before the attempt, so a failure is logged once and not repeated until the pack
        // changes.
        _coreTried = true;
        if (CoreEngineVoice.TryCreate(_packRef, _coreParts, Seed, AudioSystem.SampleRate, out string? reason) is not { } voice)
        {
            Log.Warning($"[SoundCore] {Node.Name}: silent ({reason})");
            return;
        }
        voice.SetGears(Definition?.gearRatios);
        Feed(voice);
        _core = voice;
        CarSoundBudget.RankAnew();
        string model = Definition?.Id ?? engineVariant.ToString();
        Log.Info($"[SoundCore] {Node.Name}: playing the engine sound core ({_corePack}) for {model}: {_coreParts}");
    }

    // The car's range of revs is laid over the pack's.
    void Feed(CoreEngineVoice voice)
    {
        if (voice.SetParts(_coreParts)) Log.Info($"[SoundCore] {Node.Name}: parts {_coreParts}");
        voice.SetMix(SoundCoreNative.MixNitro, NativeNitroMix);
        voice.SetDetail(BudgetTier == CarSoundBudget.Virtual ? SoundCoreNative.DetailFar : BudgetTier);
        voice.SetWetness(WorldRainController.WetUnder(carV2, Node.Position, ref roadLink));
        voice.SetFrame(Time.UnscaledFrame);
        // At the limiter the throttle drops to 0, but the voice still gets the real pedal beside
        // it.
        bool cut = _state.limiterPulse > 0.5f;
        float pedal = Maths.Clamp01(_state.throttle);
        voice.SetState(new CarState(
            Maths.Lerp(voice.IdleRpm, voice.TopRpm, _state.Revs01), Throttle: cut ? 0f : pedal, pedal, Clutch: _state.shifting ? 0f : 1f,
            _state.speed, _state.gear, cut, Nitro: _state.nitroPressure > 0.05f));
    }
}
