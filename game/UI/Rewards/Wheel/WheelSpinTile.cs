/*
 * The reel hands a tile its prize through Present, which sets colours, words and picture together,
 * and then calls ApplyFocus on each layout as the tile moves. A car's picture can arrive after
 * that, so an enabled tile listens for it and fits its icon again. OnFrame touches nothing but the
 * glow.
 */
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Rewards;

/// <summary>One face of a reel: a prize's picture, name and kind, in the colour of its rarity.</summary>
public sealed class WheelSpinTile : Component
{
    /// <summary>
    /// Compared with &gt;=, so it relies on the rarities being declared in rising order. Below it
    /// the plate is merely tinted.
    /// </summary>
    const PrizeRarity FullColourFrom = PrizeRarity.Epic;
    const float WideAspect = 1.5f, WideBoost = 2f, CarBoost = 1.45f;

    // By rarity.
    static readonly float[] WashShare = [0f, 0.3f, 0.5f, 1f, 1f], WashAlpha = [0f, 0.3f, 0.45f, 0.5f, 0.5f];
    /// <summary>
    /// The rank is clamped to the length of this table and then used for the two above as well, so
    /// the three must stay equally long.
    /// </summary>
    static readonly float[] FrameAlpha = [0f, 0f, 0.55f, 1f, 1f];

    [Authored] Graphic background, frame, rarityGlow, rarityChip;
    [Authored] UiFadeBar accent;
    [Authored] UiRect iconBox;
    [Authored] RawImage icon;
    [Authored] StickerBagGraphic stickerBag;
    [Authored(Optional = true)] Image brandLogo;
    [Authored] Text nameLabel, kindLabel, rarityLabel;
    [Authored] OpacityGroup group;
    [Authored] Color backgroundBase = new(0.05f, 0.06f, 0.09f, 0.97f);
    [Authored] float backgroundTint = 0.18f, fullPlateShade = 0.42f, glowAlpha = 1f, glowWhiten = 0.45f, pulseLow = 0.55f, pulseSeconds = 1.6f;

    public WheelSpinPrize? Prize { get; private set; }
    public UiRect Body => Node.Rect();

    public void Present(WheelSpinPrize? prize, Color? frameOverride)
    {
        (Prize, Node.Active) = (prize, prize != null);
        // A tile without a prize is hidden and keeps its old words and picture until the next one.
        if (prize == null) return;

        ShowRarity(prize.Rarity, frameOverride);
        RimBrands.Split(prize.TileLine, out Sprite? logo, out string label);
        RimBrands.Apply(brandLogo, logo);
        (nameLabel.Value, kindLabel.Value) = (label, KindLine(prize));
        FitIcon();
    }

    public void ApplyFocus(float centreness, float focusScale, float edgeFade, float tileScale)
    {
        // The tile's own scale is multiplied in because this sets the node's whole scale. For a
        // centreness of 0.17 and a fade of 0.45, the opacity below comes to 0.54.
        Node.SetFlatScale(Maths.Lerp(1f, focusScale, centreness) * tileScale);
        group.Alpha = Maths.Lerp(edgeFade, 1f, centreness);
    }

    protected override void OnEnable() => PrizePictures.CarArrived += ShowArrivedCar;

    /// <summary>
    /// The event is static, so a tile left on it would still be called, and kept alive, after it is
    /// gone.
    /// </summary>
    protected override void OnDisable() => PrizePictures.CarArrived -= ShowArrivedCar;

    protected override void OnFrame()
    {
        // Swings between 0 and 1 once in pulseSeconds, on unscaled time so that it goes on when
        // the game's time is slowed or stopped.
        float pulse = 0.5f + 0.5f * MathF.Sin(Time.UnscaledNow * Maths.Tau / pulseSeconds);
        rarityGlow.Alpha = Prize?.Rarity == PrizeRarity.Legendary ? Maths.Lerp(pulseLow, 1f, pulse) : 1f;
    }

    // Never what the name says already.
    static string KindLine(WheelSpinPrize prize) =>
        prize.Kind == WheelSpinPrizeKind.SilverBooster ? BoosterPopupContent.BonusLine
        : prize.TileLine.EndsWith(prize.KindLabel, StringComparison.Ordinal) ? ""
        : prize.KindLabel;

    void ShowRarity(PrizeRarity rarity, Color? frameTint)
    {
        Color colour = RarityPalette.Of(rarity);
        // A rarity beyond the tables takes the nearest row.
        int rank = Math.Clamp((int)rarity, 0, FrameAlpha.Length - 1);
        bool fullColour = rarity >= FullColourFrom;

        background.Color = fullColour
            ? colour.Brightened(fullPlateShade).WithAlpha(backgroundBase.A)
            : Color.Lerp(backgroundBase, colour, backgroundTint);
        (rarityGlow.Color, rarityGlow.Enabled) = (Color.Lerp(colour, Color.White, glowWhiten).WithAlpha(glowAlpha), fullColour);
        accent.Set(colour, WashShare[rank], WashAlpha[rank]);
        // An override is drawn at full strength, even for the lower ranks whose own frame is
        // invisible.
        frame.Tint = frameTint?.WithAlpha(1f) ?? colour.WithAlpha(FrameAlpha[rank]);
        rarityChip.Tint = rarityLabel.Tint = frameTint ?? colour;
        rarityLabel.Value = RarityPalette.NameOf(rarity);
    }

    // In place of a drawing.
    void ShowArrivedCar()
    {
        // The event does not say which car has come, so each listening tile fits its icon again,
        // and only one whose picture has changed fades in.
        Texture? before = icon.Picture;
        FitIcon();
        if (icon.Picture != before) StartRoutine(MenuMotion.Appear(icon));
    }

    void FitIcon()
    {
        if (Prize == null) return;
        stickerBag.Node.Active = Prize.StickerSprite != null;
        if (stickerBag.Node.Active) stickerBag.Present(Prize.StickerSprite, asStickerBag: true);
        // A sticker hides the picture, but the lookup still runs first because texture and uv are
        // needed below.
        icon.Enabled = PrizePictures.TryResolve(Prize, out Texture texture, out Rect uv) && !stickerBag.Node.Active;
        (icon.Picture, icon.UvRect) = (texture, uv);

        // Measured from the icon, so its picture and region must be set by now.
        Vector2 pixels = RewardOverlays.PixelSize(icon);
        // The width test applies to both kinds: 300 by 150 counts as wide, 200 by 150 does not and
        // keeps its normal size.
        bool widePart = Prize.Kind is WheelSpinPrizeKind.Spoiler or WheelSpinPrizeKind.Exhaust && pixels.X > pixels.Y * WideAspect;
        bool photo = Prize.Kind == WheelSpinPrizeKind.Car && pixels.X > pixels.Y;
        RewardOverlays.FitPicture(icon, iconBox, photo ? CarBoost : widePart ? WideBoost : 1f);
    }
}
