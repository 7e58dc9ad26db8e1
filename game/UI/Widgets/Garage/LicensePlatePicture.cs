/*
 * Copies a plate's textures, text and colour from a car's plate view into flat UI parts, and
 * widens the text box when the kana is hidden.
 */
using Vantor.Car.Look;

namespace Vantor.UI.Widgets;

/// <summary>A car's number plate, flat. Without the kana its text has that room as well.</summary>
public sealed class LicensePlatePicture : Component
{
    [Authored] RawImage plateBase, plateRegion;
    [Authored] Text plateText;
    [Authored] float boxWithoutKana = 6f;

    float? boxWithKana;

    public void Show(LicensePlateView? view, LicensePlateCustomization plate)
    {
        // Without a live view the last plate stays.
        if (!view.IsAlive()) return;
        (plateBase.Picture, plateRegion.Picture) = (view.BaseTexture, view.RegionTexture(plate.HideKana));
        plateText.Value = plate.HasText ? plate.Text.Replace(LicensePlateText.PlateDot, '·') : view.FactoryText;
        plateText.Color = view.TextColor;
        UiRect box = plateText.Rect;
        // The authored left edge is remembered before the first change, so it can be restored when
        // the kana returns.
        boxWithKana ??= box.OffsetMin.X;
        box.OffsetMin = box.OffsetMin with { X = plate.HideKana ? boxWithoutKana : boxWithKana.Value };
    }
}
