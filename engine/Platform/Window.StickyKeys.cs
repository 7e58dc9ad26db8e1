using System.Runtime.InteropServices;

namespace Vantor.Engine;

// Shift burns nitro, and at its fifth press Windows would lay a question about sticky keys over the race.
public static unsafe partial class Window
{
    const int ReadStickyKeys = 58, WriteStickyKeys = 59;
    const int AreOn = 1, HaveShortcut = 4, AskFirst = 8;

    static StickyKeys leftByPlayer;

    struct StickyKeys
    {
        public int Size, Flags;
    }

    /// <summary>Whoever uses sticky keys keeps them, and other windows have the shortcut back.</summary>
    static void HoldStickyKeys(bool isPlayed)
    {
        if (!OperatingSystem.IsWindows()) return;
        if (!isPlayed)
        {
            if (leftByPlayer.Size > 0) AskWindows(WriteStickyKeys, leftByPlayer.Size, ref leftByPlayer, 0);
            leftByPlayer = default;
            return;
        }
        var keys = new StickyKeys { Size = sizeof(StickyKeys) };
        if (!AskWindows(ReadStickyKeys, keys.Size, ref keys, 0) || (keys.Flags & (AreOn | HaveShortcut)) != HaveShortcut) return;
        leftByPlayer = keys;
        keys.Flags &= ~(HaveShortcut | AskFirst);
        AskWindows(WriteStickyKeys, keys.Size, ref keys, 0);
    }

    [DllImport("user32", EntryPoint = "SystemParametersInfoW")]
    static extern bool AskWindows(int action, int size, ref StickyKeys keys, int scope);
}
