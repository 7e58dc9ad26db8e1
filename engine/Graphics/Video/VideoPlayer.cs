namespace Vantor.Engine;

/// <summary>
/// Plays a clip into a texture on unscaled time, dropping the frames that it is late for. It never starts or loops by itself.
/// </summary>
public sealed class VideoPlayer : Component
{
    static readonly ShaderId FrameId = "_Frame", StillId = "_MainTex", StillUvId = "_StillUv";

    [Authored] VideoClip? clip;

    readonly PropertyBlock block = new();
    Action? paint;
    bool preparing;
    float seconds;
    int announced = -1, painted = -1;

    public event Action? Prepared, FrameReady, Ended;
    public event Action<string>? Failed;

    public VideoClip? Clip => clip;
    public RenderTexture? Target { get; set => (field, painted) = (value, -1); }
    public bool IsPrepared { get; private set; }
    public bool IsPlaying { get; private set; }

    public int Frame
    {
        get => clip == null ? -1 : Math.Min((int)(seconds * clip.frameRate), clip.frameCount - 1);
        set => seconds = clip == null ? 0f : value / clip.frameRate;
    }

    /// <summary>It gets no further, however late it is, until it is told to play on to a later one.</summary>
    public int PauseFrame { get; set; } = int.MaxValue;

    /// <summary>Answers with <see cref="Prepared"/> or <see cref="Failed"/> in a later frame.</summary>
    public void Prepare() => preparing = !IsPrepared;

    public void Play()
    {
        Prepare();
        IsPlaying = true;
    }

    public void Pause() => IsPlaying = false;

    public void Stop()
    {
        IsPlaying = IsPrepared = preparing = false;
        (seconds, announced) = (0f, -1);
    }

    protected override void OnEnable() => Graphics.BeforeFrame += Refresh;

    protected override void OnDisable() => Graphics.BeforeFrame -= Refresh;

    protected override void OnFrame()
    {
        if (preparing) FinishPreparing();
        if (!IsPrepared || !IsPlaying) return;

        // The clock waits for the first frame.
        if (announced >= 0) seconds += Time.UnscaledFrame;
        if (Frame >= PauseFrame) (Frame, IsPlaying) = (PauseFrame, false);
        if (announced != Frame)
        {
            announced = Frame;
            FrameReady.Raise();
        }

        if (seconds * clip!.frameRate < clip.frameCount) return;
        IsPlaying = false;
        Ended.Raise();
    }

    void FinishPreparing()
    {
        preparing = false;
        IsPrepared = clip is { painter: not null, frameCount: > 0, frameRate: > 0f };
        if (IsPrepared) Prepared.Raise();
        else Failed.Raise($"The clip \"{clip?.Name}\" has no frames to play.");
    }

    void Refresh()
    {
        if (!IsPrepared || !Target.IsAlive() || painted == Frame) return;
        painted = Frame;
        block.Set(FrameId, painted);
        block.Set(StillId, clip!.still?.Texture);
        if (clip.still is { Uv: var uv }) block.Set(StillUvId, new Vector4(uv.Min, uv.Width, uv.Height));
        Graphics.DrawInto(Target, Color.Clear, paint ??= Paint);
    }

    void Paint() => Graphics.DrawNow(new DrawItem(ScreenPass.Triangle, clip!.painter!, Matrix4x4.Identity) { Block = block });
}
