namespace Vantor.UI.Widgets;

/// <summary>How a selection card grows and glows, and how a row of them is spaced.</summary>
public sealed class CardStyle
{
    public bool pinnedArtworkFraming;    // the artwork keeps its size on the screen while the card scales
    public bool frameTintsWithSelection = true;
    public float selectedWidthScale = 1.55f, selectedHeightScale = 1.35f;
    public float unselectedWidthScale = 0.95f, unselectedHeightScale = 0.95f;
    public float imageOverscan = 1f;
    public float glowMinOpacity = 0.42f, glowMaxOpacity = 0.82f, glowPulseSpeed = 0.8f, glowPulseScale = 0.025f;
    public float arrowLeftMargin = -340f, arrowRightMargin = 240f, arrowScale = 2f, arrowVerticalOffset;
    public float cardSpacing = -19f, edgeInset = 170f, minimumVisualGap, selectedGapBoost, unselectedGapShrink;
    public bool overlaysEnabled = true;
    public Color overlayColor = Color.Black;
    public float vignetteStrength = 1f, vignetteInner = 0.367f, vignetteSpan = 0.517f, vignetteCurve = 0.81f;
    public float topFadeStrength = 1f, topFadeSolidHeight, topFadeSpan = 0.304f, topFadeCurve = 2f;
}
