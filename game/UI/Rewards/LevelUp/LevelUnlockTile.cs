using Vantor.Car.Preview;
using Vantor.Data;
using Vantor.Engine.UI;
using Vantor.UI.Widgets;

namespace Vantor.UI.Rewards;

/// <summary>One thing on a page of unlocks.</summary>
public sealed class LevelUnlockTile : Component
{
    [Authored] OpacityGroup group;
    [Authored] HologramPlate swatch;
    [Authored] Node ball;
    [Authored] PaintSampleGraphic ballPaint;
    [Authored] Image icon, car;
    [Authored] Plate plate;
    [Authored] Text label;
    [Authored] float unlabelledSwatchScale = 1.3f;

    readonly List<CarPreviewHandle> photos = [];
    Vector2? swatchHome;

    public UiRect Root => Node.Rect();
    public OpacityGroup Group => group;

    public void Show(in UnlockEntry entry)
    {
        bool labelled = !string.IsNullOrEmpty(entry.Label);
        (label.Value, label.Node.Active) = (entry.Label ?? "", labelled);
        (icon.Sprite, icon.Node.Active) = (entry.Icon, entry.Icon != null);

        ball.Active = entry.Finish != null;
        car.Node.Active = entry.Finish != null;
        plate.Enabled = entry.Finish == null;
        CarPreviewCards.ReleaseAll(photos);
        if (entry.Finish is { } finish)
        {
            ballPaint.SetSample(GarageCustomizationStore.GetPaintColor(SelectionState.SelectedCar).Color, finish);
            CarPreviewCards.BindImage(car, LevelUnlocks.PhotoIn(finish), photos);
        }

        swatchHome ??= swatch.Rect.Position;
        swatch.Node.Active = entry.HasSwatch;
        swatch.SetGradient(entry.Top, entry.Bottom, entry.Sheen);
        swatch.Rect.Position = labelled ? swatchHome.Value : swatchHome.Value.WithY(0f);
        swatch.Node.SetFlatScale(labelled ? 1f : unlabelledSwatchScale);
    }

    protected override void OnDisable() => CarPreviewCards.ReleaseAll(photos);
}
