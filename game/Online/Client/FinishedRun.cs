using Vantor.Race;
using Vantor.Replay;

namespace Vantor.Online;

/// <summary>What the online features take from a run that has just ended. Its ghost is only packed when one of them asks.</summary>
public sealed class FinishedRun(float seconds, Func<byte[]?> packGhost)
{
    public static FinishedRun Last => new(FinishLineTrigger.Instance?.RunElapsed ?? 0, LastGhost);

    public float Seconds => seconds;
    public int TimeMs => float.IsFinite(seconds) ? StageRecordPublish.TimeMs(seconds) : 1;

    /// <summary>Empty when nothing was recorded.</summary>
    public byte[] Ghost => field ??= packGhost() ?? [];

    public string Snapshot => GhostCar.ExtractVisualSnapshotJson(Ghost);

    static byte[]? LastGhost() => GhostRecorder.Instance is { } recorder && recorder.TryGetLastRunBytes(out byte[]? bytes) ? bytes : null;
}
