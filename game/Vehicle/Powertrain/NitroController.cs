/*
 * Keeps one car's nitro charge and turns it into timed push. Configure sets the limits, BeginRace
 * opens the race and fills the starting shots, Earn adds charge, and TryActivate trades one shot's
 * charge for burn seconds. Step then uses up those seconds and sets Strength and RedirectFraction,
 * and EndStep closes a burn that has run out. Step also clears the clean flag and
 * GeneratedThisStep, so SetCleanDriving and Earn have to come after it to show in the same step.
 * Bank and running burn share one ceiling, MaxOutstanding.
 */
using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

public enum NitroRewardSource { None, CleanDrift, Other }

/// <summary>Why no nitro is being earned right now.</summary>
public enum NitroBlockReason { None, NotRacing, Contact, UncleanDriving, Full }

/// <summary>One car's nitro: a bank of charge that clean drifts fill, and shots that burn it for a few seconds of push.</summary>
public sealed class NitroController
{
    public struct RaceTelemetry
    {
        public int shotsFired, chainedShots, rejectedPresses;
        public float boostSeconds, pushingSeconds, suspendedSeconds, earnedCharge, overflowCharge;
    }

    const float ShotTolerance = 0.001f;
    const int MostShotsShown = 3;

    NitroSettings settings;
    bool running, clean;
    float contactRemaining;
    float chargePerSecond = 50f;
    RaceTelemetry telemetry;

    public event Action<NitroRewardSource, float> RewardAccepted, ActionProgress;
    public event Action<NitroRewardSource> ActionEnded;

    /// <summary>The argument tells whether the shot was chained onto one that still burned.</summary>
    public event Action<bool> ShotFired;
    public event Action RewardsReset;

    public float BankCharge { get; private set; }
    public float MaxOutstanding { get; private set; } = 300f;
    public float ShotCost { get; private set; } = 100f;
    public float ShotSeconds { get; private set; } = 2f;
    public int MaxShots { get; private set; } = MostShotsShown;
    public int BuildStage { get; private set; }
    public float Thrust { get; private set; }
    public int BoostColour { get; private set; } = 1;

    public bool Active { get; private set; }
    public bool IsSuspended { get; private set; }
    public float ActiveRemainingSeconds { get; private set; }
    public float ActiveElapsedTime { get; private set; }
    public float ChainWindowSeconds { get; private set; }
    public int ChainShots { get; private set; }

    /// <summary>The share of full thrust that pushes in this step.</summary>
    public float Strength { get; private set; }

    /// <summary>The share of the push that is turned sideways, away from a wall.</summary>
    public float RedirectFraction { get; private set; }

    public NitroRewardSource LastRewardSource { get; private set; }
    public float LastRewardAmount { get; private set; }
    public float GeneratedThisStep { get; private set; }

    public bool IsActive => Active;
    public bool IsRacing => running;
    public bool ContactLocked => contactRemaining > 0f;
    /// <summary>
    /// A struct, so a caller gets a snapshot that does not follow later changes.
    /// </summary>
    public RaceTelemetry Telemetry => telemetry;
    public float ForwardEffectiveness => 1f - RedirectFraction;
    /// <summary>
    /// The unburnt part of a shot still counts as charge, so firing makes no room in the bank at
    /// once. At the initial values a fresh shot of 2 s counts as 2 * 50 = 100, just what it cost;
    /// room appears as it burns.
    /// </summary>
    public float ActiveEquivalentCharge => ActiveRemainingSeconds * chargePerSecond;
    public float TotalOutstandingCharge => BankCharge + ActiveEquivalentCharge;
    /// <summary>
    /// The tolerance forgives rounding: at a cost of 100, a bank of 199.9995 counts as two shots,
    /// not one.
    /// </summary>
    public int ReadyShots => Math.Min(MaxShots, (int)((BankCharge + ShotTolerance) / ShotCost));
    /// <summary>
    /// A bank of 250 at a cost of 100 gives 0.5. The clamp catches the slightly negative result
    /// when the tolerance has rounded a shot up.
    /// </summary>
    public float PartialShot01 => ReadyShots >= MaxShots ? 0f : Clamp01(BankCharge / ShotCost - ReadyShots);
    public int CurrentBoostStage => Active ? BoostColour : 0;
    public float StagePosition => Math.Min(BoostColour, 3);
    public float Ignition01 => settings == null ? 1f : SmoothStep(ActiveElapsedTime / MathF.Max(settings.ignitionAttackSeconds, 0.001f));
    public float Pressure01 => IsPushing ? Ignition01 * ByColour(0.7f, 0.85f, 1f) : 0f;

    /// <summary>
    /// The first reason that applies wins, so a car in contact lockout reports Contact even if its
    /// bank is full as well.
    /// </summary>
    public NitroBlockReason BlockReason =>
        !running ? NitroBlockReason.NotRacing
        : ContactLocked ? NitroBlockReason.Contact
        : !clean ? NitroBlockReason.UncleanDriving
        : TotalOutstandingCharge >= MaxOutstanding - ShotTolerance ? NitroBlockReason.Full
        : NitroBlockReason.None;

    bool IsPushing => Active && !IsSuspended && settings != null;

    /// <summary>Picks a presentation value by the boost's colour and fades it in with the ignition; 0 while nothing pushes.</summary>
    public float EvaluateStageValue(float s1, float s2, float s3) =>
        IsPushing ? ByColour(s1, s2, s3) * (BuildStage > 3 ? settings.stage4PresentationScale : 1f) * Ignition01 : 0f;

    /// <summary>
    /// Colours 3 and 4 both take the red value; stage 4 differs only by the extra scale in
    /// EvaluateStageValue.
    /// </summary>
    float ByColour(float blue, float purple, float red) => BoostColour >= 3 ? red : BoostColour == 2 ? purple : blue;

    public void Configure(NitroSettings nitroSettings, int stage)
    {
        settings = nitroSettings;
        MaxShots = Math.Clamp(settings.maxShots, 1, MostShotsShown);
        ShotCost = MathF.Max(settings.shotCost, 1f);
        ShotSeconds = MathF.Max(settings.shotSeconds, 0.1f);
        MaxOutstanding = settings.MaxOutstanding;
        chargePerSecond = settings.ChargePerBoostSecond;
        BuildStage = Math.Max(stage, 0);
        Thrust = settings.ThrustForStage(stage);
        BoostColour = Math.Clamp(stage, 1, 4);
        // Has to come last: it trims the bank to the new ceiling, using the limit and charge rate
        // set above.
        SetBankCharge(BankCharge);
    }

    public void BeginRace()
    {
        // Ends a leftover burn and raises RewardsReset, so listeners hear a reset at the start of
        // a race as well as at its end. It also clears running, which is why that is set
        // afterwards.
        Stop();
        contactRemaining = GeneratedThisStep = LastRewardAmount = 0f;
        LastRewardSource = NitroRewardSource.None;
        telemetry = default;
        running = true;
        BankCharge = ShotCost * Math.Clamp(settings?.startingShots ?? 0, 0, MaxShots);
    }

    /// <summary>Ends the race and any burn. The bank keeps its charge.</summary>
    public void Stop()
    {
        running = clean = false;
        EndBurn();
        RewardsReset.Raise();
    }

    /// <param name="driveAllowed">Whether the shot may push from its first frame on.</param>
    public bool TryActivate(bool driveAllowed = true)
    {
        // A press outside a race is not counted as rejected; one without a full shot is.
        if (!running) return false;
        if (settings == null || ReadyShots <= 0)
        {
            telemetry.rejectedPresses++;
            return false;
        }

        // Read before Active is set below, or every shot would count as chained.
        bool chained = Active;
        BankCharge = MathF.Max(0f, BankCharge - ShotCost);
        // A chained shot adds to what is left: 0.5 s remaining plus a 2 s shot gives 2.5 s, and
        // the window restarts at that length. ActiveElapsedTime is left alone, so the ignition
        // does not fade in again.
        ChainWindowSeconds = ActiveRemainingSeconds += ShotSeconds;
        (Active, IsSuspended) = (true, !driveAllowed);
        ChainShots++;
        telemetry.shotsFired++;
        if (chained) telemetry.chainedShots++;
        ShotFired.Raise(chained);
        return true;
    }

    /// <summary>Burns the shot while the clock runs, whether or not it may push.</summary>
    public void Step(float dt, bool clockRunning, bool driveAllowed, float wallGate)
    {
        GeneratedThisStep = RedirectFraction = Strength = 0f;
        clean = false;
        contactRemaining = MathF.Max(0f, contactRemaining - dt);
        bool burns = dt > 0f && clockRunning;
        // Two cases suspend a burn. With the clock stopped no time is used; with the clock running
        // but driving not allowed the seconds still burn away, without push.
        IsSuspended = Active && !(burns && driveAllowed);
        if (!Active || !burns) return;

        float used = MathF.Min(dt, ActiveRemainingSeconds);
        ActiveElapsedTime += used;
        ActiveRemainingSeconds -= used;
        telemetry.boostSeconds += used;
        if (IsSuspended)
        {
            telemetry.suspendedSeconds += used;
            return;
        }

        RedirectFraction = Clamp01(wallGate) * Clamp01(settings.maximumDiversion);
        // The last step pushes only for the part it burns: 0.005 s left in a step of 0.02 s gives
        // a quarter of the ignition strength.
        Strength = used / dt * Ignition01;
        telemetry.pushingSeconds += used;
    }

    /// <summary>For a car that only mirrors a drive: its flames, air and sound are those of a burn, and nothing pushes it.</summary>
    public void Mirror(bool burning, float dt) =>
        (running, Active, ActiveElapsedTime) = (true, burning, burning ? ActiveElapsedTime + dt : 0f);

    /// <summary>
    /// Kept apart from Step so that Active and Strength still hold for the rest of the step in
    /// which the burn runs out. A shot fired before this call still chains.
    /// </summary>
    public void EndStep()
    {
        if (Active && ActiveRemainingSeconds <= 0f) EndBurn();
    }

    public void Contact()
    {
        clean = false;
        // A new touch restarts the lockout but cannot shorten a longer one.
        contactRemaining = MathF.Max(contactRemaining, settings?.contactLockoutSeconds ?? 0f);
    }

    /// <summary>Returns how much of the amount the bank took.</summary>
    public float Earn(float amount, NitroRewardSource source)
    {
        if (!running || ContactLocked || amount <= 0f || !float.IsFinite(amount)) return 0f;
        // With a ceiling of 300, 200 banked and 75 still burning, an amount of 40 is cut to 25 and
        // the other 15 go to overflowCharge.
        float accepted = MathF.Min(amount, MathF.Max(0f, MaxOutstanding - TotalOutstandingCharge));
        telemetry.overflowCharge += amount - accepted;
        if (accepted <= 0f) return 0f;

        LastRewardSource = source;
        LastRewardAmount = accepted;
        BankCharge += accepted;
        GeneratedThisStep += accepted;
        telemetry.earnedCharge += accepted;
        RewardAccepted.Raise(source, accepted);
        return accepted;
    }

    public void SetBankCharge(float amount)
    {
        // NaN leaves the bank as it was; other amounts are held between 0 and the room the running
        // burn leaves.
        if (!float.IsNaN(amount)) BankCharge = Math.Clamp(amount, 0f, MathF.Max(0f, MaxOutstanding - ActiveEquivalentCharge));
    }

    public void SetCleanDriving(bool value) => clean = value;

    /// <summary>
    /// Only tells listeners; the bank changes through Earn, so progress can be shown where nothing
    /// is earned.
    /// </summary>
    public void ReportActionProgress(NitroRewardSource source, float amount) => ActionProgress.Raise(source, amount);

    public void ReportActionEnded(NitroRewardSource source) => ActionEnded.Raise(source);

    void EndBurn()
    {
        Active = IsSuspended = false;
        ChainShots = 0;
        ChainWindowSeconds = ActiveElapsedTime = ActiveRemainingSeconds = RedirectFraction = Strength = 0f;
    }
}
