/*
 * Stores the last track and course of the record boards in Preferences and brings them back into
 * SelectionState and RecordKey. What was stored is checked against the current unlocks before it
 * is used.
 */
using Vantor.Race;
using Vantor.Story;

namespace Vantor.UI.Online;

/// <summary>Remembers the track and course that were last raced for the record boards.</summary>
public static class RecordsSelection
{
    const string SelectedTrackKey = "records_selected_track_v1", SelectedCourseKey = "records_selected_course_v1", LoopCourse = "loop";

    public static TrackDefinition? ResolveInitialTrack(IReadOnlyList<TrackDefinition> tracks)
    {
        // Tolerates null entries in the list; an id that is not found gives null.
        TrackDefinition? Named(string id) => tracks.FirstOrDefault(track => track?.Id == id);

        if (tracks == null) return null;
        TrackDefinition? last = Named(Preferences.GetString(SelectedTrackKey, ""));
        // Another career on this computer may have come farther.
        if (last != null && TrackUnlocks.IsUnlocked(last)) return last;
        // The fallbacks are the default track, then the first entry that is not null. The result
        // is null only if the list holds no track.
        return Named(TrackUnlocks.DefaultTrackId) ?? tracks.FirstOrDefault(track => track != null);
    }

    public static void RestoreSelectedCourse()
    {
        // The loop is switched off first, so every path below that does not find it open ends on a
        // single stage. A stored stage that is unknown or locked leaves the selected stage
        // untouched.
        RecordKey.SetFullLoop(false);
        if (SelectionState.SelectedTrack is not { HasStages: true } track) return;

        string course = Preferences.GetString(SelectedCourseKey, "");
        if (course == LoopCourse && LoopOpen(track))
        {
            RecordKey.SetFullLoop(true);
            SelectionState.SelectedStage = track.DefaultStage;
        }
        else if (track.FindStage(course) is { } stage && TrackUnlocks.IsStageUnlocked(track, course)) SelectionState.SelectedStage = stage;
    }

    public static void CommitSelectedTrack()
    {
        if (SelectionState.SelectedTrack is not { } track) return;
        Preferences.SetString(SelectedTrackKey, track.Id);
        // The loop has no stage id of its own, so a fixed word stands for it;
        // RestoreSelectedCourse compares with the same word.
        Preferences.SetString(SelectedCourseKey, RecordKey.RacingFullLoop ? LoopCourse : SelectionState.SelectedStageId ?? "");
        Preferences.Save();
    }

    /// <summary>
    /// One locked stage is enough to keep the loop closed.
    /// </summary>
    public static bool LoopOpen(TrackDefinition track) =>
        RecordKey.HasLoopBoard(track) && track.Stages.All(stage => TrackUnlocks.IsStageUnlocked(track, stage.Id));
}
