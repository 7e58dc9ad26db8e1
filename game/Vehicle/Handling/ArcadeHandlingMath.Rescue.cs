/*
 * Works out how far a corner rescue opens and how much pull on the path it then gives.
 * CornerWallFraction places the car across the bend, RescueOutside01 and RescueShortfall01 turn
 * position and missing grip into shares, and RescueNeed01 takes the strongest of them.
 * CornerRescueGate01 decides whether help is allowed, and RescueLinePullFactor joins gate and need
 * with the commitment. The methods keep no state.
 */
using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

// The corner rescue: a committed slide that runs wide in a corner which the driver clearly steers into gets extra pull.
public static partial class ArcadeHandlingMath
{
    public const float RescueCurvatureStart = 0.012f, RescueCurvatureFull = 0.04f;
    public const float RescueStickStart = 0.25f, RescueStickFull = 0.75f;
    public const float RescueTurnNeedStartDegrees = 1f, RescueTurnNeedFullDegrees = 8f;
    public const float RescueSpeedStart = 5f, RescueSpeedFull = 9f;
    public const float RescueExcessFullEndDegrees = 18f, RescueExcessZeroDegrees = 30f;
    public const float RescueInsideFadeStart = 0.5f, RescueInsideFadeEnd = 0.85f;
    public const float RescueOutsideFull = 0.6f;
    public const float RescueShortfallStart = 0.9f, RescueShortfallFull = 1.15f;
    public const float RescueGateRiseRate = 4f, RescueGateFallRate = 2.5f;
    public const float RescueHeadingGainBase = 0.08f, RescueHeadingGainNeed = 0.3f, RescueForceCapGain = 0.25f;
    public const float OverRotationStartDegrees = 26f, OverRotationFullDegrees = 38f;

    /// <summary>How far the car is across the inner or outer half of a bend: 1 at the wall, negative on the other half.</summary>
    public static float CornerWallFraction(float lateralOffset, float leftLimit, float rightLimit, float signedCurvature, bool towardInside)
    {
        // A straight has no inside, so neither wall counts.
        if (signedCurvature == 0f) return 0f;
        bool onTheRight = (signedCurvature > 0f) == towardInside;
        // Positive curvature bends right. The left limit is a negative offset: at -3 with a left
        // limit of -4 the fraction is 0.75, and at +3 it is -0.75.
        return onTheRight ? lateralOffset / MathF.Max(rightLimit, 0.1f) : -lateralOffset / MathF.Max(-leftLimit, 0.1f);
    }

    public static float RescueOutside01(float outsideFraction) => SmoothRamp(0f, RescueOutsideFull, outsideFraction);

    public static float RescueShortfall01(float roadDemand, float fullLockGrip) =>
        SmoothRamp(RescueShortfallStart, RescueShortfallFull, roadDemand / MathF.Max(fullLockGrip, 0.1f));

    public static float RescueNeed01(float outside01, float shortfall01, float understeer01) =>
        Clamp01(MathF.Max(outside01, MathF.Max(shortfall01, understeer01)));

    public static float CornerRescueGate01(
        float stickInput, float signedCurvature, float signedTurnNeedDegrees, float planarSpeed,
        float sweetSpotExcessDegrees, float insideFraction, bool grounded)
    {
        if (!grounded) return 0f;
        float side = Sign(signedCurvature);
        // Because the terms multiply, one that is 0 shuts the gate. The side factor makes stick
        // and turn need count only towards the bend: steering out of it is negative and gives 0,
        // while a stick of 0.5 is midway up its ramp.
        return SmoothRamp(RescueCurvatureStart, RescueCurvatureFull, side * signedCurvature)
            * SmoothRamp(RescueStickStart, RescueStickFull, side * stickInput)
            * SmoothRamp(RescueTurnNeedStartDegrees, RescueTurnNeedFullDegrees, side * signedTurnNeedDegrees)
            * SmoothRamp(RescueSpeedStart, RescueSpeedFull, planarSpeed)
            * (1f - SmoothRamp(RescueExcessFullEndDegrees, RescueExcessZeroDegrees, sweetSpotExcessDegrees))
            * (1f - SmoothRamp(RescueInsideFadeStart, RescueInsideFadeEnd, insideFraction));
    }

    /// <summary>
    /// A shut gate gives 1, an open gate without need 1.08, and an open gate with full need 1.38.
    /// </summary>
    public static float RescueHeadingGain(float gate01, float need01) =>
        1f + Clamp01(gate01) * (RescueHeadingGainBase + RescueHeadingGainNeed * Clamp01(need01));

    /// <summary>Committing to a slide loosens the pull on the path; an open rescue gate gives it back, and more.</summary>
    public static float RescueLinePullFactor(float slideCommit01, float headingReduction, float gate01, float need01)
    {
        float commit = Clamp01(slideCommit01);
        // Without commitment the factor is 1 whatever the gate does. At full commitment and a
        // heading reduction of 0.5, a shut gate leaves 0.5, while an open gate with full need
        // gives 1.38.
        return (1f - commit * (1f - Clamp01(gate01)) * headingReduction) * (1f + commit * (RescueHeadingGain(gate01, need01) - 1f));
    }

    /// <summary>
    /// This starts at 26 degrees of excess, while the rescue gate is still fading between 18 and
    /// 30, so the two overlap for 4 degrees.
    /// </summary>
    public static float CornerOverRotation01(float sweetSpotExcessDegrees) =>
        SmoothRamp(OverRotationStartDegrees, OverRotationFullDegrees, sweetSpotExcessDegrees);
}
