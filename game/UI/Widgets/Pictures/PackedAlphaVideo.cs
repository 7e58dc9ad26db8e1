namespace Vantor.UI.Widgets;

/// <summary>
/// Shows a film with transparency in a raw image. It hides the image until a frame is there, can wait parked on the first frame to
/// start without delay, and can loop with a rest on the last.
/// </summary>
public sealed class PackedAlphaVideo : Component
{
    const string LogTag = "[PackedAlphaVideo] ";
    const float ShortestHold = 0.0001f;

    [Authored] VideoPlayer player;
    [Authored] RawImage image;
    [Authored] bool loop;
    [Authored] float endHold;

    RenderTexture? target;
    bool playRequested, visible = true;
    float holdLeft;

    public bool HasFrame { get; private set; }
    public bool Finished { get; private set; }
    public bool Failed { get; private set; }
    public bool Prepared => player is { IsPrepared: true };
    public int Frame => HasFrame ? player.Frame : -1;
    public RawImage Image => image;

    public bool Visible
    {
        get => visible;
        set
        {
            visible = value;
            ShowImage();
        }
    }

    /// <summary>Gets the first frame ready.</summary>
    public void Prepare()
    {
        if (Failed || player?.Clip is not { } clip) return;
        target ??= new RenderTexture(clip.width, clip.height) { Name = "PackedAlphaVideo " + clip.Name };
        image.Picture = player.Target = target;
        player.Prepare();
    }

    /// <param name="pauseAt">It waits on this frame for <see cref="Resume"/>.</param>
    public void PlayFromStart(int pauseAt = int.MaxValue)
    {
        if (!Rewind()) return;
        player.PauseFrame = pauseAt;
        playRequested = true;
        if (Prepared) player.Play();
    }

    public void Park()
    {
        if (!Rewind()) return;
        playRequested = false;
        if (HasFrame) player.Pause();
    }

    public void Resume()
    {
        if (Failed || Finished || player == null) return;
        player.PauseFrame = int.MaxValue;
        player.Play();
    }

    public void Release()
    {
        player?.Stop();
        player?.Target = null;
        image?.Picture = null;
        target?.Destroy();
        target = null;
        HasFrame = false;
        playRequested = false;
        holdLeft = 0f;
        ShowImage();
    }

    protected override void OnCreate()
    {
        ShowImage();
        if (player == null || image == null)
        {
            Fail("Player or image is not assigned.");
            return;
        }

        // A parked clip plays too, as far as its first frame.
        player.Prepared += player.Play;
        player.FrameReady += OnFrameReady;
        player.Ended += OnEnded;
        player.Failed += Fail;
    }

    protected override void OnFrame()
    {
        if (holdLeft <= 0f) return;
        holdLeft -= Time.UnscaledFrame;
        if (holdLeft <= 0f) PlayFromStart();
    }

    protected override void OnDestroy() => Release();

    bool Rewind()
    {
        if (Failed || player == null) return false;
        (Finished, holdLeft) = (false, 0f);
        if (Prepared) player.Frame = 0;
        else Prepare();
        return true;
    }

    void OnFrameReady()
    {
        if (HasFrame) return;
        if (!playRequested) player.Pause();
        HasFrame = true;
        ShowImage();
    }

    void OnEnded()
    {
        if (loop) holdLeft = Math.Max(endHold, ShortestHold);
        else Finished = true;
    }

    void Fail(string reason)
    {
        Log.Error(LogTag + reason);
        Failed = true;
        ShowImage();
    }

    void ShowImage() => image?.Enabled = visible && HasFrame && !Failed;
}
