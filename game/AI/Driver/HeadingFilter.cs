using static Vantor.Engine.Maths;

namespace Vantor.AI;

/// <summary>The angle to the point that a driver aims at, led by how fast it changes so that the hands are not late.</summary>
public struct HeadingFilter
{
    const float HeadingErrorLeadSeconds = 0.16f, HeadingErrorLeadLimit = 12f, HeadingErrorRateSmoothing = 0.35f;

    float previousHeadingError, headingErrorRate;
    bool headingErrorPrimed;

    /// <returns>Degrees to the right, and the level distance, of at least a metre.</returns>
    public (float Error, float Distance) Aim(Vector3 velocity, float yaw, Vector3 toTarget, float dt)
    {
        float travel = velocity.Flat.LengthSquared() > 0.25f ? Turn.Heading(velocity) : yaw;
        float distance = toTarget.Flat.Length();
        float error = distance > 0.1f ? DeltaAngle(travel, Turn.Heading(toTarget)) : 0f;
        float rate = headingErrorPrimed ? DeltaAngle(previousHeadingError, error) / dt : 0f;
        headingErrorRate = Lerp(headingErrorRate, rate, HeadingErrorRateSmoothing);
        (previousHeadingError, headingErrorPrimed) = (error, true);
        return (error + ClampSigned(HeadingErrorLeadSeconds * headingErrorRate, HeadingErrorLeadLimit), MathF.Max(distance, 1f));
    }
}
