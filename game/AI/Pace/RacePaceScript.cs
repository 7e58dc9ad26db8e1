using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.AI;

/// <summary>
/// Keeps a race close without being seen to. A band first steers the gap to the player along the race's shape; it lets go before
/// the decider, which is raced honestly. Gaps are positive while the opponent leads.
/// </summary>
public sealed partial class RacePaceScript
{
    const float FullBandErrorSeconds = 0.8f, BandResponseSeconds = 1f, GapSmoothingSeconds = 0.25f, SlowestGapSpeed = 9f;
    const float AceLeashSeconds = 2f, AceGhostStart = 0.05f, EntryCapRamp = 0.15f, ShadowFinishFade = 0.04f;
    const float GhostPushCap = 0.5f, GhostFullSeconds = 0.3f, GhostFullMetres = 4f;
    const float OnScreenBehindMetres = 14f, OnScreenAheadMetres = 45f, HiddenGateMarginMetres = 25f;
    const float OnTheBumperMetres = 7f, OffTheBumperMetres = 14f;
    const float GentlestClosing = 3f, HardestClosing = 8f, YieldingNoticeSeconds = 3f, YieldingRate = 2f;
    const float HiddenCloseRate = 2f, HiddenOpenRate = 1f;
    const float NitroChaseAssist = 0.35f, NitroGhostMetres = 4f;
    const float FallbackRate = 0.15f, SlowestFallback = 0.85f, GridSeconds = 5f, GridMetres = 25f;

    /// <summary>With less between them, nobody leads.</summary>
    const float ClearSeconds = 0.1f;

    readonly RaceDifficultyProfile profile;
    readonly RaceTrackData track;
    readonly CarController_V2 ai;

    // The ghost is the profile's reference run. Without one, the fallback scale holds the car to the decider's pace.
    float raceTime, ghostEntryTime, ghostEntryReferenceTime, deciderPaceFraction = 1f, fallbackScale = 1f;
    float hidden, bandTarget, yielding = 1f, tailed;
    bool ghostRunning, gapPrimed, playerNitroWasActive, hasLed;

    public RacePaceScript(RaceDifficultyProfile profile, RaceTrackData track, CarController_V2 ai)
    {
        this.profile = profile;
        this.track = track;
        this.ai = ai;
        BuildCurve();
    }

    /// <summary>From -1, easing off as far as allowed, to 1, with all the help there is.</summary>
    public float Assist { get; private set; }
    public float TargetGapSeconds { get; private set; }
    public float ActualGapSeconds { get; private set; }
    public float GhostGapMetres { get; private set; }
    public float PlayerQuality { get; private set; }
    public float Progress01 { get; private set; }
    public bool InDecider { get; private set; }
    public bool Racing { get; private set; }
    public bool PlayerBoostStarted { get; private set; }

    public float PowerMultiplier { get; private set; } = 1f;
    public float CornerMultiplier { get; private set; } = 1f;
    public float TopSpeedMultiplier { get; private set; } = 1f;
    public float HiddenTopSpeedBonus { get; private set; }
    public float BasePace => profile?.basePace ?? 1f;

    /// <summary>At GO nobody burns nitro to get away: whoever is slow to start would be 50 m behind at once.</summary>
    bool KeepsNitroAtStart => raceTime < GridSeconds && ActualGapSeconds > -ClearSeconds;

    /// <summary>Whoever is beaten so far fights back with what he has, also where the band no longer pulls.</summary>
    bool NeedsPace => Assist > NitroChaseAssist || (InDecider ? GhostGapMetres > NitroGhostMetres : bandTarget > NitroChaseAssist);

    float RaceLength => MathF.Max(1f, track?.Road.OrNull()?.RaceLength ?? 1f);

    public void BeginRace()
    {
        gapPrimed = playerNitroWasActive = hasLed = ghostRunning = InDecider = PlayerBoostStarted = false;
        ActualGapSeconds = GhostGapMetres = PlayerQuality = Assist = HiddenTopSpeedBonus = bandTarget = raceTime = hidden = 0f;
        tailed = 0f;
        yielding = fallbackScale = 1f;
        deciderPaceFraction = profile?.DeciderPaceFraction ?? 1f;
        PowerMultiplier = 1f;
        CornerMultiplier = TopSpeedMultiplier = BasePace;
    }

    public void Step(float dt, CarController_V2? player, float gapMetres, float playerQuality)
    {
        PlayerBoostStarted = false;
        if (profile == null || !ai.IsAlive() || track?.Road.OrNull() == null) return;
        raceTime += dt;
        Progress01 = MeasureProgress();
        Racing = player != null && profile.shape != RaceScriptShape.None;
        PlayerQuality = ClampSigned(playerQuality);
        if (player != null) Watch(player, gapMetres, dt);

        if (Racing) LatchDecider();
        bandTarget = !Racing ? 0f : InDecider ? GhostBand() : ScriptedBand();
        // A row or two on the grid are no lead to be given back.
        if (raceTime < GridSeconds && gapMetres < GridMetres) bandTarget = MathF.Max(bandTarget, 0f);
        // An idle shadow must not count as a push of 0, which would outbid every easing.
        float push = Racing ? ShadowPush() : 0f;
        Assist = MoveTowards(Assist, push > 0f ? MathF.Max(bandTarget, push) : bandTarget, dt / BandResponseSeconds);

        bool onFallback = Racing && ghostRunning && !profile.HasReference;
        fallbackScale = MoveTowards(fallbackScale, onFallback ? Clamp(deciderPaceFraction, SlowestFallback, 1f) : 1f, FallbackRate * dt);
        UpdateHidden(gapMetres, dt);
        UpdateYielding(player, gapMetres, dt);
        UpdateMultipliers();
    }

    public NitroContext BuildNitroContext() => new()
    {
        racing = Racing,
        playerBoostStarted = PlayerBoostStarted,
        needsPace = NeedsPace && !KeepsNitroAtStart,
        assist = Assist,
        gapSeconds = ActualGapSeconds,
        progress01 = Progress01,
        raceLength = RaceLength,
    };

    float MeasureProgress()
    {
        float progress = Clamp01(track.ProgressAt(ai.RoadDistance));
        bool justBehindTheLine = track.Road.RaceIsFullLoop && raceTime < GridSeconds && progress > 0.5f;
        return justBehindTheLine ? 0f : progress;
    }

    void Watch(CarController_V2 player, float gapMetres, float dt)
    {
        float seconds = gapMetres / MathF.Max(SlowestGapSpeed, (ai.ForwardSpeed + player.ForwardSpeed) / 2f);
        ActualGapSeconds = gapPrimed ? Smooth.Towards(ActualGapSeconds, seconds, 1f / GapSmoothingSeconds, dt) : seconds;
        PlayerBoostStarted = player.Nitro.Active && !playerNitroWasActive;
        (gapPrimed, playerNitroWasActive) = (true, player.Nitro.Active);
        hasLed |= raceTime > GridSeconds && ActualGapSeconds > ClearSeconds;
    }

    /// <summary>Extra top speed would give the script away, so it is had only where the player cannot see.</summary>
    void UpdateHidden(float gapMetres, float dt)
    {
        bool inSight = gapMetres is >= -(OnScreenBehindMetres + HiddenGateMarginMetres) and <= OnScreenAheadMetres + HiddenGateMarginMetres;
        if (!Racing || InDecider) hidden = 0f;
        else hidden = Clamp01(hidden + (inSight ? -HiddenCloseRate : HiddenOpenRate) * dt);
    }

    /// <summary>An opponent who waits for the player may not be seen to crawl, nor stand in the way.</summary>
    void UpdateYielding(CarController_V2? player, float gapMetres, float dt)
    {
        float closing = player != null && gapMetres > 0f ? player.ForwardSpeed - ai.ForwardSpeed : 0f;
        bool seen = gapMetres < OnScreenAheadMetres + HiddenGateMarginMetres + YieldingNoticeSeconds * closing;
        float wanted = seen ? 1f - InverseLerp(GentlestClosing, HardestClosing, closing) : 1f;
        yielding = MoveTowards(yielding, wanted, YieldingRate * dt);

        // Whoever brakes early with the player on his bumper is run into, so there he waits on the straights only.
        bool behind = player != null && gapMetres > 0f;
        tailed = MoveTowards(tailed, behind ? 1f - InverseLerp(OnTheBumperMetres, OffTheBumperMetres, gapMetres) : 0f, YieldingRate * dt);
    }

    void UpdateMultipliers()
    {
        (float help, float ease) = (MathF.Max(Assist, 0f), MathF.Max(-Assist, 0f) * yielding);
        float pace = BasePace * fallbackScale, eased = RaceDifficultyProfile.EasedPace(profile.easePaceFloor, ease);
        HiddenTopSpeedBonus = help * profile.maxTopSpeedBonus * hidden;
        PowerMultiplier = Lerp(1f, profile.easePowerFloor, ease) + help * profile.maxPowerBonus;
        CornerMultiplier = pace * Lerp(eased, 1f, tailed) * (1f + help * profile.maxCornerBonus);
        TopSpeedMultiplier = pace * eased * (1f + HiddenTopSpeedBonus);
    }
}
