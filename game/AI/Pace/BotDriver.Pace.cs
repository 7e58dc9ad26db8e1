using Vantor.Race;
using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.AI;

// How fast the car may be: the pace script's band, times what the mode's director orders, times mistakes and the story's fade.
public sealed partial class BotDriver
{
    const float SlowestLeadCap = 0.5f, StoryFadeSpan = 0.2f, AlmostWoundUp = 0.9f;

    /// <summary>A driver who means to be passed, with the player this near behind him, runs wide in a bend every so often.</summary>
    const float WaitingAssist = -0.4f, OpeningMetres = 25f, BetweenOpenings = 8f;

    float catchUpAssist01, sinceOpening;
    float rendezvousSpeedCap = NoLimit, smoothedRendezvousSpeedCap = NoLimit, rendezvousCapResponse = 1.5f;

    [AllowNull] public RacePaceScript PaceScript { get; private set; }
    [AllowNull] public RivalNitroPilot NitroPilot { get; private set; }
    public bool PaceScriptEnabled { get; private set; } = true;
    public float NitroWindUp01 => NitroPilot?.WindUp01 ?? 0f;

    /// <summary>Metres by which the player is ahead. This and the two speeds are NaN while there is no player.</summary>
    public float PlayerGap { get; private set; } = float.NaN;
    public float PlayerForwardSpeed { get; private set; } = float.NaN;
    public float ClosingSpeed { get; private set; } = float.NaN;
    public bool HasPlayerGap => float.IsFinite(PlayerGap);

    public float BandPowerMultiplier { get; private set; } = 1f;
    public float BandPaceMultiplier { get; private set; } = 1f;
    public float BandTopSpeedMultiplier { get; private set; } = 1f;
    public float ModeDrivePowerMultiplier { get; private set; } = 1f;
    public float ModePaceMultiplier { get; private set; } = 1f;
    public float ModeTopSpeedMultiplier { get; private set; } = 1f;

    /// <summary>How far a rival whom the story has tire has done so.</summary>
    public float StoryFade01 => IsConfigured && Difficulty is { fadeStartProgress: > 0f and var start, fadeDepth: > 0f }
        ? SmoothRamp(start, start + StoryFadeSpan, trackData.ProgressAt(car.RoadDistance))
        : 0f;

    public void SetPaceScriptEnabled(bool enabled)
    {
        PaceScriptEnabled = enabled;
        if (enabled) return;
        ResetBand();
        car.OrNull()?.CatchUpPowerMultiplier = 1f;
        WriteMultipliers();
    }

    public void SetModeDrivePowerMultiplier(float multiplier)
    {
        ModeDrivePowerMultiplier = Clamp(multiplier, 0.05f, 2f);
        car.OrNull()?.ExternalDrivePowerMultiplier = ModeDrivePowerMultiplier;
    }

    public void SetModePerformanceMultipliers(float drivePower, float corner, float top)
    {
        SetModeDrivePowerMultiplier(drivePower);
        (ModePaceMultiplier, ModeTopSpeedMultiplier) = (Clamp(corner, 0.5f, 1.25f), Clamp(top, 0.5f, 1.25f));
        WriteMultipliers();
    }

    /// <summary>Holds the car to a speed so that the player can come up. Later changes take effect at the response, in m/s².</summary>
    public void SetRendezvousSpeedCap(float speed, float response)
    {
        rendezvousSpeedCap = MathF.Max(speed, IsDriftLead ? SlowestLeadCap : MinimumRaceSpeed);
        rendezvousCapResponse = MathF.Max(0.1f, response);
        if (float.IsInfinity(smoothedRendezvousSpeedCap)) smoothedRendezvousSpeedCap = rendezvousSpeedCap;
    }

    public void ClearRendezvousSpeedCap() => rendezvousSpeedCap = smoothedRendezvousSpeedCap = NoLimit;

    void UpdateRendezvousCap(float dt)
    {
        if (float.IsFinite(rendezvousSpeedCap))
            smoothedRendezvousSpeedCap = MoveTowards(smoothedRendezvousSpeedCap, rendezvousSpeedCap, rendezvousCapResponse * dt);
    }

    float ComputeTargetSpeed()
    {
        float floor = IsDriftLead && float.IsFinite(smoothedRendezvousSpeedCap) ? SlowestLeadCap : MinimumRaceSpeed;
        float top = car.MaxSpeed * BandTopSpeedMultiplier * ModeTopSpeedMultiplier * car.SlipstreamTopSpeedMultiplier;
        return MathF.Max(floor, MathF.Min(top, MathF.Min(TrafficSpeedCap, smoothedRendezvousSpeedCap)));
    }

    void UpdatePace(float dt)
    {
        CarController_V2? player = WatchPlayer();
        ResetBand();
        if (PaceScript != null && PaceScriptEnabled) StepPaceScript(player, dt);
        if (PaceScript != null) StepNitro(dt);
        OfferOpening(dt);
        if (Mistakes.Step(dt, Pressure01)) RivalTells.RaiseMistakeTellStarted(this);

        float fade = StoryFade01, strength = 1f - fade * Difficulty.fadeDepth;
        car.CatchUpPowerMultiplier = Lerp(MathF.Max(1f, BandPowerMultiplier), 1f, fade);
        car.ExternalPaceMultiplier = strength * MistakePaceMultiplier * BandPaceMultiplier * ModePaceMultiplier;
        car.ExternalDrivePowerMultiplier = strength * BandPowerMultiplier * ModeDrivePowerMultiplier;
    }

    CarController_V2? WatchPlayer()
    {
        ForgetPlayer();
        if (GameManager.Instance?.PlayerCar.OrNull() is not { } player || player == car) return null;
        PlayerGap = trackData.Road.SignedDistanceDelta(car.RoadDistance, player.RoadDistance);
        PlayerForwardSpeed = MathF.Max(0f, player.ForwardSpeed);
        ClosingSpeed = car.ForwardSpeed - PlayerForwardSpeed;
        return player;
    }

    void StepPaceScript(CarController_V2? player, float dt)
    {
        float quality = RaceSession.Instance?.FightLog is { Active: true } log ? log.Quality.Value : 0f;
        PaceScript.Step(dt, player, -PlayerGap, quality);
        BandPowerMultiplier = PaceScript.PowerMultiplier;
        BandPaceMultiplier = PaceScript.CornerMultiplier;
        BandTopSpeedMultiplier = PaceScript.TopSpeedMultiplier;
        catchUpAssist01 = MathF.Max(0f, PaceScript.Assist);
    }

    void StepNitro(float dt)
    {
        NitroContext context = PaceScript.BuildNitroContext();
        NitroPilot.Notice(dt, context);
        TrafficView now = traffic.Now;
        bool rash = (now.IsBoxedIn && !now.SetsUpShot) || (now.IsSoonBeside && NextStraight().From > 0f);
        // A shot would hold the car in the lane that it is leaving to a faster one, or in the wake of the one that it means to pass.
        bool waits = now.IsLeavingLane || (now.SetsUpShot && now.IsBoxedIn && NitroWindUp01 > AlmostWoundUp);
        if (NitroPilot.WindingUp ? waits : rash) return;
        bool fire = NitroPilot.Step(dt, context, answersOnly: !PaceScriptEnabled);
        if (NitroPilot.WindUpStarted) RivalTells.RaiseNitroWindUpStarted(this);
        if (fire && car.TryActivateNitro()) RivalTells.RaiseNitroFired(this);
    }

    /// <summary>Easing off alone lets nobody by: on a narrow road the player needs a door, and one that he can see opening.</summary>
    void OfferOpening(float dt)
    {
        sinceOpening += dt;
        bool waits = PaceScriptEnabled && PaceScript is { Assist: < WaitingAssist } && PlayerGap is > -OpeningMetres and < 0f;
        if (!waits || sinceOpening < BetweenOpenings) return;
        RequestOpening();
        sinceOpening = 0f;
    }

    void WriteMultipliers()
    {
        if (!car.IsAlive()) return;
        car.ExternalDrivePowerMultiplier = BandPowerMultiplier * ModeDrivePowerMultiplier;
        car.ExternalPaceMultiplier = BandPaceMultiplier * ModePaceMultiplier;
    }

    void ResetBand()
    {
        BandPowerMultiplier = BandPaceMultiplier = BandTopSpeedMultiplier = 1f;
        catchUpAssist01 = 0f;
    }

    void ForgetPlayer() => PlayerGap = PlayerForwardSpeed = ClosingSpeed = float.NaN;
}
