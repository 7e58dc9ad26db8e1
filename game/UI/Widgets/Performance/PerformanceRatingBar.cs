/*
 * Shows a rating as a figure and a bar, with a second bar that reaches on to what a previewed part
 * would give or what a rival has. Bind and BindComparison both start with ShowRating, which sets
 * the target share, and end with ShowPlus, which sets the target plus. OnFrame then glides the
 * shown values to these targets.
 */
using Vantor.UI.Framework;

namespace Vantor.UI.Widgets;

/// <summary>One rating of a car: what it has, what it could have, and what a part would add or a rival has more.</summary>
public sealed class PerformanceRatingBar : Component
{
    const float Percent = 0.01f, SmallestGain = 0.05f, GlideRate = 7f, GainShownSeconds = 2f;

    [Authored] CarPerformanceRatingKind stat;
    [Authored(Optional = true)] Text percentageText, deltaText;
    [Authored(Optional = true)] Graphic fill, maxPotentialFill, upgradePlusFill;
    [Authored] float previewPulseDuration = 1.25f;
    [Authored] Color previewTint = MenuStyle.Done;
    [Authored] Color advantageColor = new(0.35f, 0.92f, 0.45f), deficitColor = new(0.95f, 0.22f, 0.18f);

    CarDefinition shownCar;
    Color restColor;
    int shownFigure;
    /// <summary>
    /// Null until a rating has been shown since the last disabling; the next one then stands at
    /// once, without a glide.
    /// </summary>
    float? shownShare;
    float share, plus, shownPlus, sinceGain = GainShownSeconds;

    public CarPerformanceRatingKind Stat => stat;

    public void Bind(
        CarDefinition car, IReadOnlyList<VehicleUpgradeDefinition> installed, IReadOnlyList<VehicleUpgradeDefinition> fullBuild,
        VehicleUpgradeDefinition? preview)
    {
        float rating = ShowRating(car, installed);
        deltaText?.Node.Active = false;
        // The larger of the two is taken, so the potential does not fall short of the present
        // rating.
        BarFill.SetShare(maxPotentialFill, Math.Max(rating, CarPerformanceRatings.Evaluate(car, stat, fullBuild)) * Percent);
        // A part that is already installed adds nothing, so its preview shows no plus.
        bool adds = preview != null && !installed.Any(part => CarUpgradePlan.Same(part.Id, preview.Id));
        float raised = adds ? CarPerformanceRatings.Evaluate(car, stat, [.. installed, preview!]) : rating;
        ShowPlus(raised > rating + SmallestGain, raised, previewTint);
    }

    public void BindComparison(
        CarDefinition car, IReadOnlyList<VehicleUpgradeDefinition> installed, CarDefinition rival,
        IReadOnlyList<VehicleUpgradeDefinition> rivalInstalled)
    {
        float rating = ShowRating(car, installed);
        float theirs = rival == null ? rating : CarPerformanceRatings.Evaluate(rival, stat, rivalInstalled);
        // Both are rounded before the subtraction, so that the difference agrees with whole
        // figures: 70.6 against 69.4 gives 71 - 69 = 2.
        int delta = (int)(MathF.Round(rating) - MathF.Round(theirs));
        BarFill.SetShare(maxPotentialFill, 0f);
        if (deltaText != null) (deltaText.Value, deltaText.Color, deltaText.Node.Active) = ($"+{delta}%", advantageColor, delta > 0);
        ShowPlus(delta < 0, theirs, deficitColor);
    }

    protected override void OnCreate() => restColor = percentageText?.Color ?? default;

    protected override void OnDisable() => shownShare = null;

    protected override void OnFrame()
    {
        if (shownShare is { } shown && (shown, shownPlus) != (share, plus)) Glide(shown);
        if (sinceGain < GainShownSeconds)
        {
            sinceGain += Time.UnscaledFrame;
            // The tint holds for the first second and fades in the next: at 1.5 s the mix is 0.5.
            percentageText?.Color = Color.Lerp(previewTint, restColor, Maths.Clamp01(2f * sinceGain / GainShownSeconds - 1f));
        }
        if (upgradePlusFill is { Node.Active: true }) upgradePlusFill.Alpha = PreviewPulse.Between(0.25f, 1f, previewPulseDuration);
    }

    float ShowRating(CarDefinition car, IReadOnlyList<VehicleUpgradeDefinition> installed)
    {
        float rating = CarPerformanceRatings.Evaluate(car, stat, installed);
        int figure = (int)MathF.Round(rating);
        // This has to compare before the next line overwrites the old figure. Another car with a
        // higher rating is no gain.
        if (car == shownCar && shownShare != null && figure > shownFigure) sinceGain = 0f;
        (shownCar, shownFigure, share) = (car, figure, rating * Percent);
        // Both targets and the shown plus start at the share, so the plus bar grows out of the end
        // of the fill once ShowPlus raises its target.
        if (shownShare == null) Glide(plus = shownPlus = share);
        percentageText?.Value = $"{figure}%";
        return rating;
    }

    // From one car to the next, and up to what a new part has given or would give.
    void Glide(float shown)
    {
        (shownShare, shownPlus) = (Step(shown, share), Step(shownPlus, plus));
        BarFill.SetShare(fill, shownShare.Value);
        BarFill.SetShare(upgradePlusFill, shownPlus);
        upgradePlusFill?.Node.Active = shownPlus > shownShare;
    }

    static float Step(float shown, float wanted)
    {
        shown = Smooth.Towards(shown, wanted, GlideRate, Time.UnscaledFrame);
        // Within 0.0005 the value lands exactly on its target, which lets the comparison in
        // OnFrame end the glide.
        return Math.Abs(shown - wanted) < SmallestGain * Percent ? wanted : shown;
    }

    void ShowPlus(bool shown, float rating, Color tint)
    {
        // Without a plus the target is the share itself, so the bar shrinks back into the fill and
        // Glide then hides it.
        plus = shown ? rating * Percent : share;
        // Keeps the current alpha, so that a new tint does not break the pulse.
        upgradePlusFill?.Tint = tint.WithAlpha(upgradePlusFill.Alpha);
    }
}
