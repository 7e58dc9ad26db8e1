namespace Vantor.Engine;

/// <summary>
/// The one mixer and where its blocks go: to the speakers once a window is open, into an <see cref="AudioRecording"/>, or
/// nowhere. In the last two cases the frames drive it, so sound keeps exact time with a game that is stepped by hand.
/// </summary>
public static class AudioSystem
{
    public const int SampleRate = 48000, Channels = 2, BlockFrames = 512;

    static readonly List<AudioSource> sounding = [];
    static readonly List<(Voice? StartOn, Playhead Head)> commands = [];
    static SoundDevice? device;
    static double framesOwed;
    static bool wasPaused;

    /// <summary>
    /// A minimised window is silent, since nothing sees to its sounds, and stays so until its first frame: it may find the game paused.
    /// </summary>
    internal static volatile bool IsAway;

    /// <summary>The device was changed or reset. Sources play on by themselves.</summary>
    public static event Action? ConfigurationChanged;

    /// <summary>A source began a clip: how tests and tools see what is played.</summary>
    public static event Action<AudioSource, AudioClip>? Started;

    /// <summary>Seconds, counted in the samples that have been rendered.</summary>
    public static double Clock => Renderer.Clock / (double)SampleRate;

    /// <summary>
    /// Seconds by which stalls are judged, on any thread: the wall clock, or the frames' time while they drive the mixer.
    /// </summary>
    public static double WatchTime => IsRealTime ? Time.Real : Time.UnscaledNowExact;

    /// <summary>False while the blocks go nowhere, so that costly sounds need not be made.</summary>
    public static bool IsHeard => IsRealTime || Recording != null;

    /// <summary>True while the mixer has its own thread.</summary>
    public static bool IsRealTime => device != null;

    public static bool HasSpeakers => device?.HasSpeakers == true;

    /// <summary>How often the speakers ran dry.</summary>
    public static int LateBlocks => device?.LateBlocks ?? 0;

    internal static bool IsPaused { get; set; }
    internal static BlockRenderer Renderer { get; private set; } = new();
    internal static AudioRecording? Recording { get; set; }

    /// <summary>Starts the mixer's own thread. Without speakers it runs on by the clock, and takes them up when they come.</summary>
    public static void OpenDevice() => device ??= new SoundDevice(Renderer);

    public static void CloseDevice()
    {
        device?.Dispose();
        device = null;
    }

    /// <summary>Opens the speakers afresh; every source keeps its state.</summary>
    public static void ResetDevice()
    {
        device?.Reopen();
        ConfigurationChanged.Raise();
    }

    /// <summary>Renders well ahead, before something that stops every thread for longer than the usual queue lasts.</summary>
    public static void BraceForStall() => device?.Brace();

    internal static MixGraph Use(AudioMixer mixer) =>
        Renderer.Graph is { } graph && graph.Mixer == mixer ? graph : Renderer.Graph = new MixGraph(mixer);

    internal static void Follow(AudioSource source)
    {
        if (!sounding.Contains(source)) sounding.Add(source);
    }

    internal static void Send(Voice? startOn, Playhead head) => commands.Add((startOn, head));

    internal static void Announce(AudioSource source, AudioClip clip) => Started?.Invoke(source, clip);

    // Settings go before starts, so that a sound begins with the volume and pitch that its frame left it with.
    internal static void EndFrame(float seconds)
    {
        sounding.RemoveAll(static source => !source.Publish());
        int sent = 0;
        while (sent < commands.Count && Renderer.Send(commands[sent].StartOn, commands[sent].Head)) sent++;
        commands.RemoveRange(0, sent);
        Renderer.GlobalPause = IsPaused || wasPaused;
        wasPaused = IsPaused;
        IsAway = Application.IsPaused;

        if (device == null) RenderFor(seconds);
        else if (device.NoteFrame()) ConfigurationChanged.Raise();
    }

    internal static void Reset()
    {
        CloseDevice();
        PageStream.CloseAll();
        sounding.Clear();
        commands.Clear();
        (Renderer, Recording, framesOwed) = (new BlockRenderer(), null, 0);
        (IsPaused, wasPaused, IsAway) = (false, false, false);
    }

    static void RenderFor(float seconds)
    {
        for (framesOwed += (double)seconds * SampleRate; framesOwed >= BlockFrames; framesOwed -= BlockFrames)
        {
            PageStream.ServeAll();
            if (Recording != null) Recording.Take(Renderer);
            else Renderer.Render([]);
        }
    }
}
