using Vantor.Data;
using Vantor.Race;
using Vantor.Story;

namespace Vantor.UI.Online;

/// <summary>Remembers the track and course that were last raced for the record boards.</summary>
public static class RecordsSelection
{
    const string TrackKey = "records_selected_track_v1", CourseKey = "records_selected_course_v1", Loop = "loop";

    public static TrackDefinition ResolveInitialTrack(IReadOnlyList<TrackDefinition> tracks)
    {
        TrackDefinition Named(string id) => tracks.FirstOrDefault(track => track?.Id == id);

        if (tracks == null) return null;
        return Named(Preferences.GetString(TrackKey, "")) ?? Named(TrackUnlocks.DefaultTrackId) ?? tracks.FirstOrDefault(t => t != null);
    }

    public static void RestoreSelectedCourse()
    {
        RecordKey.SetFullLoop(false);
        if (SelectionState.SelectedTrack is not { HasStages: true } track) return;

        string course = Preferences.GetString(CourseKey, "");
        if (course == Loop && LoopOpen(track))
        {
            RecordKey.SetFullLoop(true);
            SelectionState.SelectedStage = track.DefaultStage;
        }
        else if (track.FindStage(course) is { } stage && TrackUnlocks.IsStageUnlocked(track, course)) SelectionState.SelectedStage = stage;
    }

    public static void CommitSelectedTrack()
    {
        if (SelectionState.SelectedTrack is not { } track) return;
        Preferences.SetString(TrackKey, track.Id);
        Preferences.SetString(CourseKey, RecordKey.RacingFullLoop ? Loop : SelectionState.SelectedStageId ?? "");
        Preferences.Save();
    }

    public static bool LoopOpen(TrackDefinition track) =>
        RecordKey.HasLoopBoard(track) && track.Stages.All(stage => TrackUnlocks.IsStageUnlocked(track, stage.Id));
}
