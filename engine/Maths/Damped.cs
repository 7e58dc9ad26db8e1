namespace Vantor.Engine;

/// <summary>A value that follows a goal like a critically damped spring, with its velocity.</summary>
public struct Damped(float value)
{
    public float Value = value;
    public float Velocity;

    public float Toward(float goal, float smoothTime, float dt) => Value = Smooth.Damp(Value, goal, ref Velocity, smoothTime, dt);

    /// <summary>With one smooth time on the way up and another on the way down.</summary>
    public float Toward(float goal, float rising, float falling, float dt) => Toward(goal, goal > Value ? rising : falling, dt);
}
