/*
 * Shows either an owned car, through Bind, or a sold one, through ShowStandardContent. The setters
 * only store flags and then call ApplyCarMarks, which works out every mark from those flags and
 * the selection. They can therefore come in any order once the content is set.
 */
using Vantor.UI.Animation;
using Vantor.UI.Framework;

namespace Vantor.UI.Widgets;

/// <summary>
/// A car in the garage's row. Chosen, its foot offers to make it the car that races, or else to work on it; and to buy back a sold one.
/// </summary>
public sealed class GarageCarSelectionCard : SelectionCard
{
    [Authored(Optional = true)] PerformanceSummaryTile performancePanel;
    [Authored(Optional = true)] Text stageLabel, soldName;
    [Authored(Optional = true)] Node buyBackPrompt, activeFrame, activeLabel;
    [Authored(Optional = true)] ShownFade tapPrompt;
    [Authored(Optional = true)] Button selectButton;
    [Authored] Color activeGlowColor = new(1f, 0.62f, 0.18f);

    bool showsCar, isActiveCar, selectOffered, selectBound;
    Color? defaultGlowColor;

    public Action SelectRequested { get; set; }

    /// <summary>
    /// Leaves the active mark and the select offer as they were, so a card reused for another car
    /// needs both set again.
    /// </summary>
    public void Bind(OwnedCarData owned)
    {
        SetDetails(null, "");
        showsCar = true;
        if (performancePanel != null)
        {
            performancePanel.Bind(owned);
            stageLabel?.Value = performancePanel.StageWord;
            stageLabel?.Color = StageColors.For(performancePanel.CompletedStage);
        }
        ApplyCarMarks();
    }

    public void ShowStandardContent(string? header, string title)
    {
        // Clears the car's flags too, so a reused card keeps no active glow or select button.
        showsCar = isActiveCar = selectOffered = false;
        SetDetails(header, title);
        soldName?.Value = title;
        ApplyCarMarks();
    }

    public void SetActiveCar(bool value)
    {
        isActiveCar = value;
        ApplyCarMarks();
    }

    public void SetSelectOffered(bool value)
    {
        // Subscribes once however often this is called. The handler reads SelectRequested at the
        // click, so a callback assigned later still counts.
        if (!selectBound) selectButton?.Clicked += () => SelectRequested?.Invoke();
        (selectBound, selectOffered) = (true, value);
        ApplyCarMarks();
    }

    public override void SetSelected(bool value, bool immediate = false)
    {
        base.SetSelected(value, immediate);
        if (!showsCar) SetLocked(!value, immediate);    // a sold car is dim until it is chosen
        // Comes after the base call because the marks depend on IsSelected.
        ApplyCarMarks();
    }

    void ApplyCarMarks()
    {
        // A chosen car shows either the select button or the tap prompt, never both. An unchosen
        // one shows its performance instead, and a chosen sold one the buy-back prompt and its
        // name.
        bool chosen = showsCar && IsSelected, active = showsCar && isActiveCar;
        ScreenBehaviour.SetShown(performancePanel, showsCar && !IsSelected);
        ScreenBehaviour.SetShown(stageLabel, showsCar && !IsSelected);
        ScreenBehaviour.SetShown(selectButton, chosen && selectOffered);
        ScreenBehaviour.SetShown(tapPrompt, chosen && !selectOffered);
        buyBackPrompt?.Active = !showsCar && IsSelected;
        soldName?.Node.Active = !showsCar && IsSelected;
        activeFrame?.Active = active;
        activeLabel?.Active = active;
        if (GlowImage is not { } glow) return;
        // Kept before the first tint, or the active colour would become the default.
        defaultGlowColor ??= glow.Color;
        glow.Color = active ? activeGlowColor : defaultGlowColor.Value;
    }
}
