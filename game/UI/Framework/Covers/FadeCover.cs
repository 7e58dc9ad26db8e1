using Vantor.UI.Widgets;

namespace Vantor.UI.Framework;

/// <summary>The black over everything, and the sign on it that the game is loading.</summary>
public sealed class FadeCover : Component
{
    const float SecondsPerDot = 0.3f;

    // The dots that are not yet shown keep their room, so that the word stands still.
    static readonly string[] LoadingTexts =
        [.. Enumerable.Range(0, 4).Select(dots => $"LOADING{new string('.', dots)}<color=#00000000>{new string('.', 3 - dots)}</color>")];

    [Authored] Image fadeImage;
    [Authored] Text loadingLabel;
    [Authored(Optional = true)] RimSpinner loadingRimSpinner;

    float indicatorSince;

    public bool IsOpaque => fadeImage.Alpha >= 1f;

    /// <summary>For a while in which nothing is made ready beneath it: what it hides is not drawn either. <see cref="Set"/> ends that.</summary>
    public bool SparesWhatItHides { set => Node.Get<Canvas>()!.CoversScreen = value; }

    public void Set(float alpha, bool blocking)
    {
        SparesWhatItHides = false;
        Node.Active = alpha > 0f || blocking;
        fadeImage.Touchable = blocking;
        ApplyAlpha(alpha);
    }

    public void ApplyAlpha(float alpha)
    {
        fadeImage.Alpha = loadingLabel.Alpha = alpha;
        loadingRimSpinner?.Alpha = alpha;
    }

    /// <summary>A spinning rim, or else the word.</summary>
    public void ShowIndicator(bool visible, bool allowRim)
    {
        bool spins = visible && allowRim && loadingRimSpinner != null;
        if (spins) loadingRimSpinner?.PickRandomRim();
        loadingRimSpinner?.Node.Active = spins;
        loadingLabel.Node.Active = visible && !spins;
        indicatorSince = Time.UnscaledNow;
    }

    protected override void OnFrame()
    {
        if (loadingLabel.IsRunning) loadingLabel.Value = LoadingTexts[(int)((Time.UnscaledNow - indicatorSince) / SecondsPerDot) % 4];
    }
}
