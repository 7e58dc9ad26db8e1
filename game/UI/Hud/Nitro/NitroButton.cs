/*
 * Refresh drives the button once a frame: it binds to the car's tank, takes a Reading of it, works
 * out whether a press could fire, and hands the Reading to the drawing methods. Pointer events
 * arrive between those calls and judge a press by the flags the last Refresh left. An accepted
 * press only raises the shared press count; nothing here fires the shot. Rewards come in through
 * the tank's events and gather in pendingGain until a pulse shows them. Observe must run before
 * the drawing methods, because they read observedTank.
 */
using Vantor.Audio;
using Vantor.UI.Widgets;
using Vantor.Vehicle;

namespace Vantor.UI.Hud;

/// <summary>The nitro button: it shows the banked shots and the burn, and counts the presses that may fire one.</summary>
public sealed partial class NitroButton : IPressHandler, IHoverHandler
{
    /// <summary>
    /// Longer than the effects that start from it, so that they begin as already finished.
    /// </summary>
    const float LongAgo = 10f;

    [Authored] Graphic buttonBackground, icon, activeIcon, speedLines;
    [Authored] GlowRing burnRing;
    [Authored] Text specMarker;
    [Authored] ArcBar[] stageReserveBars = [], stageReserveTracks = [];
    [Authored] float stageArcGapDegrees = 12f, stageArcStartDegrees = 6f, depletedStageAlpha = 0.22f, partialShotAlpha = 0.45f;
    [Authored] Color readyColor = new(0.15f, 0.8f, 1f), boost1Color = new(0.15f, 0.8f, 1f), boost2Color = new(0.65f, 0.2f, 1f);
    [Authored] Color boost3Color = new(1f, 0.25f, 0.05f), boost4Color = new(1f, 0.78f, 0.12f);
    [Authored] float gainCooldown = 0.65f, gainFlashSeconds = 0.32f, gainIconPop = 0.035f;

    /// <summary>
    /// Null while there is no tank. Only Observe may assign it, since it keeps the event
    /// subscriptions in step.
    /// </summary>
    NitroController observedTank;
    /// <summary>
    /// The pointer that holds the button, or null. While it is set, presses by other pointers are
    /// ignored.
    /// </summary>
    int? pointerId;
    /// <summary>
    /// No burn has stage -1, so the first Refresh during a burn after enabling starts a flash.
    /// </summary>
    int shownStage = -1, shownChain = -1;
    bool canRequestNitro, activationLocked, tankEmpty;
    float stageFlashAge = LongAgo, lockedWobbleAge = LongAgo, gainFlashAge = LongAgo;
    float pendingGain, gainStrength, nextGainAt;

    public bool HiddenForTutorial { get; set; }

    /// <summary>What the tank holds and does in this frame; without a tank, three empty shots.</summary>
    readonly record struct Reading(bool Active, bool Suspended, int Shots, int Ready, int BoostColour, float ShotCost, float Charge)
    {
        /// <summary>
        /// The boost colour counts as a stage only while a burn runs; 0 means none.
        /// </summary>
        public int Stage => Active ? BoostColour : 0;

        public static Reading Of(NitroController? tank, float chargeInFlight)
        {
            // The members not named here stay zero or false, so nothing is ready and no burn runs.
            if (tank == null) return new Reading { Shots = 3, BoostColour = 1, ShotCost = 100f };
            float cost = MathF.Max(tank.ShotCost, 0.01f);
            // Charge still in flight is held back, but never below what the ready shots are worth.
            // With a cost of 100, one ready shot, 130 banked and 50 in flight, 80 is raised to
            // 100.
            float charge = MathF.Max(cost * tank.ReadyShots, tank.BankCharge - MathF.Max(chargeInFlight, 0f));
            return new Reading(tank.IsActive, tank.IsSuspended, Math.Clamp(tank.MaxShots, 1, 3),
                tank.ReadyShots, tank.BoostColour, cost, charge);
        }
    }

    public static string StageMark(int stage) => stage switch { <= 0 => "S", 1 => "I", 2 => "II", 3 => "III", _ => "IV" };

    public Color StageColor(int stage) =>
        stage switch { <= 0 => readyColor, 1 => boost1Color, 2 => boost2Color, 3 => boost3Color, _ => boost4Color };

    /// <summary>Once a frame.</summary>
    /// <param name="chargeInFlight">Charge that is banked but still shown on its way to the button.</param>
    public void Refresh(CarController_V2 car, float chargeInFlight)
    {
        car = car.OrNull()!;
        Node.Active = !HiddenForTutorial && (car?.NitroEnabled ?? true);
        // Cleared before the early return, so that a hidden button accepts no press.
        canRequestNitro = false;
        if (!Node.Active) return;

        NitroController? tank = car?.Nitro;
        if (KeyPressed && tank is { IsRacing: true }) Refuses();    // before this frame's shot has emptied it
        Observe(tank);
        var reading = Reading.Of(tank, chargeInFlight);
        activationLocked = car?.NitroActivationLocked ?? false;
        // Only a racing tank counts as empty; outside a race a press is ignored without the shake.
        tankEmpty = tank is { IsRacing: true } && reading.Ready < 1;
        // Without a tank Ready is 0, so once the first test passes both car and tank exist.
        canRequestNitro =
            reading.Ready > 0 && !activationLocked && car!.NitroTuning != null && tank!.BlockReason != NitroBlockReason.NotRacing;

        float flash = UpdateStageFlash(reading), gain = UpdateGainFlash(reading);
        ShowFace(reading, car?.NitroUpgradeStage ?? 0, flash, gain);
        ShowBurn(reading, car?.NitroTuning, gain);
        ShowShots(reading, flash);
    }

    public void Release() => pointerId = null;

    public void OnPointerDown(PointerEvent pointer)
    {
        // The order matters: a second pointer is ignored silently, then a locked or empty button
        // shakes, and only then is the press dropped for other reasons.
        if (pointerId != null || Refuses() || !canRequestNitro) return;
        pointerId = pointer.Id;
        CountPress();
    }

    public void OnPointerUp(PointerEvent pointer)
    {
        if (pointer.Id == pointerId) Release();
    }

    /// <summary>
    /// Sliding off lets go of the button, so another press can be counted.
    /// </summary>
    public void OnPointerExit(PointerEvent pointer) => OnPointerUp(pointer);

    protected override void OnCreate() => (burnMaterial, speedLinesMaterial) = (OwnMaterial(burnRing), OwnMaterial(speedLines));

    protected override void OnEnable() => (shownStage, shownChain, displayedSpeedLinesIntensity) = (-1, -1, 0f);

    protected override void OnDisable()
    {
        Release();
        // Drops the subscriptions, so that the tank no longer calls a disabled button.
        Observe(null);
        speedLines?.Enabled = false;
    }

    /// <summary>
    /// The pointer's release may never arrive once focus is lost, and a pointerId left behind would
    /// block later presses.
    /// </summary>
    protected override void OnFocus(bool focused) => Release();

    protected override void OnPause(bool paused) => Release();

    /// <summary>Shakes the button when a press can do nothing.</summary>
    bool Refuses()
    {
        if (!activationLocked && !tankEmpty) return false;
        lockedWobbleAge = 0f;
        UIAudio.Play(UICue.Denied);
        return true;
    }

    void Observe(NitroController? tank)
    {
        // Returning early for the same tank keeps the handlers from being added twice.
        if (tank == observedTank) return;
        observedTank?.RewardAccepted -= OnRewardAccepted;
        observedTank?.RewardsReset -= ResetGain;
        ResetGain();
        observedTank = tank!;
        observedTank?.RewardAccepted += OnRewardAccepted;
        observedTank?.RewardsReset += ResetGain;
    }

    void OnRewardAccepted(NitroRewardSource source, float amount) => pendingGain += amount;

    /// <summary>
    /// Also runs when the tank resets its rewards. With nextGainAt at 0 the next reward may pulse
    /// at once.
    /// </summary>
    void ResetGain()
    {
        pendingGain = 0f;
        gainFlashAge = LongAgo;
        gainStrength = 0f;
        nextGainAt = 0f;
    }

    float UpdateStageFlash(in Reading reading)
    {
        const float FlashSeconds = 0.28f;
        int chain = reading.Active ? observedTank.ChainShots : 0;
        // The chain count is compared too, so that a further shot of the same colour flashes anew.
        // The flash then falls evenly from 1 to 0 in 0.28 seconds.
        stageFlashAge = reading.Active && (reading.Stage != shownStage || chain != shownChain) ? 0f : stageFlashAge + Time.Frame;
        (shownStage, shownChain) = (reading.Stage, chain);
        return reading.Active ? 1f - Maths.Clamp01(stageFlashAge / FlashSeconds) : 0f;
    }

    // Rewards trickle in every step; they are gathered and shown as one pulse now and then.
    float UpdateGainFlash(in Reading reading)
    {
        gainFlashAge += Time.Frame;
        // A burn throws away the gathered gain and sets the age to its end, which silences a pulse
        // under way.
        if (reading.Active) (pendingGain, gainFlashAge) = (0f, gainFlashSeconds);
        else if (pendingGain > 0f && Time.Now >= nextGainAt)
        {
            // With a shot cost of 100 the divisor is 4: a gathered gain of 2 gives 0.725, and 4
            // gives 1.
            gainStrength = Maths.Lerp(0.45f, 1f, pendingGain / MathF.Max(reading.ShotCost * 0.04f, 1f));
            (pendingGain, gainFlashAge, nextGainAt) = (0f, 0f, Time.Now + gainCooldown);
        }
        // Squared, so the pulse drops quickly at first: a quarter is left at half time.
        float left = 1f - Maths.Clamp01(gainFlashAge / gainFlashSeconds);
        return gainStrength * left * left;
    }
}
