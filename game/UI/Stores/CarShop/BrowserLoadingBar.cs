using Vantor.UI.Widgets;

namespace Vantor.UI.Stores;

/// <summary>The browser's line that runs across as a page of the shop fades in.</summary>
public sealed class BrowserLoadingBar(UiRect bar, OpacityGroup content)
{
    public const float Duration = 0.42f;

    const float FadeShare = 0.7f;

    float t;
    bool playing;

    public void Play()
    {
        (playing, t) = (true, 0f);
        Tick(0f);
    }

    public void Tick(float deltaTime)
    {
        if (!playing) return;
        t = Maths.Clamp01(t + deltaTime / Duration);
        playing = t < 1f;
        bar?.Node.Active = playing;
        UiFill.SetPercent(bar, (1f - (1f - t) * (1f - t)) * 100f);
        content?.Alpha = Maths.Clamp01(t / FadeShare);
    }
}
