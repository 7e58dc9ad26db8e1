/*
 * Gives the daily event, the online panel, ranked play and the record screens their text keys as
 * compile-time strings, so a misspelt constant name stops the build, where a misspelt literal
 * would pass. A constant's name is its key without dots and underscores, with a capital at the
 * start of each piece: ui.daily.board.empty becomes UiDailyBoardEmpty. That drops the difference
 * between the two separators, so the key can't be worked back from the name and has to be read
 * from the value. The keys start with ui, which keeps them apart from the content keys that
 * ContentLocalization.Field builds.
 */
namespace Vantor.Localization;

public static partial class LocKey
{
    /// <summary>
    /// Easily confused with UiDailyAttemptUsed, whose key is ui.daily.attempt.used. Both are plain
    /// strings and compile in the same places, so a swap shows up only as the wrong text on screen.
    /// </summary>
    public const string UiDailyActionAttemptUsed = "ui.daily.action.attempt_used";
    public const string UiDailyActionCompleted = "ui.daily.action.completed";
    public const string UiDailyActionEnter = "ui.daily.action.enter";
    /// <summary>
    /// Loading has a separate key in five daily groups: action, board, course, leaderboard and
    /// previous. A translation changed under one of them leaves the other four as they were.
    /// </summary>
    public const string UiDailyActionLoading = "ui.daily.action.loading";
    public const string UiDailyActionReconnectToEnter = "ui.daily.action.reconnect_to_enter";
    public const string UiDailyActionUnavailable = "ui.daily.action.unavailable";
    public const string UiDailyAttemptComplete = "ui.daily.attempt.complete";
    public const string UiDailyAttemptContacting = "ui.daily.attempt.contacting";
    public const string UiDailyAttemptReady = "ui.daily.attempt.ready";
    public const string UiDailyAttemptTryLater = "ui.daily.attempt.try_later";
    public const string UiDailyAttemptUnavailable = "ui.daily.attempt.unavailable";
    public const string UiDailyAttemptUsed = "ui.daily.attempt.used";
    /// <summary>
    /// The board group is not a short form of the leaderboard group further down. Both have an
    /// empty and a loading key, but the board says offline where the leaderboard says unavailable,
    /// so one prefix can't simply be exchanged for the other.
    /// </summary>
    public const string UiDailyBoardEmpty = "ui.daily.board.empty";
    public const string UiDailyBoardGap = "ui.daily.board.gap";
    public const string UiDailyBoardLevel = "ui.daily.board.level";
    public const string UiDailyBoardLoading = "ui.daily.board.loading";
    public const string UiDailyBoardOffline = "ui.daily.board.offline";
    public const string UiDailyBoardUnrated = "ui.daily.board.unrated";
    public const string UiDailyBoardYou = "ui.daily.board.you";
    public const string UiDailyConditionsClear = "ui.daily.conditions.clear";
    /// <summary>
    /// The negative is a key of its own, no_collisions beside collisions and no_traffic beside
    /// traffic. A locale can therefore word it as a whole phrase, with no need to join a "no" to
    /// the positive text.
    /// </summary>
    public const string UiDailyConditionsCollisions = "ui.daily.conditions.collisions";
    public const string UiDailyConditionsNoCollisions = "ui.daily.conditions.no_collisions";
    public const string UiDailyConditionsNoTraffic = "ui.daily.conditions.no_traffic";
    public const string UiDailyConditionsStandard = "ui.daily.conditions.standard";
    /// <summary>
    /// This key is also the beginning of ui.daily.conditions.summary_laps. A plain text search or
    /// replace for it hits both, so match the whole word when renaming one of them.
    /// </summary>
    public const string UiDailyConditionsSummary = "ui.daily.conditions.summary";
    public const string UiDailyConditionsSummaryLaps = "ui.daily.conditions.summary_laps";
    public const string UiDailyConditionsTraffic = "ui.daily.conditions.traffic";
    public const string UiDailyCourseLoading = "ui.daily.course.loading";
    public const string UiDailyCourseOffline = "ui.daily.course.offline";
    public const string UiDailyDeadlineClosed = "ui.daily.deadline.closed";
    /// <summary>
    /// Deadline and timer both have closed, hours and minutes, but daily_reset exists only under
    /// deadline. Code that swaps one prefix for the other would ask for a timer key that is not
    /// declared here.
    /// </summary>
    public const string UiDailyDeadlineDailyReset = "ui.daily.deadline.daily_reset";
    public const string UiDailyDeadlineHours = "ui.daily.deadline.hours";
    public const string UiDailyDeadlineMinutes = "ui.daily.deadline.minutes";
    public const string UiDailyDirectionForward = "ui.daily.direction.forward";
    public const string UiDailyDirectionReverse = "ui.daily.direction.reverse";
    public const string UiDailyErrorAccountRequired = "ui.daily.error.account_required";
    public const string UiDailyErrorLoadFailed = "ui.daily.error.load_failed";
    public const string UiDailyErrorReconnect = "ui.daily.error.reconnect";
    /// <summary>
    /// The number is a piece of its own in the key, top_10, but the name closes the gap to Top10.
    /// Compare UiCustomPlayer1Car, where the digit belongs to the word before it: player1_car.
    /// </summary>
    public const string UiDailyLabelFinalTop10 = "ui.daily.label.final_top_10";
    public const string UiDailyLabelPreviousDay = "ui.daily.label.previous_day";
    public const string UiDailyLeaderboardEmpty = "ui.daily.leaderboard.empty";
    public const string UiDailyLeaderboardLoading = "ui.daily.leaderboard.loading";
    public const string UiDailyLeaderboardUnavailable = "ui.daily.leaderboard.unavailable";
    public const string UiDailyPreviousLoading = "ui.daily.previous.loading";
    public const string UiDailyPreviousNone = "ui.daily.previous.none";
    public const string UiDailyPreviousNotParticipated = "ui.daily.previous.not_participated";
    public const string UiDailyPreviousOffline = "ui.daily.previous.offline";
    public const string UiDailyPreviousPercentile = "ui.daily.previous.percentile";
    public const string UiDailyPreviousRank = "ui.daily.previous.rank";
    public const string UiDailyPreviousRoute = "ui.daily.previous.route";
    public const string UiDailyRouteLine = "ui.daily.route.line";
    public const string UiDailyStageFullCourse = "ui.daily.stage.full_course";
    public const string UiDailyTimerClosed = "ui.daily.timer.closed";
    public const string UiDailyTimerHours = "ui.daily.timer.hours";
    public const string UiDailyTimerMinutes = "ui.daily.timer.minutes";

    /// <summary>
    /// The second segment is the single word dailyrace, so the name has a small r. These keys are
    /// outside the ui.daily group: a filter on "ui.daily" catches both groups, while "ui.daily."
    /// with the closing dot leaves these out.
    /// </summary>
    public const string UiDailyraceAccountProblemBody = "ui.dailyrace.account_problem_body";
    public const string UiDailyraceAccountProblemTitle = "ui.dailyrace.account_problem_title";
    public const string UiDailyraceLaps = "ui.dailyrace.laps";
    /// <summary>
    /// One of four body and title pairs, with account_problem, no_account and offline. The two
    /// halves share a stem, so renaming a stem means changing two constants and two keys together.
    /// </summary>
    public const string UiDailyraceLoadingBody = "ui.dailyrace.loading_body";
    public const string UiDailyraceLoadingTitle = "ui.dailyrace.loading_title";
    public const string UiDailyraceNoAccountBody = "ui.dailyrace.no_account_body";
    public const string UiDailyraceNoAccountTitle = "ui.dailyrace.no_account_title";
    public const string UiDailyraceOfflineBody = "ui.dailyrace.offline_body";
    public const string UiDailyraceOfflineTitle = "ui.dailyrace.offline_title";
    public const string UiDailyraceYesterday = "ui.dailyrace.yesterday";

    /// <summary>
    /// The last segment strings several lower-case words together with underscores. Only the
    /// underscores start a new capital, which is why the name has Lobbypanel and Hostbutton and not
    /// LobbyPanel and HostButton.
    /// </summary>
    public const string UiOnlineLabelLobbypanelButtonsHostbuttonTextTmp = "ui.online.label.lobbypanel_buttons_hostbutton_text_tmp";
    public const string UiOnlineLabelLobbypanelButtonsJoinbuttonTextTmp = "ui.online.label.lobbypanel_buttons_joinbutton_text_tmp";
    public const string UiOnlineLabelLobbypanelLabel = "ui.online.label.lobbypanel_label";
    /// <summary>
    /// Losses, races and wins also exist under ui.ranked.record. The two sets are looked up by
    /// different keys, so a change of wording has to be made in both if the texts are meant to
    /// agree.
    /// </summary>
    public const string UiOnlineRankedLosses = "ui.online.ranked.losses";
    public const string UiOnlineRankedRaces = "ui.online.ranked.races";
    public const string UiOnlineRankedWins = "ui.online.ranked.wins";
    public const string UiOnlineRecordsAllCars = "ui.online.records.all_cars";
    public const string UiOnlineRecordsDrift = "ui.online.records.drift";
    public const string UiOnlineRecordsEmpty = "ui.online.records.empty";
    /// <summary>
    /// A hint key is the key it belongs to with _hint added. Empty, equal_performance and
    /// your_build have one; all_cars and my_car don't, so a hint can't be assumed for a given
    /// label.
    /// </summary>
    public const string UiOnlineRecordsEmptyHint = "ui.online.records.empty_hint";
    public const string UiOnlineRecordsEqualPerformance = "ui.online.records.equal_performance";
    public const string UiOnlineRecordsEqualPerformanceHint = "ui.online.records.equal_performance_hint";
    public const string UiOnlineRecordsMyCar = "ui.online.records.my_car";
    public const string UiOnlineRecordsPass = "ui.online.records.pass";
    public const string UiOnlineRecordsTimed = "ui.online.records.timed";
    public const string UiOnlineRecordsYou = "ui.online.records.you";
    public const string UiOnlineRecordsYourBuild = "ui.online.records.your_build";
    public const string UiOnlineRecordsYourBuildHint = "ui.online.records.your_build_hint";
    public const string UiOnlineSocial = "ui.online.social";

    public const string UiRankedActionFindRival = "ui.ranked.action.find_rival";
    public const string UiRankedActionFinding = "ui.ranked.action.finding";
    public const string UiRankedActionOffline = "ui.ranked.action.offline";
    public const string UiRankedActionQualify = "ui.ranked.action.qualify";
    public const string UiRankedActionRetry = "ui.ranked.action.retry";
    public const string UiRankedActionWait = "ui.ranked.action.wait";
    public const string UiRankedCarNone = "ui.ranked.car.none";
    /// <summary>
    /// Here coming_soon is a segment and body follows a dot, whereas the daily race keys join the
    /// same word with an underscore, as in loading_body. The names UiRankedComingSoonBody and
    /// UiDailyraceLoadingBody don't show that difference.
    /// </summary>
    public const string UiRankedComingSoonBody = "ui.ranked.coming_soon.body";
    public const string UiRankedComingSoonTitle = "ui.ranked.coming_soon.title";
    public const string UiRankedDescriptionSummit = "ui.ranked.description.summit";
    public const string UiRankedLabelNext = "ui.ranked.label.next";
    public const string UiRankedRecordLosses = "ui.ranked.record.losses";
    public const string UiRankedRecordRaces = "ui.ranked.record.races";
    public const string UiRankedRecordWins = "ui.ranked.record.wins";
    public const string UiRankedStatusConnecting = "ui.ranked.status.connecting";
    public const string UiRankedStatusLicense = "ui.ranked.status.license";
    public const string UiRankedStatusNoConnection = "ui.ranked.status.no_connection";
    public const string UiRankedStatusOffline = "ui.ranked.status.offline";
    public const string UiRankedStatusOneQualifier = "ui.ranked.status.one_qualifier";
    /// <summary>
    /// Record is the last piece here but the name of a group in ui.ranked.record.wins. The constant
    /// UiRankedStatusRecord is thus one text, not the parent of the three record keys.
    /// </summary>
    public const string UiRankedStatusRecord = "ui.ranked.status.record";
    public const string UiRankedStatusUnrated = "ui.ranked.status.unrated";

    /// <summary>
    /// Rankedscreen is a segment separate from ranked, so these five keys are not found under the
    /// prefix "ui.ranked." with its closing dot.
    /// </summary>
    public const string UiRankedscreenLabelFormat = "ui.rankedscreen.label.format";
    public const string UiRankedscreenLabelQualifierNote = "ui.rankedscreen.label.qualifier_note";
    public const string UiRankedscreenLabelRankedPass = "ui.rankedscreen.label.ranked_pass";
    public const string UiRankedscreenLabelStreetTune = "ui.rankedscreen.label.street_tune";
    public const string UiRankedscreenLabelYourCar = "ui.rankedscreen.label.your_car";

    public const string UiRecordsPublish = "ui.records.publish";
    public const string UiRecordsPublishPrompt = "ui.records.publish_prompt";

    public const string UiRecordsetupLabelNamesrowCarinfoLabelText = "ui.recordsetup.label.namesrow_carinfo_label_text";
    /// <summary>
    /// This key and the two after it have twins under ui.recordsmode with exactly the same last
    /// segment. Only recordsetup or recordsmode tells them apart, so check the second segment when
    /// copying one, and edit both twins if their texts should stay alike.
    /// </summary>
    public const string UiRecordsetupLabelSetupleaderboardButtonsCountrybuttonTextTmp =
        "ui.recordsetup.label.setupleaderboard_buttons_countrybutton_text_tmp";
    public const string UiRecordsetupLabelSetupleaderboardButtonsGlobalbuttonTextTmp =
        "ui.recordsetup.label.setupleaderboard_buttons_globalbutton_text_tmp";
    public const string UiRecordsetupLabelSetupleaderboardMaskScrollViewContentPlayerrecordTobeattext =
        "ui.recordsetup.label.setupleaderboard_mask_scroll_view_content_playerrecord_tobeattext";

    public const string UiRecordsmodeLabelSetupleaderboardButtonsCountrybuttonTextTmp =
        "ui.recordsmode.label.setupleaderboard_buttons_countrybutton_text_tmp";
    public const string UiRecordsmodeLabelSetupleaderboardButtonsGlobalbuttonTextTmp =
        "ui.recordsmode.label.setupleaderboard_buttons_globalbutton_text_tmp";
    public const string UiRecordsmodeLabelSetupleaderboardMaskScrollViewContentPlayerrecordTobeattext =
        "ui.recordsmode.label.setupleaderboard_mask_scroll_view_content_playerrecord_tobeattext";
}
