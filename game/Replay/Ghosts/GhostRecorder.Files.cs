using Vantor.Data;
using Vantor.Online;
using Vantor.Race;

namespace Vantor.Replay;

// Where the local ghosts lie. A key or car id that would lead out of the player's folder names no file: its path is null.
public sealed partial class GhostRecorder
{
    /// <summary>The selected track and its direction, whatever the stage.</summary>
    public static string CurrentTrackKey() =>
        (SelectionState.SelectedTrack?.Name ?? Scenes.ActiveName) + (SelectionState.RaceReversed ? RecordKey.ReverseSuffix : "");

    public static string GhostFilePath(string trackKey) => PathOf(trackKey);

    public static string CarGhostFilePath(string trackKey, string carId) => PathOf($"{trackKey}__car_{carId}");

    public static string DriftGhostFilePath(string trackKey, string carId) => PathOf($"{trackKey}__drift_{carId}");

    /// <summary>Without a car id, the ghost of the course's best. The file is kept aside.</summary>
    public static void DeleteTimeGhost(string trackKey, string carId)
    {
        if (string.IsNullOrEmpty(trackKey)) return;
        string path = string.IsNullOrEmpty(carId) ? GhostFilePath(trackKey) : CarGhostFilePath(trackKey, carId);
        SetAside(path, $"[Records] Could not delete the reset time ghost '{path}'");
    }

    public static void DeleteDriftGhost(string trackKey, string carId)
    {
        if (string.IsNullOrEmpty(trackKey) || string.IsNullOrEmpty(carId)) return;
        string path = DriftGhostFilePath(trackKey, carId);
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
            foreach (string path in (string[])[CarGhostFilePath(track, car.Id), DriftGhostFilePath(track, car.Id)])
                Delete(path, "[GhostRecorder] reset_best: failed to delete car ghost file");
        }
        bool deleted = Delete(GhostFilePath(track), "[GhostRecorder] reset_best: failed to delete ghost file");
        Log.Info($"[GhostRecorder] Reset best run for '{track}' ({count} time/drift record(s) cleared, "
            + $"ghost file {(deleted ? "deleted" : "absent")}). Reload the scene to drop the in-memory ghost.");
    }

    static string PathOf(string name) =>
        name == null || name.ContainsAny('/', '\\') || name.Contains("..") ? null : Path.Combine(Folders.Persistent, $"ghost_{name}.bin");

    static void SetAside(string path, string failure)
    {
        if (File.Exists(path))
            OnlineFiles.Try(() => File.Move(path, path + ".old", overwrite: true), error => Log.Warning($"{failure}: {error}"));
    }

    static bool Delete(string path, string failure) =>
        File.Exists(path) && OnlineFiles.Try(() => File.Delete(path), error => Log.Warning($"{failure}: {error}"));
}
