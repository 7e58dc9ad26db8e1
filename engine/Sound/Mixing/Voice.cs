namespace Vantor.Engine;

/// <summary>The mixer's side of an <see cref="AudioSource"/>. The game's thread writes the volatile fields, and nothing else.</summary>
internal sealed class Voice
{
    /// <summary>Stops and pauses fade over 5 ms, unless <see cref="StopStep"/> gives a stop more time.</summary>
    public const float FadeStep = 1f / (0.005f * AudioSystem.SampleRate);

    const int MostHeads = 8;

    public volatile float LeftGain = 1f, RightGain = 1f, Pitch = 1f, StopStep = FadeStep;
    public volatile bool Loop, Paused, IgnoresGlobalPause;
    public volatile int Priority;
    public volatile AudioMixerGroup? Group;
    public volatile IAudioFilter[] Filters = [];

    readonly List<Playhead> heads = new(MostHeads);
    float left, right, presence;

    public bool IsSounding => heads.Count > 0;

    public void Start(Playhead head)
    {
        // What a filter makes, such as an engine, may begin in mid-wave.
        if (!IsSounding) (left, right, presence) = (LeftGain, RightGain, Paused || !head.HasSamples ? 0f : 1f);
        if (heads.Count == MostHeads)
        {
            heads[0].End();
            LetGo(0);
        }
        if (head.HasEnded) head.Free();
        else heads.Add(head);
    }

    public void Cut()
    {
        for (int i = heads.Count - 1; i >= 0; i--)
        {
            heads[i].End();
            LetGo(i);
        }
    }

    /// <summary>Adds one block to a group's pairs. Without a window nobody listens, and the voice only keeps time.</summary>
    public void Mix(Span<float> output, Span<float> block, long clock, bool globalPause, Span<float> window)
    {
        bool held = Paused || AudioSystem.IsAway || (globalPause && !IgnoresGlobalPause);
        bool frozen = held && presence == 0f, goesOn = heads.Exists(static head => !head.IsStopping);
        block.Clear();
        for (int i = heads.Count - 1; i >= 0; i--)
        {
            Playhead head = heads[i];
            head.StopStep = goesOn ? FadeStep : StopStep;
            if (!frozen) head.Mix(block, clock, Pitch, Loop, window);
            if (head.IsStopping && (frozen || goesOn)) head.End();
            if (head.HasEnded) LetGo(i);
        }
        if (frozen) return;

        foreach (IAudioFilter filter in Filters) filter.Filter(block, AudioSystem.Channels);
        if (window.IsEmpty) presence = held || !goesOn ? 0f : 1f;
        else AddTo(output, block, held ? -FadeStep : goesOn ? FadeStep : -StopStep);
        if (!goesOn && presence == 0f) Cut();
    }

    void LetGo(int index)
    {
        Playhead head = heads[index];
        heads.RemoveAt(index);
        head.Free();
    }

    void AddTo(Span<float> output, Span<float> block, float presenceChange)
    {
        float toLeft = LeftGain, toRight = RightGain, sum = 0f;
        foreach (float sample in block) sum += sample;
        if (!float.IsFinite(sum)) block.Clear();    // one bad number would stay in the reverb for ever

        float leftChange = (toLeft - left) / AudioSystem.BlockFrames, rightChange = (toRight - right) / AudioSystem.BlockFrames;
        for (int i = 0; i < block.Length; i += 2)
        {
            presence = Math.Clamp(presence + presenceChange, 0f, 1f);
            output[i] += block[i] * (left += leftChange) * presence;
            output[i + 1] += block[i + 1] * (right += rightChange) * presence;
        }
        (left, right) = (toLeft, toRight);
    }
}
