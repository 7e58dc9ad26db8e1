/*
 * Turns the captured cards and groups into the timed tracks of the confirm animation.
 * BuildSequence fades the chrome, swells the card at distance 0, sends the others out sideways and
 * adds the glow tracks if the chosen card has a glow. The callbacks work from stored starting
 * values, not from the current ones, so skipped or long frames cause no drift.
 */
using Vantor.UI.Animation;
using Ease = Vantor.UI.Animation.UiAnimationSequence.Ease;

namespace Vantor.UI.Widgets;

public sealed partial class HorizontalSelectionTransition
{
    const float SelectedFadeLag = 0.08f;

    [Authored] float sideCardDelay = 0.05f, sideCardDuration = 0.64f, sideCardStagger = 0.025f, edgeOvershoot = 180f;
    [Authored] float selectedCardDelay = 0.08f, selectedCardDuration = 0.7f, selectedGrow = 1.52f;
    [Authored] float chromeFadeDuration = 0.44f, glowCollapseDuration = 0.17f;
    [Authored] Color confirmationGlow = new(1f, 0.28f, 0.1f);
    [Authored] float confirmationGlowDelay = 0.1f, confirmationGlowDuration = 0.56f, confirmationGlowGrow = 1.36f;

    UiAnimationSequence BuildSequence(SelectionCard chosen)
    {
        var sequence = new UiAnimationSequence();
        foreach (var chrome in chromeStates)
            sequence.Tween(0f, Seconds(chromeFadeDuration), chrome.Fade, Ease.InCubic);
        foreach (var card in cardStates)
        {
            if (card.Distance == 0) AddSwell(sequence, card);
            else AddFlight(sequence, card);
        }

        // The flare exists here because Capture creates it under the same condition, and has to
        // run first.
        if (chosen.GlowImage is { } glow) AddGlows(sequence, glow, confirmationGlowImage!);
        return sequence;
    }

    void AddSwell(UiAnimationSequence sequence, CardState card)
    {
        sequence.Tween(Seconds(selectedCardDelay), Seconds(selectedCardDuration), Grow, Ease.OutCubic);
        // Starts 0.08 later and lasts 0.08 less, so that fade and growth end together, at 0.78
        // before the speed is applied.
        sequence.Tween(Seconds(selectedCardDelay + SelectedFadeLag), Seconds(selectedCardDuration - SelectedFadeLag), card.Group.Fade);

        void Grow(float share) => card.Card.VisualRect.Node.LocalScale = card.Scale * Maths.Lerp(1f, selectedGrow, share);
    }

    void AddFlight(UiAnimationSequence sequence, CardState card)
    {
        var rect = card.Card.VisualRect;
        // In a viewport 1000 wide, a card 300 wide travels 500 + 300 + 180 = 980, to the left for
        // a negative distance.
        var way = Vector2.Right * Math.Sign(card.Distance) * (Carousel.ViewportWidth / 2f + rect.Width + edgeOvershoot);
        // Nearer cards leave first: 0.075 for the first neighbour and 0.1 for the second, before
        // the speed is applied.
        sequence.Tween(Seconds(sideCardDelay + sideCardStagger * Math.Abs(card.Distance)), Seconds(sideCardDuration), Fly, Ease.InOutCubic);

        void Fly(float share)
        {
            rect.Position = card.Position + way * share;
            // Squared, so the card stays visible for longer: halfway out it has lost only a
            // quarter of its opacity.
            card.Group.Fade(share * share);
        }
    }

    void AddGlows(UiAnimationSequence sequence, Graphic glow, Graphic flare)
    {
        var (alpha, scale) = (glow.Alpha, glow.Node.LocalScale);
        sequence.Tween(0f, Seconds(glowCollapseDuration), Collapse, Ease.InCubic);
        sequence.Tween(Seconds(confirmationGlowDelay), Seconds(confirmationGlowDuration), Flare, Ease.OutCubic);

        void Collapse(float share) => (glow.Node.LocalScale, glow.Alpha) = (scale * (1f - share), alpha * (1f - share));

        // The sine brings the flare back to nothing at the end, while it is at its largest.
        void Flare(float share) =>
            (flare.Node.LocalScale, flare.Alpha) = (new Vector3(confirmationGlowGrow * share), MathF.Sin(Maths.Pi * share));
    }
}
