using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.Tools;

/// <summary>
/// A person's thumb on the steering bar, in races that nobody draws. It follows the simple driver's advice late, overshoots on the way,
/// and lifts between bends.
/// </summary>
sealed class LateThumb(SimpleDriver adviser, float reactionSeconds) : Component
{
    /// <summary>A person lets the car wander a little rather than chase its line.</summary>
    const float LineFrequency = 1.7f;

    /// <summary>The thumb is a spring that overshoots by a sixth.</summary>
    const float Frequency = 22f, Damping = 0.5f;

    /// <summary>Out of a bend the thumb comes off the bar for a moment, and back on since that is the throttle.</summary>
    const float IdleThumb = 0.08f, LiftsAfter = 0.2f, TouchesAfter = 0.8f;

    /// <summary>The bar reads the thumb once a frame.</summary>
    const float FrameSeconds = 1f / 60f;

    readonly Queue<Vector2> seen = [];
    readonly SteerInputProfile profile = SteerInputProfileSettings.LoadDefault().touch;
    readonly CarJoystickDriver_V2 coaster = new();
    CarController_V2 car;
    Vector2 place, speed, bar, barRaw;
    float time, nextFrame, idleSeconds, liftedSeconds, steering;

    bool Lifted => idleSeconds is > LiftsAfter and < TouchesAfter;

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
        for (; nextFrame <= time; nextFrame += FrameSeconds) ReadBar();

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

        // Nobody lifts while he steers round another car.
        bool idle = MathF.Abs(wanted.X) < IdleThumb && adviser.lane == 0f;
        idleSeconds = idle ? idleSeconds + Time.Step : 0f;
    }

    void ReadBar()
    {
        if (Lifted) barRaw = Vector2.Zero;
        Vector2 thumb = Lifted ? Vector2.Zero : place;
        float reach = UISteeringJoystick.BotPadRate * FrameSeconds;
        barRaw = new(MoveTowards(barRaw.X, thumb.X, reach), MoveTowards(barRaw.Y, thumb.Y, reach));
        bar = Vector2.Lerp(bar, barRaw, Smooth.Factor(UISteeringJoystick.BotPadSmoothing, FrameSeconds));
    }
}
