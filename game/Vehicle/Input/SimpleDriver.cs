using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

/// <summary>
/// Drives for tools and tests: along the road at the speed that its bake allows. It steers through the lag and curve of a thumb
/// on the steering bar, but unlike a thumb it can lift while it steers. While it runs, the player's driver rests.
/// </summary>
public sealed class SimpleDriver : Component
{
    /// <summary>The <see cref="pace"/> of a player, whose thumb holds the throttle open for as long as it steers.</summary>
    public const float FlatOut = float.PositiveInfinity;

    /// <summary>From the thumb's move to the car's answer.</summary>
    const float ReactionSeconds = 0.13f;

    const float LineDamping = 0.9f;
    const float BendWindow = 6f, LiftSeconds = 1f;

    /// <summary>How far towards the inside a corner at the limit is taken, which leaves room to run wide.</summary>
    const float ApexCut = 1.2f;

    /// <summary>Where the thumb is held in a corner: -1 low for grip, 0 neutral, 1 high for a full slide.</summary>
    [Authored] public float cornerBias;

    /// <summary>The curvature from which the thumb moves to <see cref="cornerBias"/>; at three times as much it is there.</summary>
    public float biasCurvature = 0.006f;

    /// <summary>The line to hold, in metres right of the centre.</summary>
    [Authored] public float lane;

    /// <summary>The share of the baked speed above which the throttle is closed.</summary>
    [Authored] public float pace = 1f;

    /// <summary>The line is held like a damped spring of this many rad/s. Hands that follow the advice late need a softer one.</summary>
    public float lineFrequency = 2.6f;

    /// <summary>It leaves the car to the player, and only says in <see cref="Advice"/> where the thumb should go.</summary>
    public bool advisesOnly;

    CarController_V2 car;
    CarJoystickDriver_V2? restingPlayer;
    BotInputResponse pad;
    float bias;

    /// <summary>Where on the bar the thumb is: across in x, bias in y.</summary>
    public Vector2 Thumb => new(pad.PadSteering, bias);

    /// <summary>Across in x, bias in y.</summary>
    public Vector2 Advice { get; private set; }

    /// <summary>How far from its lane it drives at this moment, to the right, so as to cut the corner.</summary>
    public float Cut => ApexCut * ClampSigned(Square(car.ActualSpeed) * car.UpcomingCurvature / MathF.Max(car.SharedLateralCapacity, 1f));

    protected override int Order => HookOrder.Input;

    protected override void OnEnable()
    {
        car = Node.Get<CarController_V2>()!;
        restingPlayer = !advisesOnly && Node.Get<CarJoystickDriver_V2>() is { Enabled: true } player ? player : null;
        restingPlayer?.Enabled = false;
    }

    protected override void OnDisable() => restingPlayer.OrNull()?.Enabled = true;

    protected override void OnPhysicsStep()
    {
        if (car?.Road == null || !car.HasRoadSample) return;
        var profile = SteerInputProfileSettings.LoadDefault().touch;
        var (rate, smoothing) = (UISteeringJoystick.BotPadRate, UISteeringJoystick.BotPadSmoothing);
        float wantedBias = cornerBias * SmoothRamp(biasCurvature, 3f * biasCurvature, MathF.Abs(car.UpcomingCurvature));
        var plan = CarController_V2.AllocateBotControl(
            car.CapturePredictionState(), car.CapturePredictionParameters(car.TargetSpeed), pad, LateralDemand(),
            ArcadeHandlingMath.SlideIntent(wantedBias), preferredBodySlip: 0f, inputCap: 1f, rate, smoothing, Time.Step);

        Advice = new(profile.InvertCurve(plan.Steering), wantedBias);
        pad.Step(new(Advice.X, plan.Commitment), profile, rate, smoothing, Time.Step);
        bias = MoveTowards(bias, wantedBias, rate * Time.Step);
        if (advisesOnly) return;
        car.SetSteeringInput(pad.Steering);
        car.SetHandlingBias(bias);
        car.SetSlideCommit(pad.Commitment);
        car.SetDriveInputs(Throttle(), 0f);
    }

    float LateralDemand()
    {
        float speed = car.ActualSpeed;
        float curvature = CurvatureAt(car.RoadDistance + speed * ReactionSeconds);
        float toLine = Square(lineFrequency) * (lane + Cut - car.LateralOffset) - 2f * LineDamping * lineFrequency * car.LateralSpeed;
        return speed * speed * curvature / MathF.Max(0.5f, 1f - curvature * car.LateralOffset) + toLine;
    }

    float CurvatureAt(float distance)
    {
        car.Road.GetPointAtDistance(distance - BendWindow / 2f, out _, out var before, out _);
        car.Road.GetPointAtDistance(distance + BendWindow / 2f, out _, out var after, out _);
        return DeltaAngle(Turn.Heading(before), Turn.Heading(after)) * Deg2Rad / BendWindow;
    }

    /// <summary>It has no brake, so it lifts in good time for whatever is slower ahead.</summary>
    float Throttle()
    {
        float speed = car.ActualSpeed, throttle = 1f, grip = MathF.Sqrt(car.EffectiveSurfaceGripMultiplier);
        if (car.AdaptiveTrackSpeedProfile is not { } profile) return throttle;
        for (float seconds = 0f; seconds <= LiftSeconds; seconds += LiftSeconds / 4f)
        {
            float distance = car.Road.AdvanceRaceDistance(car.RoadDistance, speed * seconds);
            if (!profile.TrySampleAllowedSpeed(car.Road.DriveReversed, distance, lane, out float kmh)) continue;
            throttle = MathF.Min(throttle, kmh / 3.6f * pace - speed);
            if (grip < 1f && profile.TrySampleCorneringLimit(car.Road.DriveReversed, distance, lane, out float corner))
                throttle = MathF.Min(throttle, corner / 3.6f * pace * grip - speed);
        }
        return Clamp01(throttle);
    }
}
