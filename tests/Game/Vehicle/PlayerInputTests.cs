/*
 * Sends raw pointer, key and stick events and reads what arrives at the steering bar and the car.
 * The constructor builds a canvas with the bar and a car on a wide straight, then measures the
 * bar's middle and scale, from which Touch works out its positions. The test framework creates a
 * new instance for each case, so the car, the bar and the measurements start afresh. The waits
 * matter, since steering and throttle approach their values over time.
 */
using Vantor.Story;
using Vantor.Story.Dialogue;
using Vantor.UI.Hud;
using Vantor.Vehicle;

namespace Vantor.Tests.Vehicle;

/// <summary>From finger, key and stick through the steering bar and the player's driver to the car.</summary>
public sealed class PlayerInputTests : DrivingTest
{
    /// <summary>
    /// Distance in canvas units from the middle of the bar to full input, across and up. An offset
    /// of 1 across is thus 310 units, which the canvas scale turns into pixels.
    /// </summary>
    static readonly Vector2 Travel = new(310f, 325f);

    readonly Node canvas;
    readonly UISteeringJoystick bar;
    readonly CarController_V2 car;
    readonly Vector2 middle;
    readonly float pixelsPerUnit;

    public PlayerInputTests()
    {
        canvas = Canvas.Create("Hud").Node;
        bar = Assets.Load<Template>("UI/Hud/SteeringBar").Instantiate(canvas).FindInChildren<UISteeringJoystick>();
        car = Place(Straight(halfWidth: 20f));
        car.Node.Get<CarJoystickDriver_V2>().Enabled = true;
        // One step has to run before the bar is asked for its rectangle.
        Drive(Time.Step);
        Assert.True(bar.TryGetScreenRect(out var rect));
        // The rectangle counts its height from the top of the screen, pointer positions count from
        // the bottom.
        middle = new(rect.Center.X, Screen.Height - rect.Center.Y);
        pixelsPerUnit = canvas.Get<Canvas>().Scale;
    }

    /// <summary>
    /// Sends one pointer event at an offset from the middle, then drives for 0.8 s so that the
    /// smoothed inputs settle before a test reads them.
    /// </summary>
    void Touch(PointerAction action, float across = 0f, float up = 0f, int finger = 1)
    {
        Input.SendPointer(new(finger, action, middle + new Vector2(across, up) * Travel * pixelsPerUnit));
        Drive(0.8f);
    }

    /// <summary>
    /// An offset of 0.03 lies within the dead zone, half the travel gives only 0.32, and 1.4 is
    /// held at full lock. Upwards, 0 means full grip at -1, 0.35 is neutral and 1.2 is a full
    /// slide.
    /// </summary>
    [Theory]
    [InlineData(0.03f, 0f, 0f, -1f)]
    [InlineData(0.5f, 0.35f, 0.32f, 0f)]
    [InlineData(-1.4f, 1.2f, -1f, 1f)]
    public void TheThumbSteersAcrossAndSlidesUpwards(float across, float up, float steering, float bias)
    {
        Touch(PointerAction.Down);
        Touch(PointerAction.Move, across, up);
        Assert.Equal(steering, car.SteeringInput, 0.01f);
        Assert.Equal(bias, car.HandlingBias, 0.01f);
        // Only the upper half of the bias commits to a slide; the grip side gives 0.
        Assert.Equal(MathF.Max(bias, 0f), car.SlideCommitInput, 0.01f);
        Assert.Equal(1f, car.AcceleratorInput);
    }

    [Fact]
    public void ALiftedThumbUnwindsTheSteeringSlowlyAndLetsTheCarCoast()
    {
        Assert.Equal(0f, car.AcceleratorInput);
        Touch(PointerAction.Down, across: 1f);
        Input.SendPointer(new(1, PointerAction.Up, middle));
        Drive(0.2f);
        Assert.InRange(car.SteeringInput, 0.5f, 0.9f);
        // The command drops at once, while the throttle input lags: 0.85 after 1.5 s and 0 after
        // about 3 s.
        Assert.Equal(0f, car.AcceleratorCommand);

        Drive(1.3f);
        Assert.Equal(0f, car.SteeringInput, 0.01f);
        Assert.Equal(0.85f, car.AcceleratorInput, 0.01f);
        Drive(1.6f);
        Assert.Equal(0f, car.AcceleratorInput);
    }

    [Fact]
    public void ASecondFingerTakesOverAndTheFirstMayLeave()
    {
        Touch(PointerAction.Down, across: -1f);
        Touch(PointerAction.Down, across: 1f, finger: 2);
        // The first finger leaves from the left end, yet the steering must stay with the second
        // one on the right.
        Touch(PointerAction.Up, across: -1f);
        Assert.Equal(1f, car.SteeringInput, 0.01f);
    }

    [Theory]
    [InlineData("another thumb has come and gone"), InlineData("a pause has hidden the bar")]
    public void AThumbThatStaysOnTheBarSteersAgainOnce(string interruption)
    {
        Touch(PointerAction.Down, across: -1f);
        Touch(PointerAction.Move, across: 1.5f);    // beyond its end
        if (interruption.StartsWith("another"))
        {
            Touch(PointerAction.Down, across: -1f, finger: 2);
            Touch(PointerAction.Up, across: -1f, finger: 2);
        }
        else
        {
            // Hiding the canvas hides the bar while the finger stays down, and no new pointer
            // event is sent afterwards.
            canvas.Active = false;
            Drive(0.2f);
            canvas.Active = true;
            Drive(0.8f);
        }
        Assert.InRange(car.SteeringInput, 0.8f, 1f);
        Assert.Equal(1f, car.AcceleratorInput);
        // The finger must still be known to the bar, or lifting it would leave the bar pressed.
        Touch(PointerAction.Up);
        Assert.False(UISteeringJoystick.IsPressed);
    }

    [Fact]
    public void KeysAndStickMoveTheSameThumbButNeverOverruleAFinger()
    {
        Input.SendKey(Key.A, true);
        Input.SendKey(Key.Up, true);
        Drive(1.6f);
        Assert.Equal((-1f, 1f), (MathF.Round(car.SteeringInput, 1), MathF.Round(car.SlideCommitInput, 1)));

        Input.ReleaseAll();
        Input.SendAxis(PadAxis.LeftX, 0.5f);
        Drive(0.6f);
        Assert.Equal(SteerInputSource.Gamepad, UISteeringJoystick.CurrentSource);
        Assert.InRange(car.SteeringInput, 0.3f, 0.5f);

        // The stick still reads 0.5 here, and the finger wins with its full 1.
        Touch(PointerAction.Down, across: 1f);
        Assert.Equal(1f, car.SteeringInput, 0.01f);
        // A worn stick does not come back to the middle, and trembles.
        Input.SendAxis(PadAxis.LeftX, 0.15f);
        Touch(PointerAction.Up);
        // Readings of 0.15 and 0.19 are too small to take hold of the bar once the finger is gone.
        Input.SendAxis(PadAxis.LeftX, 0.19f);
        Drive(0.1f);
        Assert.False(UISteeringJoystick.IsPressed);

        // A thumb holds a gentle bend with as little.
        Input.SendAxis(PadAxis.LeftX, -0.5f);
        Drive(0.1f);
        // The push to -0.5 has taken hold of the bar, so now the same 0.19 that was ignored above
        // keeps steering gently.
        Input.SendAxis(PadAxis.LeftX, -0.19f);
        Drive(0.8f);
        Assert.InRange(car.SteeringInput, -0.1f, -0.03f);
    }

    [Fact]
    public void ATapThatIsOverWithinOneSlowFrameSteers()
    {
        Input.SendKey(Key.D, true);
        Input.SendKey(Key.D, false);
        // Press and release both arrive before this frame, so the key is already up when the frame
        // runs, and the tap must be kept from its events.
        GameLoop.Advance(1f / 15f);
        GameLoop.Advance(1f / 15f);
        Assert.InRange(car.SteeringInput, 0.02f, 1f);
    }

    [Fact]
    public void TalksAndLessonsNameTheKeysToWhoeverDrivesWithThemAndAnswersWithTheMouse()
    {
        static (bool, string) Told() => (DialogueLineConditions.Holds("flag:" + DialogueLineConditions.DrivenByKeys), TutorialWords.FireNitro);

        Input.SendKey(Key.Up, true);
        Drive(0.1f);
        Input.ReleaseAll();
        // The corner of the screen lies off the bar. A press there, such as a click on an answer,
        // does not make a touch driver of someone who used the keys.
        Input.SendPointer(new(1, PointerAction.Down, Screen.Size));
        Drive(0.1f);
        Assert.Equal((true, "FIRE NITRO"), Told());

        Touch(PointerAction.Down);
        Assert.Equal((false, "TAP NITRO"), Told());
    }

    [Fact]
    public void WithTheThrottleKeyHeldATapCorrectsAndAHoldSlides()
    {
        // Starts from 10 m at 30 m/s, and the throttle key stays down through both swings.
        car.TeleportToDistance(10f, 30f);
        Input.SendKey(Key.W, true);
        Drive(0.5f);
        Assert.InRange(SwingOf(0.15f), 2f, 8f);
        Assert.InRange(SwingOf(0.8f), 15f, 40f);

        // Holds the key for the given time and returns the largest drift angle to its side. It
        // watches for another second after the release, because the body may swing on.
        float SwingOf(float seconds)
        {
            float swing = 0f;
            Input.SendKey(Key.D, true);
            Drive(seconds, Watch);
            Input.SendKey(Key.D, false);
            Drive(1f, Watch);
            return swing;

            void Watch() => swing = MathF.Max(swing, car.BodyDriftAngle);
        }
    }

    [Fact]
    public void SteeringIntoANearWallYieldsButSteeringAwayFromItDoesNot()
    {
        // The road is 20 m wide on either side, so 2 m are left to the wall on the right.
        car.TeleportToDistance(10f, 30f, lateral: 18f);
        Input.SendKey(Key.D, true);
        Drive(0.6f);
        Assert.InRange(car.SteeringInput, 0f, 0.2f);

        Input.SendKey(Key.D, false);
        Input.SendKey(Key.A, true);
        Drive(0.6f);
        Assert.InRange(car.SteeringInput, -1f, -0.3f);
    }

    [Fact]
    public void AThumbSteersFromWhereverItComesBackToTheBar()
    {
        Touch(PointerAction.Down, across: 1.25f, up: 1.2f);    // on the rim of the knob in a full slide
        Assert.Equal(1f, UISteeringJoystick.CurrentValue, 0.01f);
        Touch(PointerAction.Up);

        Touch(PointerAction.Down, across: 1.6f, up: 1.4f);    // on the nitro button
        Assert.False(UISteeringJoystick.IsPressed);
        // The finger went down outside the bar and was not taken. Moved onto it without being
        // lifted, it steers from where it arrives.
        Touch(PointerAction.Move, across: 0.5f);
        Assert.Equal(0.5f, UISteeringJoystick.CurrentValue, 0.01f);
        Touch(PointerAction.Up);
        Assert.False(UISteeringJoystick.IsPressed);
    }

    /// <summary>
    /// The two covers differ only in width: one of 1080 lets the waiting finger through once it
    /// goes, one of 200 is treated as a button and keeps it.
    /// </summary>
    [Theory]
    [InlineData(1080f, true)]
    [InlineData(200f, false)]
    public void ATouchUnderAVeilIsTakenOnceItLiftsButNotOneOnAButton(float coverWidth, bool rescued)
    {
        var cover = new Node("Cover", Canvas.Create("Above", 20).Node);
        // The cover is laid out in canvas units, so the measured middle is divided by the scale.
        cover.Rect().Set(Vector2.Zero, Vector2.Zero, middle / pixelsPerUnit, new(coverWidth, 300f));
        cover.Add<TouchArea>();
        cover.Add<Button>();
        Drive(Time.Step);
        Touch(PointerAction.Down, across: 0.2f);
        Assert.False(UISteeringJoystick.IsPressed);

        cover.Active = false;
        Touch(PointerAction.Move, across: 0.8f);
        Assert.Equal(rescued ? 0.8f : 0f, UISteeringJoystick.CurrentValue, 0.01f);
        Touch(PointerAction.Up);
        Assert.False(UISteeringJoystick.IsPressed);
    }

    [Fact]
    public void AThumbThatIsLetGoSwingsBack()
    {
        // Height of the thumb above the middle of the bar in pixels, or 0 when it has no
        // rectangle.
        float Raised() => bar.TryGetThumbScreenRect(out var rect) ? Screen.Height - rect.Center.Y - middle.Y : 0f;
        Touch(PointerAction.Down, up: 0.3f);
        float held = Raised();
        Input.SendPointer(new(1, PointerAction.Up, middle));
        Drive(0.1f);
        // A tenth of a second after the release the thumb is on its way, neither still held nor
        // already back.
        Assert.InRange(Raised(), 0.2f * held, 0.8f * held);
        Drive(1f);
        Assert.Equal(0f, Raised(), 1f);
    }

    [Fact]
    public void TutorialsCanLockTheSlideAndShowAGestureWithoutSteering()
    {
        bar.TryGetThumbScreenRect(out var resting);
        bar.PlayDemo(TutorialGestureKind.HoldUpRight);
        Drive(1.3f);
        bar.TryGetThumbScreenRect(out var shown);
        // The gesture ends at 0.8 of the travel to the right and 0.6 up, or 248 and 195 canvas
        // units. Up is negative because the rectangle counts from the top.
        Assert.Equal(0f, Vector2.Distance(new Vector2(0.8f, -0.6f) * Travel * pixelsPerUnit, shown.Center - resting.Center), 1f);
        Assert.Equal(0f, car.SteeringInput);

        bar.SetVerticalUpLocked(true);
        Touch(PointerAction.Down);
        Touch(PointerAction.Move, up: 1f);
        Assert.Equal(0f, car.HandlingBias, 0.01f);

        // A lesson that is left in its middle takes its locks along.
        Touch(PointerAction.Up);
        // The tuple below assigns from left to right, so the canvas really goes off and then on,
        // and the bar drops its locks.
        bar.SetVerticalInputEnabled(false);
        (canvas.Active, canvas.Active) = (false, true);
        Touch(PointerAction.Down);
        Touch(PointerAction.Move, up: 1f);
        Assert.Equal(1f, car.HandlingBias, 0.05f);
    }

    [Fact]
    public void OnePressFiresOneShotWhichHoldsTheThrottle()
    {
        var definition = ContentRegistry.GetCarById("TR86");
        car.ApplyDefinition(definition);
        car.ApplyUpgrades(CarUpgradePlan.For(definition).InstalledAt(1));
        car.BeginNitroRace();
        car.Nitro.SetBankCharge(300f);
        NitroButton.CountPress();
        Drive(1f);
        // One press gives one shot over a whole second, and the throttle is full although no thumb
        // is on the bar.
        Assert.Equal((1, 1f), (car.Nitro.Telemetry.shotsFired, car.AcceleratorInput));

        Input.SendKey(Key.LeftShift, true);
        // The key stays down for half a second and still adds only one shot.
        Drive(0.5f);
        Assert.Equal(2, car.Nitro.Telemetry.shotsFired);
    }
}
