/*
 * Shows one unlock as a paint ball, a car photo, an icon or a gradient swatch, with or without a
 * label. Show can be called again on the same tile: it sets each part anew, starting from places
 * remembered at the first call, and lets go of earlier photos, as does disabling the tile.
 */
using Vantor.Car.Preview;
using Vantor.UI.Widgets;

namespace Vantor.UI.Rewards;

/// <summary>One thing on a page of unlocks.</summary>
public sealed class LevelUnlockTile : Component
{
    [Authored] OpacityGroup group;
    [Authored] HologramPlate swatch;
    [Authored] UiRect ball;
    [Authored] PaintSampleGraphic ballPaint;
    [Authored] Image icon, car;
    [Authored] Plate plate;
    [Authored] Text label;
    [Authored] float unlabelledSwatchScale = 1.3f;
    [Authored] Vector2 colourBall = new(196f, 196f);

    readonly List<CarPreviewHandle> photos = [];
    /// <summary>
    /// Null until the first Show, which stores the authored place before moving the swatch.
    /// </summary>
    Vector2? swatchHome;
    (Vector2 Place, Vector2 Size)? ballHome;

    public UiRect Root => Node.Rect();
    public OpacityGroup Group => group;

    public void Show(in UnlockEntry entry)
    {
        bool labelled = !string.IsNullOrEmpty(entry.Label);
        (label.Value, label.Node.Active) = (entry.Label ?? "", labelled);
        (icon.Sprite, icon.Node.Active) = (entry.Icon, entry.Icon != null);

        // A finish shows the ball and the car, a plain colour only the ball; the plate is drawn
        // when there is no ball.
        ball.Node.Active = entry.Finish != null || entry.Paint != null;
        car.Node.Active = entry.Finish != null;
        plate.Enabled = !ball.Node.Active;
        // Has to come before BindImage below, which adds the new photo's handle to the same list.
        CarPreviewCards.ReleaseAll(photos);
        // Read before the next line can move the ball, so a finish shown after a colour gets the
        // authored place and size back.
        ballHome ??= (ball.Position, ball.Size);
        (ball.Position, ball.Size) = entry.Paint != null ? (Vector2.Zero, colourBall) : ballHome.Value;
        if (entry.Paint is { } paint) ballPaint.SetSample(paint, PaintPresetCatalog.GetById("gloss"));
        if (entry.Finish is { } finish)
        {
            // After a delivery the customer's car is still selected.
            CarDefinition own = CarInventory.ActiveCarDefinition ?? SelectionState.SelectedCar;
            ballPaint.SetSample(PaintColorCatalog.Resolve(finish.Id, GarageCustomizationStore.GetPaintColor(own).Id).Color, finish);
            CarPreviewCards.BindImage(car, LevelUnlocks.PhotoIn(finish), photos);
        }

        swatchHome ??= swatch.Rect.Position;
        swatch.Node.Active = entry.HasSwatch;
        swatch.SetGradient(entry.Top, entry.Bottom, entry.Sheen);
        // Without a label the swatch moves to height zero and grows, filling the room the text
        // would take.
        swatch.Rect.Position = labelled ? swatchHome.Value : swatchHome.Value.WithY(0f);
        swatch.Node.SetFlatScale(labelled ? 1f : unlabelledSwatchScale);
    }

    protected override void OnDisable() => CarPreviewCards.ReleaseAll(photos);
}
