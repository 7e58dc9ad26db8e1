namespace Vantor.Save;

/// <summary>Short pulses of the gamepad as feedback, and the player's setting for them. One that lies on the desk keeps still.</summary>
public static class Haptics
{
    public const string EnabledKey = "settings_haptics_v1";

    static readonly int[] PulseMs = [12, 22, 40];
    static readonly float[] PulseStrength = [0.3f, 0.6f, 1f];
    static bool? enabledState;

    static Haptics() => GameLoop.Resetting += () => (enabledState, Changed, Motor) = (null, null, Window.Rumble);

    public static event Action? Changed;

    public static bool Enabled
    {
        get => enabledState ??= Preferences.GetInt(EnabledKey, 1) != 0;
        set
        {
            if (value == Enabled) return;
            enabledState = value;
            Preferences.SetInt(EnabledKey, value ? 1 : 0);
            Preferences.Save();
            Changed.Raise();
            Medium();
        }
    }

    /// <summary>Takes a strength from 0 to 1 and a length in seconds.</summary>
    internal static Action<float, float> Motor { get; set; } = Window.Rumble;

    public static void Light() => Tick(0);
    public static void Medium() => Tick(1);
    public static void Heavy() => Tick(2);

    /// <param name="strength">0 light, 1 medium, 2 heavy.</param>
    public static void Tick(int strength)
    {
        strength = Math.Clamp(strength, 0, PulseMs.Length - 1);
        if (Enabled && Input.LastDevice == InputDevice.Gamepad) Motor(PulseStrength[strength], PulseMs[strength] / 1000f);
    }
}
