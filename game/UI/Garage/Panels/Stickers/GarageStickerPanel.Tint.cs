/*
 * Lets the player recolour the sticker in hand through the shared colour picker. OpenTint stores
 * the present tint in hand.TintBeforePicker, which also marks the picker as open; each pick then
 * recolours the car at once, and CloseTint keeps or undoes it.
 */
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

// The sticker's colour.
public sealed partial class GarageStickerPanel
{
    [Authored] ColorPicker tintPicker;

    void BindTintPicker()
    {
        tintPicker.SetTitle("STICKER COLOR");
        tintPicker.SetFinishSource([new("sticker", "STICKER")], _ => PaintColorCatalog.PaletteFor(null), selectedFinishId: null);
        tintPicker.ColorChanged += OnTintPicked;
    }

    void OpenTint()
    {
        if (EditedSticker is not { } sticker || StickerFinishCatalog.GetById(Edited!.Finish) is var finish && !finish.AllowsTint(sticker)) return;
        // Has to be set before Sync, which chooses the tint panel by it.
        hand.TintBeforePicker = Edited.Tint;
        tintPicker.SetFinishCaption($"{sticker.DisplayName} · {finish.DisplayName}");
        tintPicker.SetSelectedColor(Edited.Tint);
        Sync();
    }

    void OnTintPicked(Color _)
    {
        if (!TintOpen || Edited is not { } placement) return;
        PaintColor paint = PaintColorCatalog.Resolve(null, tintPicker.SelectedColorId);
        // Remembered per sticker id, for TintFor to give to the next copy placed.
        tintChoices[placement.StickerId] = paint;
        placement.Tint = paint.Color;
        hand.Rebuild();
    }

    /// <summary>What was picked stays the colour of the next copy even if it is taken back here.</summary>
    void CloseTint(bool revert)
    {
        if (revert && Edited is { } placement)
        {
            // Needs the stored tint, so this comes before it is cleared below.
            placement.Tint = hand.TintBeforePicker!.Value;
            hand.Rebuild();
        }
        hand?.TintBeforePicker = null;
        Sync();
    }
}
