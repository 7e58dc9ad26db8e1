/*
 * Fills the edit tools from the sticker in hand. Sync calls SyncEdit whenever the edit view is
 * showing; it sets title, size, layer and favourite controls and has SyncFinish and FinishDetail
 * fill one button for each finish.
 */
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

// What the tools show of the sticker in hand.
public sealed partial class GarageStickerPanel
{
    static readonly Color DetailOwned = new(0.557f, 0.918f, 1f), DetailOff = new(0.6f, 0.75f, 0.84f);

    [Authored] Text editTitle, sizeValue, layerLabel;
    [Authored] Text[] finishNames = [], finishDetails = [];
    [Authored] Image favoriteIcon;
    [Authored] GraphicSkin heartOn, heartOff;
    [Authored] Color heartOnInk = Color.White, heartOffInk = Color.White;

    static string LevelText(int level) => $"LV {level}";

    static string GoldText(int gold) => $"{gold:N0} G";

    void SyncEdit()
    {
        if (EditedSticker is not { } sticker) return;
        editTitle.Value = TitleOf(sticker);
        textField.Node.Active = sticker.IsText;
        foreach (var (index, button) in finishButtons.Index()) SyncFinish(index, button, sticker);
        // Set without notice, since showing the size must not count as the player changing it.
        sizeSlider.SetWithoutNotice(sizeFraction);
        ShowSize();
        SetTool(bothSidesButton, hand.BothSides);
        bothSidesButton.Node.Active = hand.EditingNew;
        // Names what the next press does: ToggleLayer sends the topmost to the bottom and any
        // other to the top.
        layerLabel.Value = hand.IsTopmost ? "TO BACK" : "TO FRONT";
        // A lone sticker has nothing to lie above or below.
        layerButton.Node.Active = Renderer.Count > 1;

        bool favorite = IsFavorite(sticker);
        favoriteButton.Node.Active = OwnedCar;
        SetTool(favoriteButton, favorite);
        favoriteIcon.Wear(favorite ? heartOn : heartOff);
        favoriteIcon.Color = favorite ? heartOnInk : heartOffInk;
        SetUsable(colourButton, StickerFinishCatalog.GetById(brushFinishId).AllowsTint(sticker));
    }

    void SyncFinish(int index, Button button, StickerDefinition sticker)
    {
        // There may be more buttons than finishes; a surplus one is hidden and left otherwise
        // untouched.
        bool exists = index < StickerFinishCatalog.All.Count;
        StickerFinish finish = exists ? StickerFinishCatalog.All[index] : default;
        bool current = exists && finish.Id == brushFinishId, open = exists && !sticker.IsText && (current || CanChangeFinish);
        // Text stickers show no finishes and free ones only the first. Otherwise the current
        // finish always shows, and the others only while the finish may change.
        button.Node.Active = open && (index == 0 || !sticker.IsFree);
        // A free sticker's single button is just a label, and a club item can be pressed only on
        // the first finish.
        button.Interactable = open && !sticker.IsFree && (index == 0 || !ClubContentAccess.IsClubItem(sticker.Id));
        if (!exists) return;
        button.Node.Get<Graphic>().Wear(current ? chipOn : chipOff);
        (finishNames[index].Value, finishNames[index].Color) = (finish.DisplayName.ToUpperInvariant(), current ? NameOn : NameOff);
        finishDetails[index].Value = FinishDetail(sticker, finish.Id, out bool owned);
        finishDetails[index].Color = owned ? DetailOwned : DetailOff;
    }

    string FinishDetail(StickerDefinition sticker, string finishId, out bool owned)
    {
        // Stays false for free stickers too, so "FREE" takes the duller colour.
        owned = false;
        if (sticker.IsFree || !OwnedCar) return "FREE";
        int copies = StickerInventory.AvailableCount(sticker.Id, finishId), level = ContentLocks.RequiredLevelForStickerFinish(finishId);
        owned = copies >= 1;
        // The first that applies wins: copies in the drawer, a gold price, a level not yet
        // reached, a silver price, none left. Two copies read "OWNED ×2" even where the level is
        // still locked.
        return owned ? $"OWNED ×{copies:N0}"
            : ClubContentAccess.GoldPrice(sticker.Id) is >= 1 and var gold ? GoldText(gold)
            : !ContentLocks.IsUnlocked(level) ? LevelText(level)
            : sticker.IsPurchasable ? CurrencyIcons.Silver(StoryPricing.StickerPrice(sticker, finishId)) : NoneLeft;
    }

    /// <summary>
    /// A fraction of 0.15 reads "15 %".
    /// </summary>
    void ShowSize() => sizeValue.Value = $"{sizeFraction * 100:0} %";
}
