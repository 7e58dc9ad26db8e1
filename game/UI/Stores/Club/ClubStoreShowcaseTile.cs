/*
 * Shows a single reward's picture and can shrink its frame to the picture's shape. Present has to
 * come first, because it records the picture's size in art, which SetBox and FitIcon use for the
 * aspect ratio. SetDepth is independent of both and only places, scales and tilts the tile.
 */
using Vantor.UI.Widgets;

namespace Vantor.UI.Stores;

/// <summary>One reward's picture in a showcase, in a light of its rarity's colour.</summary>
public sealed class ClubStoreShowcaseTile : Component
{
    [Authored] Graphic glow;
    [Authored] UiRect iconBox;
    [Authored] RawImage icon;
    [Authored] StickerBagGraphic stickerBag;
    [Authored] Text amountLabel;
    [Authored] float glowOpacity = 0.72f;

    // The picture's size in texels; zero without one.
    Vector2 art;

    public UiRect Body => Node.Rect();

    bool HasArt => art is { X: > 0f, Y: > 0f };

    public void Present(ClubRewardVisual visual, bool showAmount)
    {
        glow.Color = RarityPalette.Of(visual.Rarity).WithAlpha(glowOpacity);
        amountLabel.Node.Active = showAmount && visual.Amount > 1;
        amountLabel.Value = $"{visual.Amount:N0}x";
        RewardArtwork.Show(visual, icon, stickerBag);
        // Only the part inside the UV rect counts, and Abs allows for a mirrored one: half the
        // width of a 512 by 256 texture gives 256 by 256.
        art = visual.Texture is { } texture ? Vector2.Abs(visual.Uv.Size) * new Vector2(texture.Width, texture.Height) : Vector2.Zero;
        FitIcon();
    }

    /// <summary>Shrinks round its picture, to at most this size.</summary>
    public void SetBox(Vector2 maximum)
    {
        // Chrome is what the body has around the icon box. With 20 by 50 of it and a maximum of
        // 220 by 250, a 2:1 picture gets 200 by 100 and the body becomes 220 by 150.
        Vector2 chrome = Body.Size - iconBox.Size, room = maximum - chrome;
        Body.Size = HasArt && room is { X: > 0f, Y: > 0f } ? chrome + room.FitAspect(art.X / art.Y) : maximum;
        FitIcon();
    }

    public void SetDepth(Vector2 position, float scale, float tilt)
    {
        Body.Position = position;
        Node.LocalScale = new Vector3(scale, scale, 1f);
        Node.LocalRotation = Turn.AboutForward(tilt);
    }

    void FitIcon()
    {
        if (HasArt && iconBox.Size is { X: > 0f, Y: > 0f } box) icon.Rect.Size = box.FitAspect(art.X / art.Y);
    }
}
