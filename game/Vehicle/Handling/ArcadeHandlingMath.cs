/*
 * Maps thumb, build and corner to the scales and targets of the handling, with tuning constants
 * beside the formulas. GripIntent and SlideIntent split one bias into two shares, which then shift
 * the planned load, the drift entry and the power. EvaluateCornerLoad gathers the demands of a
 * corner into one record. UpdateSignedLoadMemory, TransferTarget and UpdateTransfer form a chain
 * over time: remembered load against new steering sets a transfer, which UpdateLateralResponse can
 * use to speed up a swing. The caller keeps the running values and passes them back in, since
 * nothing is stored here.
 */
using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

/// <summary>
/// The arithmetic of the arcade handling: the thumb's wish to grip or slide, the build's reach, and the load of a corner.
/// </summary>
public static partial class ArcadeHandlingMath
{
    /// <summary>How hard the road and the driver lean on the tyres. Demands are in m/s², loads are shares of the capacity.</summary>
    public readonly record struct CornerLoadState(
        float RoadDemand, float DriverDemand, float LateralCapacity, float RoadLoad, float FrontLoad, float Understeer01,
        float EffectiveLateralCapacity, float PlannedLoad, float TargetCornerSpeed, float SafetyBrake01);

    /// <summary>
    /// Below this bias the thumb counts as neutral, with neither grip nor slide wanted.
    /// </summary>
    public const float IntentDeadZone = 0.08f;

    public const float StockPlannedLoad = 0.76f, FullSpecPlannedLoad = 0.89f;
    public const float GripIntentLoadReduction = 0.05f, SlideIntentLoadIncrease = 0.035f;
    /// <summary>
    /// The bounds lie outside what the intents reach for a build progress from 0 to 1: stock with
    /// full grip gives 0.71, and full spec with full slide gives 0.925.
    /// </summary>
    public const float MinimumPlannedLoad = 0.68f, MaximumPlannedLoad = 0.94f;
    public const float UndersteerStartLoad = 0.92f, UndersteerFullLoad = 1.18f;
    public const float UndersteerMaximumCapacityLoss = 0.1f, UndersteerBodyYawLoss = 0.14f;
    public const float TurnInChargeShare = 0.1f;
    const float TurnInChargeStartSpeed = 10f, TurnInChargeFullSpeed = 32f;
    public const float SafetyBrakeStartLoad = 1.08f, SafetyBrakeFullLoad = 1.28f;

    // Rates per second.
    public const float StockStraightResponse = 2.8f, FullSpecStraightResponse = 4.6f, CornerResponse = 7.5f;
    public const float LoadMemoryResponse = 5f, TransferRiseRate = 8f, TransferFallRate = 4f;

    public const float ReversalResponseScale = 0.65f, TransferReversalBonus = 0.55f;
    public const float TransferMinimumPreviousLoad = 0.12f, TransferMinimumSteering = 0.2f;
    public const float TransferBreakawayGain = 0.18f, PowerBreakawayGain = 0.12f, PowerBuildReference = 0.35f;
    public const float EntryScaleStock = 1.12f, EntryScaleFullSpec = 0.88f;
    public const float GripIntentEntryResistance = 0.12f, SlideIntentEntryRelief = 0.1f;
    public const float GripIntentPowerGain = 0.12f, SlideIntentPowerCut = 0.1f;

    // Degrees.
    public const float StockDriftCeiling = 24.7f, FullSpecDriftCeiling = 66f;
    public const float AuthoredDriftOffsetLimit = 3f, AuthoredDriftReference = 60f;
    public const float MinimumDriftCeiling = 22.75f, MaximumDriftCeiling = 70f;

    /// <summary>Eases from 0 at <paramref name="start"/> to 1 at <paramref name="end"/>.</summary>
    public static float Ramp(float start, float end, float value) => SmoothRamp(start, end, value);

    /// <summary>
    /// Negative bias means grip. As the two shares mirror each other around the dead zone, at most
    /// one of them is above 0 for a given bias.
    /// </summary>
    public static float GripIntent(float bias) => SlideIntent(-bias);

    public static float SlideIntent(float bias) => SmoothRamp(IntentDeadZone, 1f, bias);

    public static float BuildProgress(float progress) => Clamp01(progress);

    /// <summary>The share of the lateral capacity at which a corner is planned.</summary>
    public static float PlannedLoad(float buildProgress, float gripIntent01, float slideIntent01)
    {
        float intent = SlideIntentLoadIncrease * Clamp01(slideIntent01) - GripIntentLoadReduction * Clamp01(gripIntent01);
        return Math.Clamp(Lerp(StockPlannedLoad, FullSpecPlannedLoad, buildProgress) + intent, MinimumPlannedLoad, MaximumPlannedLoad);
    }

    public static float ProgressionDriftCeiling(float buildProgress) => Lerp(StockDriftCeiling, FullSpecDriftCeiling, buildProgress);

    /// <summary>The build decides how far a car can slide; its own maximum only nudges that by a few degrees.</summary>
    public static float DriftCeiling(float buildProgress, float authoredMaximumDriftAngle)
    {
        // An authored 60 degrees is neutral and 70 counts as +3. That lifts a stock car by 1.95 to
        // 26.65 degrees and a full-spec car by 3 to 69.
        float offset = Math.Clamp(authoredMaximumDriftAngle - AuthoredDriftReference, -AuthoredDriftOffsetLimit, AuthoredDriftOffsetLimit);
        float ceiling = ProgressionDriftCeiling(buildProgress) + offset * Lerp(0.65f, 1f, buildProgress);
        return Math.Clamp(ceiling, MinimumDriftCeiling, MaximumDriftCeiling);
    }

    /// <summary>
    /// For a build progress from 0 to 1 the scale runs from 0.79, full spec with full slide intent,
    /// to 1.25, stock with full grip intent.
    /// </summary>
    public static float DriftEntryScale(float buildProgress, float gripIntent01, float slideIntent01) =>
        Lerp(EntryScaleStock, EntryScaleFullSpec, buildProgress)
        * (1f + GripIntentEntryResistance * Clamp01(gripIntent01) - SlideIntentEntryRelief * Clamp01(slideIntent01));

    /// <summary>
    /// The flick scale bounds the result at 0.27 for a full transfer.
    /// </summary>
    public static float TransferBreakaway(float weightTransfer01, float flickImpulseScale) =>
        Clamp01(weightTransfer01) * TransferBreakawayGain * Math.Clamp(flickImpulseScale, 0.5f, 1.5f);

    /// <summary>Only an engine tuned beyond stock breaks the rear away on the throttle.</summary>
    public static float PowerBreakaway(
        float throttle01, float steeringDemand01, float slideIntent01, float powerTuneMultiplier, float powerBreakawayScale) =>
        Clamp01((powerTuneMultiplier - 1f) / PowerBuildReference) * Clamp01(throttle01) * Clamp01(steeringDemand01)
        * Clamp01(slideIntent01) * PowerBreakawayGain * Math.Clamp(powerBreakawayScale, 0f, 1.5f);

    /// <summary>
    /// Neutral intent leaves the power at 1. At the largest layout scale, full grip intent gives
    /// 1.18 and full slide intent 0.85; a layout scale of 0 switches the effect off.
    /// </summary>
    public static float IntentPowerScale(float gripIntent01, float slideIntent01, float layoutScale) =>
        1f + (GripIntentPowerGain * Clamp01(gripIntent01) - SlideIntentPowerCut * Clamp01(slideIntent01))
        * Math.Clamp(layoutScale, 0f, 1.5f);

    public static CornerLoadState EvaluateCornerLoad(
        float speedMs, float signedCurvature, float signedDriverLateralDemand, float lateralCapacity,
        float turnInSnap01, float buildProgress, float gripIntent01, float slideIntent01)
    {
        float speed = MathF.Max(speedMs, 0f);
        // The floor keeps the load divisions finite when no grip is reported.
        float capacity = MathF.Max(lateralCapacity, 0.1f);
        float curvature = MathF.Abs(signedCurvature);
        // Lateral acceleration is curvature times speed squared: 0.02 at 30 m/s asks for 18 m/s²,
        // which is a load of 0.9 on a capacity of 20.
        float road = curvature * speed * speed;
        float driver = MathF.Abs(signedDriverLateralDemand);
        // Snapping into a corner loads the front by up to 0.1 more, with nothing added at 10 m/s
        // or below and the full share from 32 m/s.
        float turnInCharge = TurnInChargeShare * Clamp01(turnInSnap01) * SmoothRamp(TurnInChargeStartSpeed, TurnInChargeFullSpeed, speed);
        // The larger demand counts, not the sum, because road and driver ask for the same turn.
        // The charge goes into the front load alone, so it raises understeer but not the safety
        // brake, which looks at the road load.
        float frontLoad = MathF.Max(road, driver) / capacity + turnInCharge;
        float understeer = SmoothRamp(UndersteerStartLoad, UndersteerFullLoad, frontLoad);
        float planned = PlannedLoad(buildProgress, gripIntent01, slideIntent01);
        // On a straight the target speed is infinite, which avoids dividing by zero curvature, so
        // users of it must cope with infinity. In a corner it is the speed at which the road takes
        // the planned share: capacity 20, plan 0.76 and curvature 0.02 give about 27.6 m/s.
        return new(
            road, driver, capacity, road / capacity, frontLoad, understeer,
            EffectiveLateralCapacity: capacity * (1f - UndersteerMaximumCapacityLoss * understeer),
            PlannedLoad: planned,
            TargetCornerSpeed: curvature <= CurvatureSlideSteering.Straight
                ? float.PositiveInfinity
                : MathF.Sqrt(capacity * planned / curvature),
            SafetyBrake01: SmoothRamp(SafetyBrakeStartLoad, SafetyBrakeFullLoad, road / capacity));
    }

    /// <summary>
    /// The lag is what makes a flick visible: a full swing from 1 to -1 takes 0.4 s, so the old
    /// load is still remembered when the steering has already crossed over.
    /// </summary>
    public static float UpdateSignedLoadMemory(float current, float measuredSignedLoad, float dt) =>
        MoveTowards(ClampSigned(current), ClampSigned(measuredSignedLoad), LoadMemoryResponse * MathF.Max(dt, 0f));

    /// <summary>A flick: steering hard against the load that the car has just carried throws its weight over.</summary>
    public static float TransferTarget(float signedLoadMemory, float steeringInput, float turnInSnap01)
    {
        if (MathF.Abs(steeringInput) < TransferMinimumSteering || MathF.Abs(signedLoadMemory) < TransferMinimumPreviousLoad) return 0f;
        // Matching signs mean steering further into the carried load, which throws no weight
        // across.
        if (steeringInput * signedLoadMemory > 0f) return 0f;
        // A memory of 0.8 met by opposite steering at a snap of 0.5 gives 0.8 * 0.9 = 0.72.
        return Clamp01(MathF.Abs(signedLoadMemory) * Lerp(0.45f, 1.35f, turnInSnap01));
    }

    /// <summary>
    /// The transfer builds from 0 to 1 in an eighth of a second and takes a quarter to fade, so a
    /// short flick outlasts its input.
    /// </summary>
    public static float UpdateTransfer(float current, float target, float dt) =>
        MoveTowards(Clamp01(current), Clamp01(target), (target > current ? TransferRiseRate : TransferFallRate) * MathF.Max(dt, 0f));

    /// <summary>The slide follows the thumb calmly on a straight and keenly in a corner; a swing across is slower unless flicked.</summary>
    public static float UpdateLateralResponse(
        float current, float target, float cornerStrength01, float buildProgress, float transfer01,
        float drivetrainCounterSwingScale, float dt)
    {
        current = ClampSigned(current);
        target = ClampSigned(target);
        float rate = Lerp(Lerp(StockStraightResponse, FullSpecStraightResponse, buildProgress), CornerResponse, cornerStrength01);
        // The small margin keeps residue around zero from counting as a swing. Once the response
        // has crossed zero the signs agree and the full rate returns.
        if (current * target < -0.001f)
        {
            // Without a flick the swing runs at 0.65 of the rate; a full transfer makes it 1.2,
            // faster than an ordinary move.
            rate *= ReversalResponseScale + TransferReversalBonus * Clamp01(transfer01);
            rate *= Math.Clamp(drivetrainCounterSwingScale, 0.75f, 1.25f);
        }
        return MoveTowards(current, target, rate * MathF.Max(dt, 0f));
    }
}
