using Vantor.Online;
using Vantor.Race;

namespace Vantor.Replay;

// Where the local ghosts lie. A key or car id that would lead out of the player's folder names no file: its path is null. The save notes
// each best with its ghost's id, since the best may have come from another computer, and the file from a run of this one.
public sealed partial class GhostRecorder
{
    /// <summary>The selected track and its direction, whatever the stage.</summary>
    public static string CurrentTrackKey() =>
        (SelectionState.SelectedTrack?.Name ?? Scenes.ActiveName) + (SelectionState.RaceReversed ? RecordKey.ReverseSuffix : "");

    public static string? GhostFilePath(string trackKey) => PathOf(trackKey);

    public static string? CarGhostFilePath(string trackKey, string carId) => PathOf($"{trackKey}__car_{carId}");

    public static string? DriftGhostFilePath(string trackKey, string carId) => PathOf($"{trackKey}__drift_{carId}");

    /// <summary>The ghost of a course's best, in one car or in any; null when it is not here.</summary>
    public static byte[]? ReadTimeGhost(string trackKey, string? carId = null) => LocalRecords.FindTimed(trackKey, carId) is not { } best
        ? null
        : ReadGhost(string.IsNullOrEmpty(carId) ? GhostFilePath(trackKey) : CarGhostFilePath(trackKey, carId), best.ghost, best.build);

    public static byte[]? ReadDriftGhost(string trackKey, string carId) => LocalRecords.FindDrift(trackKey, carId) is { } best
        ? ReadGhost(DriftGhostFilePath(trackKey, carId), best.ghost, best.build)
        : null;

    /// <summary>Without a car id, the ghost of the course's best. The file is kept aside.</summary>
    public static void DeleteTimeGhost(string trackKey, string? carId)
    {
        if (string.IsNullOrEmpty(trackKey)) return;
        string? path = string.IsNullOrEmpty(carId) ? GhostFilePath(trackKey) : CarGhostFilePath(trackKey, carId);
        SetAside(path, $"[Records] Could not delete the reset time ghost '{path}'");
    }

    public static void DeleteDriftGhost(string trackKey, string carId)
    {
        if (string.IsNullOrEmpty(trackKey) || string.IsNullOrEmpty(carId)) return;
        string? path = DriftGhostFilePath(trackKey, carId);
        SetAside(path, $"[Records] Could not delete the stale drift ghost '{path}'");
    }

    /// <summary>Forgets a course's times and drift scores, with their ghosts.</summary>
    public static void ResetBestRun(string track)
    {
        if (string.IsNullOrEmpty(track))
        {
            Log.Warning("[GhostRecorder] reset_best: no track name.");
            return;
        }
        int count = LocalRecords.ClearTrack(track);
        foreach (CarDefinition car in ContentRegistry.Cars)
        {
            foreach (string? path in (string?[])[CarGhostFilePath(track, car.Id), DriftGhostFilePath(track, car.Id)])
                Delete(path, "[GhostRecorder] reset_best: failed to delete car ghost file");
        }
        bool deleted = Delete(GhostFilePath(track), "[GhostRecorder] reset_best: failed to delete ghost file");
        Log.Info($"[GhostRecorder] Reset best run for '{track}' ({count} time/drift record(s) cleared, "
            + $"ghost file {(deleted ? "deleted" : "absent")}). Reload the scene to drop the in-memory ghost.");
    }

    static string? PathOf(string name) =>
        name == null || name.ContainsAny('/', '\\') || name.Contains("..") ? null : Path.Combine(ExplorerTestSession.LocalDirectory, $"ghost_{name}.bin");

    static byte[]? ReadGhost(string? path, string? id, int build)
    {
        static byte[]? Read(string? path) => OnlineFiles.Read(path, error => Log.Warning($"[Records] Could not read '{path}': {error}"));

        byte[]? ghost = Read(path);
        // Older games kept the ghosts of every account in one place.
        if (ghost == null && build == 0 && path != null) ghost = Read(Path.Combine(Folders.Persistent, Path.GetFileName(path)));
        return ghost != null && (build == 0 || GhostFormat.IdOf(ghost) == id) ? ghost : null;
    }

    static void SetAside(string? path, string failure)
    {
        if (File.Exists(path))
            OnlineFiles.Try(() => File.Move(path, path + ".old", overwrite: true), error => Log.Warning($"{failure}: {error}"));
    }

    static bool Delete(string? path, string failure) =>
        File.Exists(path) && OnlineFiles.Try(() => File.Delete(path), error => Log.Warning($"{failure}: {error}"));
}
