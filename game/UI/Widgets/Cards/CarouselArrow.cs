/*
 * Places an arrow next to the carousel's chosen card on every late frame and turns a tap into a
 * step of one card. The position is a resting place taken from the style and the card's offset,
 * plus a glide left over from the previous card, a steady bob and a short kick. The carousel's
 * SelectionChanged event starts the kick, so the subscription has to follow the carousel field and
 * the enabled state.
 */
using Vantor.Audio;

namespace Vantor.UI.Widgets;

/// <summary>
/// An arrow beside a carousel's chosen card: a tap moves the choice its way. It bobs, kicks when the choice moves, and hides at its end of
/// the row.
/// </summary>
public sealed class CarouselArrow : Component, IClickHandler
{
    const float GlideRate = 14f, FadeSeconds = 0.12f;
    const float BobSpeed = 4.2f, BobDistance = 12f, KickSeconds = 0.22f, KickDistance = 22f, Shift = 50f, Narrowing = 0.85f;
    static readonly CardStyle Unstyled = new() { arrowScale = 1f, arrowLeftMargin = -380f, arrowRightMargin = 280f };

    [Authored(Optional = true)] HorizontalCarousel? carousel;
    [Authored] bool left;
    [Authored] float rowCenterY = 44f;

    float kickTime = 1f;
    int lastSelectedIndex;

    /// <summary>What is left of the way from the card that was chosen before.</summary>
    float glide;

    (int Index, float Home)? placed;

    protected override int Order => HookOrder.Presentation;

    int Side => left ? -1 : 1;

    public void Configure(HorizontalCarousel owner, bool pointsLeft, float centerY)
    {
        // Unsubscribes from the old carousel while the field still names it; OnEnable then
        // subscribes to the new one.
        OnDisable();
        (carousel, left, rowCenterY) = (owner, pointsLeft, centerY);
        if (IsRunning) OnEnable();
    }

    protected override void OnEnable()
    {
        carousel ??= Node.FindInParents<HorizontalCarousel>();
        lastSelectedIndex = carousel?.SelectedIndex ?? 0;
        (glide, placed) = (0f, null);
        carousel?.SelectionChanged += Kick;
    }

    protected override void OnDisable() => carousel?.SelectionChanged -= Kick;

    protected override void OnLateFrame()
    {
        if (!carousel.IsAlive()) return;
        var style = carousel.Style ?? Unstyled;
        // A selection made without notify raises no event, so the index is read again here for
        // Kick to compare with.
        lastSelectedIndex = carousel.SelectedIndex;
        kickTime = Math.Min(1f, kickTime + Time.UnscaledFrame / KickSeconds);
        // The kick's sine is 0 at times 0 and 1 and peaks halfway, so a kickTime resting at 1 adds
        // nothing.
        float bob = 0.5f + 0.5f * MathF.Sin(Time.UnscaledNow * BobSpeed), kick = MathF.Sin(Maths.Pi * kickTime);

        float rest = (left ? style.arrowLeftMargin : style.arrowRightMargin) + carousel.SelectedCenterOffset + Shift;
        glide = Smooth.Towards(glide, 0f, GlideRate, Time.UnscaledFrame);
        // A new choice moves the resting place at once, and the glide takes up the difference:
        // from 0 to 300 it gains -300, so the arrow starts where it was.
        if (placed is { } before && before.Index != carousel.SelectedIndex) glide += before.Home - rest;
        Node.Rect().Position = new Vector2(rest + glide + Side * (BobDistance * bob + KickDistance * kick), rowCenterY - style.arrowVerticalOffset);
        // Side makes the left arrow's X scale negative, which mirrors it.
        Node.LocalScale = new Vector3(new Vector2(Side * Narrowing * (1f + 0.12f * kick), 1f + 0.08f * kick) * style.arrowScale, 1f);
        Show(Node.Get<Graphic>()!, (left ? carousel.AtStart : carousel.AtEnd) ? 0f : 1f);
        placed = (carousel.SelectedIndex, rest);
    }

    void IClickHandler.OnClick(PointerEvent pointer)
    {
        if (!carousel.IsAlive() || !OpacityGroup.AllowsUse(Node)) return;
        carousel.Select(carousel.SelectedIndex + Side, immediate: false, notify: true);
        UIAudio.PlayDetail(UICue.Click);
    }

    void Show(Graphic picture, float alpha)
    {
        // placed is still null on the first frame after enabling, so the arrow appears without a
        // fade; it must be set after Show.
        picture.Alpha = placed == null ? alpha : Maths.MoveTowards(picture.Alpha, alpha, Time.UnscaledFrame / FadeSeconds);
        picture.Enabled = picture.Alpha > 0f;
    }

    void Kick(int index)
    {
        if (Math.Sign(index - lastSelectedIndex) == Side) kickTime = 0f;
        lastSelectedIndex = index;
    }
}
