/*
 * Fills one card of the sticker grid. A single call switches the chips, shade, badge and highlight
 * to match a state, then writes the detail into the label for that state. The parts are optional,
 * so a layout may leave some out.
 */
namespace Vantor.UI.Widgets;

/// <summary>A sticker in the library's grid.</summary>
public sealed class StickerGridCard : SelectionCard
{
    [Authored(Optional = true)] Node pickedHighlight, ownedChip, priceChip, lockChip, lockShade, freeChip, newBadge, favoriteMark;
    [Authored(Optional = true)] Text ownedLabel, priceLabel, lockLabel;

    public enum State { None, Owned, Price, Locked, Free }

    protected override bool DriveSelectionVisuals => false;

    public void SetSticker(State state, string? detail, bool isNew, bool picked)
    {
        ownedChip?.Active = state == State.Owned;
        priceChip?.Active = state == State.Price;
        lockChip?.Active = state == State.Locked;
        lockShade?.Active = state == State.Locked;
        freeChip?.Active = state == State.Free;
        newBadge?.Active = isNew;
        pickedHighlight?.Active = picked;
        // None and Free have no label: detail is then dropped and the labels keep their earlier
        // text.
        Text? shown = state switch { State.Owned => ownedLabel, State.Price => priceLabel, State.Locked => lockLabel, _ => null };
        shown?.Value = detail;
    }

    public void SetFavorite(bool on) => favoriteMark?.Active = on;
}
