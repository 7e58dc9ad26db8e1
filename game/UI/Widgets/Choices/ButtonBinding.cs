using Vantor.Audio;

namespace Vantor.UI.Widgets;

/// <summary>Hooks a widget to its button so that one tap calls it once, however often the widget is bound.</summary>
static class ButtonBinding
{
    public static void BindOnce(this Button? button, Action handler)
    {
        button?.Clicked -= handler;
        button?.Clicked += handler;
    }

    public static void BindWithSound(this Button? button, Action handler)
    {
        if (button != null) UIAudio.AddClickSound(button);
        button.BindOnce(handler);
    }
}
