using Vantor.Vehicle;

namespace Vantor.Story;

/// <summary>What the lessons say about the controls, in the terms of the player's device.</summary>
public static class TutorialWords
{
    /// <summary>The one that was used last. But whoever drives with keys does so still after a talk that he answered with the mouse.</summary>
    public static InputDevice Device =>
        Input.LastDevice == InputDevice.Pointer && UISteeringJoystick.LastSource == SteerInputSource.Keyboard ? InputDevice.Keys : Input.LastDevice;

    public static string Steer => Choose(
        "Slide left and right." + Hint("Keep holding the bar to go."),
        $"{Left} or {Right} steers and drives.\n{Go} goes straight on.",
        "Steer left and right." + Hint("Keep the left stick pushed to go."));

    public static string Drift => Choose("Push UP and turn.", $"Add {Go} to slide.", "Push UP and turn.") + "\nFill the ring."
        + Choose("", Hint($"{Go} and {Left}, or {Go} and {Right}."), Hint("Left stick up and to the side."));

    public static string MoreDrift => Choose("PUSH UP AND TURN", $"HOLD {Go} AND TURN", "PUSH UP AND TURN");
    public static string MoreDriftLine => $"\n<color=#59D9FF>{MoreDrift}</color>";
    public static string HoldToGo => Choose("HOLD TO GO", $"HOLD {Left}, {Go} OR {Right} TO GO", "PUSH THE STICK TO GO");
    public static string FireNitro => Choose("TAP NITRO", "FIRE NITRO", "FIRE NITRO");

    /// <summary>Puts the names of the keys that drive in the place of "{GO}", "{LEFT}" and "{RIGHT}".</summary>
    public static string NameKeys(string text) => text.Replace("{GO}", Go).Replace("{LEFT}", Left).Replace("{RIGHT}", Right);

    // By what is printed on the keys that drive. A comma, as on Dvorak's keyboards, would be read as the sentence's own.
    static string Go => Input.LabelOf(Key.W).Replace(",", "COMMA");
    static string Left => Input.LabelOf(Key.A);
    static string Right => Input.LabelOf(Key.D);

    /// <summary>On keys, the one that drives also answers a card. What a finger taps, a cursor chooses.</summary>
    public static string Prompt(string forATap) => Input.LastDevice == InputDevice.Pointer ? forATap
        : (Input.LastDevice == InputDevice.Keys ? forATap.Replace("TAP TO DRIVE", $"PRESS {Go} TO DRIVE") : forATap)
            .Replace("TAP TO", "PRESS TO").Replace("TAP", "CHOOSE");

    public static string Boost(string forATap) => Choose(forATap, "Fire it." + Hint("Left shift."), "Fire it." + Hint("Right shoulder button."));

    static string Hint(string words) => $"\n<size=76%><color=#B8CCDB>{words}</color></size>";

    static string Choose(string pointer, string keys, string pad) =>
        Device switch { InputDevice.Keys => keys, InputDevice.Gamepad => pad, _ => pointer };
}
