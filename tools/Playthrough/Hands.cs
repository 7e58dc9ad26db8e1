using Vantor.Race;
using Vantor.Story;
using Vantor.UI.Hud;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>Drives the player's car with one device, through the same inputs as a person: steering, slides, nitro and passing.</summary>
public sealed class Hands(ScriptedPlayer player, InputDevice device)
{
    const float StraightCurvature = 0.006f, KeyDeadBand = 0.04f, LeastPush = 0.25f, SlideKeyBias = 0.3f;

    /// <summary>A beginner fires whatever is ready, wherever he is, once he has seen it.</summary>
    const float BeginnersPause = 1.5f;

    SimpleDriver adviser;
    Person person;
    float readySeconds;

    /// <summary>0 takes corners on grip, 1 in a full slide.</summary>
    public float Slide { get; set; } = 1f;

    public bool FiresNitro { get; set; } = true;

    /// <summary>Drives as late and as roughly as a person does.</summary>
    public bool AreABeginners { get; set; }

    /// <summary>How many seconds late a beginner is.</summary>
    public float Reaction { get; set; } = Person.UsualReaction;

    /// <summary>When set, the steering that is held in place of the right one.</summary>
    public float? Blunder { get; set; }

    /// <summary>Holds the controls for one frame.</summary>
    public void Drive()
    {
        CarController_V2 car = GameManager.Instance.PlayerCar;
        if (AreABeginners && Blunder == null)
        {
            if (person?.Car != car) person = Person.AtTheWheel(device, Slide > 0f, Reaction, Time.UnscaledNow);
            readySeconds = FiresNitro && CanFire(car) ? readySeconds + Time.Frame : 0f;
            if (readySeconds > BeginnersPause) FireNitro();
            else person.Act(Time.Frame);
            player.Frame();
            return;
        }
        if (adviser.OrNull()?.Node != car.Node) adviser = car.Node.Add(new SimpleDriver { advisesOnly = true });
        adviser.cornerBias = PartsRunDirector.Instance is { Cargo.Loaded: true } ? 0f : Slide;
        float lane = ZoneLine.Zones != null ? ZoneLine.At(adviser) : PassingLane.Beside(car);
        adviser.lane = Maths.MoveTowards(adviser.lane, lane, PassingLane.Speed * Time.Frame);
        bool straight = Math.Abs(car.UpcomingCurvature) < StraightCurvature;
        if (FiresNitro && straight && CanFire(car)) FireNitro();
        else Hold(car, Blunder ?? adviser.Advice.X, adviser.Advice.Y);
        player.Frame();
    }

    public void FireNitro()
    {
        if (device == InputDevice.Keys) player.Press(Key.LeftShift);
        else if (device == InputDevice.Gamepad) player.Press(PadButton.RightShoulder);
        else
        {
            LetGo();
            player.TapAt(RacingHudScreenView.Current.NitroButtonRect.ScreenRect.Center);
        }
    }

    /// <summary>Answers whatever waits for a tap anywhere.</summary>
    public void Confirm()
    {
        LetGo();
        if (device == InputDevice.Keys) player.Press(Key.Enter);
        else if (device == InputDevice.Gamepad) player.Press(PadButton.South);
        else player.TapAt((Vector2)Screen.Size * new Vector2(0.5f, 0.45f));
    }

    public void LetGo()
    {
        if (Input.Fingers is [var finger, ..]) player.Touch(PointerAction.Up, finger.Position);
        Input.ReleaseAll();
    }

    static bool CanFire(CarController_V2 car) =>
        car is { NitroEnabled: true, NitroActivationLocked: false, Nitro: { ReadyShots: > 0, Active: false } };

    void Hold(CarController_V2 car, float thumb, float bias)
    {
        var profiles = SteerInputProfileSettings.LoadDefault();
        float steering = profiles.touch.ApplyCurve(thumb);
        if (device == InputDevice.Gamepad)
        {
            Input.SendAxis(PadAxis.LeftX, profiles.gamepad.InvertCurve(steering));
            Input.SendAxis(PadAxis.LeftY, Math.Max(bias, LeastPush));
        }
        else if (device == InputDevice.Keys) HoldKeys(steering, car.SteeringInput, bias);
        else if (RacingHudScreenView.Current?.SteeringJoystick is { } bar)
        {
            // A finger that landed on something else is lifted and set down again.
            var action = !Input.IsPointerHeld ? PointerAction.Down : UISteeringJoystick.IsPressed ? PointerAction.Move : PointerAction.Up;
            Input.SendPointer(new PointerInput(0, action, bar.PixelFor(thumb, bias)));
        }
    }

    static void HoldKeys(float wanted, float steering, float bias)
    {
        bool right = wanted > Math.Max(steering, KeyDeadBand), left = wanted < Math.Min(steering, -KeyDeadBand);
        Input.SendKey(Key.D, right);
        Input.SendKey(Key.A, left);
        Input.SendKey(Key.W, bias > SlideKeyBias || !(left || right));
    }
}
