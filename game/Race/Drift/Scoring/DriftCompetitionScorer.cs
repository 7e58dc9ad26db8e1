/*
 * Scores a car's slide step by step as chains with a growing multiplier. Configure binds the car
 * and its wall hits and leaves scoring stopped, so SetRunning(true) must follow. Each frame, or
 * the owner when ticking is external, then calls Tick, which opens a chain, lets it grow, or lets
 * it lapse. BankAndReset is the one way a chain's points reach BankedTotal, whether it lapsed, hit
 * a wall or was banked by the owner.
 */
using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.Race;

/// <summary>
/// Turns one car's sliding into points. They come in chains, which are worth more the longer they last, and are banked when they end.
/// </summary>
public sealed class DriftCompetitionScorer : Component
{
    /// <summary>What is scored of a car in one step.</summary>
    public readonly record struct Slide(float Angle, float SpeedKmh, float Engagement, float YawRate);

    /// <summary>
    /// A chain opens at 10 degrees but holds down to 6, so an angle wavering about one limit does
    /// not chop it up.
    /// </summary>
    const float MinSpeedKmh = 25f, DriftEnterAngle = 10f, DriftExitAngle = 6f, EngagementEnter = 0.3f;
    const float BreakGrace = 0.28f, GripEngagement = 0.12f, GripYawRate = 90f;
    const float BasePointsPerSec = 90f, AngleFloorReward = 0.35f, AngleSweetDeg = 45f, AngleDeepDeg = 66f, AngleDeepReward = 1.2f;
    const float SpeedTopKmh = 175f, SpeedFloorReward = 0.45f, SpeedTopReward = 1.5f;
    /// <summary>
    /// At 45 degrees the multiplier grows by (1 + 1) * 0.32 = 0.64 a second, so going from 1 to 10
    /// takes about 14 seconds without transitions.
    /// </summary>
    const float ComboStart = 1f, ComboMax = 10f, ComboGrowPerSec = 0.32f, ComboAngleBoost = 1f;
    const float TransitionBonus = 0.6f, TransitionMinAngle = 14f, WallMinSeverity = 0.04f, PostWallLockout = 0.3f;

    /// <summary>What a metre of road can bring at most: in a long chain, at the deepest angle, and as slowly as still counts.</summary>
    public const float MostPointsPerMetre = BasePointsPerSec * AngleDeepReward * ComboMax * SpeedFloorReward / (MinSpeedKmh / 3.6f);

    CarController_V2 car;
    bool running, subscribed, externallyTicked;
    float offDriftTime, lockoutTime, swingPeakAngle;
    /// <summary>
    /// 0 while no chain is open.
    /// </summary>
    int lastSlideSign;

    /// <summary>Raised with the points of each chain that was worth any.</summary>
    public event Action<int> Banked;

    public int BankedTotal { get; private set; }
    public float ActiveScore { get; private set; }
    public float Multiplier { get; private set; } = ComboStart;
    public bool ChainActive { get; private set; }
    public int TransitionCount { get; private set; }

    /// <summary>A wall ended the last chain.</summary>
    public bool LastBankViaWall { get; private set; }
    public float TotalEarned { get; set; }
    public int ZoneBonus { get; set; }

    /// <summary>The run's drift score, with the chain that is still open.</summary>
    public int RunScore => BankedTotal + ZoneBonus + RoundToInt(ActiveScore);

    /// <summary>
    /// 5 degrees give 0.175, 27.5 give 0.675 and 55.5 give 1.1. The lowest branch matters because
    /// engagement alone can keep a chain alive at a small angle.
    /// </summary>
    public static float AngleReward(float angle) => angle <= DriftEnterAngle
        ? AngleFloorReward * angle / DriftEnterAngle
        : angle <= AngleSweetDeg
            ? Remap(angle, DriftEnterAngle, AngleSweetDeg, AngleFloorReward, 1f)
            : Remap(angle, AngleSweetDeg, AngleDeepDeg, 1f, AngleDeepReward);

    /// <summary>
    /// 100 km/h is halfway through the range and gives 0.975.
    /// </summary>
    public static float SpeedReward(float kmh) => Remap(kmh, MinSpeedKmh, SpeedTopKmh, SpeedFloorReward, SpeedTopReward);

    /// <param name="externalTick">The owner calls <see cref="Tick(float, float)"/>; otherwise each frame does.</param>
    public void Configure(CarController_V2 playerCar, bool externalTick)
    {
        // Must run before the car is replaced, since it detaches from the car in the field; it
        // also keeps a second call from subscribing twice.
        Unsubscribe();
        (car, externallyTicked) = (playerCar, externalTick);
        ResetAll();
        if (!car.IsAlive()) return;
        car.WallHit += OnWallHit;
        subscribed = true;
    }

    /// <summary>
    /// Stopping banks nothing: an open chain is frozen, still counts in RunScore and goes on when
    /// scoring resumes. Call BankCurrentDrift first to close it.
    /// </summary>
    public void SetRunning(bool value) => running = value;

    /// <summary>
    /// Drops an open chain without banking it or raising Banked.
    /// </summary>
    public void ResetAll()
    {
        running = ChainActive = LastBankViaWall = false;
        BankedTotal = ZoneBonus = TransitionCount = lastSlideSign = 0;
        ActiveScore = TotalEarned = 0f;
        Multiplier = ComboStart;
        offDriftTime = lockoutTime = swingPeakAngle = 0f;
    }

    public void Tick(float dt, float scoreScale)
    {
        if (car.IsAlive()) Tick(new Slide(car.NitroSlideAngle, car.SpeedKmh, car.DriftState01, car.SlipYawVelocity), dt, scoreScale);
    }

    public void Tick(in Slide slide, float dt, float scoreScale)
    {
        // While stopped, the wall lockout and the grace time stand still too.
        if (!running || dt <= 0f) return;
        lockoutTime = MathF.Max(0f, lockoutTime - dt);
        float angle = MathF.Abs(slide.Angle);
        int side = slide.Angle >= 0f ? 1 : -1;
        bool fast = slide.SpeedKmh >= MinSpeedKmh, engaged = slide.Engagement >= EngagementEnter;
        if (!ChainActive)
        {
            if (!fast || lockoutTime > 0f || !(angle >= DriftEnterAngle || engaged)) return;
            // The opening step goes on to be scored below. With its own side and angle set here,
            // FollowSwing sees no change of side.
            ChainActive = true;
            ActiveScore = 0f;
            Multiplier = ComboStart;
            swingPeakAngle = angle;
            lastSlideSign = side;
        }
        else if (!fast || !(angle >= DriftExitAngle || engaged))
        {
            // A lapse earns nothing but keeps score and multiplier. With 3 degrees and an
            // engagement of 0.15 for 0.2 seconds the chain survives; full grip, with low
            // engagement and little yaw, ends it at once.
            offDriftTime += dt;
            bool gripping = slide.Engagement < GripEngagement && MathF.Abs(slide.YawRate) < GripYawRate;
            if (gripping || offDriftTime >= BreakGrace) BankAndReset(viaWall: false);
            return;
        }

        offDriftTime = 0f;
        FollowSwing(side, angle);
        float reward = AngleReward(angle);
        // Grows before the points are taken and is not touched by scoreScale. At 45 degrees, 100
        // km/h and a multiplier of 2, a step of 0.02 seconds lifts it to 2.0128 and earns 90 *
        // 0.975 * 2.0128 * 0.02, about 3.5 points.
        Multiplier = MathF.Min(ComboMax, Multiplier + (reward + ComboAngleBoost) * ComboGrowPerSec * dt);
        float points = MathF.Max(0f, scoreScale) * reward * BasePointsPerSec * SpeedReward(slide.SpeedKmh) * Multiplier * dt;
        ActiveScore += points;
        // Runs on across chains and is not rounded, unlike BankedTotal.
        TotalEarned += points;
    }

    public void BankCurrentDrift() => BankAndReset(viaWall: false);

    public void AddZoneBonus(int amount)
    {
        if (running && amount > 0) ZoneBonus += amount;
    }

    protected override void OnFrame()
    {
        if (!externallyTicked) Tick(Time.Frame, 1f);
    }

    protected override void OnDisable() => Unsubscribe();

    void FollowSwing(int side, float angle)
    {
        if (side == lastSlideSign)
        {
            swingPeakAngle = MathF.Max(swingPeakAngle, angle);
            return;
        }
        // Leaving a swing that peaked at 14 degrees or more lifts the multiplier by 0.6, say from
        // 3 to 3.6; a peak of 12 earns nothing. The new swing then starts its own peak.
        if (swingPeakAngle >= TransitionMinAngle) (TransitionCount, Multiplier) = (TransitionCount + 1, MathF.Min(ComboMax, Multiplier + TransitionBonus));
        (lastSlideSign, swingPeakAngle) = (side, angle);
    }

    void BankAndReset(bool viaWall)
    {
        int points = RoundToInt(ActiveScore);
        // A chain that rounds to 0 leaves LastBankViaWall telling of the last one that paid.
        if (points > 0) (BankedTotal, LastBankViaWall) = (BankedTotal + points, viaWall);
        ChainActive = false;
        ActiveScore = 0f;
        Multiplier = ComboStart;
        lastSlideSign = 0;
        offDriftTime = swingPeakAngle = 0f;
        // Raised last, so that listeners find the total updated and the chain closed.
        if (points > 0) Banked.Raise(points);
    }

    void OnWallHit(float side, float severity)
    {
        if (!running || severity < WallMinSeverity) return;
        BankAndReset(viaWall: true);
        // Set even if no chain was open, so for 0.3 seconds of running time the bounce off a wall
        // cannot start one.
        lockoutTime = PostWallLockout;
    }

    void Unsubscribe()
    {
        // Only Configure subscribes, so once this has run, wall hits stop ending chains until it
        // is called again.
        if (subscribed && car != null) car.WallHit -= OnWallHit;
        subscribed = false;
    }
}
