using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

/// <summary>
/// How the thumb becomes a slide angle. The road ahead widens the steering towards a corner and narrows it against one,
/// and the input is bent so that the amount which holds the corner is easy to find.
/// </summary>
public static class CurvatureSlideSteering
{
    public readonly record struct Result(
        float StraightLimitDegrees, float LeftLimitDegrees, float RightLimitDegrees,
        float TargetVisualAngleDegrees, float CornerStrength01);

    /// <summary>Curvatures up to this (rad/m) count as no bend at all.</summary>
    public const float Straight = 1e-5f;

    public static float CalculateLookAhead(float speedMs, float baseDistance, float lookAheadSeconds, float maximumDistance)
    {
        float least = MathF.Max(baseDistance, 0.5f);
        return MathF.Min(least + MathF.Max(speedMs, 0f) * MathF.Max(lookAheadSeconds, 0f), MathF.Max(maximumDistance, least));
    }

    /// <summary>The turn over the look-ahead as a share of a full corner.</summary>
    public static float CalculateCornerStrength(float upcomingCurvature, float lookAheadDistance, float fullCornerTurnDegrees) =>
        SmoothStep(TurnDegrees(upcomingCurvature, lookAheadDistance) / MathF.Max(fullCornerTurnDegrees, 0.1f));

    public static float CalculateYawAuthority(float speedMs, float authorityStartSpeed, float fullAuthoritySpeed)
    {
        float start = MathF.Max(authorityStartSpeed, 0f);
        return SmoothRamp(start, MathF.Max(fullAuthoritySpeed, start + 0.001f), speedMs);
    }

    /// <summary>On a straight light inputs count for more; in a corner inputs are drawn towards the pivot.</summary>
    public static float ShapeInput(
        float input, float cornerBlend, float lightSteeringExponent, float precisionPivot,
        float precisionSoftness, float precisionMaximum, float precisionOvershootExponent)
    {
        float amount = MathF.Min(MathF.Abs(input), 1f);
        float pivot = Clamp01(precisionPivot);
        float precise = Clamp01(amount + (pivot - amount) * (1f - amount) * amount * Math.Clamp(precisionSoftness, 0f, 1.5f));
        if (pivot < 0.999f && precise > pivot)
        {
            float overshoot = MathF.Pow((precise - pivot) / (1f - pivot), MathF.Max(precisionOvershootExponent, 1f));
            precise = Lerp(pivot, Math.Clamp(precisionMaximum, pivot, 1f), overshoot);
        }
        float light = MathF.Pow(amount, MathF.Max(lightSteeringExponent, 0.01f));
        return Sign(input) * Lerp(light, precise, cornerBlend);
    }

    /// <summary>The size of input that holds the corner.</summary>
    public static float CalculateUsefulInputMagnitude(
        float speedMs, float upcomingCurvature, float lookAheadDistance, float selectedLimitDegrees,
        float controlHeadingResponse, float controlHeadingInfluence, float previewContribution)
    {
        float preview = TurnDegrees(upcomingCurvature, lookAheadDistance) * MathF.Max(previewContribution, 0f);
        float holding = HoldingDegrees(speedMs, upcomingCurvature, controlHeadingResponse) / MathF.Max(controlHeadingInfluence, 0.1f);
        return Math.Clamp((preview + holding) / MathF.Max(selectedLimitDegrees, 0.1f), 0.08f, 0.98f);
    }

    /// <summary>In a gentle corner even full lock gives only a part of the limit.</summary>
    public static float CalculateSupportedInputMaximum(float usefulInputMagnitude)
    {
        float useful = Clamp01(usefulInputMagnitude);
        return Lerp(MathF.Max(useful, 0.68f), 1f, SmoothRamp(0.15f, 0.72f, useful));
    }

    public static Result Evaluate(
        float speedMs, float upcomingCurvature, float lookAheadDistance, float steeringInput,
        float lowSpeedStraightLimit, float highSpeedStraightLimit, float highSpeedReference,
        float minimumAgainstCornerLimit, float maximumCornerLimit,
        float slideHeadingResponse, float cornerLeadMargin, float previewTurnContribution, float fullCornerTurnDegrees)
    {
        float pace = speedMs / MathF.Max(highSpeedReference, 1f);
        float straight = Lerp(MathF.Max(lowSpeedStraightLimit, 0f), MathF.Max(highSpeedStraightLimit, 0f), pace);
        float strength = CalculateCornerStrength(upcomingCurvature, lookAheadDistance, fullCornerTurnDegrees);
        float lead = MathF.Max(cornerLeadMargin, 1f) * HoldingDegrees(speedMs, upcomingCurvature, slideHeadingResponse);
        float preview = TurnDegrees(upcomingCurvature, lookAheadDistance) * MathF.Max(previewTurnContribution, 0f);
        float into = MathF.Min(straight + lead + preview, MathF.Max(straight, maximumCornerLimit));
        float against = Lerp(straight, Math.Clamp(minimumAgainstCornerLimit, 0f, straight), strength);
        var (left, right) = upcomingCurvature switch
        {
            > Straight => (against, into),
            < -Straight => (into, against),
            _ => (straight, straight),
        };
        return new(straight, left, right, ClampSigned(steeringInput) * (steeringInput < 0f ? left : right), strength);
    }

    static float TurnDegrees(float curvature, float distance) => float.RadiansToDegrees(MathF.Abs(curvature) * MathF.Max(distance, 0f));

    /// <summary>The angle by which the heading must lead the path to bend it by this curvature.</summary>
    static float HoldingDegrees(float speed, float curvature, float response) =>
        float.RadiansToDegrees(MathF.Asin(Math.Clamp(speed * MathF.Abs(curvature) / MathF.Max(response, 0.1f), 0f, 0.95f)));
}
