using Vantor.UI.Widgets;

namespace Vantor.UI.Stores;

/// <summary>Shows a reward in whichever of a widget's two graphics suits it.</summary>
static class RewardArtwork
{
    public static void Show(ClubRewardVisual visual, RawImage icon, StickerBagGraphic stickerBag)
    {
        stickerBag.Node.Active = visual.IsSticker;
        if (visual.IsSticker) stickerBag.Present(visual.StickerSprite, asStickerBag: true);
        (icon.Picture, icon.UvRect, icon.Node.Active) = (visual.Texture, visual.Uv, visual.Texture != null);
    }
}
