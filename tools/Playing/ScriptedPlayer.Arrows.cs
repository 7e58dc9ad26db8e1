namespace Vantor.Tools;

// Whoever plays with keys or a gamepad leads the cursor to what a finger would tap.
public sealed partial class ScriptedPlayer
{
    const int MostArrows = 40;

    /// <summary>With what controls are tapped. Whoever touches a pixel uses a finger all the same.</summary>
    public InputDevice Device { get; set; }

    ScriptedPlayer TapNow(Func<Vector2> locate)
    {
        // A popup takes no answer while it opens.
        WaitUntil(() => Popups is not { IsMoving: true }, "the popup to open");
        if (Device == InputDevice.Pointer) return TapAt(locate());
        for (int arrows = 0; !IsFramed(locate()); arrows++)
        {
            Node before = KeyCursor.Target;
            Vector2 way = before == null ? Vector2.Zero : locate() - KeyCursor.Framed.ScreenRect.Center;
            bool sideways = Math.Abs(way.X) > Math.Abs(way.Y);
            PressArrow(way, sideways);
            if (KeyCursor.Target == before && !IsFramed(locate())) PressArrow(way, !sideways);
            if (arrows > MostArrows) throw Failure($"The cursor stays on {KeyCursor.Target?.Path ?? "nothing"}, far from {locate()}");
        }
        return Device == InputDevice.Keys ? Press(Key.Enter) : Press(PadButton.South);
    }

    static bool IsFramed(Vector2 pixel) => KeyCursor.Framed is { } frame && frame.ScreenRect.Contains(pixel);

    void PressArrow(Vector2 way, bool sideways)
    {
        bool forwards = (sideways ? way.X : way.Y) > 0f;
        if (Device == InputDevice.Keys) Press(sideways ? forwards ? Key.Right : Key.Left : forwards ? Key.Up : Key.Down);
        else Press(sideways ? forwards ? PadButton.Right : PadButton.Left : forwards ? PadButton.Up : PadButton.Down);
        Wait(0.2f);
    }
}
