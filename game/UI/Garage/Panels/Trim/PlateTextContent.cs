using Vantor.Car.Look;
using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

public sealed record PlateTextPreview(LicensePlateView? View, LicensePlateCustomization Plate);

/// <summary>The popup in which the plate is drawn as the player types its text.</summary>
public sealed class PlateTextContent : PopupContentView
{
    [Authored] LicensePlatePicture picture;

    public override bool SupportsInput => true;

    protected override void OnBound()
    {
        InputField.Changed += Refresh;
        Refresh(InputValue);
    }

    void Refresh(string text)
    {
        if (Request.Payload is PlateTextPreview(var view, var plate))
            picture.Show(view, plate.WithText(LicensePlateText.Clean(text, plate.HideKana)));
    }
}
