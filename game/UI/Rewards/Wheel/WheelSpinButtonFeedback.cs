using Vantor.Audio;
using Vantor.UI.Widgets;

namespace Vantor.UI.Rewards;

/// <summary>Makes a slab sound like a machine's button, going down and coming up. A latch keeps it down.</summary>
public sealed class WheelSpinButtonFeedback : Component
{
    Button button;
    bool pressed;

    public bool Latched { get; private set; }

    public void SetLatched(bool value)
    {
        if (Latched && !value) UIAudio.Play(UICue.Release);
        Latched = Node.Get<Slab>()!.Held = value;
    }

    protected override void OnCreate() => button = Node.Get<Button>()!;

    // After the frame's clicks, which may have latched it.
    protected override void OnFrame()
    {
        if (button.IsPressed != pressed && !Latched) UIAudio.Play(button.IsPressed ? UICue.Press : UICue.Release);
        pressed = button.IsPressed;
    }

    protected override void OnDisable()
    {
        if (pressed && !Latched) UIAudio.Play(UICue.Release);
        pressed = Latched = Node.Get<Slab>()!.Held = false;
    }
}
