using Vantor.Race;

namespace Vantor.Replay;

public enum ReplayCameraMode { Auto, TV, Chase, Bonnet }

/// <summary>Keeps the last race and shows it again. This file holds the clock and the viewer's controls.</summary>
public sealed partial class LastRaceReplayManager : RaceService<LastRaceReplayManager>
{
    const int CameraModeCount = 4;
    const string Unknown = "--";

    public static readonly float[] PlaybackSpeeds = [0.25f, 0.5f, 1f, 2f];

    /// <summary>Who was watched until he left. Once the film is back where he drives, it is his again.</summary>
    ReplayActor? outlasted;

    /// <summary>Raised after every change that a screen must show.</summary>
    public event Action PlaybackChanged;

    /// <summary>The car that a running replay follows.</summary>
    public static ReplayActor? Watched => Instance is { PlaybackActive: true } replay ? replay.TargetActor : null;

    /// <summary>How far the replay on screen has got; 0 without one.</summary>
    public static float WatchedTime => Instance is { PlaybackActive: true } replay ? replay.PlaybackTime : 0f;

    [MemberNotNullWhen(true, nameof(Recording))]
    public bool PlaybackActive { get; private set; }
    public bool Playing { get; private set; }

    /// <summary>The viewer has the film in hand: it stands until he lets go.</summary>
    public bool Held { get; set; }

    /// <summary>Neither paused nor in hand.</summary>
    public bool Runs => Playing && !Held;

    public float PlaybackTime { get; private set; }
    public float PlaybackSpeed { get; private set; } = 1f;
    public bool GaugeVisible { get; private set; } = true;
    public ReplayCameraMode CameraMode { get; private set; }

    public int FieldSize => actors.Count;

    public ReplayActor? TargetActor => actors.Count > 0 ? actors[targetActorIndex] : null;

    public int TargetCarIndex => actors.Count > 0 ? actorCarIndices[targetActorIndex] : Recording?.PlayerIndex ?? 0;

    public int TargetPosition
    {
        get
        {
            if (TargetActor is not { } target) return 0;
            int position = 1;
            // In a chase whoever was caught is out of it; in a replay from files he has arrived.
            foreach (ReplayActor actor in actors) position += (actor.IsThere || Recording!.FromFile) && actor.IsAheadOf(target) ? 1 : 0;
            return position;
        }
    }

    public ReplayCameraShot ActiveShot => CameraDirector?.CurrentShot ?? ReplayCameraShot.TV;

    public string TrackName
    {
        get
        {
            if (Recording?.TrackKey is not { Length: > 0 } key) return "";
            int suffix = key.IndexOf("__", StringComparison.Ordinal);
            return ContentRegistry.GetTrackById(suffix > 0 ? key[..suffix] : key)?.DisplayName ?? "";
        }
    }

    public string TargetName => TargetCar?.Name ?? Unknown;

    public string TargetCarName => ContentRegistry.GetCarById(TargetCar?.CarId)?.DisplayName ?? Unknown;

    float Pace => Runs ? PlaybackSpeed : 0f;

    ReplayCarRecording? TargetCar => Recording?.Cars.ElementAtOrDefault(TargetCarIndex);

    /// <summary>At the end it starts over.</summary>
    public void TogglePlaying()
    {
        if (!PlaybackActive) return;
        if (PlaybackTime >= Recording.Duration - 0.001f) Seek(0f);
        Playing = !Playing;
        ApplyPlayback(discontinuity: false);
        PlaybackChanged.Raise();
    }

    public void Seek(float time)
    {
        if (!PlaybackActive) return;
        PlaybackTime = Maths.Clamp(time, 0f, Recording.Duration);
        ApplyPlayback(discontinuity: true);
        PlaybackChanged.Raise();
    }

    public void Skip(float seconds) => Seek(PlaybackTime + seconds);

    public void CycleSpeed()
    {
        PlaybackSpeed = PlaybackSpeeds[(Array.IndexOf(PlaybackSpeeds, PlaybackSpeed) + 1) % PlaybackSpeeds.Length];
        ApplyPlayback(discontinuity: false);
        PlaybackChanged.Raise();
    }

    public void CycleTarget(int direction)
    {
        if (actors.Count < 2) return;
        outlasted = null;
        int next = targetActorIndex;
        do next = Maths.Wrap(next + direction, actors.Count);
        while (!actors[next].Stays && next != targetActorIndex);
        targetActorIndex = next;
        CutTo();
    }

    public void CycleCameraMode(int direction) => SetCameraMode((ReplayCameraMode)Maths.Wrap((int)CameraMode + direction, CameraModeCount));

    public void SetCameraMode(ReplayCameraMode mode)
    {
        if (mode == CameraMode) return;
        CameraMode = mode;
        CutTo();
    }

    public void ToggleGauge()
    {
        GaugeVisible = !GaugeVisible;
        PlaybackChanged.Raise();
    }

    protected override void OnEnable()
    {
        FinishLineTrigger.RunStarted += OnRunStarted;
        FinishLineTrigger.RunFinished += OnRunFinished;
    }

    protected override void OnDisable()
    {
        FinishLineTrigger.RunStarted -= OnRunStarted;
        FinishLineTrigger.RunFinished -= OnRunFinished;
        StopCapture();
        EndPlayback();
    }

    protected override void OnFrame()
    {
        if (PlaybackActive) JoinNext();
        if (!PlaybackActive || !Playing || GameManager.Instance is { HeldForReveal: true }) return;
        PlaybackTime = MathF.Min(PlaybackTime + Time.UnscaledFrame * Pace, Recording.Duration);
        Playing = Held || PlaybackTime < Recording.Duration;
        ApplyPlayback(discontinuity: false);
        if (!Playing) PlaybackChanged.Raise();
    }

    /// <summary>Smoke, flames, rain and everything else that moves keep the cars' pace.</summary>
    void ApplyPlayback(bool discontinuity)
    {
        Time.Scale = Pace;
        foreach (ReplayActor actor in actors)
        {
            if (actor.IsAlive()) actor.Apply(PlaybackTime, discontinuity, Pace);
        }
        if (outlasted is { IsThere: true })
        {
            (targetActorIndex, outlasted) = (actors.IndexOf(outlasted), null);
            CutTo();
        }
        if (TargetActor is not { IsThere: false } gone) return;
        ReplayActor chosen = outlasted ?? gone;
        CycleTarget(1);
        outlasted = chosen;
    }

    void CutTo()
    {
        CameraDirector?.Cut();
        PlaybackChanged.Raise();
    }
}
