using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.Tools;

/// <summary>
/// A person's thumb on the steering bar. It sees late where it should go, overshoots on the way, and lifts between bends.
/// The bar reads it once a frame; from there on it goes the player's own way into the car. On keys it taps instead, with W held down on
/// the straights, and through the corners too when a slide is wanted there.
/// </summary>
sealed class LateThumb(SimpleDriver adviser, float reactionSeconds, float frameSeconds, bool onKeys) : Component
{
    /// <summary>A person lets the car wander a little rather than chase its line.</summary>
    const float LineFrequency = 1.7f;

    /// <summary>The thumb is a spring that overshoots by a sixth.</summary>
    const float Frequency = 22f, Damping = 0.5f;

    /// <summary>Out of a bend the thumb comes off the bar for a moment, and back on since that is the throttle.</summary>
    const float IdleThumb = 0.08f, LiftsAfter = 0.2f, TouchesAfter = 0.8f;

    /// <summary>A key goes down once this much steering is owed, in full lock times seconds, and up when it has been paid.</summary>
    const float TapsAt = 0.03f;

    readonly Queue<Vector2> seen = [];
    readonly SteerInputProfile touch = SteerInputProfileSettings.LoadDefault().touch;
    readonly SteerInputProfile profile = SteerInputProfileSettings.LoadDefault().GetProfile(
        onKeys ? SteerInputSource.Keyboard : SteerInputSource.Touch);
    readonly CarJoystickDriver_V2 coaster = new();
    CarController_V2 car;
    Vector2 place, speed, bar, barRaw;
    float time, nextFrame, idleSeconds, liftedSeconds, steering, key, owed;

    /// <summary>Where it touches the bar, or the middle while it is lifted.</summary>
    public Vector2 Thumb => onKeys ? new(key, key == 0f || adviser.cornerBias > 0f ? 1f : 0f) : Lifted ? Vector2.Zero : place;

    bool Lifted => !onKeys && idleSeconds is > LiftsAfter and < TouchesAfter;

    protected override int Order => HookOrder.Input;

    protected override void OnCreate()
    {
        car = Node.Get<CarController_V2>();
        (adviser.advisesOnly, adviser.lineFrequency) = (true, LineFrequency);
    }

    protected override void OnPhysicsStep()
    {
        Move();
        time += Time.Step;
        for (; nextFrame <= time; nextFrame += frameSeconds) ReadBar();

        steering = profile.Filter(steering, Lifted ? 0f : profile.ApplyCurve(bar.X), Time.Step, inputHeld: !Lifted);
        car.SetSteeringInput(steering);
        car.SetHandlingBias(bar.Y);
        car.SetSlideCommit(ArcadeHandlingMath.SlideIntent(bar.Y));
        liftedSeconds = Lifted ? liftedSeconds + Time.Step : 0f;
        car.SetDriveInputs(coaster.CoastPressure(liftedSeconds), 0f, Lifted ? 0f : 1f);
    }

    void Move()
    {
        seen.Enqueue(adviser.Advice);
        Vector2 wanted = seen.Peek();
        if (seen.Count > reactionSeconds / Time.Step) seen.Dequeue();
        speed += (Square(Frequency) * (wanted - place) - 2f * Damping * Frequency * speed) * Time.Step;
        place = Vector2.Clamp(place + speed * Time.Step, -Vector2.One, Vector2.One);
        idleSeconds = MathF.Abs(wanted.X) < IdleThumb ? idleSeconds + Time.Step : 0f;

        // Nobody taps against the way he wants to go, so what was steered too much is forgotten.
        float needed = touch.ApplyCurve(place.X), side = Sign(needed);
        owed = side * Clamp(side * (owed + (needed - steering) * Time.Step), 0f, 2f * TapsAt);
        if (MathF.Abs(owed) > TapsAt) key = side;
        else if (owed == 0f || key != side) key = 0f;
    }

    void ReadBar()
    {
        if (Lifted) barRaw = Vector2.Zero;
        float reach = UISteeringJoystick.BotPadRate * frameSeconds;
        barRaw = new(MoveTowards(barRaw.X, Thumb.X, reach), MoveTowards(barRaw.Y, Thumb.Y, reach));
        bar = Vector2.Lerp(bar, barRaw, Smooth.Factor(UISteeringJoystick.BotPadSmoothing, frameSeconds));
    }
}
