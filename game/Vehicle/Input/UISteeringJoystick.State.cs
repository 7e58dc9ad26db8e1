namespace Vantor.Vehicle;

// What the one live bar tells the player's driver, the bots and the tutorials.
public sealed partial class UISteeringJoystick : Component
{
    const float DefaultInputRate = 10.5f, DefaultInputSmoothing = 45f;
    const string LastSourceKey = "steering_last_source_v1";

    /// <summary>The steering, smoothed: -1 is full left.</summary>
    public static float CurrentValue { get; private set; }
    public static float CurrentRawValue { get; private set; }
    public static float CurrentRawVelocity { get; private set; }
    public static bool IsPressed { get; private set; }

    /// <summary>From the thumb's height: -1 asks for grip, 1 for a slide.</summary>
    public static float CurrentGripBias { get; private set; }
    public static float CurrentSlideCommit { get; private set; }
    public static SteerInputSource CurrentSource { get; private set; }

    /// <summary>What the player drove with last, also before a restart.</summary>
    public static SteerInputSource LastSource
    {
        get => (SteerInputSource)Preferences.GetInt(LastSourceKey);
        private set => Preferences.SetInt(LastSourceKey, (int)value);
    }

    /// <summary>The bar's lag, for bots to put up with too.</summary>
    public static float BotPadRate { get; private set; } = DefaultInputRate;
    public static float BotPadSmoothing { get; private set; } = DefaultInputSmoothing;

    static UISteeringJoystick() => GameLoop.Resetting += ClearReadouts;

    /// <summary>For a source of steering other than a bar.</summary>
    public static void SetExternalInput(float value, bool isPressed)
    {
        CurrentValue = CurrentRawValue = value;
        IsPressed = isPressed;
    }

    static void ClearReadouts()
    {
        CurrentValue = CurrentRawValue = CurrentRawVelocity = CurrentGripBias = CurrentSlideCommit = 0f;
        IsPressed = false;
        CurrentSource = SteerInputSource.None;
    }
}
