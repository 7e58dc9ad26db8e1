using Vantor.Audio;
using Vantor.UI.Framework;

namespace Vantor.UI.Widgets;

/// <summary>One of a few choices, on or off. It only reports taps: its screen decides which chip is on.</summary>
public sealed class ChoiceChip : Component
{
    const float FillShare = 0.3f;
    static readonly Color FillBase = new(0.047f, 0.125f, 0.212f);

    [Authored] Button button;
    [Authored] Graphic rim, fill;
    [Authored] Text label;
    [Authored(Optional = true)] Image icon;
    [Authored] float iconGap = 12f;
    [Authored] Color onRim = MenuStyle.Accent, offRim = new(0.29f, 0.38f, 0.47f);
    [Authored] Color onFill = new(0.13f, 0.32f, 0.44f), offFill = new(0.06f, 0.14f, 0.23f);
    [Authored] Color onText = MenuStyle.Text, offText = MenuStyle.Muted;

    Action<ChoiceChip> tapped;

    /// <summary>Whatever its owner wants to know it by.</summary>
    public object Value { get; set; }

    public void Bind(Action<ChoiceChip> onTap)
    {
        tapped = onTap;
        button.BindOnce(OnTapped);
    }

    public void BindWithSound(Action<ChoiceChip> onTap)
    {
        UIAudio.AddClickSound(button);
        Bind(onTap);
    }

    /// <summary>With an icon, the two stand in the middle together.</summary>
    public void SetLabel(string text)
    {
        label?.Value = text;
        if (label == null || icon is not { Node.Active: true }) return;

        float room = label.Rect.Width - icon.Rect.Width - iconGap;
        float width = Math.Min(label.PreferredWidth - label.Margin.X - label.Margin.Z, room);
        label.Margin = new Vector4(icon.Rect.Width + iconGap, 0f, 0f, 0f);
        icon.Rect.Position = icon.Rect.Position.WithX(-(width + iconGap) / 2f);
    }

    /// <summary>Shows with the next <see cref="SetOn"/>.</summary>
    public void SetOnColor(Color rimColor) => (onRim, onFill) = (rimColor, Color.Lerp(FillBase, rimColor, FillShare));

    public void SetOn(bool on)
    {
        button.Chosen = on;
        rim.Color = on ? onRim : offRim;
        fill.Color = on ? onFill : offFill;
        label?.Color = on ? onText : offText;
        icon?.Color = on ? onText : offText;
    }

    void OnTapped() => tapped?.Invoke(this);
}
