/*
 * Shows the day's race on a card with two faces: the race itself, or a title and text when there
 * is none to show. Enabling, online changes and board changes lead to Refresh, which shows the
 * held notice or calls FetchLatest; that draws the cached status at once and replaces it when the
 * backend answers. OnFrame runs the pulse and a one-second clock, which asks again once the shown
 * race has ended. requestVersion ties each answer to the newest request.
 */
using Vantor.Online;
using Vantor.UI.Framework;
using Vantor.UI.Online;
using static Vantor.Localization.LocalizationService;

namespace Vantor.UI.Widgets;

/// <summary>The day's race as a card of the play hub and the missions screen. While it is held, it only says that it is coming.</summary>
public sealed partial class DailyRacePanel : Component
{
    const float ClockInterval = 1f;

    [Authored] Button openButton;
    [Authored] Text timeLeftLabel, statusTitleLabel, statusBodyLabel;
    [Authored] ArcadeText courseLabel;
    [Authored] RawImage keyArt;
    [Authored] Node statusPanel, resultChip, yesterdayTab;
    [Authored] Text resultChipLabel, yesterdayLabel;
    [Authored] Image resultChipIcon;
    [Authored] Sprite coinSprite, stopwatchSprite, heldPicture;
    [Authored] Graphic racePlate;
    [Authored] UiRect pulseTarget;
    [Authored] Node[] raceContent = [];
    [Authored] DailyTierCardView[] prizeCards = [];
    [Authored] float keyArtFocusY = 0.62f, pulseScale = 0.035f, pulseSpeed = 3.2f, heldHeight = 300f;
    [Authored] Color raceIdleTint = new(0.45f, 0.52f, 0.56f);

    float clockTimer;
    /// <summary>
    /// End of the race now on the card, or null while a status text is shown. The clock reads this
    /// field alone, so Present and ShowStatus must set it before they call RefreshTimeLeft.
    /// </summary>
    string? appliedEndsAt;
    /// <summary>
    /// Raised by each fetch and on disabling; an answer that carries an older number is dropped.
    /// </summary>
    int requestVersion;
    bool pulsing;
    /// <summary>
    /// The plate's own colour, taken on the first enabling only. Later the plate may already wear
    /// the idle tint, which would then be kept as the ready one.
    /// </summary>
    Color? raceReadyTint;

    /// <summary>While an introduction points at its screen, the panel takes no taps.</summary>
    public static bool TapsHeld { get; set; }

    public void Refresh()
    {
        if (!ComingSoonNotice.DailyRace)
        {
            FetchLatest();
            return;
        }
        Node.Rect().Height = heldHeight;
        ShowStatus(ComingSoonNotice.Tag, Get("ui.dailyrace.coming_soon_body", "Daily Race is on its way."));
    }

    protected override void OnEnable()
    {
        raceReadyTint ??= racePlate.Color;
        OnlineStatus.Changed += Refresh;
        SupabaseBootstrap.BoardsChanged += Refresh;
        openButton.Tinted = null;
        openButton.BindWithSound(OnTapped);
        // A timer at zero makes the first frame update the clock instead of waiting a full
        // interval.
        clockTimer = 0f;
        Refresh();
    }

    protected override void OnDisable()
    {
        OnlineStatus.Changed -= Refresh;
        SupabaseBootstrap.BoardsChanged -= Refresh;
        // Answers still under way no longer match and cannot draw on a disabled card.
        requestVersion++;
        SetRace(pulse: false);
    }

    protected override void OnFrame()
    {
        // The sine is moved from -1..1 to 0..1, so the target swells from its normal size and
        // never shrinks below it: with a pulseScale of 0.035 it runs between 1 and 1.035. Unscaled
        // time keeps it moving while the game's time is paused.
        if (pulsing)
            pulseTarget.Node.LocalScale = new Vector3(1f + (MathF.Sin(Time.UnscaledNow * pulseSpeed) * 0.5f + 0.5f) * pulseScale);
        clockTimer -= Time.UnscaledFrame;
        if (clockTimer > 0f) return;
        clockTimer = ClockInterval;
        RefreshTimeLeft();
        // The next day has begun.
        if (DailyRaceEntryFlow.TimeLeft(appliedEndsAt) == TimeSpan.Zero && OnlineStatus.IsOnline) FetchLatest();
    }

    static void OnTapped()
    {
        if (!TapsHeld) DailyRaceEntryFlow.Open();
    }

    void FetchLatest()
    {
        int version = ++requestVersion;
        bool shut = OnlineStatus.IsLocked || OnlineStatus.UpdateRequired || OnlineStatus.IsClosed(OnlineFeature.DailyRace);
        // A shut feature leaves backend null, so neither the cache nor the server is asked and
        // ShowTrouble gives the reason.
        SupabaseBootstrap? backend = shut ? null : SupabaseBootstrap.Instance;
        if (backend?.CachedDailyStatus is { } cached) Present(cached);
        else ShowTrouble();
        backend?.FetchDailyStatus(status =>
        {
            // The answer may come after a newer request or after the card has stopped. An empty
            // one replaces even a cached race while online; offline, the card keeps what it shows.
            if (version != requestVersion || !IsRunning) return;
            if (status?.current != null) Present(status);
            else if (OnlineStatus.IsOnline)
                ShowStatus(Get("ui.dailyrace.failed_title", "NO ANSWER"), Get("ui.dailyrace.failed_body", "Tap to try again."));
        });
    }

    /// <summary>
    /// Picks the text by the first arm that matches. The two guards stand before the account
    /// states, so a required update or a closed feature is named even if the player also has no
    /// account or no connection. Whatever is left, such as being online with nothing cached, reads
    /// as loading.
    /// </summary>
    void ShowTrouble()
    {
        (string title, string body) = OnlineStatus.State switch
        {
            _ when OnlineStatus.UpdateRequired => (Get(LocKey.UiUpdateBand, "UPDATE GAME"),
                Get("ui.update.to_play", "Update to play online.")),
            _ when OnlineStatus.IsClosed(OnlineFeature.DailyRace) => (OnlineStatus.Maintenance
                    ? Get(LocKey.UiPlayOnlineMaintenance, "MAINTENANCE")
                    : Get("ui.dailyrace.closed_title", "UNAVAILABLE"),
                Get("ui.dailyrace.closed_body", "Please try again later.")),
            OnlineState.NoAccount => (Get(LocKey.UiDailyraceNoAccountTitle, "NO ACCOUNT"),
                Get(LocKey.UiDailyraceNoAccountBody, "Create a free account to race.")),
            OnlineState.NeedsRecovery => (Get(LocKey.UiDailyraceAccountProblemTitle, "ACCOUNT PROBLEM"),
                Get(LocKey.UiDailyraceAccountProblemBody, "Your account needs a look.")),
            OnlineState.Offline => (Get(LocKey.UiDailyraceOfflineTitle, "OFFLINE"),
                Get(LocKey.UiDailyraceOfflineBody, "Go online to race today's course.")),
            _ => (Get(LocKey.UiDailyraceLoadingTitle, "LOADING"), Get(LocKey.UiDailyraceLoadingBody, "Looking up today's course.")),
        };
        ShowStatus(title, body);
    }

    void ShowStatus(string title, string body)
    {
        SetFace(race: false);
        (statusTitleLabel.Value, statusBodyLabel.Value) = (title, body);
        keyArt.ShowSprite(heldPicture);
        yesterdayTab.Active = false;
        // The race face may have left the pulse running and an end time set; both are cleared
        // here, so the clock label empties and OnFrame has no passed end to react to.
        SetRace(pulse: false);
        (appliedEndsAt, racePlate.Color) = (null, raceIdleTint);
        RefreshTimeLeft();
    }

    /// <summary>
    /// Needs a status whose current event is set. The end time is stored last, just before the
    /// clock label is drawn from it.
    /// </summary>
    void Present(DailyStatus status)
    {
        DailyEventStatus today = status.current!;
        TrackDefinition? track = ContentRegistry.GetTrackById(today.track_id);
        SetFace(race: true);
        courseLabel.Text = DailyRaceEntryFlow.CourseName(today.track_id, today.track_stage_id);
        KeyArtBackdrop.Show(keyArt, track?.KeyArtFor(TrackConditions.Default(track)), keyArtFocusY);
        PresentConditions(today, track);
        PresentPrizes();
        PresentYesterday(status.previous);
        PresentAttempt(today);
        appliedEndsAt = today.ends_at;
        RefreshTimeLeft();
    }

    /// <summary>What a place pays; the prize for finishing stands on the result's chip.</summary>
    void PresentPrizes()
    {
        // The last payout is left out, so Payouts must hold at least one entry. With 4 payouts and
        // 5 cards, cards 0 to 2 are bound and the other two are hidden.
        DailyRaceEntryFlow.Payout[] places = DailyRaceEntryFlow.Payouts[..^1];
        for (int i = 0; i < prizeCards.Length; i++)
        {
            prizeCards[i].Node.Active = i < places.Length;
            if (i < places.Length) prizeCards[i].Bind(places[i].Bracket, places[i].PrizeRich, cutoffMs: 0, mine: false);
        }
    }

    void PresentYesterday(DailyPreviousResult? previous)
    {
        // A missing result, a day without taking part and a rank of 0 all hide the tab; past the
        // next line previous is therefore not null.
        yesterdayTab.Active = previous is { participated: true, rank: > 0 };
        if (!yesterdayTab.Active) return;
        string bracket = DailyRaceEntryFlow.Bracket(previous!.bracket);
        yesterdayLabel.Value = Format(LocKey.UiDailyraceYesterday, "YESTERDAY #{rank}  ·  {bracket}",
            new { rank = $"{previous.rank:N0}", bracket = bracket == "PARTICIPATION" ? "FINISHED" : bracket });
    }

    /// <summary>
    /// Sorts the attempt into three cases. Finished shows the time without a pulse; open, which
    /// includes no attempt and one already started, shows the finishing prize and pulses; any other
    /// state hides the chip and greys the plate. raceReadyTint must be set by then, which OnEnable
    /// does before its Refresh.
    /// </summary>
    void PresentAttempt(DailyEventStatus today)
    {
        bool finished = today.attempt_state is "finished" or "completed";
        bool open = today.attempt_state is null or "available" or "prepared" or "started";
        racePlate.Color = finished || open ? raceReadyTint!.Value : raceIdleTint;
        SetRace(pulse: open);
        resultChip.Active = finished || open;
        resultChipIcon.Sprite = finished ? stopwatchSprite : coinSprite;
        resultChipLabel.Value = finished
            ? DailyRaceEntryFlow.FormatTimeHundredths(today.finish_time_ms)
            : $"+{DailyRaceEntryFlow.FinishPayout.Silver:N0}";
    }

    void SetFace(bool race)
    {
        statusPanel.Active = !race;
        foreach (Node part in raceContent) part.Active = race;
    }

    /// <summary>
    /// OnFrame writes the scale only while pulsing, so stopping has to put it back, or the target
    /// would stay at the size of its last frame.
    /// </summary>
    void SetRace(bool pulse)
    {
        pulsing = pulse;
        if (!pulse) pulseTarget.Node.LocalScale = Vector3.One;
    }

    void RefreshTimeLeft() => timeLeftLabel.Value = DailyRaceEntryFlow.TimeLeft(appliedEndsAt) is { } left
        ? DailyRaceScreenView.CountdownText(left)
        : "";
}
