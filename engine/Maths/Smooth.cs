/*
 * Moves a value part of the way to its target on each call. Towards keeps no state and closes a
 * share of the gap that Factor derives from the time step. Damp also carries a velocity, which the
 * caller must store and hand back on the next call; its angle and plane forms pass through the
 * float and Vector3 ones.
 */
namespace Vantor.Engine;

/// <summary>Ways to follow a target that feel the same at every frame rate.</summary>
public static class Smooth
{
    /// <summary>
    /// Keeps 2 / smoothTime finite when the caller passes zero or less.
    /// </summary>
    const float ShortestTime = 0.0001f;
    const float NoLimit = float.PositiveInfinity;

    /// <summary>The share of a gap that closes in one step: 1 - e^(-rate x dt).</summary>
    public static float Factor(float rate, float dt) => 1f - MathF.Exp(-rate * dt);

    /// <summary>
    /// At rate 10, one step of 0.1 closes 63% of the gap, and so do two of 0.05.
    /// </summary>
    public static float Towards(float current, float target, float rate, float dt) => Maths.Lerp(current, target, Factor(rate, dt));

    public static Vector2 Towards(Vector2 current, Vector2 target, float rate, float dt) => Vector2.Lerp(current, target, Factor(rate, dt));

    public static Vector3 Towards(Vector3 current, Vector3 target, float rate, float dt) => Vector3.Lerp(current, target, Factor(rate, dt));

    public static Color Towards(Color current, Color target, float rate, float dt) => Color.Lerp(current, target, Factor(rate, dt));

    public static Quaternion Towards(Quaternion current, Quaternion target, float rate, float dt) =>
        Turn.Slerp(current, target, Factor(rate, dt));

    /// <summary>One step of a critically damped spring, which stops on the target instead of passing it.</summary>
    public static float Damp(float current, float target, ref float velocity, float smoothTime, float dt, float maxSpeed = NoLimit)
    {
        smoothTime = MathF.Max(ShortestTime, smoothTime);
        float omega = 2f / smoothTime;
        float decay = Decay(omega * dt);
        // Caps the gap that the spring feels: with maxSpeed 10 and smoothTime 0.5, a target 100
        // away pulls as if 5 away.
        float change = Maths.Clamp(current - target, -maxSpeed * smoothTime, maxSpeed * smoothTime);
        float push = (velocity + omega * change) * dt;
        velocity = (velocity - omega * push) * decay;
        float result = current - change + (change + push) * decay;
        if (target - current > 0f != result > target) return result;
        // A step of no time leaves the velocity as it was.
        if (dt != 0f) velocity = 0f;
        return target;
    }

    /// <summary>
    /// The result is not wrapped: a difference of 20 from 350 aims at 370.
    /// </summary>
    public static float DampAngle(float current, float target, ref float velocity, float smoothTime, float dt, float maxSpeed = NoLimit) =>
        Damp(current, current + Maths.DeltaAngle(current, target), ref velocity, smoothTime, dt, maxSpeed);

    public static Vector2 Damp(Vector2 current, Vector2 target, ref Vector2 velocity, float smoothTime, float dt, float maxSpeed = NoLimit)
    {
        var velocity3 = new Vector3(velocity, 0f);
        var result = Damp(new Vector3(current, 0f), new Vector3(target, 0f), ref velocity3, smoothTime, dt, maxSpeed);
        velocity = velocity3.XY;
        return result.XY;
    }

    public static Vector3 Damp(Vector3 current, Vector3 target, ref Vector3 velocity, float smoothTime, float dt, float maxSpeed = NoLimit)
    {
        smoothTime = MathF.Max(ShortestTime, smoothTime);
        float omega = 2f / smoothTime;
        float decay = Decay(omega * dt);
        // Limits the length, not each axis, so the cap is equal in every direction.
        var change = (current - target).ClampLength(maxSpeed * smoothTime);
        var push = (velocity + omega * change) * dt;
        velocity = (velocity - omega * push) * decay;
        var result = current - change + (change + push) * decay;
        // The product is positive only when the result lies beyond the target, seen from current.
        if (Vector3.Dot(target - current, result - target) <= 0f) return result;
        if (dt != 0f) velocity = Vector3.Zero;
        return target;
    }

    /// <summary>
    /// Approximates e^-x without an exponential: 0.3683 at x = 1, against 0.3679.
    /// </summary>
    static float Decay(float x) => 1f / (1f + x + 0.48f * x * x + 0.235f * x * x * x);
}
