using Vantor.Audio.Synth;
using Vantor.Environment;

namespace Vantor.Audio;

// Choosing the pack, making the voice once the pack is open, and feeding it.
public sealed partial class ProceduralEngineAudio
{
    const ulong Seed = 21;

    volatile CoreEngineVoice core;
    SoundCorePackStore.Pack packRef;
    string corePack;
    bool coreTried;

    public bool UsesSoundCore => core != null;
    public string SoundCoreStatus => core == null ? null : $"{corePack}: {core.Parts}";

    void UpdateSoundCore()
    {
        string wanted = Definition != null ? SoundCorePacks.ForCar(Definition.Id) : SoundCorePacks.ForVariant(engineVariant);
        if (wanted != corePack)
        {
            DropCore();
            (packRef, corePack, coreTried) = (wanted == null ? null : SoundCorePackStore.Acquire(wanted), wanted, false);
        }
        if (core != null) Feed(core);
        else if (!coreTried) TryCreateCore();
    }

    void DropCore()
    {
        core?.Dispose();
        SoundCorePackStore.Release(packRef);
        (core, packRef) = (null, null);
    }

    void TryCreateCore()
    {
        if (packRef is { Ready: false, Failed: false })
        {
            SoundCorePackStore.Pump();
            return;
        }
        if (!coreInductionKnown) ApplyCoreInduction(InferredInduction, flutter: false, TurboAudioArchitecture.Auto);
        coreTried = true;
        if (CoreEngineVoice.TryCreate(packRef, coreParts, Seed, AudioSystem.SampleRate, out string reason) is not { } voice)
        {
            Log.Warning($"[SoundCore] {Node.Name}: silent ({reason})");
            return;
        }
        voice.SetGears(Definition?.gearRatios);
        Feed(voice);
        core = voice;
        string model = Definition?.Id ?? engineVariant.ToString();
        Log.Info($"[SoundCore] {Node.Name}: playing the engine sound core ({corePack}) for {model}: {coreParts}");
    }

    // The car's range of revs is laid over the pack's.
    void Feed(CoreEngineVoice voice)
    {
        if (voice.SetParts(coreParts)) Log.Info($"[SoundCore] {Node.Name}: parts {coreParts}");
        voice.SetMix(SoundCoreNative.MixNitro, NativeNitroMix);
        voice.SetDetail(BudgetTier == CarSoundBudget.Virtual ? SoundCoreNative.DetailFar : BudgetTier);
        voice.SetWetness(WorldRainController.WetUnder(carV2));
        bool cut = state.limiterPulse > 0.5f;
        float pedal = Maths.Clamp01(state.throttle);
        voice.SetState(new CarState(
            Maths.Lerp(voice.IdleRpm, voice.TopRpm, state.Revs01), Throttle: cut ? 0f : pedal, pedal, Clutch: state.shifting ? 0f : 1f,
            state.speed, state.gear, cut, Nitro: state.nitroPressure > 0.05f));
    }
}
