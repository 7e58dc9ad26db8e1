using Vantor.Race;
using Vantor.UI.Hud;
using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.Tools;

/// <summary>
/// A beginner with the player's own controls. He acts on what he saw a moment ago, misjudges bends a little, and steers by a rough
/// idea of how the car answers.
/// </summary>
public sealed class Person
{
    public const float UsualReaction = 0.22f;

    /// <summary>How fast he expects the steering to follow his hand, per second, and how late the car the steering.</summary>
    const float ExpectedResponse = 6f, ExpectedLag = 0.15f;

    /// <summary>He learns from every bend how hard the car turns at full lock.</summary>
    const float LearningSeconds = 4f, PlainSteering = 0.2f, LeastTurn = 0.7f, MostTurn = 3f;

    /// <summary>How far beside the right place and the middle he means to drive at most, in metres, by what share he misjudges a bend, for how long.</summary>
    const float LaneError = 1f, WidestLane = 2f, BendError = 0.2f, ErrorSeconds = 1.5f;

    /// <summary>The steering that he lets be wrong before he touches a key, and the shortest time between two movements of a finger.</summary>
    const float Patience = 0.2f, QuickestFinger = 0.12f;

    const float ThumbFrequency = 20f, ThumbDamping = 0.6f;

    readonly CarController_V2 car;
    readonly UISteeringJoystick bar;
    readonly InputDevice device;
    readonly float reactionSeconds, height;
    readonly Queue<float> sights = [];
    float time, lane, wish, felt, key, keySeconds, expectedTurn = 1f;
    Vector2 thumb, thumbSpeed;
    uint placed;

    /// <param name="slides">Holds a finger high on the bar. Keys and stick are held up in any case, since that is their throttle.</param>
    public Person(Seat seat, InputDevice device, float reactionSeconds, bool slides)
        : this(seat.Car, seat.Camera, seat.Bar, device, reactionSeconds, slides) { }

    Person(CarController_V2 car, Camera camera, UISteeringJoystick bar, InputDevice device, float reactionSeconds, bool slides)
    {
        this.car = car;
        this.bar = bar;
        this.device = device;
        this.reactionSeconds = reactionSeconds;
        height = slides || device != InputDevice.Pointer ? 1f : 0f;
        Eyes = new(car, camera);
    }

    public CarController_V2 Car => car;
    public Eyes Eyes { get; }

    /// <summary>Right is positive.</summary>
    public float Steering => device == InputDevice.Keys ? key : thumb.X;

    /// <summary>Somebody in the player's place in the race that is running.</summary>
    /// <param name="mood">Any number. With the same one he errs in the same places.</param>
    public static Person AtTheWheel(InputDevice device, bool slides = false, float reactionSeconds = UsualReaction, float mood = 0f) => new(
        GameManager.Instance.PlayerCar, GameManager.GameplayCamera.Node.Get<Camera>(), RacingHudScreenView.Current?.SteeringJoystick,
        device, reactionSeconds, slides)
    { time = mood };

    /// <summary>He keeps at it by himself, for as long as the car lives.</summary>
    public void TakeOver() => car.Node.Add(new Fingers { Person = this });

    /// <summary>Looks, and moves his fingers for one frame.</summary>
    public void Act(float dt)
    {
        if (dt > 0f) Look(dt);
        if (device == InputDevice.Keys) Tap(dt);
        else MoveThumb(dt);
    }

    void Look(float dt)
    {
        time += dt;
        if (placed != car.TeleportRevision) sights.Clear();
        placed = car.TeleportRevision;
        float passing = PassingLane.Beside(car);
        lane = MoveTowards(lane, ZoneLine.Zones != null ? ZoneLine.Mark(car) : passing, PassingLane.Speed * dt);
        float place = ClampSigned(lane + LaneError * Wander(0.5f), WidestLane);
        sights.Enqueue(Eyes.NeededTurn(reactionSeconds + ExpectedLag, place, isPassing: passing != 0f));
        wish = ClampSigned(sights.Peek() * (1f + BendError * Wander(7.5f)) / expectedTurn);
        while (sights.Count > reactionSeconds / dt) sights.Dequeue();
        felt = Smooth.Towards(felt, Steering, ExpectedResponse, dt);
        if (MathF.Abs(felt) > PlainSteering)
        {
            float turn = Clamp(car.MeasuredPathCurvature * car.ActualSpeed / felt, LeastTurn, MostTurn);
            expectedTurn = Smooth.Towards(expectedTurn, turn, 1f / LearningSeconds, dt);
        }
    }

    float Wander(float row) => ClampSigned(4f * Noise.Perlin(row, time / ErrorSeconds) - 2f);

    void Tap(float dt)
    {
        // Nobody taps against the way he wants to go.
        float missing = wish - felt;
        float wanted = missing * key > 0f || MathF.Abs(missing) > Patience && missing * wish > 0f ? Sign(missing) : 0f;
        keySeconds += dt;
        if (wanted != key && keySeconds > QuickestFinger) (key, keySeconds) = (wanted, 0f);
        Input.SendKey(Key.A, key < 0f);
        Input.SendKey(Key.D, key > 0f);
        Input.SendKey(Key.W, true);
    }

    void MoveThumb(float dt)
    {
        var goal = new Vector2(wish, height);
        thumbSpeed += (Square(ThumbFrequency) * (goal - thumb) - 2f * ThumbDamping * ThumbFrequency * thumbSpeed) * dt;
        thumb = Vector2.Clamp(thumb + thumbSpeed * dt, -Vector2.One, Vector2.One);
        if (device == InputDevice.Gamepad)
        {
            // A stick ends at a round rim.
            Vector2 stick = thumb / MathF.Max(thumb.Length(), 1f);
            Input.SendAxis(PadAxis.LeftX, stick.X);
            Input.SendAxis(PadAxis.LeftY, stick.Y);
            return;
        }
        // A finger that landed on something else, such as a line that is being spoken, is lifted and set down again.
        var action = !Input.IsPointerHeld ? PointerAction.Down : UISteeringJoystick.IsPressed ? PointerAction.Move : PointerAction.Up;
        Input.SendPointer(new(0, action, bar.PixelFor(thumb.X, bar.HeightToBias(Clamp01(thumb.Y)))));
    }

    sealed class Fingers : Component
    {
        public Person Person { get; init; }

        protected override int Order => HookOrder.Input;

        protected override void OnFrame() => Person.Act(Time.Frame);
    }
}
