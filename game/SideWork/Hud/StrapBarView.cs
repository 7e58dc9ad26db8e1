using Vantor.Audio;
using Vantor.UI.Widgets;

namespace Vantor.Story;

/// <summary>The health of one box or strap, or the word for what became of it.</summary>
public sealed class StrapBarView : Component
{
    public static readonly Color Straining = new(1f, 0.55f, 0.2f);

    const float HealthStep = 0.005f;

    [Authored] Graphic fill;
    [Authored] Image icon;
    [Authored] Node brokenMark;
    [Authored] Text brokenLabel;

    float shownHealth = -1f;

    /// <summary>The picture of what the bar is about.</summary>
    public void SetIcon(Sprite sprite) => icon.Sprite = sprite;

    public void ShowHealth(float share, Color band)
    {
        (brokenMark.Active, fill.Tint, icon.Tint) = (false, band, band);
        ShowShare(share);
    }

    public void ShowGone(string word)
    {
        if (!brokenMark.Active)
        {
            UIAudio.Play(UICue.RaceAlert);
            Node.SiblingIndex = int.MaxValue;    // the next bar's icon would lie on the word's end
        }
        (brokenMark.Active, brokenLabel.Value) = (true, word);
        ShowShare(0f);
    }

    void ShowShare(float share)
    {
        if (MathF.Abs(share - shownHealth) > HealthStep) BarFill.SetShare(fill, shownHealth = share, hideWhenEmpty: true);
    }
}
