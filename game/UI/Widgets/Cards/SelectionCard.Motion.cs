/*
 * Moves the card between its resting and its chosen look: scale, slide, tints, glow and marker.
 * The targets are properties worked out from the selected and locked flags and the style, so there
 * is no stored target to keep in step, apart from the horizontal offset. ApplyTargets switches
 * what has no in-between and, when immediate, jumps the rest by blending with 1. Otherwise the
 * per-frame methods close part of the remaining distance with the blend they are given.
 */
namespace Vantor.UI.Widgets;

public partial class SelectionCard
{
    const float RestingGlow = 0.78f, FaintMarker = 0.25f, SmallestScale = 0.0001f;

    Vector3? selectionIconBaseScale;

    Vector2 SelectedScale => new(Style.selectedWidthScale, Style.selectedHeightScale);
    Vector3 TargetScale => new(selected ? SelectedScale : new Vector2(Style.unselectedWidthScale, Style.unselectedHeightScale), 1f);
    Color TargetTint => locked ? LockedTint : selected ? selectedTint : unselectedTint;
    Color FrameColor => locked || FrameTints(Style) ? TargetTint : Color.White;
    bool Glows => selected && !locked && !KeyCursor.StandsElsewhere(Node);
    /// <summary>
    /// Artwork and marker scales are divided by this, so neither axis may reach zero. Signs are
    /// dropped, so a mirrored card counts by its size.
    /// </summary>
    Vector2 ShownScale => Vector2.Max(Vector2.Abs(AnimatedRect.Node.LocalScale.XY), new Vector2(SmallestScale));

    void ApplyStyle()
    {
        SetOverlayVisible(vignette);
        SetOverlayVisible(topFade);
        ApplyArtworkCover();
        ApplyTargets(immediate: true);
    }

    void SetOverlayVisible(Graphic? overlay)
    {
        // A raw image without a texture stays off whatever the style says.
        overlay?.Node.Active = AllowDarkeningOverlays && Style.overlaysEnabled && overlay is not RawImage { Texture: null };
        overlay?.MarkMeshDirty();
    }

    void ApplyTargets(bool immediate)
    {
        selectionIcon?.Alpha = selected ? 1f : FaintMarker;
        look?.Set(selected, locked, immediate);
        ApplySortingOrder();
        if (immediate && DriveSelectionGlow) glow?.Alpha = Glows ? RestingGlow : 0f;
        if (!DriveSelectionVisuals) return;

        frame.Wear(selected ? selectedFrame : unselectedFrame);
        if (!FrameTints(Style)) frame?.Tint = FrameColor;
        if (!immediate) return;
        ApproachLook(1f);
        ApplySelectionIconScale();
    }

    void AnimateSelectionVisuals(float blend)
    {
        Slide(blend);
        ApproachLook(blend);
    }

    void Slide(float blend)
    {
        // Without an animation root this is the card itself, and sliding it would pull it off its
        // place in the layout.
        if (AnimatedRect == RectTransform) return;
        float x = Maths.Lerp(AnimatedRect.Position.X, targetHorizontalOffset, blend);
        AnimatedRect.Position = AnimatedRect.Position.WithX(x);
    }

    void ApproachLook(float blend)
    {
        var scale = Vector3.Lerp(AnimatedRect.Node.LocalScale, TargetScale, blend);
        if (scale != AnimatedRect.Node.LocalScale) AnimatedRect.Node.LocalScale = scale;
        // Must follow the scale change above, because it divides by the scale just written.
        ApplyPinnedArtworkScale();
        if (look == null) frame?.Tint = Color.Lerp(frame.Tint, FrameColor, blend);
        if (look == null) label?.Tint = Color.Lerp(label.Tint, TargetTint, blend);
        if (look != null && artwork is RawImage) return;

        artwork?.Tint = Color.Lerp(artwork.Tint, TargetTint.WithAlpha(artwork.Alpha), blend);
        if (runtimeArtwork is { IsShowing: true }) runtimeArtwork.SetColor(artwork!.Color * artwork.Tint);
    }

    void AnimateGlow(float blend)
    {
        if (glow == null || !DriveSelectionGlow) return;
        // Brings the sine from -1..1 to 0..1. The speed counts pulses per second: 0.5 gives one
        // pulse in two seconds.
        float pulse = Maths.SmoothStep(0.5f + 0.5f * MathF.Sin(Style.glowPulseSpeed * Time.UnscaledNow * Maths.Tau));
        glow.Alpha = Maths.Lerp(glow.Alpha, Glows ? Maths.Lerp(Style.glowMinOpacity, Style.glowMaxOpacity, pulse) : 0f, blend);
        // Blending comes ever closer to zero without reaching it, so the last trace is cut off.
        if (!Glows && glow.Alpha < 0.002f) glow.Alpha = 0f;

        float size = Glows ? 1f + Style.glowPulseScale * pulse : 1f;
        var scale = Vector3.Lerp(glow.Node.LocalScale, new Vector3(size, size, 1f), blend);
        if (scale != glow.Node.LocalScale) glow.Node.LocalScale = scale;
    }

    // The marker keeps its proportions however unevenly the card is stretched.
    void ApplySelectionIconScale()
    {
        if (selectionIcon == null) return;
        // Remembered from the first call, since reading the scale again later would correct an
        // already corrected value.
        var own = selectionIconBaseScale ??= selectionIcon.Node.LocalScale;
        var even = Vector2.CopySign(new Vector2(Math.Min(Math.Abs(own.X), Math.Abs(own.Y))), own.XY);
        // A marker of 2 by 3 first becomes 2 by 2. On a card shown at 1 by 1.2 it gets 2 by 1.67,
        // which the card stretches back to 2 by 2.
        selectionIcon.Node.LocalScale = new Vector3(even * Math.Min(ShownScale.X, ShownScale.Y) / ShownScale, own.Z);
    }
}
