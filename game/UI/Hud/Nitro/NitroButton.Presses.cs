namespace Vantor.UI.Hud;

// A press is counted, not sent: each listener compares the count with the one it saw last, and so sees every press once.
public sealed partial class NitroButton : Component
{
    static uint pressVersion;

    public static void SyncPress(ref uint consumedVersion) => consumedVersion = pressVersion;

    public static bool ConsumePress(ref uint consumedVersion)
    {
        bool pressed = consumedVersion != pressVersion;
        consumedVersion = pressVersion;
        return pressed;
    }

    public static void CountPress() => pressVersion++;
}
