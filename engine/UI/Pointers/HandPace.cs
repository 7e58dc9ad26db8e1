namespace Vantor.Engine.UI;

/// <summary>How fast a hand leads something. Its reports keep no time with the frames, so a single frame says little.</summary>
public struct HandPace
{
    const float FadeRate = 30f;

    Vector2 way;
    float seconds;

    public readonly Vector2 Velocity => seconds > 0f ? way / seconds : Vector2.Zero;

    /// <summary>Counts the way of one frame.</summary>
    public void Add(Vector2 step, float dt)
    {
        float kept = MathF.Exp(-FadeRate * dt);
        (way, seconds) = (way * kept + step, seconds * kept + dt);
    }

    /// <summary>What is left of the frame in which the hand lets go after this last step.</summary>
    public readonly float SecondsLeft(Vector2 step, float dt) =>
        Velocity.Length() is > 0f and var speed ? MathF.Max(dt - step.Length() / speed, 0f) : dt;
}
