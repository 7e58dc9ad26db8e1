using Vantor.Story;
using Vantor.UI.Hud;
using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

/// <summary>
/// Puts the player at the wheel. A thumb on the steering bar is full throttle; lifted, the car coasts. There is no brake.
/// </summary>
public sealed class CarJoystickDriver_V2 : Component
{
    [Authored] float coastReleaseSeconds = 3f;

    /// <summary>The share of the coast in which the throttle only eases to the hold pressure, so that a short lift costs little.</summary>
    [Authored] float coastHoldFraction = 0.5f;
    [Authored] float coastHoldPressure = 0.85f;

    /// <summary>Curvatures between which a straight becomes a plain bend.</summary>
    const float BendStart = 0.004f, BendFull = 0.02f;

    SteerInputProfile activeProfile;
    float coastReleaseTimer, slideShare;
    uint consumedNitroPress;

    /// <summary>The driver that was enabled last.</summary>
    public static CarJoystickDriver_V2? Active { get; private set; }

    public CarController_V2 Car { get; private set; }
    public float SteeringInput { get; private set; }

    protected override int Order => HookOrder.Input;

    static bool DrivesForDrift =>
        StoryRaceContext.Active is { } race ? race.IsDriftBattle : SelectionState.SelectedGameMode == GameMode.Drift;

    /// <summary>A thumb high on the bar asks for a slide. W and a stick held up are the throttle too, and at work they are nothing else.</summary>
    bool ThrottleOnly => activeProfile.slideRate > 0f && StoryRaceContext.Active is { IsWorkshopJob: true };

    float CoastSeconds => MathF.Max(coastReleaseSeconds, 0.05f);

    public bool NitroHoldsThrottle() => Car?.Nitro is { Active: true, IsSuspended: false };

    public float CoastPressure(float elapsed)
    {
        float progress = elapsed / CoastSeconds, hold = Clamp(coastHoldFraction, 0f, 0.95f);
        return progress <= hold
            ? Remap(progress, 0f, hold, 1f, coastHoldPressure)
            : coastHoldPressure * (1f - SmoothRamp(hold, 1f, progress));
    }

    protected override void OnCreate() => Car = Node.Get<CarController_V2>()!;

    protected override void OnEnable()
    {
        Active = this;
        NitroButton.SyncPress(ref consumedNitroPress);
        coastReleaseTimer = CoastSeconds;
    }

    protected override void OnDisable()
    {
        if (Active == this) Active = null;
        SteeringInput = slideShare = 0f;
        if (Car != null) Steer(bias: 0f);
    }

    protected override void OnPhysicsStep()
    {
        if (Car == null) return;
        bool pressed = UISteeringJoystick.IsPressed;

        // A bar that has been let go still unwinds in the manner of what held it.
        if (UISteeringJoystick.CurrentSource != SteerInputSource.None || activeProfile == null)
            activeProfile = SteerInputProfileSettings.LoadDefault().GetProfile(UISteeringJoystick.CurrentSource, DrivesForDrift);
        float target = pressed ? activeProfile.ApplyCurve(UISteeringJoystick.CurrentValue) : 0f;
        if (Car.RoadPlaneVelocity.X > 0f) target = activeProfile.EaseTowardsWall(target, Car.WallAvoidanceCorrection);
        SteeringInput = activeProfile.Filter(SteeringInput, target, Time.Step, pressed, TurnIn(target));
        float bend = SmoothRamp(BendStart, BendFull, MathF.Abs(Car.UpcomingCurvature));
        slideShare = activeProfile.SlideShare(slideShare, SteeringInput, bend, Time.Step);
        float bias = UISteeringJoystick.CurrentGripBias;
        Steer(bias <= 0f ? bias : ThrottleOnly ? 0f : bias * slideShare);

        bool onThrottle = pressed || NitroHoldsThrottle();
        coastReleaseTimer = onThrottle ? 0f : coastReleaseTimer + Time.Step;
        Car.SetDriveInputs(CoastPressure(coastReleaseTimer), 0f, onThrottle ? 1f : 0f);
    }

    protected override void OnFrame()
    {
        bool asked = NitroButton.ConsumePress(ref consumedNitroPress)
            || (NitroButton.KeyPressed && RacingHudScreenView.Current is not { AsksPlayer: true });
        if (asked && Application.IsFocused) Car?.TryActivateNitro();
    }

    float TurnIn(float target)
    {
        if (activeProfile.turnInRate == 0f || target == 0f) return 0f;
        float side = Sign(target), bend = MathF.Max(side * Car.UpcomingCurvature, 0f) * Car.ActualSpeed;
        return Car.SteeringForTurn(side * (bend + activeProfile.turnInExtra));
    }

    void Steer(float bias)
    {
        Car.SetSteeringInput(SteeringInput);
        Car.SetHandlingBias(bias);
        Car.SetSlideCommit(ArcadeHandlingMath.SlideIntent(bias));
    }
}
