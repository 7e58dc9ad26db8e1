/*
 * Swaps the screen's authored colours for gold and back. CaptureAtmosphereColours must run once
 * before the first ApplySuperLook, because it reads the resting look from the live graphics and
 * would otherwise take gold for it. The ground is not painted here: ApplySuperLook only sets
 * normalGround, which the atmosphere code then shows.
 */
using Vantor.Rendering;

namespace Vantor.UI.Rewards;

// Super spins dress the screen in gold.
public sealed partial class WheelSpinScreenView
{
    [Authored] Graphic[] reelFrames = [], spinButtonPlates = [];
    [Authored] Color superFrameColor = new(1f, 0.82f, 0.29f), superReelFrameColor = new(1f, 0.78f, 0.2f);
    [Authored] Color superButtonColor = new(1f, 0.74f, 0.18f), superGlowColor = new(1f, 0.72f, 0.16f);
    [Authored] Color superBackdropColor = new(0.86f, 0.62f, 0.16f), superStripesColor = new(1f, 0.93f, 0.62f);

    /// <summary>
    /// Entry i belongs to graphic i, so the authored arrays must keep their order and length after
    /// the capture.
    /// </summary>
    Color[] restingFrameColors, restingPlateColors, restingGlowColors;
    ArcadeTextEffect restingTitleEffect, restingLabelEffect;

    /// <summary>
    /// Alpha is always the resting one, so a half-transparent plate stays so in gold.
    /// </summary>
    static Color Recolor(bool super, Color superColor, Color resting) => super ? superColor.WithAlpha(resting.A) : resting;

    static void RecolorAll(Graphic[] graphics, bool super, Color superColor, Color[] resting)
    {
        for (int i = 0; i < graphics.Length; i++) graphics[i].Color = Recolor(super, superColor, resting[i]);
    }

    void CaptureAtmosphereColours()
    {
        authoredGround = ShownGround;
        (restingTitleEffect, restingLabelEffect) = (titleLabel.Effect, spinButtonLabel.Effect);
        restingFrameColors = [.. reelFrames.Select(frame => frame.Color)];
        restingPlateColors = [.. spinButtonPlates.Select(plate => plate.Color)];
        restingGlowColors = [.. spinButtonGlows.Select(glow => glow.Color)];
    }

    void ApplySuperLook(bool super)
    {
        titleLabel.Effect = super ? ArcadeTextEffect.ChromeGold : restingTitleEffect;
        spinButtonLabel.Effect = super ? ArcadeTextEffect.ChromeGold : restingLabelEffect;
        RecolorAll(reelFrames, super, superReelFrameColor, restingFrameColors);
        RecolorAll(spinButtonPlates, super, superButtonColor, restingPlateColors);
        // The glows pass as a Graphic array by array covariance, which holds as RecolorAll only
        // reads the array's elements.
        RecolorAll(spinButtonGlows, super, superGlowColor, restingGlowColors);
        // Taken from the authored ground, not the current normal one, so leaving super restores it
        // exactly.
        normalGround = new(Recolor(super, superBackdropColor, authoredGround.Backdrop), Recolor(super, superStripesColor, authoredGround.Stripes));
    }
}
