/*
 * Shows three key caps that move with the steering demonstration. The highlighter calls Show on
 * each draw with the gesture and its time, or with None to put the caps away. While the stick is
 * pressed the real keys decide which caps are down, otherwise the pose of the demonstration does.
 */
using Vantor.Story;
using Vantor.UI.Animation;
using Vantor.UI.Widgets;
using Vantor.Vehicle;

namespace Vantor.UI.Tutorial;

/// <summary>The keys that drive. They go down with the gesture that is demonstrated, and under the player's own fingers.</summary>
public sealed class TutorialKeys : Component
{
    const float PlainlySteered = 0.2f, Sink = 5f;

    /// <summary>
    /// Same order as caps and letters: go, left, right. Show tells them apart by index.
    /// </summary>
    static readonly (Key Letter, Key Arrow)[] keys = [(Key.W, Key.Up), (Key.A, Key.Left), (Key.D, Key.Right)];
    static readonly (Color Top, Color Bottom, Color Rim, Color Ink) resting = (
        Color.FromRgb(0x1E4A66), Color.FromRgb(0x0C2740), Color.FromRgb(0x59D9FF), Color.White);
    static readonly (Color Top, Color Bottom, Color Rim, Color Ink) down = (
        Color.FromRgb(0xFFC66B), Color.FromRgb(0xFF9E2E), Color.FromRgb(0xFFE3B0), Color.FromRgb(0x1C0E02));

    /// <summary>That of going, then those to the left and right.</summary>
    [Authored] Plate[] caps;
    [Authored] Text[] letters;
    [Authored] Text note;

    protected override void OnEnable()
    {
        for (int i = 0; i < letters.Length; i++) letters[i].Value = Input.LabelOf(keys[i].Letter);
    }

    public void Show(TutorialGestureKind kind, float time)
    {
        bool shown = kind != TutorialGestureKind.None && TutorialWords.Device != InputDevice.Gamepad;
        Node.Get<ShownFade>()!.SetShown(shown);
        if (!shown) return;
        note.Value = TutorialWords.Device == InputDevice.Pointer ? "OR WITH KEYS" : "OR ARROWS";
        var (steer, lift, press) = TutorialStickDemo.Pose(kind, time);
        for (int i = 0; i < caps.Length; i++)
        {
            // In a pose with steer -0.5, lift 1 and press 1, go and left are down, since 0.5 is
            // above 0.2. With lift 0 and steer 0.5 only right is down: going needs lift or a
            // nearly straight stick.
            bool isDown = UISteeringJoystick.IsPressed ? Input.IsDown(keys[i].Letter) || Input.IsDown(keys[i].Arrow)
                : i == 0 ? press > 0.5f && (lift > 0f || MathF.Abs(steer) <= PlainlySteered)
                : (i == 1 ? -steer : steer) > PlainlySteered;
            (caps[i].Top, caps[i].Bottom, caps[i].Rim, letters[i].Color) = isDown ? down : resting;
            letters[i].Rect.Position = caps[i].Rect.Position + new Vector2(0f, isDown ? -Sink : 0f);
        }
    }
}
