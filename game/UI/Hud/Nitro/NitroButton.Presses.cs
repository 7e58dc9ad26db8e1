namespace Vantor.UI.Hud;

// A press is counted, not sent: each listener compares the count with the one it saw last, and so sees every press once.
public sealed partial class NitroButton : Component
{
    static uint pressVersion;

    /// <summary>The keys that stand in for a press of the button.</summary>
    public static bool KeyPressed => Input.WasPressed(Key.LeftShift) || Input.WasPressed(PadButton.RightShoulder);

    public static void SyncPress(ref uint consumedVersion) => consumedVersion = pressVersion;

    public static bool ConsumePress(ref uint consumedVersion)
    {
        bool pressed = consumedVersion != pressVersion;
        consumedVersion = pressVersion;
        return pressed;
    }

    public static void CountPress() => pressVersion++;
}
