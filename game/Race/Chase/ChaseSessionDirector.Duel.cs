/*
 * Advances the fight with the current rival by one physics step and decides how it ends. The step
 * updates the player's progress, the gap and the fatigue, then lets the pack react, and only then
 * runs the approach or the duel. The approach turns into a duel through BeginDuel. The duel ends
 * in CompleteCatch or FailRun, and both change the state that the next step tests.
 */
namespace Vantor.Race;

// Each physics step while a rival is on the road: the approach, the duel, the pass and the escape.
public sealed partial class ChaseSessionDirector
{
    const float FatigueStartPerSupport = 400f, PaceDropPerSecond = 3f, SpentStartHeadroom = 2f, SpentClosingSpeed = 4f;
    const float EscapeHintShare = 0.66f, ShortestPlausibleStep = 25f;

    /// <summary>The player's recent top speed, which sinks slowly, so that braking for a corner does not slow the rival.</summary>
    float playerPace;
    float passConfirmTimer, escapeTimer;
    bool passArmed, duelCapped;

    /// <summary>The rival's lead; never negative.</summary>
    public float LogicalGap { get; private set; }
    public float ApproachGap => State == ChaseState.RivalApproach ? LogicalGap : 0f;
    public float RivalFatigue01 { get; private set; }

    /// <summary>The road that is left when the rival starts to tire, and when it is worn out.</summary>
    public float RoadAlarmLeft => settings?.fatigueStartRoadLeft + MathF.Max(0f, Config?.SupportLevel ?? 0f) * FatigueStartPerSupport ?? 0f;
    public float RoadAlarmFullLeft => settings?.fatigueFullRoadLeft ?? 0f;

    public bool EscapeDanger { get; private set; }
    public float EscapeGraceSeconds => settings?.escapeGraceSeconds ?? 0f;
    public float EscapeDistance => settings?.escapeDistance ?? 0f;
    public float EscapeGrace01 => Maths.InverseLerp(0f, EscapeGraceSeconds, escapeTimer);
    /// <summary>
    /// Minus one means no danger, so a value of exactly zero can only mean that the grace has run
    /// out.
    /// </summary>
    public float EscapeSecondsLeft => EscapeDanger ? MathF.Max(0f, EscapeGraceSeconds - escapeTimer) : -1f;

    /// <summary>
    /// With the default distance of 58 m this rises from 0 at about 38 m to 1 at 58 m.
    /// </summary>
    public float EscapeProximity01 =>
        State == ChaseState.ChaseActive ? Maths.InverseLerp(EscapeHintShare * EscapeDistance, EscapeDistance, LogicalGap) : 0f;

    float FatiguePower => Maths.Lerp(1f, settings.fatiguePower, RivalFatigue01);

    /// <summary>
    /// Infinity stands for no cap and drops out of every minimum taken with it. By default the cap
    /// slides from 4 m/s above the player's pace to 6 below it, so half fatigue gives 1 m/s below.
    /// </summary>
    float FatigueSpeedCap => RivalFatigue01 > 0f
        ? PaceCap(Maths.Lerp(settings.fatigueHeadroom, -settings.fatigueClosingSpeed, RivalFatigue01))
        : float.PositiveInfinity;

    float SpentSpeedCap =>
        Duel.Spent ? PaceCap(Maths.Lerp(SpentStartHeadroom, -SpentClosingSpeed, Duel.SpentFade01)) : float.PositiveInfinity;

    protected override void OnPhysicsStep()
    {
        if (State is not (ChaseState.RivalApproach or ChaseState.ChaseActive) || !FinishLineTrigger.IsRunUnderWay) return;
        if (!player.IsAlive() || !road.IsAlive() || rival is not { Usable: true }) return;
        FollowPlayer(Time.Step);
        float lead = Gap(player, rival.Car);

        // One who has driven half the loop away comes up behind the player next, which is no catch.
        bool lapsPlayer = State == ChaseState.RivalApproach && lead < 0f && LogicalGap > settings.escapeDistance;
        // Must come after lapsPlayer, which needs the gap of the previous step: on a 500 m loop
        // the lead flips from about 249 to -249.
        LogicalGap = MathF.Max(0f, lead);
        // The limits run downwards: without support, 500 m left gives 0, 325 m gives 0.5 and 150 m
        // gives 1.
        RivalFatigue01 = Config is { IsFiniteChase: true } ? Maths.InverseLerp(RoadAlarmLeft, RoadAlarmFullLeft, RoadLeft) : 0f;
        KeepPack();
        if (State == ChaseState.ChaseActive) TickActiveChase(Time.Step);
        else if (lapsPlayer) FailRun(ChaseFailureCause.RivalEscaped);
        else if (RoadLeft <= 0f) FailRun(ChaseFailureCause.RoadExhausted);
        else TickRendezvous(Time.Step);
    }

    float PaceCap(float abovePlayer) => MathF.Max(settings.fatigueMinimumSpeed, playerPace + abovePlayer);

    /// <summary>A car that was put back on the road has used none of it, and has passed nobody.</summary>
    void FollowPlayer(float dt)
    {
        playerPace = MathF.Max(player.ActualSpeed, playerPace - PaceDropPerSecond * dt);
        if (player.TeleportRevision == playerTeleportRevision)
        {
            // A longer step adds no forward travel, though the tracker still moves to the new
            // position. At 50 m/s and a step of 0.02 s the formula gives 8 m, so the floor of 25 m
            // applies.
            float plausibleStep = MathF.Max(ShortestPlausibleStep, player.ActualSpeed * dt * 3f + 5f);
            playerProgress.Sample(player.RoadDistance, road.SplineLength, plausibleStep);
            return;
        }
        // Rebase keeps the travel so far. The pass is disarmed, so the rival has to be ahead once
        // more before passing him counts.
        playerProgress.Rebase(player.RoadDistance);
        (playerTeleportRevision, passArmed, passConfirmTimer) = (player.TeleportRevision, false, 0f);
    }

    void TickRendezvous(float dt)
    {
        float pace = Duel.StepApproach(
            dt, rival, player, playerPace, LogicalGap,
            settings.rendezvousClosingSpeed, settings.minimumRendezvousSpeed, rivalProfile, FatiguePower);
        // The lower value wins, so a tired rival may fall below the approach pace.
        rival.CapSpeed(MathF.Min(pace, FatigueSpeedCap), settings.rendezvousCapResponse);
        if (LogicalGap <= ChaseDuelPacer.MatchEndGap) BeginDuel();
    }

    /// <summary>
    /// Removes the approach cap and starts the pass and escape timers from zero. The state is set
    /// before the event, so listeners already see an active chase.
    /// </summary>
    void BeginDuel()
    {
        rival.ClearSpeedCap();
        duelCapped = false;
        passArmed = true;
        EscapeDanger = false;
        escapeTimer = 0f;
        passConfirmTimer = 0f;
        State = ChaseState.ChaseActive;
        ChaseStarted.Raise();
    }

    void TickActiveChase(float dt)
    {
        // Measured again because KeepPack may have put another car in the rival's place.
        float lead = Gap(player, rival.Car);
        Duel.StepDuel(dt, rival, player, lead, rivalProfile, FatiguePower);
        CapTiredRival(lead);

        // Two cars with half lengths of 2.2 and 2.3 m need a lead of 4.5 m at one car length.
        float passDistance = MathF.Max(1f, (player.BodyHalfLength + rival.Car.BodyHalfLength) * settings.passCarLengths);
        passArmed |= lead > 0f;
        // Any step short of the distance starts the confirmation over, so the player must hold the
        // lead without a break.
        passConfirmTimer = passArmed && -lead >= passDistance ? passConfirmTimer + dt : 0f;
        WatchEscape(dt);

        // The catch is tested first, so a pass confirmed on the very step in which the road runs
        // out still counts.
        if (passConfirmTimer >= settings.passConfirmationSeconds) CompleteCatch();
        else if (EscapeSecondsLeft == 0f) FailRun(ChaseFailureCause.RivalEscaped);
        else if (RoadLeft <= 0f) FailRun(ChaseFailureCause.RoadExhausted);
    }

    void CapTiredRival(float lead)
    {
        float cap = MathF.Min(FatigueSpeedCap, SpentSpeedCap);
        // A rival who is too far ahead is not slowed by tiredness here. duelCapped remembers the
        // last cap, so that it is lifted once when it no longer applies.
        bool capped = lead <= ChaseDuelPacer.RunAwayGap && float.IsFinite(cap);
        if (capped) rival.CapSpeed(cap, settings.rendezvousCapResponse);
        else if (duelCapped) rival.ClearSpeedCap();
        duelCapped = capped;
    }

    void WatchEscape(float dt)
    {
        // Two thresholds keep the warning from flickering: by default danger starts at 58 m and
        // ends at 50 m, and a gap of 54 m leaves it as it was. Each change restarts the timer.
        bool danger = EscapeDanger ? LogicalGap > settings.escapeRecoveryDistance : LogicalGap >= settings.escapeDistance;
        if (danger != EscapeDanger)
        {
            (EscapeDanger, escapeTimer) = (danger, 0f);
            if (danger) EscapeDangerStarted.Raise();
            Changed.Raise();
        }
        if (danger) escapeTimer += dt;
    }
}
