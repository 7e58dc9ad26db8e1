/*
 * Fills the page with yesterday's result and swaps it with today's page. PresentPrevious writes
 * the whole page from one result, including an absent one, and PopulateLeaderboard fills its list
 * of best times. Closing the page stores a flag under SeenKey, which TakeStatus reads before it
 * opens the page by itself.
 */
using Vantor.Online;
using Vantor.Replay;
using Vantor.UI.Widgets;
using static Vantor.Localization.LocalizationService;

namespace Vantor.UI.Online;

// The page of the day before. It comes up by itself until it has been closed once.
public sealed partial class DailyRaceScreenView
{
    const string SeenPrefix = "DailyRace.PreviousSeen.";

    [Authored] Node previousDayPage;
    [Authored] Text previousDateValue, previousCourseValue, previousRouteValue, previousTimeValue, previousRankValue;
    [Authored] Text previousBracketValue, previousRewardValue, leaderboardEmptyValue;
    [Authored] Node leaderboardContent;
    [Authored] Template leaderboardRowTemplate;
    [Authored] Button personalReplayButton, topTenReplayButton, okayButton, previousDayButton;

    readonly List<DailyRaceLeaderboardRowView> leaderboardRows = [];

    /// <summary>Yesterday's page leads back to today's, and not out of both.</summary>
    public override bool OnBackRequested()
    {
        if (!previousDayPage.Active) return false;
        ClosePreviousDay();
        return true;
    }

    /// <summary>
    /// The attempt's id comes first, and the event's serves when there is none. TakeStatus must
    /// build the same key, or a closed page would come up again.
    /// </summary>
    static string SeenKey(DailyPreviousResult previous) => SeenPrefix + (previous.attempt_id ?? previous.event_id);

    /// <summary>
    /// The two pages share the screen, so one call sets both and exactly one is active.
    /// </summary>
    void ShowPreviousDay(bool shown) => (previousDayPage.Active, todayPage.Active) = (shown, !shown);

    /// <summary>
    /// Reached from the okay button and from going back. Only this path marks the result as seen:
    /// leaving the screen with the page open does not, so it comes up again next time.
    /// </summary>
    void ClosePreviousDay()
    {
        if (loadedStatus?.previous is { } previous)
        {
            Preferences.SetInt(SeenKey(previous), 1);
            Preferences.Save();
        }
        ShowPreviousDay(false);
    }

    void OpenReplay(string kind)
    {
        if (loadedStatus?.previous?.event_id is { Length: > 0 } id) DailyReplayEntryFlow.Start(id, kind);
    }

    void PresentPrevious(DailyPreviousResult? previous)
    {
        // An empty result takes the same path as a real one, which clears texts left by an earlier
        // result.
        previous ??= new();
        // Three cases follow from these two: raced fills everything, an event without the player
        // shows date, course and route with a note in place of the time, and no event leaves only
        // the note in the course's place.
        bool hasEvent = !string.IsNullOrEmpty(previous.event_id), raced = previous.participated;
        bool replays = LastRaceReplayManager.PlayerReplaysEnabled;
        previousDayButton.Node.Active = hasEvent;
        // The server shows the best runs only to those who have one among them to compare.
        personalReplayButton.Node.Active = topTenReplayButton.Node.Active = replays && raced;
        // Rank 0 is passed for a day without a run, so no place counted from 1 is marked as the
        // player's own.
        PopulateLeaderboard(hasEvent ? previous.top_ten : null, raced ? previous.rank : 0);

        TrackDefinition? track = ContentRegistry.GetTrackById(previous.track_id);
        SetText(previousDateValue, hasEvent ? previous.event_date : "");
        SetText(previousCourseValue, hasEvent
            ? DailyRaceEntryFlow.CourseName(previous.track_id, previous.track_stage_id)
            : Get(LocKey.UiDailyPreviousNone, "NO PREVIOUS-DAY RESULT"));
        SetText(previousRouteValue, hasEvent ? RouteText(track, previous.track_stage_id, previous.reverse_direction) : "");
        SetText(previousTimeValue, raced ? DailyRaceEntryFlow.FormatTime(previous.finish_time_ms)
            : hasEvent ? Get(LocKey.UiDailyPreviousNotParticipated, "YOU DID NOT PARTICIPATE") : "");
        SetText(previousRankValue, !raced ? "" : Format(LocKey.UiDailyPreviousRank, "#{rank} OF {total}",
            new { rank = LocaleFormatting.Integer(previous.rank), total = LocaleFormatting.Integer(previous.total) }));
        SetText(previousBracketValue, raced ? BracketText(previous) : "");
        SetText(previousRewardValue, raced ? DailyRaceEntryFlow.EarnedText(previous, rich: false) : "");
    }

    /// <summary>
    /// A percentile of 3.5 reads "TOP 3.5%"; at 0 there is none to show and the bracket's name is
    /// used.
    /// </summary>
    static string BracketText(DailyPreviousResult previous) => previous.percentile > 0f
        ? Format(LocKey.UiDailyPreviousPercentile, "TOP {percent}%",
            new { percent = LocaleFormatting.Number(previous.percentile, "0.##") })
        : DailyRaceEntryFlow.Bracket(previous.bracket);

    /// <summary>
    /// A null list is treated as an empty one: the rows are fitted to 0 and the empty note appears.
    /// </summary>
    void PopulateLeaderboard(DailyLeaderboardRow[]? top, int ownRank)
    {
        top ??= [];
        leaderboardEmptyValue.Node.Active = top.Length == 0;
        leaderboardEmptyValue.Value = Get(LocKey.UiDailyLeaderboardEmpty, "NO FINALIZED TIMES");
        leaderboardRows.Fit(top.Length, leaderboardRowTemplate, leaderboardContent, _ => { });
        foreach ((DailyRaceLeaderboardRowView view, DailyLeaderboardRow row) in leaderboardRows.Zip(top))
        {
            view.Bind(row.rank, row.username, DailyRaceEntryFlow.FormatTime(row.time_ms));
            // The own row is found by rank, so a player on place 47 has no mark among the ten.
            // Setting it for each row also clears marks from an earlier binding.
            view.IsOwn = row.rank == ownRank;
        }
    }
}
