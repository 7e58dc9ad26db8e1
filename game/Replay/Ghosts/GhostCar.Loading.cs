using Vantor.Online;
using Vantor.Race;
using Vantor.Story;

namespace Vantor.Replay;

// Which ghost a race gets: the one that a screen armed for its track, the first player's in a match, or else the local best.
public sealed partial class GhostCar
{
    const int LargestFile = 16 << 20;

    /// <summary>Metres from the origin that no road reaches.</summary>
    const float WorldReach = 1e6f;

    static ArmedGhost? armed;
    static int armedGhostStamp;

    GhostRun run;
    string trackKey, recordKey;
    bool versusGhostLoaded;
    int loadedGhostStamp = -1;

    static GhostCar() => GameLoop.Resetting += UseLocalBestGhost;

    /// <summary>Without bytes, it stands for a race without any ghost.</summary>
    sealed record ArmedGhost(string TrackKey, byte[]? Bytes, string Label, bool IsOwn);

    /// <summary>A run of the player's, or of somebody who drove a car of this garage.</summary>
    bool IsOwn => versusGhostLoaded || armed?.TrackKey != trackKey || armed.IsOwn;

    public static string ArmedGhostLabel => armed?.Label ?? "";

    /// <summary>It stays armed for every race on that key until something else is.</summary>
    public static void ArmLeaderboardGhost(string targetTrackKey, byte[]? bytes, string label, bool isOwn = false) =>
        Arm(new(targetTrackKey, bytes, label, isOwn));

    public static void ArmNoGhost(string targetTrackKey) => ArmLeaderboardGhost(targetTrackKey, null, "");

    /// <summary>Nothing else was armed.</summary>
    public static bool UsesLocalBest => armed == null;

    public static void UseLocalBestGhost()
    {
        if (armed != null) Arm(null);
    }

    public static byte[]? ArmedLeaderboardBytes(string trackKey) => armed?.TrackKey == trackKey ? armed?.Bytes : null;

    /// <summary>As <see cref="ReadGhost"/>, but also refuses poses that no car can have had.</summary>
    public static GhostRun ReadPlayable(byte[]? bytes)
    {
        RequireSize(bytes?.Length ?? 0);
        GhostRun ghost = ReadGhost(bytes!);
        int bad = Array.FindIndex(ghost.Frames, static frame =>
            Vector3.Abs(frame.Position).Largest > WorldReach || frame.Rotation.LengthSquared() is not (> 0.5f and < 2f));
        return bad < 0 ? ghost : throw new InvalidDataException($"Ghost frame {bad} is no pose of a car.");
    }

    static void RequireSize(long bytes)
    {
        if (bytes > LargestFile) throw new InvalidDataException($"Ghost of {bytes} bytes is too large.");
    }

    static void Arm(ArmedGhost? ghost) => (armed, armedGhostStamp) = (ghost, armedGhostStamp + 1);

    /// <summary>Whether this race has a ghost.</summary>
    bool LoadForRace()
    {
        if (GameManager.IsTwoPlayerRace || (StoryRaceContext.Active is { UsesGhost: false } && !RankedContext.IsActive)) return false;
        if (VersusContext.IsActive)
        {
            bool chasing = VersusContext.Phase == VersusPhase.Player2Racing && VersusContext.Player1Ghost is { HasFrames: true };
            if (chasing) LoadVersusGhost(VersusContext.Player1Ghost!);
            return chasing;
        }

        var keys = (GhostRecorder.CurrentTrackKey(), RecordKey.Current());
        if (run == null || keys != (trackKey, recordKey) || versusGhostLoaded || loadedGhostStamp != armedGhostStamp)
        {
            ((trackKey, recordKey), versusGhostLoaded) = (keys, false);
            TryLoadGhost();
        }
        return run != null;
    }

    void LoadVersusGhost(VersusGhostRecording recording)
    {
        GhostRecordingFrame[] frames = [.. recording.Positions.Zip(recording.Rotations, (at, turn) => new GhostRecordingFrame(at, turn))];
        run = new GhostRun(VersusGhosts.BuildOf(recording), frames, recording.FrameInterval > 0f ? recording.FrameInterval : Time.Step);
        versusGhostLoaded = true;
    }

    void TryLoadGhost()
    {
        if (string.IsNullOrEmpty(trackKey)) return;
        (run, loadedGhostStamp) = (null!, armedGhostStamp);
        try
        {
            run = (armed?.TrackKey == trackKey ? ReadArmed() : ReadLocalBest())!;
        }
        catch (Exception exception) when (GhostFormat.IsDamage(exception) || OnlineFiles.IsFileError(exception))
        {
            Log.Warning($"[GhostCar] Load failed: {exception.Message}");
        }
    }

    GhostRun? ReadArmed()
    {
        if (armed!.Bytes is not { } bytes) return null;
        GhostRun ghost = ReadPlayable(bytes);
        Log.Info($"[GhostCar] Racing leaderboard ghost {ArmedGhostLabel} on {trackKey} "
            + $"({ghost.Frames.Length} frames, {bytes.Length} bytes).");
        return ghost;
    }

    GhostRun? ReadLocalBest() => GhostRecorder.ReadTimeGhost(recordKey.OrIfEmpty(trackKey)) is { } ghost ? ReadPlayable(ghost) : null;
}
