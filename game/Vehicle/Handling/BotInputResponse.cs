using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

/// <summary>A bot's thumb: its commands lag and are shaped just as the player's are on the steering bar.</summary>
public struct BotInputResponse
{
    public float SlewSteering, PadSteering, Steering;
    public float SlewCommitment, Commitment;

    /// <summary>The raw command is steering in x and slide commitment in y.</summary>
    public void Step(Vector2 raw, SteerInputProfile profile, float rate, float smoothing, float dt)
    {
        SlewSteering = MoveTowards(SlewSteering, ClampSigned(raw.X), rate * dt);
        PadSteering = Smooth.Towards(PadSteering, SlewSteering, smoothing, dt);
        Steering = profile.Filter(Steering, profile.ApplyCurve(PadSteering), dt, inputHeld: true);
        StepCommitment(raw.Y, rate, smoothing, dt);
    }

    internal void StepCommitment(float target, float rate, float smoothing, float dt)
    {
        SlewCommitment = MoveTowards(SlewCommitment, Clamp01(target), MathF.Max(rate * dt, 0f));
        Commitment = Smooth.Towards(Commitment, SlewCommitment, smoothing, dt);
    }
}
