using Vantor.Audio;
using Vantor.UI.Animation;

namespace Vantor.UI.Framework;

/// <summary>What screens and their panels share: small helpers for wiring, all of which pass over a missing target.</summary>
public abstract class ScreenBehaviour : Component
{
    public static void BindButton(Button? button, Action onClick)
    {
        if (button == null || onClick == null) return;
        button.Tinted = null;
        UIAudio.AddClickSound(button);
        button.Clicked += onClick;
    }

    public static void UnbindButton(Button button, Action onClick)
    {
        if (button != null) button.Clicked -= onClick;
    }

    /// <summary>A side button slides in or out, and what has a <see cref="ShownFade"/> fades; anything else appears or goes at once.</summary>
    public static void SetShown(Component target, bool shown)
    {
        if (!target.IsAlive()) return;
        if (target.Node.IsActiveInTree && target.Node.Get<SideButtonSlide>() is { } slide)
        {
            if (slide.ShownTarget != shown) slide.SetShown(shown);
        }
        else if (target.Node.Get<ShownFade>() is { } fade) fade.SetShown(shown);
        else target.Node.Active = shown;
    }

    public static void SetText(Text? label, string? value) => label?.Value = value ?? "";

    public static void SetInteractable(Control? target, bool interactable) => target?.Interactable = interactable;
}
