namespace Vantor.Audio;

// Where the engine is heard from, and its samples on the mixer's thread.
public sealed partial class ProceduralEngineAudio : IAudioFilter
{
    const float SampleSeconds = 1f / AudioSystem.SampleRate, Inaudible = 0.001f;
    const float WidestPan = 0.72f, PanDepth = 0.42f, CutOffKeep = 0.98f;

    static readonly float GainEase = Smooth.Factor(16f, SampleSeconds), PanEase = Smooth.Factor(12f, SampleSeconds);

    readonly float[] coreMono = new float[AudioSystem.BlockFrames];
    volatile float wantedGain = 1f, wantedPan;

    // The mixer's alone.
    CarVoiceFade fade = new();
    float distanceGain = 1f, stereoPan, lastSample;

    public int BudgetSlot { get; set; } = -1;
    public float BudgetDistance { get; set; }
    public bool BudgetAudible { get; set; }
    public int BudgetTier { get; set; }

    void IAudioFilter.Filter(Span<float> samples, int channels)
    {
        filterHeartbeat.Pulse();
        float gain = wantedGain, pan = wantedPan;
        Span<float> mono = coreMono.AsSpan(0, samples.Length / channels);
        bool sounds = (gain > Inaudible || distanceGain > Inaudible) && core?.Render(mono) == true;
        if (!sounds && !LetGo(mono))
        {
            distanceGain = gain;
            return;
        }

        lastSample = mono[^1];
        fade.Aim(mainThreadWatchdog);
        for (int frame = 0; frame < mono.Length; frame++)
        {
            distanceGain += (gain - distanceGain) * GainEase;
            stereoPan += (pan - stereoPan) * PanEase;
            float sample = mono[frame] * fade.Next() * distanceGain;
            samples[frame * channels] = sample * (1f - PanDepth * Math.Max(stereoPan, 0f));
            samples[frame * channels + 1] = sample * (1f + PanDepth * Math.Min(stereoPan, 0f));
        }
    }

    // A voice that is taken away in mid-wave is led to zero, or it would click.
    bool LetGo(Span<float> mono)
    {
        if (lastSample == 0f) return false;
        foreach (ref float sample in mono) sample = lastSample *= CutOffKeep;
        mono[^1] = 0f;
        return true;
    }

    void UpdateListenerPerspective()
    {
        if (AudioListener.Current is not { } listener)
        {
            (BudgetDistance, wantedGain, wantedPan, BudgetAudible) = (0f, 1f, 0f, UsesSoundCore);
            return;
        }
        Vector3 offset = listener.Node.DirectionToLocal(Node.Position - listener.Node.Position);
        if (!float.IsFinite(offset.Length())) return;
        BudgetDistance = offset.Length();
        float gain = CarVoiceDistance.Gain(BudgetDistance);

        // Near cars stay in the middle, so that the player's own never swings from side to side.
        float side = Maths.ClampSigned(offset.X / (7f + 0.7f * Math.Abs(offset.Z)), WidestPan);
        wantedPan = side * Maths.Lerp(0.22f, 1f, Maths.SmoothRamp(14f, 86f, BudgetDistance));
        source.Priority = Maths.RoundToInt(Maths.Lerp(220f, 48f, gain));
        BudgetAudible = UsesSoundCore && gain > Inaudible;
        CarSoundBudget.Tick(Time.UnscaledNow);
        wantedGain = BudgetTier == CarSoundBudget.Virtual ? 0f : gain;
    }
}
