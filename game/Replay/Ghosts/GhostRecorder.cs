using System.Runtime.InteropServices;
using Vantor.Online;
using Vantor.Race;

namespace Vantor.Replay;

// Samples the player's car in every physics step. The last run stays here until the next one starts.
public sealed partial class GhostRecorder
{
    /// <summary>Ten minutes: no ordinary run makes the list grow.</summary>
    const int UsualFrames = 30_000;

    readonly List<Sample> samples = new(UsualFrames);
    bool recording, versusCapture, suppressCurrentRun;
    string trackKey;
    GhostMetadata recordingMetadata;
    int[]? pendingSplits;

    static GhostRecorder() => GameLoop.Resetting += static () => (NewGhostSaved, NewCarBestSaved) = (null, null);

    /// <summary>The course has a new best, and its ghost is on disk.</summary>
    public static event Action? NewGhostSaved;

    /// <summary>With the course's key and the car's id.</summary>
    public static event Action<string, string>? NewCarBestSaved;

    public static GhostRecorder? Instance { get; private set; }

    /// <summary>The id of the ghost that was saved last; null when that failed.</summary>
    public string? SavedGhostId { get; private set; }

    public byte[] BuildGhostBytes() => BuildGhostBytes(recordingMetadata, pendingSplits, CollectionsMarshal.AsSpan(samples));

    public bool TryGetLastRunBytes([NotNullWhen(true)] out byte[]? bytes)
    {
        bytes = null;
        if (samples.Count == 0) return false;
        byte[]? built = null;
        OnlineFiles.Try(() => built = BuildGhostBytes(), error => Log.Warning($"[Ranked] Could not package the finished ghost: {error}"));
        return (bytes = built) != null;
    }

    public bool TryCopyLastRunFrames(List<GhostRecordingFrame> destination, out float frameInterval)
    {
        frameInterval = Time.Step;
        if (destination == null || samples.Count == 0) return false;
        destination.Clear();
        destination.EnsureCapacity(samples.Count);
        foreach (Sample sample in samples) destination.Add(new(sample.Position, sample.Rotation, sample.Nitro));
        return true;
    }

    public VersusGhostRecording BuildVersusRecording()
    {
        VersusGhostRecording versus = VersusGhosts.Dressed(recordingMetadata);
        versus.Positions = [.. samples.Select(sample => sample.Position)];
        versus.Rotations = [.. samples.Select(sample => sample.Rotation)];
        versus.FrameInterval = Time.Step;
        return versus;
    }

    /// <summary>The file that was there stays whole until the new one is.</summary>
    public bool SaveGhost(string? path)
    {
        SavedGhostId = null;
        void Write()
        {
            ArgumentException.ThrowIfNullOrEmpty(path);
            byte[] ghost = BuildGhostBytes();
            LateFlush.Write(path, ghost);
            SavedGhostId = GhostFormat.IdOf(ghost);
        }

        return OnlineFiles.Try(Write, error => Log.Warning($"[GhostRecorder] Save failed: {error}"));
    }

    protected override void OnFirstFrame() => trackKey ??= RecordKey.Current();

    protected override void OnEnable()
    {
        Instance = this;
        GameManager.Instance?.ContentSpawned += Rehearse;
        FinishLineTrigger.RunStarted += OnRunStarted;
        FinishLineTrigger.RunFinished += OnRunFinished;
    }

    protected override void OnDisable()
    {
        if (Instance == this) Instance = null;
        GameManager.Instance?.ContentSpawned -= Rehearse;
        FinishLineTrigger.RunStarted -= OnRunStarted;
        FinishLineTrigger.RunFinished -= OnRunFinished;
    }

    protected override void OnPhysicsStep()
    {
        // A run that is abandoned never finishes.
        recording &= FinishLineTrigger.IsRunUnderWay;
        if (!recording || GameManager.Instance?.PlayerCar is not { } car) return;
        (Vector3 position, Quaternion rotation, bool nitro) = Puppet.PoseOf(car);
        samples.Add(Sample.Of(position, rotation, car.SteeringInput, car.DriftState01, nitro));
    }

    // What is done for the first time takes long, and a cover still hides it now.
    static void Rehearse() => CaptureCurrentMetadata();

    void OnRunStarted()
    {
        trackKey = RecordKey.Current();
        samples.Clear();
        suppressCurrentRun = GameManager.IsTwoPlayerRace;
        recording = !suppressCurrentRun;
        versusCapture = recording && VersusContext.Phase == VersusPhase.Player1Racing;
        if (recording) recordingMetadata = CaptureCurrentMetadata();
    }

    void OnRunFinished()
    {
        (bool online, bool firstPlayer) = (suppressCurrentRun || GameManager.IsTwoPlayerRace, versusCapture);
        recording = versusCapture = suppressCurrentRun = false;
        if (online) return;
        if (firstPlayer) VersusContext.Player1Ghost = BuildVersusRecording();
        else Settle();
    }
}
