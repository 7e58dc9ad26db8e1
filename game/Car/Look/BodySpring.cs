namespace Vantor.Car.Look;

/// <summary>One way in which a car's body can sway, and how fast it is doing so.</summary>
public struct BodySpring
{
    const float LongestLimitedStep = 0.05f, SubstepsPerSecond = 120;

    public float Value, Rate;

    public static float Damping(float stiffness, float ratio) => 2 * MathF.Sqrt(Math.Max(stiffness, 0)) * Maths.Clamp(ratio, 0.3f, 1.5f);

    /// <summary>An implicit step, which stays calm however long the frame was.</summary>
    public void Step(float target, float stiffness, float damping, float dt)
    {
        if (!float.IsFinite(target) || !float.IsFinite(dt) || dt <= 0)
        {
            (Value, Rate) = (float.IsFinite(Value) ? Value : 0, 0);
            return;
        }
        if (!float.IsFinite(Value)) Value = target;
        if (!float.IsFinite(Rate)) Rate = 0;
        (stiffness, damping) = (NotNegative(stiffness), NotNegative(damping));
        Rate = (Rate + stiffness * dt * (target - Value)) / (1 + damping * dt + stiffness * dt * dt);
        Value += Rate * dt;
    }

    /// <summary>Small explicit steps under a speed limit, which keep the overshoot that makes a body look heavy.</summary>
    public void StepLimited(float target, float stiffness, float damping, float maxRate, float dt)
    {
        if (!float.IsFinite(target + dt + Value + Rate)) this = default;
        if (!float.IsFinite(target + dt) || dt <= 0) return;

        dt = Math.Min(dt, LongestLimitedStep);
        int steps = Math.Max(1, Maths.CeilToInt(SubstepsPerSecond * dt));
        float step = dt / steps;
        for (int i = 0; i < steps; i++)
        {
            Rate = Maths.ClampSigned(Rate + step * (NotNegative(stiffness) * (target - Value) - damping * Rate), NotNegative(maxRate));
            Value += step * Rate;
        }
    }

    /// <summary>Stops dead at either end.</summary>
    public void Confine(float min, float max)
    {
        float confined = Maths.Clamp(Value, min, max);
        if (!Maths.Approximately(confined, Value)) Rate = 0;
        Value = confined;
    }

    static float NotNegative(float value) => float.IsFinite(value) ? Math.Max(value, 0) : 0;
}
