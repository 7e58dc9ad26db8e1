using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.AI;

/// <summary>How the race stands, as far as it bears on firing nitro. The gap is positive while the opponent leads.</summary>
public struct NitroContext
{
    public bool racing, playerBoostStarted, needsPace;
    public float assist, gapSeconds, progress01, raceLength;
}

/// <summary>Decides when an opponent fires nitro. A short wind-up warns the player of every shot but a chained one.</summary>
public sealed class RivalNitroPilot(RaceDifficultyProfile profile, RaceTrackData? track, CarController_V2 car, int seed)
{
    public const float WindUpSeconds = 0.4f;

    const float HorizonSeconds = 2f, ChainWindowSeconds = 0.3f, DecisionInterval = 0.45f, DefendGapSeconds = 2.5f;
    const float SecondsToSpendAShot = 3f, SpeedInHand = 1.08f;

    /// <summary>How long a shot must push to be worth it in a pass, and how much more than the reference car a tuned one can do.</summary>
    const float PassSeconds = 1f, TunedCar = 1.15f;

    /// <summary>Whoever leads by more has no need to spend his last shots before the finish.</summary>
    const float SafeLeadSeconds = 0.3f;

    /// <summary>A shot lasts about as long. On a winding road hardly any begins where it can be answered at once.</summary>
    const float ChallengeSeconds = 2f;

    float decisionTimer, windUp = -1f, challenged;
    int decisionIndex;
    bool answerRequested, passRequested;

    /// <summary>Only in the step in which it began.</summary>
    public bool WindUpStarted { get; private set; }
    public bool WindingUp => windUp >= 0f;
    public float WindUp01 => Clamp01(windUp / WindUpSeconds);

    bool RoadIsOpen => OpenRoadAhead(track, car, car.Nitro);

    /// <summary>Whoever passes is much faster by the next bend than he is now.</summary>
    bool CanStillBrake
    {
        get
        {
            float gain = car.Nitro.Thrust * PassSeconds, metres = (car.ActualSpeed + gain / 2f) * PassSeconds;
            return TunedCar * track!.ApproachSpeedAt(car.RoadDistance + metres) > car.ActualSpeed + gain;
        }
    }

    /// <summary>Nothing in the next two seconds asks the car to slow down.</summary>
    public static bool OpenRoadAhead(RaceTrackData? track, CarController_V2 car, NitroController nitro)
    {
        if (track == null || !car.IsAlive()) return false;
        float speed = car.ActualSpeed;
        float horizon = HorizonSeconds * speed + Square(HorizonSeconds) / 2f * (nitro?.Thrust ?? 0f);
        for (int third = 1; third <= 3; third++)
            if (track.ApproachSpeedAt(car.RoadDistance + MathF.Max(8f, horizon * third / 3f)) < SpeedInHand * speed) return false;
        return true;
    }

    public void Reset()
    {
        decisionIndex = 0;
        decisionTimer = challenged = 0f;
        windUp = -1f;
        answerRequested = passRequested = WindUpStarted = false;
    }

    /// <summary>Takes up the player's challenge, or does not. Call it in every step, also in those that allow no shot.</summary>
    public void Notice(float dt, in NitroContext context)
    {
        challenged -= dt;
        if (context is not { racing: true, playerBoostStarted: true } || MathF.Abs(context.gapSeconds) >= DefendGapSeconds) return;
        bool answers = BotNoise.Hash01(seed + 2713, decisionIndex++) < Lerp(0.35f, 0.85f, profile.difficulty);
        challenged = answers ? ChallengeSeconds : 0f;
    }

    /// <summary>Asks for one shot, as soon as the road allows.</summary>
    public void RequestAnswer() => answerRequested = true;

    /// <summary>Asks for a shot in this step, to get past another car. The driver has looked at the road.</summary>
    public void RequestPass() => passRequested = true;

    /// <returns>Whether to fire now.</returns>
    public bool Step(float dt, in NitroContext context, bool answersOnly)
    {
        (WindUpStarted, bool passes, passRequested) = (false, passRequested, false);
        if (profile == null || track == null || !car.IsAlive()) return false;
        if (WindingUp) return FinishWindUp(dt);
        if (car.Nitro.ReadyShots == 0 || profile.nitro == RivalNitroPolicy.None)
        {
            answerRequested = false;
            return false;
        }

        bool wanted = answerRequested ? !car.Nitro.Active && RoadIsOpen : !answersOnly && WantsShot(dt, context);
        if (passes && car.Nitro.ActiveRemainingSeconds <= ChainWindowSeconds && CanStillBrake) wanted = true;
        if (!wanted) return false;
        (answerRequested, challenged) = (false, 0f);
        if (car.Nitro.Active) return true;
        (windUp, WindUpStarted) = (0f, true);
        return false;
    }

    bool FinishWindUp(float dt)
    {
        windUp += dt;
        if (windUp < WindUpSeconds) return false;
        windUp = -1f;
        return true;
    }

    bool WantsShot(float dt, in NitroContext context)
    {
        NitroController nitro = car.Nitro;
        bool full = profile.nitro == RivalNitroPolicy.Full;
        float remaining = context.raceLength * (1f - context.progress01);
        bool finishing = context.gapSeconds < SafeLeadSeconds && remaining < MathF.Max(10f, car.ActualSpeed) * nitro.ReadyShots * SecondsToSpendAShot;
        bool pressed = context.needsPace || finishing;
        if (nitro.Active) return full && pressed && nitro.ActiveRemainingSeconds <= ChainWindowSeconds && RoadIsOpen;
        if (challenged > 0f && RoadIsOpen) return true;
        if (!full) return false;

        decisionTimer -= dt;
        if (decisionTimer > 0f) return false;
        decisionTimer = DecisionInterval;
        bool brimming = nitro.ReadyShots >= nitro.MaxShots && context.assist > -0.2f;
        return (!context.racing || pressed || brimming) && RoadIsOpen;
    }
}
