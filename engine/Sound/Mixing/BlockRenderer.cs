using Vantor.Engine.Signal;

namespace Vantor.Engine;

/// <summary>
/// Makes the blocks that are heard. It allocates nothing and takes no lock: the game's thread talks to it through a ring.
/// </summary>
internal sealed class BlockRenderer
{
    const int MostVoices = 96, RingSize = 2048, BlockSamples = AudioSystem.BlockFrames * AudioSystem.Channels;

    public volatile MixGraph? Graph;
    public volatile bool GlobalPause;

    readonly (Voice? StartOn, Playhead? Head)[] ring = new (Voice?, Playhead?)[RingSize];
    readonly List<Voice> voices = new(MostVoices);
    readonly float[] block = new float[BlockSamples];
    readonly float[] window = new float[(int)(BlockSamples * Playhead.LongestStep) + 16];
    readonly Limiter limiter = new(AudioSystem.SampleRate);
    volatile int written, taken;
    long clock;

    /// <summary>The frames rendered so far.</summary>
    public long Clock => Volatile.Read(ref clock);

    /// <summary>Starts a head on a voice at the next block or, without a voice, stops it. False when the ring is full.</summary>
    public bool Send(Voice? startOn, Playhead head)
    {
        if (written - taken == RingSize) return false;
        ring[written & (RingSize - 1)] = (startOn, head);
        written++;
        return true;
    }

    /// <summary>Renders one block of pairs. Given no room for it, everything moves on unheard, which costs far less.</summary>
    public void Render(Span<float> output)
    {
        TakeCommands();
        MixGraph? graph = output.IsEmpty ? null : Graph;
        output.Clear();
        graph?.Clear();
        for (int i = voices.Count - 1; i >= 0; i--)
        {
            Voice voice = voices[i];
            float[]? input = graph?.InputOf(voice.Group);
            MixVoice(voice, input == null ? output : input, output.IsEmpty ? [] : window);
            if (!voice.IsSounding) voices.RemoveAt(i);
        }
        graph?.MixInto(output);
        for (int i = 0; i < output.Length; i += 2) (output[i], output[i + 1]) = limiter.Step(output[i], output[i + 1]);
        Volatile.Write(ref clock, clock + AudioSystem.BlockFrames);
    }

    void TakeCommands()
    {
        for (; taken != written; taken++)
        {
            (Voice? voice, Playhead? head) = ring[taken & (RingSize - 1)];
            ring[taken & (RingSize - 1)] = default;
            if (voice == null) head!.IsStopping = true;
            else Start(voice, head!);
        }
    }

    void MixVoice(Voice voice, Span<float> into, Span<float> room)
    {
        try
        {
            voice.Mix(into, block, clock, GlobalPause, room);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, "a sound's filter");
            voice.Cut();
        }
    }

    void Start(Voice voice, Playhead head)
    {
        bool sounded = voice.IsSounding;
        voice.Start(head);
        if (sounded || !voice.IsSounding) return;
        if (voices.Count == MostVoices)
        {
            (Voice least, int place) = (voice, -1);
            for (int i = 0; i < voices.Count; i++)
                if (voices[i].Priority > least.Priority) (least, place) = (voices[i], i);
            least.Cut();
            if (place < 0) return;
            voices.RemoveAt(place);
        }
        voices.Add(voice);
    }
}
