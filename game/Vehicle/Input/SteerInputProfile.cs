using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

/// <summary>
/// How one kind of input becomes steering: a curve, then limits on how fast it may change. Rates are per second; 0 is at once.
/// </summary>
public sealed class SteerInputProfile
{
    public float deadzone = 0.03f;
    public float responseExponent = 1f;

    /// <summary>The input that steers fully. A stick that is pushed up as well goes no further than 0.7 to the side.</summary>
    public float fullAt = 1f;
    public float attackRate, returnRate;

    /// <summary>
    /// Takes the place of the attack rate until the steering holds the bend ahead and turns the car by so many rad/s more.
    /// Without a rate it never does.
    /// </summary>
    public float turnInRate, turnInExtra;

    /// <summary>Takes the place of the return rate once the input is let go.</summary>
    public float releaseReturnRate;
    public float smoothing;

    /// <summary>
    /// The steering at which a thumb held high begins to slide the car, at which it does so fully, and how fast the slide comes and goes.
    /// Without a rate it does not wait for the steering.
    /// </summary>
    public float slideFrom, slideFull, slideRate;

    /// <summary>By how much less steering is enough for that in a bend: at 1, half of it.</summary>
    public float slideInBends;

    /// <summary>
    /// How near a wall has to come, as a <see cref="CarController_V2.WallAvoidanceCorrection"/>, for steering into it to begin to yield,
    /// and to yield wholly. Without the second it never does.
    /// </summary>
    public float wallFrom, wallFull;

    float Exponent => MathF.Max(responseExponent, 0.01f);

    public float ApplyCurve(float value)
    {
        float amount = MathF.Min(MathF.Abs(value), 1f);
        return amount <= deadzone ? 0f : Sign(value) * MathF.Pow(InverseLerp(deadzone, fullAt, amount), Exponent);
    }

    /// <summary>The input that the curve turns into this steering.</summary>
    public float InvertCurve(float steering) =>
        steering == 0f ? 0f : Sign(steering) * Lerp(deadzone, fullAt, MathF.Pow(MathF.Abs(steering), 1f / Exponent));

    /// <summary>How much of the slide that the thumb's height asks for the car is given, next.</summary>
    /// <param name="bend">0 on a straight, 1 in a plain bend.</param>
    public float SlideShare(float current, float steering, float bend, float dt)
    {
        float turning = MathF.Abs(steering) * (1f + slideInBends * bend);
        return slideRate > 0f ? MoveTowards(current, SmoothRamp(slideFrom, slideFull, turning), slideRate * dt) : 1f;
    }

    /// <summary>What is left of this steering beside a wall. Nothing is added: the car is never steered for the player.</summary>
    /// <param name="avoidance">The steering that would avoid the wall.</param>
    public float EaseTowardsWall(float steering, float avoidance) =>
        wallFull > 0f && steering * avoidance < 0f ? steering * (1f - SmoothRamp(wallFrom, wallFull, MathF.Abs(avoidance))) : steering;

    /// <param name="turnIn">The steering up to which it is wound on at the rate for turning in.</param>
    public float Filter(float current, float target, float dt, bool inputHeld, float turnIn = 0f)
    {
        bool attacking = MathF.Abs(target) > MathF.Abs(current) && (current == 0f || Sign(target) == Sign(current));
        float windingOn = MathF.Abs(current) < MathF.Abs(turnIn) ? turnInRate : attackRate;
        float rate = attacking ? windingOn : !inputHeld && releaseReturnRate > 0f ? releaseReturnRate : returnRate;
        float limited = rate > 0f ? MoveTowards(current, target, rate * dt) : target;
        return smoothing > 0f ? Smooth.Towards(current, limited, smoothing, dt) : limited;
    }
}
