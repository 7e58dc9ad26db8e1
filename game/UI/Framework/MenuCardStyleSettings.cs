namespace Vantor.UI.Framework;

/// <summary>The measures of the menu cards' look.</summary>
public sealed class MenuCardStyleSettings : Asset
{
    public bool pinnedArtworkFraming = true, frameTintsWithSelection, pulsingGlow = true;
    public float velocitySelectedWidthScale = 1.24f, velocitySelectedHeightScale = 1.24f;
    public float velocityRestingWidthScale = 0.92f, velocityRestingHeightScale = 0.92f;
    public float imageOverscan = 1f, imageInsetHorizontal = 38f, imageInsetVertical = 30f;
    public float glowMinOpacity = 0.42f, glowMaxOpacity = 0.82f, glowPulseSpeed = 0.8f, glowPulseScale = 0.025f;
    public float arrowLeftMargin = -380f, arrowRightMargin = 280f, arrowScale = 1f, arrowVerticalOffset;

    public bool playerPortraitGradientEnabled = true;
    public float playerPortraitGradientOpacity = 0.96f, playerPortraitPaintInfluence = 0.14f;
    public Color playerPortraitGradientTint = new(0.18f, 0.31f, 0.42f);

    public float cardSpacing = 22f, edgeInset = 170f;
    public float minimumVisualGap = 22f, selectedGapBoost = 80f, unselectedGapShrink = 20f;

    public bool overlaysEnabled = true;
    public Color overlayColor = Color.Black;
    public float vignetteStrength = 0.8f, vignetteInner = 0.35f, vignetteSpan = 0.55f, vignetteCurve = 1.6f;
    public float topFadeStrength = 0.92f, topFadeSolidHeight = 0.06f, topFadeSpan = 0.4f, topFadeCurve = 1.6f;

    /// <summary>Readers that keep what they drew from these values draw it anew when this changes.</summary>
    public static int Version { get; set; }

    /// <summary>The game ships none: every reader keeps its built-in values.</summary>
    public static MenuCardStyleSettings? LoadDefault() => null;
}
