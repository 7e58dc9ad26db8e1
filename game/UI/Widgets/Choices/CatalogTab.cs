/*
 * Shows a category as chosen or not by swapping plate, tints and marker, and tells how wide it
 * wants to be. It does not handle its own taps: the owner hooks them up through Button.
 */
namespace Vantor.UI.Widgets;

/// <summary>The tab of one category of a catalogue.</summary>
public sealed class CatalogTab : Component
{
    [Authored] Graphic plate;
    [Authored] Text label;
    [Authored] Node selectedMarker;
    [Authored] GraphicSkin selectedPlate, unselectedPlate;
    [Authored] Color selectedLabel = Color.White, unselectedLabel = new(0.55f, 0.64f, 0.71f);
    [Authored] Color selectedPlateTint = Color.White, unselectedPlateTint = new(0.65f, 0.7f, 0.76f);

    public Button Button => field ??= Node.Get<Button>()!;
    public UiRect RectTransform => Node.Rect();

    public void SetLabel(string text) => label?.Value = text;

    public void SetSelected(bool selected)
    {
        Button.Chosen = selected;
        label?.Color = selected ? selectedLabel : unselectedLabel;
        plate.Wear(selected ? selectedPlate : unselectedPlate);
        plate.Color = selected ? selectedPlateTint : unselectedPlateTint;
        selectedMarker.Active = selected;
    }

    /// <summary>
    /// With a padding of 56 and a minimum of 150, a text 120 wide gives 176 and one 60 wide gives
    /// 150.
    /// </summary>
    public float PreferredWidth(float horizontalPadding, float minimum) =>
        label == null ? minimum : Math.Max(label.PreferredWidth + horizontalPadding, minimum);
}
