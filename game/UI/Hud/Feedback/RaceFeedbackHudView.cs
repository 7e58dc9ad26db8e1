/*
 * Drives the race instruments from the state of the run. Bind hooks the static race events and
 * calls Rebind, which picks the mode from the active config, resets the widgets and lays them out.
 * After that Tick is the frame's path: it animates the banner and vignette, empties the wash,
 * updates the distance and the readouts of the mode, and hands the wash to the vignette. The end
 * of a run comes by event instead and sets the vignette itself. Unbind takes back what Bind and
 * Rebind hooked up.
 */
using Vantor.Race;
using Vantor.Story;
using Vantor.Vehicle;

namespace Vantor.UI.Hud;

/// <summary>Tells the player what is at stake right now: banners, the wash at the edges, gaps, laps, distance and damage.</summary>
public sealed partial class RaceFeedbackHudView : Component
{
    public enum FeedbackMode { SoloTimed, DriftScored, HeadToHead, Chase, Endless, Tutorial }

    const float MetresAKilometre = 1000f, FinalMetres = 300f, FinalGrowth = 0.3f;

    static readonly Color FinalColor = new(1f, 0.75f, 0.34f);

    [Authored] DangerVignette vignette;
    [Authored] OpacityGroup edges;
    [Authored] AlertBanner banner;
    [Authored] GapGauge gapGauge;
    [Authored] MeterReadout budgetMeter;
    [Authored] CarHealthBar carHealthBar;
    [Authored] DamageFlyouts damageFlyouts;
    [Authored] DeltaReadout deltaReadout;
    [Authored] PursuitReadout pursuit;
    [Authored] StandingReadout standing;
    [Authored] Text distanceLabel, lapLabel, stakeLabel;
    [Authored] Node scoredAttemptRoot;

    bool bound;
    RaceConfig? config;
    /// <summary>
    /// The car whose WallHit is being listened to. It is kept so that Follow can unhook it when
    /// another car, or none, takes its place.
    /// </summary>
    CarController_V2? playerCar;

    /// <summary>What this frame asks of the vignette.</summary>
    (FeedbackTone Tone, float Strength) wash;

    public static bool IsRanked => RankedContext.IsActive;

    /// <summary>The wash at the screen's edges tells how the run has ended, while all other instruments leave.</summary>
    public float EdgeAlpha
    {
        set
        {
            edges.Alpha = value;
            if (value == 0f) vignette.ResetState();    // or it would flash up over the results once a scene has hidden it
        }
    }

    public FeedbackMode Mode { get; private set; }
    public bool BannerShowing => banner.IsShowing;
    public bool TagFloats => pursuit.Floating;

    /// <summary>
    /// Without a config the comparison is with null and gives false, so a two-player race with no
    /// story config is no battle.
    /// </summary>
    bool IsBattle => Mode == FeedbackMode.HeadToHead && !IsRanked && config?.Mode == StoryRaceMode.Battle;

    public void Bind()
    {
        // A second Bind would hook the handlers twice, and each run end would then be handled
        // twice.
        if (bound) return;
        bound = true;
        RaceEndReport.Ended += HandleRunEnded;
        ChaseSessionDirector.RivalCaught += HandleRivalCaught;
        Rebind();
    }

    public void Unbind()
    {
        // OnDestroy comes here too, perhaps after an earlier Unbind. The events are static and
        // would otherwise hold on to this view after it is gone.
        if (!bound) return;
        bound = false;
        RaceEndReport.Ended -= HandleRunEnded;
        ChaseSessionDirector.RivalCaught -= HandleRivalCaught;
        IgnoreRival();
        Follow(null);
        ResetWidgets();
    }

    /// <summary>Reads the race again, and starts every readout afresh.</summary>
    public void Rebind()
    {
        // The order counts: the mode is resolved from the config, and the banner's entrance and
        // ConfigureLayout both read the mode. Subscriptions don't pile up when this runs again,
        // since HearRival and Follow each unhook before they hook.
        config = StoryRaceContext.Active;
        Mode = ResolveMode(config);
        HearRival();
        Follow(GameManager.Instance?.PlayerCar);
        lastLap = 1;
        lastChaseState = ChaseState.Inactive;
        cleanStreakStart = 0f;
        lastChanceAnnounced = false;
        // Clears what has been told, so that the same online news can be announced again in the
        // next race.
        online = default;
        (passFeltAt, threatHeard) = (float.NegativeInfinity, false);
        banner.SetGentle(Mode == FeedbackMode.Tutorial);
        ResetWidgets();
        ConfigureLayout();
    }

    public void Tick()
    {
        // The banner and vignette move before the return below, so lessons in a tutorial, and
        // messages shown while there is no run, still appear and fade.
        banner.Animate(Time.UnscaledFrame);
        vignette.Animate(Time.UnscaledFrame);
        pursuit.GivesWay = banner.IsShowing;
        if (Mode == FeedbackMode.Tutorial || FinishLineTrigger.Instance is not { } run) return;

        // Starts empty each frame, so a danger that nobody asks for again lets the wash fall back
        // to calm.
        wash = default;
        UpdateDistance(run);
        if (Mode == FeedbackMode.HeadToHead) TickHeadToHead(run);
        else if (Mode == FeedbackMode.Endless) TickEndless(run);
        else if (Mode == FeedbackMode.Chase) TickChase();
        else if (Mode == FeedbackMode.SoloTimed) ShowGhostGap(run);
        TickDamageWidgets();
        if (Mode != FeedbackMode.Chase) TickSharedBudgets(run);

        // The wash of a run's end stays. It must not be taken for the next run's, whose report is cleared only at GO.
        if (run.State == FinishLineTrigger.RunState.Finished) return;
        // Only Danger and Critical reach the edges. A wash of Caution at 0.6 becomes Calm, for
        // which SetTone sets the strength to 0.
        vignette.SetTone(wash.Tone is FeedbackTone.Danger or FeedbackTone.Critical ? wash.Tone : FeedbackTone.Calm, wash.Strength);
    }

    /// <summary>
    /// Goes through the banner's queue: it waits for the message that is showing, and is dropped if
    /// its title is already showing or waiting.
    /// </summary>
    public void Announce(string title, string? detail, FeedbackTone tone, float holdSeconds) =>
        banner.Show(title, detail, tone, AlertBanner.Priority.State, holdSeconds);

    /// <summary>And drops what waits for its turn, which would come up over whatever it makes room for.</summary>
    public void HideBanner() => banner.ResetState();

    /// <summary>As <see cref="HideBanner"/>, for a card that comes softly itself.</summary>
    public void FadeBanner() => banner.Leave();

    protected override void OnDestroy() => Unbind();

    /// <summary>
    /// The first match wins, so a drift-scored config with opponents gives DriftScored, not
    /// HeadToHead. Property patterns don't match null, so the two static checks are asked only when
    /// there is no config.
    /// </summary>
    static FeedbackMode ResolveMode(RaceConfig? config) => config switch
    {
        { IsDrivingTutorial: true } => FeedbackMode.Tutorial,
        { IsChase: true } => FeedbackMode.Chase,
        { IsEndless: true } => FeedbackMode.Endless,
        { IsDriftScored: true } => FeedbackMode.DriftScored,
        { HasOpponents: true } or { IsRanked: true } => FeedbackMode.HeadToHead,
        null when GameManager.IsTwoPlayerRace => FeedbackMode.HeadToHead,
        null when DriftCompetitionDirector.IsDriftCompetition => FeedbackMode.DriftScored,
        _ => FeedbackMode.SoloTimed,
    };

    void Follow(CarController_V2? car)
    {
        // Unhooking the old car first means that following the same car twice still leaves one
        // handler. Null just lets go.
        playerCar?.WallHit -= HandleWallHit;
        playerCar = car;
        playerCar?.WallHit += HandleWallHit;
    }

    void ResetWidgets()
    {
        AdoptFlyoutSource(null);
        vignette.ResetState();
        banner.ResetState();
        gapGauge.ResetState();
        budgetMeter.ResetState();
        pursuit.ResetState();
        standing.ResetState();
        // The bar and the flyouts each keep a health of their own, and both must go back to 1
        // together, or the next hit's figure would not match the drop of the bar.
        carHealthBar.ResetState();
        damageFlyouts.Clear();
    }

    void ConfigureLayout()
    {
        gapGauge.Node.Active = false;
        gapGauge.SetEndCaptions("", "");
        pursuit.Node.Active = Mode == FeedbackMode.HeadToHead;
        deltaReadout.Node.Active = IsRanked;
        distanceLabel.Value = lapLabel.Value = "";
        // A null config passes the second test, so a race without one shows its distance unless
        // the mode hides it.
        distanceLabel.Node.Active = Mode is not (FeedbackMode.Chase or FeedbackMode.Tutorial) && config is not ({ IsWorkshopJob: true } or { IsDriftBattle: true });
        standing.Node.Active = false;
        lapLabel.Node.Active = IsBattle;
        scoredAttemptRoot.Active = DailyRaceContext.IsActive;
        // Hidden both without a config and with a damage limit of 0.
        carHealthBar.Node.Active = config is { DamageLimit: > 0f };

        // A qualifier stakes nothing.
        stakeLabel.Node.Active = IsRanked && RankedContext.Active!.elo_stake > 0;
        stakeLabel.Value = stakeLabel.Node.Active ? $"-{RankedContext.Active!.elo_stake} REP" : "";
    }

    void UpdateDistance(FinishLineTrigger run)
    {
        if (run.Endless) return;
        float metres = run.RemainingDistance;
        // Exactly 1000 m reads in kilometres, while 999.6 m is still below the limit and rounds to
        // "1000 m".
        if (metres >= MetresAKilometre) HudText.ShowFixed(distanceLabel, "", metres / MetresAKilometre, decimals: 2, " km");
        else HudText.ShowInt(distanceLabel, Maths.RoundToInt(metres), " m");

        // The last metres count louder.
        float near = run.State != FinishLineTrigger.RunState.Idle ? Maths.Clamp01(1f - metres / FinalMetres) : 0f;
        // Near is 0 at 300 m and 1 at the line. The colour runs four times as fast and is complete
        // at 225 m, while the size grows all the way: at 150 m it is 1 + 0.3 * 0.5 = 1.15.
        distanceLabel.Tint = Color.Lerp(Color.White, FinalColor, MathF.Min(1f, 4f * near));
        distanceLabel.Node.LocalScale = new Vector3(1f + FinalGrowth * near);
    }

    void HandleRunEnded(RaceEndCause cause)
    {
        const float FlashSeconds = 1.8f;
        // An early loss is tested before the cause, so it shows as a loss whatever ended the run.
        // A plain finish flashes but leaves no wash behind.
        var (flash, standing, intensity) = cause switch
        {
            _ when RaceEndReport.LostEarly => (FeedbackTone.Critical, FeedbackTone.Danger, 0.8f),
            RaceEndCause.FinishLine or RaceEndCause.SessionEnded => (FeedbackTone.Info, FeedbackTone.Calm, 0f),
            _ => (FeedbackTone.Triumph, FeedbackTone.Triumph, 0.5f),
        };
        vignette.Flash(flash, FlashSeconds);
        // Stays after the flash, because Tick returns before its own SetTone once the run is
        // finished.
        vignette.SetTone(standing, intensity);

        // The hit that did it is still on its way to the bar, which is about to fade.
        if (cause == RaceEndCause.DamageBudgetSpent) carHealthBar.Land(0f);
    }

    void HandleWallHit(float side, float severity)
    {
        if (!FinishLineTrigger.IsRunUnderWay) return;
        HudHaptics.WallHit();
        // Measures the clean streak from the progress at this hit; side and severity play no part.
        cleanStreakStart = FinishLineTrigger.Instance.RaceProgress;
    }
}
