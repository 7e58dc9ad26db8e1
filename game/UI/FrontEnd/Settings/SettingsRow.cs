using Vantor.Audio;

namespace Vantor.UI.FrontEnd;

/// <summary>One setting: a single text carries its name and, on a well, its value.</summary>
public sealed class SettingsRow : Component
{
    const float UnusableAlpha = 0.5f;

    [Authored] Button button;
    [Authored] Text label;
    [Authored] Node well, chevron;
    [Authored] Slider slider;

    public bool Interactable
    {
        set => (button.Interactable, label.Alpha) = (value, value ? 1f : UnusableAlpha);
    }

    public Slider Slider => slider;

    public void OnTap(Action tapped)
    {
        UIAudio.AddClickSound(button);
        button.Clicked += tapped;
    }

    /// <summary>Gives the row a slider that moves in whole steps.</summary>
    public void OnSlide(int minimum, int maximum, float value, Action<float> moved)
    {
        (button.Tinted, slider.Node.Active, slider.WholeNumbers) = (null, true, true);
        slider.SetRange(minimum, maximum);
        slider.SetWithoutNotice(value);
        slider.Changed += moved;
        slider.Changed += _ => UIAudio.SliderMoved(slider);
    }

    /// <summary>A row that leads on.</summary>
    public void Show(string name) => Write(name, hasValue: false);

    public void ShowValue(string name, string value) => Write($"{name}<pos=72%>{value}", hasValue: value != "");

    /// <summary>For values that need half the row.</summary>
    public void ShowLongValue(string name, string value) => Write($"{name}<pos=46%><nobr>{value}</nobr>", hasValue: true);

    void Write(string line, bool hasValue) =>
        (label.Value, well.Active, chevron.Active) = ($"<align=left>{line}</align>", hasValue, !hasValue);
}
