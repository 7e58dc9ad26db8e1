/*
 * Binds the tuned steering constants to the general formulas of CurvatureSlideSteering and adds
 * laws for grip, body gain and yaw. EvaluateLimits turns speed and road curvature into a slide
 * limit for each side; ShapeFor takes the limit of the side steered to and yields an InputShape,
 * whose Apply bends the raw input into a share of that limit. LateralDemand and YawSpring turn
 * angles into accelerations. The methods keep no state, so whatever must last from step to step,
 * such as the current limit, is passed in.
 */
using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

// The tuned laws of the steering. The step, the prediction and the bots' turn model all go by these.
public sealed partial class CarController_V2
{
    const float standstillSpeed = 0.1f;

    const float lookAheadBaseDistance = 3f, lookAheadSeconds = 0.38f, maximumLookAheadDistance = 18f;
    const float curvatureResponse = 10f;

    // Limits of the slide angle, in degrees.
    const float lowSpeedStraightAngle = 16f, highSpeedStraightAngle = 11f, highSpeedReference = 45f, minimumAgainstCornerAngle = 1f;
    const float maximumCornerAngle = 35f, hairpinExtraAngle = 8f, hairpinStartCurvature = 0.045f, hairpinFullCurvature = 0.1f;
    const float visualSlideResponse = 3.6f, cornerLeadMargin = 1.55f, previewTurnContribution = 0.3f, fullCornerTurnDegrees = 11f;
    const float steeringLimitResponse = 5f, steeringLimitSlewDegreesPerSecond = 45f;

    // The pull of the slide on the path.
    const float controlHeadingResponse = 5f, controlHeadingInfluence = 0.72f;
    const float minimumHeadingInfluence = 0.2f, maximumHeadingInfluence = 1.2f;
    const float slideCommitHeadingReductionStraight = 0.6f, slideCommitHeadingReductionCorner = 0.3f;
    const float controlledCornerLateralAcceleration = 30f, minimumPathTurnRadius = 6f;
    const float counterSteerSlipStartDegrees = 2.5f, counterSteerSlipFullDegrees = 14f;
    /// <summary>
    /// CounterSteerGrip multiplies the input ramp by the slip ramp, so grip stays at 1 until the
    /// steering opposes the slip by more than 0.04 and the slip exceeds 2.5°. The full 2.75 needs
    /// 0.42 and 14° together.
    /// </summary>
    const float counterSteerInputStart = 0.04f, counterSteerInputFull = 0.42f, counterSteerGripMultiplier = 2.75f;

    // The shaping of the input.
    const float lightSteeringExponent = 0.68f, usefulSteeringPreviewContribution = 0.08f;
    const float fullCornerPrecisionPivot = 0.5f, fullCornerPrecisionSoftness = 1.35f, fullCornerOvershootExponent = 2.4f;
    const float lowSpeedCornerSensitivityReduction = 0.72f, cornerSensitivityLowSpeed = 8f, cornerSensitivityHighSpeed = 45f;

    // The body's show of the slide.
    const float bodySlideFadeStartSpeed = 3f, bodySlideFadeFullSpeed = 7f, fullCommitBodyAngleGain = 3f, bodyAngleHeadroom = 1.6f;
    const float visualYawResponse = 14f, visualYawDamping = 1.15f, maximumYawAcceleration = 1800f * Deg2Rad;
    const float steeringYawStartSpeed = 0.25f, fullSteeringYawSpeed = 2f, maximumTrackedTravelYawSpeed = 2.5f;

    /// <summary>The curve from thumb to slide on one side of one corner.</summary>
    public readonly record struct InputShape(float Blend, float Pivot, float Maximum)
    {
        /// <summary>
        /// With a Blend of 0 only the light exponent counts: an input of 0.25 gives 0.25^0.68,
        /// about 0.39. Full input gives Maximum at a Blend of 1.
        /// </summary>
        public float Apply(float input) => CurvatureSlideSteering.ShapeInput(
            input, Blend, lightSteeringExponent, Pivot, fullCornerPrecisionSoftness, Maximum, fullCornerOvershootExponent);
    }

    /// <summary>
    /// The input also serves as the side, of which only the sign counts, so the limit passed in
    /// must be that of the side steered to.
    /// </summary>
    public static float ShapeSteeringInput(
        float input, float cornerStrength, float speedMs, float upcomingCurvature, float lookAheadDistance, float selectedLimitDegrees) =>
        ShapeFor(input, cornerStrength, speedMs, upcomingCurvature, lookAheadDistance, selectedLimitDegrees).Apply(input);

    public static float CalculateBodySlideSpeedFade(float planarSpeed) =>
        SmoothRamp(bodySlideFadeStartSpeed, bodySlideFadeFullSpeed, planarSpeed);

    static InputShape ShapeFor(float side, float cornerStrength, float speed, float curvature, float lookAhead, float limit)
    {
        float pace = SmoothRamp(cornerSensitivityLowSpeed, cornerSensitivityHighSpeed, speed);
        // The constant is the factor that is left, not the cut: a full corner blends by 0.72 up to
        // 8 m/s and by 1 from 45 m/s.
        float blend = Clamp01(cornerStrength) * Lerp(lowSpeedCornerSensitivityReduction, 1f, pace);
        // On a straight, or steering away from the corner, there is no holding input to centre on,
        // so the pivot is fixed and full input keeps the whole limit.
        if (Sign(side) * curvature <= CurvatureSlideSteering.Straight) return new(blend, fullCornerPrecisionPivot, 1f);

        // At 20 m/s, curvature 0.02, look-ahead 10.6 m and a limit of 27.3°, the preview adds 1.0°
        // to 6.4° of holding angle: 7.3 / 27.3 gives a pivot of 0.27, and a maximum a little above
        // 0.68.
        float holding = CurvatureSlideSteering.CalculateUsefulInputMagnitude(
            speed, curvature, lookAhead, limit, controlHeadingResponse, controlHeadingInfluence, usefulSteeringPreviewContribution);
        return new(blend, holding, CurvatureSlideSteering.CalculateSupportedInputMaximum(holding));
    }

    /// <summary>
    /// Grows as 3 m + 0.38 s of travel and meets the 18 m cap at about 39.5 m/s.
    /// </summary>
    static float LookAhead(float speed) =>
        CurvatureSlideSteering.CalculateLookAhead(speed, lookAheadBaseDistance, lookAheadSeconds, maximumLookAheadDistance);

    static float CornerStrength(float curvature, float lookAhead) =>
        CurvatureSlideSteering.CalculateCornerStrength(curvature, lookAhead, fullCornerTurnDegrees);

    /// <summary>The widest that the limit towards a corner gets on a fully built car.</summary>
    static float CornerCeiling(float curvature) =>
        maximumCornerAngle + hairpinExtraAngle * SmoothRamp(hairpinStartCurvature, hairpinFullCurvature, MathF.Abs(curvature));

    /// <summary>
    /// The steering passed on is 0, so the result's target angle is 0 too and just the limits and
    /// corner strength carry meaning. Positive curvature widens the right limit: at 20 m/s and 0.02
    /// it is 13.8° straight + 9.9° lead + 3.6° preview = 27.3°, if the ceiling allows.
    /// </summary>
    static CurvatureSlideSteering.Result EvaluateLimits(float speed, float curvature, float ceiling) => CurvatureSlideSteering.Evaluate(
        speed, curvature, LookAhead(speed), 0f, lowSpeedStraightAngle, highSpeedStraightAngle, highSpeedReference,
        minimumAgainstCornerAngle, ceiling, visualSlideResponse, cornerLeadMargin, previewTurnContribution, fullCornerTurnDegrees);

    /// <summary>
    /// Wide gaps close at a steady 45°/s, or 0.9° in a step of 0.02 s; narrow ones ease in.
    /// </summary>
    static float SlewLimit(float current, float target, float dt) =>
        current + ClampSigned((target - current) * Smooth.Factor(steeringLimitResponse, dt), steeringLimitSlewDegreesPerSecond * dt);

    /// <summary>
    /// Oversteer counts only as far as the car drifts. Nothing is clamped here, so the arguments
    /// should lie in 0 to 1, which keeps the scale between 0.65 and 1.25.
    /// </summary>
    static float BalanceScale(float understeer, float oversteer, float drift) =>
        (1f - 0.35f * understeer) * (1f + 0.25f * oversteer * drift);

    static float HeadingReduction(float cornerStrength) =>
        Lerp(slideCommitHeadingReductionStraight, slideCommitHeadingReductionCorner, cornerStrength);

    static float CommitBodyGain(float commit) => Lerp(1f, fullCommitBodyAngleGain, commit);

    /// <summary>The lateral acceleration that a control angle asks for.</summary>
    static float LateralDemand(float speed, float controlAngle, float influence) =>
        speed * controlHeadingResponse * MathF.Sin(controlAngle * influence * Deg2Rad);

    static float TightestTurnAcceleration(float speed) => speed * speed / minimumPathTurnRadius;

    /// <summary>Steering against a slide bites harder than steering into it, so a slide ends when the thumb says.</summary>
    static float CounterSteerGrip(float slipDegrees, float steering) => Lerp(1f, counterSteerGripMultiplier,
        SmoothRamp(counterSteerInputStart, counterSteerInputFull, -Sign(slipDegrees) * steering)
        * SmoothRamp(counterSteerSlipStartDegrees, counterSteerSlipFullDegrees, MathF.Abs(slipDegrees)));

    /// <summary>A damped spring on the body's heading that rides along with the turning of the path. In rad/s².</summary>
    static float YawSpring(float errorDegrees, float yawRate, float travelYawRate, float speed, float stiffness, float dampingRatio)
    {
        // Fades out the pull and the following of the path below 2 m/s, but not the damping, so a
        // body that still spins at standstill is slowed.
        float authority = CurvatureSlideSteering.CalculateYawAuthority(speed, steeringYawStartSpeed, fullSteeringYawSpeed);
        float pull = authority * stiffness * stiffness * errorDegrees * Deg2Rad;
        float damping = 2f * stiffness * visualYawDamping * dampingRatio * (yawRate - authority * travelYawRate);
        // The cap is about 31.4 rad/s². With a stiffness of 14 and full authority, the pull alone
        // reaches it at an error of some 9°.
        return ClampSigned(pull - damping, maximumYawAcceleration);
    }
}
