/*
 * Shows a rim set's standing and its own finish and tyres on a grid card. One SetRim call sets
 * everything, with null standing for a missing status, finish or tyre, so a reused card shows
 * nothing of its last rim.
 */
namespace Vantor.UI.Widgets;

/// <summary>A set of rims in a grid: which car wears it, and chips for a finish and tyres of its own.</summary>
public sealed class RimGridCard : SelectionCard
{
    [Authored(Optional = true)] Node brandPlate, fittedHighlight, statusCheck, finishChip, tyreChip;
    [Authored(Optional = true)] Graphic statusTag, finishSwatch;
    [Authored(Optional = true)] Image tyreArt;
    [Authored(Optional = true)] Text statusLabel;
    [Authored] Color fittedTagColor = new(0.557f, 0.918f, 1f), fittedTextColor = new(0.024f, 0.071f, 0.122f);
    [Authored] Color holderTagColor = new(0.012f, 0.035f, 0.063f, 0.92f), holderTextColor = new(0.56f, 0.7f, 0.79f);

    protected override bool DriveSelectionVisuals => false;
    protected override bool DriveSelectionGlow => true;

    public void SetRim(string? status, bool fitted, Color? finish, Sprite? tyre, bool hasLogo)
    {
        brandPlate?.Active = hasLogo;
        fittedHighlight?.Active = fitted;
        statusCheck?.Active = fitted;
        // An empty status hides the tag, while the fitted highlight and check depend on the flag
        // alone.
        statusTag?.Node.Active = !string.IsNullOrEmpty(status);
        statusTag?.Color = fitted ? fittedTagColor : holderTagColor;
        statusLabel?.Value = status ?? "";
        statusLabel?.Color = fitted ? fittedTextColor : holderTextColor;
        finishChip?.Active = finish != null;
        // White only resets the swatch, as its chip is hidden without a finish.
        finishSwatch?.Color = finish ?? Color.White;
        tyreChip?.Active = tyre != null;
        tyreArt?.Sprite = tyre;
    }
}
