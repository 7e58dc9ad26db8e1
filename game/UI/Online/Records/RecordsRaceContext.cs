/*
 * Holds the static state that a records run carries from the track selection to the launch:
 * whether such a run is planned, the row to beat and the challenged friend. BeginTrackSelection
 * and BeginFriendChallenge are the two ways in; both set Active, without which CommitTrack,
 * SelectTarget and SetRule do nothing. Clear ends the run's context. The rule and the full loop
 * live in RecordKey and the track in SelectionState, so the methods here keep those in step.
 */
using Vantor.Online;
using Vantor.Race;

namespace Vantor.UI.Online;

/// <summary>Says that the coming run is one for the record boards, and whose ghost it races.</summary>
public static class RecordsRaceContext
{
    /// <summary>
    /// A request good for one reading: BeginFriendChallenge sets it and ConsumePreferFriends takes
    /// it back.
    /// </summary>
    static bool preferFriends;

    /// <summary>
    /// Static state outlives a reset of the game loop, so it is emptied by hand. The handler is
    /// attached when the class is first used.
    /// </summary>
    static RecordsRaceContext() =>
        GameLoop.Resetting += () =>
        {
            Active = false;
            SelectingTrack = false;
            TargetRow = null;
            preferFriends = false;
            Challenged = null;
        };

    public static bool Active { get; set; }

    /// <summary>The track selection is picking the run's track.</summary>
    public static bool SelectingTrack { get; private set; }

    public static LeaderboardRow? TargetRow { get; private set; }

    /// <summary>The profile id of the friend who is to be beaten, wherever they stand.</summary>
    public static string? Challenged { get; set; }

    /// <summary>
    /// The track must be selected before RestoreSelectedCourse, which reads it to decide whether
    /// the stored course fits.
    /// </summary>
    public static void BeginTrackSelection()
    {
        Active = true;
        SelectingTrack = true;
        TargetRow = null;
        Challenged = null;
        RecordKey.SetRule(RecordRule.YourBuild);
        SelectionState.SelectedTrack = RecordsSelection.ResolveInitialTrack(ContentRegistry.Tracks)!;
        RecordsSelection.RestoreSelectedCourse();
        AdoptPlayerCar();
    }

    /// <summary>
    /// Rule, loop, track and stage are set before CommitSelectedTrack, which stores them as the
    /// last raced course. A null stage leaves the selected stage as it is. The car filter is
    /// switched off so that the board is not narrowed to one car.
    /// </summary>
    public static void BeginFriendChallenge(
        TrackDefinition track, TrackStageDefinition? stage, GameMode mode, RecordRule rule, bool fullLoop, string? friendId = null)
    {
        Active = true;
        SelectingTrack = false;
        TargetRow = null;
        Challenged = friendId;
        LeaderboardFilterState.FilterByCar = false;
        RecordKey.SetRule(rule);
        RecordKey.SetFullLoop(fullLoop);
        SelectionState.SelectedTrack = track;
        if (stage != null) SelectionState.SelectedStage = stage;
        AdoptPlayerCar();
        RecordsSelection.CommitSelectedTrack();
        SelectionState.SelectedGameMode = mode;
        preferFriends = true;
    }

    public static void CommitTrack()
    {
        if (!Active) return;
        (SelectingTrack, TargetRow) = (false, null);
        RecordsSelection.CommitSelectedTrack();
    }

    public static void Clear()
    {
        Active = false;
        SelectingTrack = false;
        TargetRow = null;
        Challenged = null;
        RecordKey.SetRule(RecordRule.EqualPerformance);
        RecordKey.SetFullLoop(false);
    }

    /// <summary>
    /// Null takes the target away, and the launch then arms no ghost.
    /// </summary>
    public static void SelectTarget(LeaderboardRow? row)
    {
        if (Active) TargetRow = row;
    }

    public static void SetRule(RecordRule rule)
    {
        if (!Active || rule == RecordKey.ActiveRule) return;
        RecordKey.SetRule(rule);
        // The row came from the other rule's board, so its rank and result no longer apply.
        TargetRow = null;
    }

    /// <summary>
    /// Becomes true only in an active context; outside one the value stays as it was.
    /// </summary>
    public static void ReturnToTrackSelection() => SelectingTrack |= Active;

    /// <summary>
    /// Reads and clears in one assignment, so a second call returns false until the next friend
    /// challenge.
    /// </summary>
    public static bool ConsumePreferFriends()
    {
        (bool preferred, preferFriends) = (preferFriends, false);
        return preferred;
    }

    public static void AdoptPlayerCar() => CarInventory.SelectActiveCar();

    public static bool HasGhost(LeaderboardRow row) => !string.IsNullOrWhiteSpace(row?.ghost_path);

    public static string FormatBoardName(LeaderboardRow row)
    {
        // The player's own row wins over its username. A null row fails this test and ends as
        // "PLAYER" below.
        if (row is { is_me: true }) return "YOU";
        return string.IsNullOrWhiteSpace(row?.username) ? "PLAYER" : row.username;
    }

    public static string FormatResult(LeaderboardRow row, bool drift)
    {
        if (row == null) return "-";
        return drift ? LocaleFormatting.Integer(row.score) : FormatTime(row.time_ms);
    }

    /// <summary>
    /// Integer division cuts the parts out: 83456 gives 1 minute, 83 % 60 = 23 seconds and 456
    /// thousandths, so "1:23.456". Hours are not split off: 3600000 reads "60:00.000". Zero and
    /// negative times count as no result.
    /// </summary>
    public static string FormatTime(int milliseconds) =>
        milliseconds < 1 ? "-" : $"{milliseconds / 60000}:{milliseconds / 1000 % 60:00}.{milliseconds % 1000:000}";
}
