/*
 * Works out on the main thread how loud and how far to the side the engine is heard, and writes
 * its samples on the mixer's thread. UpdateListenerPerspective leaves its results in two volatile
 * fields, and Filter eases its own copies towards them, sample by sample. When the voice gives no
 * more sound, LetGo supplies a short tail instead.
 */
namespace Vantor.Audio;

// Where the engine is heard from, and its samples on the mixer's thread.
public sealed partial class ProceduralEngineAudio : IAudioFilter
{
    const float SampleSeconds = 1f / AudioSystem.SampleRate, Inaudible = 0.001f;
    const float WidestPan = 0.72f, PanDepth = 0.42f, CutOffKeep = 0.98f;

    static readonly float GainEase = Smooth.Factor(16f, SampleSeconds), PanEase = Smooth.Factor(12f, SampleSeconds);

    /// <summary>
    /// Holds one block in mono; Filter slices it, so a block may not have more than BlockFrames
    /// frames.
    /// </summary>
    readonly float[] _coreMono = new float[AudioSystem.BlockFrames];
    volatile float _cachedDistanceGain = 1f, _cachedStereoPan;

    // The mixer's alone.
    CarVoiceFade _fade = new();
    float _distanceGain, _stereoPan, _lastSample;

    public int BudgetSlot { get; set; } = -1;
    public float BudgetDistance { get; set; }
    public bool BudgetAudible { get; set; }
    public int BudgetTier { get; set; }

    void IAudioFilter.Filter(Span<float> samples, int channels)
    {
        _filterHeartbeat.Pulse();
        float gain = _cachedDistanceGain, pan = _cachedStereoPan;
        Span<float> mono = _coreMono.AsSpan(0, samples.Length / channels);
        // The eased gain counts too, so a voice whose target falls to 0 goes on rendering until it
        // has really faded.
        bool sounds = (gain > Inaudible || _distanceGain > Inaudible) && _core?.Render(mono) == true;
        if (!sounds && !LetGo(mono))
        {
            _distanceGain = gain;
            return;
        }

        // Kept before fade and gain are applied, because a tail made from it passes through both
        // again.
        _lastSample = mono[^1];
        _fade.Aim(_mainThreadWatchdog);
        for (int frame = 0; frame < mono.Length; frame++)
        {
            _distanceGain += (gain - _distanceGain) * GainEase;
            _stereoPan += (pan - _stereoPan) * PanEase;
            float sample = mono[frame] * _fade.Next() * _distanceGain;
            // Panning only weakens the far side: a pan of 0.72 leaves the first channel about 0.70
            // and the second 1. At least two channels are needed.
            samples[frame * channels] = sample * (1f - PanDepth * Math.Max(_stereoPan, 0f));
            samples[frame * channels + 1] = sample * (1f + PanDepth * Math.Min(_stereoPan, 0f));
        }
    }

    // A voice that is taken away in mid-wave is led to zero, or it would click.
    bool LetGo(Span<float> mono)
    {
        if (_lastSample == 0f) return false;
        foreach (ref float sample in mono) sample = _lastSample *= CutOffKeep;
        // Filter stores this zero as the last sample, so the tail lasts one block and the next
        // call returns false.
        mono[^1] = 0f;
        return true;
    }

    void UpdateListenerPerspective()
    {
        if (AudioListener.Current is not { } listener)
        {
            BudgetDistance = 0f;
            _cachedDistanceGain = 1f;
            _cachedStereoPan = 0f;
            BudgetAudible = UsesSoundCore;
            return;
        }
        Vector3 offset = listener.Node.DirectionToLocal(Node.Position - listener.Node.Position);
        // A senseless position keeps the perspective of the frame before.
        if (!float.IsFinite(offset.Length())) return;
        BudgetDistance = offset.Length();
        float gain = CarVoiceDistance.Gain(BudgetDistance);

        // Near cars stay in the middle, so that the player's own never swings from side to side.
        float side = Maths.ClampSigned(offset.X / (7f + 0.7f * Math.Abs(offset.Z)), WidestPan);
        // A car 10 to the side and level with the listener has its side clamped to 0.72, but below
        // a distance of 14 only 0.22 of that is used, about 0.16.
        _cachedStereoPan = side * Maths.Lerp(0.22f, 1f, Maths.SmoothRamp(14f, 86f, BudgetDistance));
        _source.Priority = Maths.RoundToInt(Maths.Lerp(220f, 48f, gain));
        BudgetAudible = UsesSoundCore && gain > Inaudible;
        // Comes after distance and audibility are written and before the tier is read, so a tier
        // set in this call counts at once.
        CarSoundBudget.Tick(Time.UnscaledNow);
        _cachedDistanceGain = BudgetTier == CarSoundBudget.Virtual ? 0f : gain;
    }
}
