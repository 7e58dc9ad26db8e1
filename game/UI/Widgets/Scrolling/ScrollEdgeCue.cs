/*
 * Shows, fades and animates a cue for one edge of a scroll view, and scrolls that way when tapped.
 * Everything derives from Remaining, the distance still hidden beyond the edge: Wanted turns it
 * into a target visibility, and OnPressed and Glide use it as a limit. OnPressed only records a
 * distance and a speed; OnFrame spends them through Glide, then fades and bobs the cue in unscaled
 * time, so a paused game does not stop it.
 */
namespace Vantor.UI.Widgets;

/// <summary>
/// Bobbing chevrons at an edge of a scroll view while more lies beyond it. A tap glides one step, or one row of a grid, that way.
/// </summary>
public sealed class ScrollEdgeCue : Component
{
    public enum Edge : byte { Bottom, Top, Left, Right }

    [Authored] ScrollView scroll;
    [Authored] Edge edge = Edge.Right;
    [Authored(Optional = true)] Button button;
    [Authored(Optional = true)] UiRect chevrons;
    [Authored(Optional = true)] OpacityGroup group;
    [Authored] float stepFraction = 0.5f, bobDistance = 8f, bobPeriod = 1.1f, glideSeconds = 0.28f, fadeSeconds = 0.18f;

    Vector2 chevronRest;
    float shown = 1f, glideLeft, glideSpeed;

    public bool Vertical => edge is Edge.Bottom or Edge.Top;

    int Axis => Vertical ? 1 : 0;
    bool Rising => edge is Edge.Top or Edge.Right;
    float Travel => scroll?.Content == null ? 0f : Math.Max(0f, scroll.Content.Size[Axis] - scroll.Viewport.Size[Axis]);
    float Along => Maths.Clamp01(scroll.NormalizedPosition[Axis]);
    /// <summary>
    /// The normalized position grows towards the top and the right. With 400 of travel and a
    /// position of 0.25, 300 remain to the right and 100 to the left.
    /// </summary>
    float Remaining => Travel <= 0f ? 0f : Travel * (Rising ? 1f - Along : Along);
    float Step => Vertical && scroll.Node.Get<VerticalCardGrid>() is { } grid ? grid.RowStep : scroll.Viewport.Size[Axis] * stepFraction;
    /// <summary>
    /// A remainder of up to one unit counts as the end, so rounding does not keep the cue alive.
    /// </summary>
    float Wanted => Remaining > 1f ? 1f : 0f;

    protected override void OnCreate()
    {
        button ??= Node.Get<Button>()!;
        button.BindOnce(OnPressed);
        chevronRest = chevrons?.Position ?? default;
    }

    protected override void OnEnable()
    {
        (glideLeft, shown) = (0f, Wanted);
        Apply(0f);
    }

    protected override void OnDisable() => chevrons?.Position = chevronRest;

    protected override void OnFrame()
    {
        if (glideLeft > 0f) Glide();
        shown = Maths.MoveTowards(shown, Wanted, Time.UnscaledFrame / fadeSeconds);
        Apply(Time.UnscaledNow);
    }

    // Further taps queue further steps, and the glide speeds up to take no longer.
    void OnPressed()
    {
        if (scroll == null) return;
        glideLeft = Math.Min(glideLeft + Step, Remaining);
        // With a step of 100 and 50 still to go, a tap gives 150 at 150 / 0.28 per second, again
        // 0.28 seconds. A remainder shorter than a step keeps the normal speed and ends sooner.
        glideSpeed = Math.Max(Step, glideLeft) / glideSeconds;
    }

    void Glide()
    {
        // The content may have moved or shrunk since the tap. With no travel this yields 0, and
        // the return below avoids dividing by it.
        glideLeft = Math.Min(glideLeft, Remaining);
        if (glideLeft <= 0f) return;
        float distance = Math.Min(glideLeft, glideSpeed * Time.UnscaledFrame);
        glideLeft -= distance;
        scroll.NormalizedPosition = scroll.NormalizedPosition.WithElement(Axis, Along + (Rising ? distance : -distance) / Travel);
    }

    void Apply(float time)
    {
        button?.Interactable = shown > 0.5f;
        group?.Alpha = shown;
        group?.BlocksRaycasts = shown > 0.5f;
        // The factor swings from 0 to 1 and back once per period, and is 0 at time 0, so Apply(0f)
        // puts the chevrons at rest.
        chevrons?.Position = chevronRest + Vector2.Right * bobDistance * (0.5f - 0.5f * MathF.Cos(Maths.Tau * time / bobPeriod));
    }
}
