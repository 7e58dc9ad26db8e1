/*
 * Fills one card of the tyre grid from a price, whether the tyre is on the car and whether it is
 * picked.
 */
namespace Vantor.UI.Widgets;

/// <summary>A tyre compound in a grid.</summary>
public sealed class TireGridCard : SelectionCard
{
    [Authored(Optional = true)] Node pickedHighlight, onCarChip, onCarFrame, priceChip;
    [Authored(Optional = true)] Text priceLabel;

    protected override bool DriveSelectionVisuals => false;

    public void SetTire(string? price, bool onCar, bool picked)
    {
        onCarChip?.Active = onCar;
        onCarFrame?.Active = onCar;
        // Being on the car wins over a price, and a null or empty price hides the chip too.
        priceChip?.Active = !onCar && !string.IsNullOrEmpty(price);
        priceLabel?.Value = price ?? "";
        pickedHighlight?.Active = picked;
    }
}
