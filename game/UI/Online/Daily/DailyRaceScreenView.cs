/*
 * Runs the daily race screen: it draws what is cached, asks the server for the status and then the
 * board, and keeps the countdown going. OnShow calls Redraw and Refresh; the answer passes through
 * TakeStatus, which claims yesterday's rewards, stores the status, draws it and calls FetchBoard.
 * Tick moves the pinned row and the clock and decides when to ask again. loadedStatus and
 * loadedBoard are shared with the board's and yesterday's halves, and requestVersion shuts out
 * late answers.
 */
using Vantor.Online;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;
using static Vantor.Localization.LocalizationService;

namespace Vantor.UI.Online;

/// <summary>The day's race: its course, clock, prizes and board, the way in, and on a page of its own yesterday's result.</summary>
public sealed partial class DailyRaceScreenView : ScreenController
{
    /// <summary>
    /// Two keys for the countdown that are no count of seconds: NothingShown makes the next Tick
    /// draw the timer whatever it finds, while NoEnd says that no end is known and that this has
    /// been drawn.
    /// </summary>
    const long NothingShown = long.MinValue, NoEnd = -2;
    const float FinalHourRefreshSeconds = 60f;

    [Authored] RawImage trackArt;
    [Authored] ArcadeText trackName;
    [Authored] Text timerLabel, routeLabel;
    [Authored] Graphic timerRim;
    [Authored] Button enterButton;
    [Authored] Node todayPage;
    [Authored] Color finalHourColor = new(1f, 0.32f, 0.32f);

    DailyStatus? loadedStatus;
    DailyBoard? loadedBoard;
    /// <summary>
    /// Raised on showing, on hiding and when the online state changes. Requests carry the number
    /// they started with, and their answers are dropped if it has moved on. Repeats from Tick reuse
    /// the number, so they do not shut out an answer under way.
    /// </summary>
    int requestVersion;
    long lastCountdownSecond = NothingShown;
    float nextRefresh;
    Color timerRimColor;

    static bool IsOffline => OnlineStatus.State == OnlineState.Offline;

    /// <summary>
    /// Read from loadedStatus, so a new status must be stored before the timer or the enter button
    /// is drawn.
    /// </summary>
    TimeSpan? TimeLeft => DailyRaceEntryFlow.TimeLeft(loadedStatus?.current?.ends_at);

    /// <summary>
    /// The timer is redrawn only when its key changes, though Tick looks at it each time. With 59.2
    /// seconds left the key is 60 and stays so until 59 are left.
    /// </summary>
    public override void Tick()
    {
        PinOwnRow();
        TimeSpan? left = TimeLeft;
        // Rounded up, since the end is not yet there when the last second begins.
        long key = left is { } span ? (long)Math.Ceiling(span.TotalSeconds) : NoEnd;
        if (key != lastCountdownSecond)
        {
            lastCountdownSecond = key;
            PresentTimer(left);
            // Drops the rest of the wait, so that the next day is asked for in this same call if
            // the game is online.
            if (left == TimeSpan.Zero) nextRefresh = 0f;
        }
        // The day's race is not known, or the next day has begun: it is asked for until it comes.
        bool missing = (left == null || left == TimeSpan.Zero) && OnlineStatus.IsOnline;
        // Goes on only if the race is missing or in its final hour, and only when the wait is
        // over. A missing race asks for the status; the final hour forces a fresh board every 60
        // seconds.
        if (!missing && !IsFinalHour(left) || Time.UnscaledNow < nextRefresh) return;
        nextRefresh = Time.UnscaledNow + FinalHourRefreshSeconds;
        if (missing) Refresh(requestVersion);
        else FetchBoard(requestVersion, force: true);
    }

    protected override void OnBind()
    {
        // The rim's own colour is kept before PresentTimer can paint it for the final hour.
        timerRimColor = timerRim.Color;
        BindButton(enterButton, EnterRace);
        BindButton(pinnedRow.Button, ScrollToOwnRow);
        BindButton(okayButton, ClosePreviousDay);
        BindButton(personalReplayButton, () => OpenReplay(DailyReplayEntryFlow.Personal));
        BindButton(topTenReplayButton, () => OpenReplay(DailyReplayEntryFlow.TopTen));
        BindButton(previousDayButton, () => ShowPreviousDay(true));
        OnlineStatus.Changed += OnOnlineStatusChanged;
        SupabaseBootstrap.BoardsChanged += OnBoardsChanged;
        LocalizationService.Changed += Redraw;
    }

    /// <summary>
    /// These events are static and would hold on to the screen and go on calling it if it did not
    /// leave them.
    /// </summary>
    protected override void OnUnbind()
    {
        OnlineStatus.Changed -= OnOnlineStatusChanged;
        SupabaseBootstrap.BoardsChanged -= OnBoardsChanged;
        LocalizationService.Changed -= Redraw;
    }

    protected override void OnShow()
    {
        // Whoever turns back before the start has no daily race on, whatever they race next.
        StoryRaceContext.Clear();
        DailyRaceContext.Clear();
        (loadedStatus, loadedBoard) = (SupabaseBootstrap.Instance?.CachedDailyStatus, null);
        // Today's page is set before the request, so that TakeStatus can still bring up
        // yesterday's when the answer comes.
        ShowPreviousDay(false);
        Redraw();
        Refresh(++requestVersion);
    }

    protected override void OnHide()
    {
        // Requests under way must not fill the screen after it has been hidden.
        requestVersion++;
        (loadedStatus, loadedBoard) = (null, null);
    }

    static bool IsFinalHour(TimeSpan? left) => left is { } span && span > TimeSpan.Zero && span < TimeSpan.FromHours(1);

    void EnterRace()
    {
        if (loadedStatus?.current != null) DailyRaceEntryFlow.Start();
    }

    void OnOnlineStatusChanged()
    {
        if (!Visible) return;
        Redraw();
        Refresh(++requestVersion);
    }

    void OnBoardsChanged()
    {
        if (Visible) FetchBoard(requestVersion, force: false);
    }

    /// <summary>
    /// Picks one way by the first obstacle found: no backend or a lock, then a required update,
    /// both of which only give a message. Online asks for the status; otherwise a reconnect is
    /// requested and the board is still asked for, without force. The wait is set first, so each of
    /// these outcomes holds back Tick's next try.
    /// </summary>
    void Refresh(int version)
    {
        nextRefresh = Time.UnscaledNow + FinalHourRefreshSeconds;
        if (SupabaseBootstrap.Instance is not { } backend || OnlineStatus.IsLocked)
            PresentBoardMessage(NoticeKind.Account, Get(LocKey.UiDailyErrorAccountRequired, "A VANTOR ACCOUNT IS REQUIRED"));
        else if (OnlineStatus.UpdateRequired) PresentBoardMessage(NoticeKind.Offline, Get(LocKey.UiUpdateBand, "UPDATE GAME"));
        else if (OnlineStatus.IsOnline) backend.FetchDailyStatus(status => TakeStatus(status, version));
        else
        {
            backend.RequestReconnect("Daily Race screen shown");
            FetchBoard(version, force: false);
        }
    }

    void TakeStatus(DailyStatus? status, int version)
    {
        if (!Visible || version != requestVersion) return;
        if (status?.current == null)
        {
            // A failed request gives its message only when nothing is loaded; otherwise the status
            // already on screen stays.
            if (loadedStatus == null)
                PresentBoardMessage(NoticeKind.Failed, Get(LocKey.UiDailyErrorLoadFailed, "TODAY'S EVENT COULD NOT BE LOADED"));
            return;
        }
        // The new status is stored and drawn only after the claim calls back, so the page of
        // yesterday is not filled before that.
        SupabaseBootstrap.Instance.ClaimFinalDailyRewards(status.previous, () =>
        {
            // The claim takes its own time, in which the screen may have been hidden or a newer
            // request begun, so the check is repeated.
            if (!Visible || version != requestVersion) return;
            loadedStatus = status;
            PresentStatus(status.current);
            PresentPrevious(status.previous);
            if (status.previous is { participated: true } previous && Preferences.GetInt(SeenKey(previous)) == 0) ShowPreviousDay(true);
            FetchBoard(version, force: false);
        });
    }

    /// <summary>
    /// The answer is stored even when null, and before it is drawn, since PinOwnRow reads
    /// loadedBoard with an index taken from it.
    /// </summary>
    void FetchBoard(int version, bool force) => SupabaseBootstrap.Instance?.FetchDailyBoard(board =>
    {
        if (!Visible || version != requestVersion) return;
        loadedBoard = board;
        PresentBoard(board);
    }, force);

    /// <summary>
    /// Draws again from what is loaded without asking the server, as a change of language or online
    /// state needs.
    /// </summary>
    void Redraw()
    {
        if (!Visible) return;
        if (loadedStatus?.current is { } today)
        {
            PresentStatus(today);
            PresentPrevious(loadedStatus.previous);
        }
        else PresentUnloaded();
        PresentBoard(loadedBoard);
    }

    void PresentStatus(DailyEventStatus today)
    {
        TrackDefinition? track = ContentRegistry.GetTrackById(today.track_id);
        trackName.Text = DailyRaceEntryFlow.CourseName(today.track_id, today.track_stage_id);
        trackArt.ShowSprite(track?.KeyArtFor(TrackConditions.Default(track)));
        routeLabel.Value = RouteText(track, today.track_stage_id, today.reverse_direction);
        // Makes the next Tick count as a change even within the same second, so that an end
        // already reached is acted on again.
        lastCountdownSecond = NothingShown;
        PresentTimer(TimeLeft);
        // An unknown time left is null, and null > zero is false, so the button then stays shut.
        enterButton.Interactable = OnlineStatus.IsOnline && TimeLeft > TimeSpan.Zero;
    }

    /// <summary>
    /// Stands in while no event is loaded: art of the selected track, no route, no timer and no way
    /// in. The offline title is the one text that tells why.
    /// </summary>
    void PresentUnloaded()
    {
        PresentPrevious(null);
        TrackDefinition latest = SelectionState.SelectedTrack;
        trackArt.ShowSprite(latest?.KeyArtFor(TrackConditions.Default(latest)));
        trackName.Text = IsOffline ? Get(LocKey.UiDailyCourseOffline, "DAILY RACE OFFLINE") : "";
        (routeLabel.Value, lastCountdownSecond, enterButton.Interactable) = ("", NothingShown, false);
        PresentTimer(null);
    }

    void PresentTimer(TimeSpan? left)
    {
        timerLabel.Value = IsOffline ? Get(LocKey.UiDailyraceOfflineTitle, "OFFLINE") : left is { } span ? CountdownText(span) : "";
        timerRim.Node.Active = timerLabel.Value != "";
        timerRim.Color = !IsOffline && IsFinalHour(left) ? finalHourColor : timerRimColor;
        // Closes the way in when the day ends on an open screen. PresentTimer never opens it
        // again; that takes PresentStatus with a new end.
        if (left == TimeSpan.Zero) enterButton.Interactable = false;
    }

    /// <summary>What is left of the day: hours and minutes, then minutes and seconds.</summary>
    internal static string CountdownText(TimeSpan left)
    {
        if (left <= TimeSpan.Zero) return Get(LocKey.UiDailyTimerClosed, "CLOSED");
        // TotalHours and not Hours, so that 25 hours and 5 minutes read "25H 5M" and not "1H 5M".
        // Under an hour, 59 minutes and 7 seconds read "59M 07S".
        return left.TotalHours >= 1
            ? Format(LocKey.UiDailyTimerHours, "{hours}H {minutes}M", new { hours = (int)left.TotalHours, minutes = left.Minutes })
            : Format(LocKey.UiDailyTimerMinutes, "{minutes}M {seconds}S", new { minutes = left.Minutes, seconds = $"{left.Seconds:00}" });
    }

    /// <summary>
    /// A missing track, a stage that is not found and a stage without a code all come out as the
    /// full course. The panel's chip uses the same method, so both name a stage alike.
    /// </summary>
    internal static string StageName(TrackDefinition? track, string? stageId) => track?.FindStage(stageId) is { Code.Length: > 0 } stage
        ? stage.Code.ToUpperInvariant()
        : Get(LocKey.UiDailyStageFullCourse, "FULL COURSE");

    /// <summary>
    /// The direction joins the route before the whole is put into the text: code "s2" in reverse
    /// gives "S2  ·  REVERSE  ·  STANDARD STREET TUNE".
    /// </summary>
    static string RouteText(TrackDefinition? track, string? stageId, bool reversed)
    {
        string route = StageName(track, stageId);
        if (reversed) route += "  ·  " + Get(LocKey.UiDailyDirectionReverse, "REVERSE");
        return Format(LocKey.UiDailyPreviousRoute, "{route}  ·  STANDARD STREET TUNE", new { route });
    }
}
