/*
 * Moves a button between its place on screen and one beyond the edge. PlayIn and PlayOut set the
 * target and call Animate, which starts the Slide routine or, when none can run, goes straight to
 * Complete. ShownTarget says which way it is heading, and leaves whether the node is switched off
 * at the end. Switching the node on plays it in by itself; switching it off puts it back at the
 * hidden place.
 */
namespace Vantor.UI.Animation;

/// <summary>Slides a button in from the side when it is shown and out when it is hidden. It cannot be touched on the way.</summary>
public sealed class SideButtonSlide : Component
{
    public enum Edge { Left, Right }

    /// <summary>
    /// A slow frame counts as no more than this, so a hitch cannot swallow the slide: 0.24 seconds
    /// take at least 8 frames.
    /// </summary>
    const float LongestStep = 1f / 30f;

    static readonly List<SideButtonSlide> InSight = [];

    [Authored] Edge edge;
    [Authored] float duration = 0.24f, edgeClearance = 80f;

    /// <summary>
    /// Taken from the layout at first use, which must come before anything moves the button.
    /// </summary>
    Vector2? shownPosition;
    Routine? animationRoutine;
    bool hasEnabled, leaves;

    public static bool AnyAnimating => InSight.Exists(static slide => slide.IsAnimating);

    public float Duration => duration;
    public bool ShownTarget { get; private set; }
    public bool IsAnimating => animationRoutine is { IsDone: false };
    public Vector2 ShownPosition { get => shownPosition ??= Rect.Position; set => SetShownPosition(value); }
    /// <summary>
    /// Its own width and the clearance away: a button 200 wide on the left edge hides 280 to the
    /// left.
    /// </summary>
    public Vector2 HiddenPosition => ShownPosition + (edge == Edge.Left ? Vector2.Left : Vector2.Right) * (Rect.Width + edgeClearance);

    UiRect Rect => Node.Rect();
    Vector2 Destination => ShownTarget ? ShownPosition : HiddenPosition;

    public void PlayIn()
    {
        (ShownTarget, leaves) = (true, false);
        Animate();
    }

    public void PlayOut(bool deactivateWhenFinished)
    {
        (ShownTarget, leaves) = (false, deactivateWhenFinished);
        Animate();
    }

    public void SetShown(bool shown)
    {
        // Switching the node on leads to OnEnable, which plays it in. Hiding one that is already
        // off does nothing.
        if (!Node.Active) Node.Active = shown;
        else if (shown) PlayIn();
        else PlayOut(deactivateWhenFinished: true);
    }

    public void CompleteImmediately()
    {
        StopRoutine(animationRoutine);
        // So a button that was on its way out stays active, at its hidden place.
        leaves = false;
        Complete();
    }

    public void SetShownPosition(Vector2 position)
    {
        if (position.Approximately(ShownPosition)) return;
        shownPosition = position;
        // At rest it moves at once, and a slide in starts again from where it is. A slide out
        // keeps its course, and Complete then sets it at the new hidden place.
        if (!IsAnimating) Rect.Position = Destination;
        else if (ShownTarget) PlayIn();
    }

    protected override void OnEnable()
    {
        InSight.Add(this);
        // Reading HiddenPosition here also captures the shown place, before the assignment
        // overwrites it.
        if (!hasEnabled) Rect.Position = HiddenPosition;
        hasEnabled = true;
        PlayIn();
    }

    protected override void OnDisable()
    {
        InSight.Remove(this);
        StopRoutine(animationRoutine);
        ShownTarget = false;
        Rect.Position = HiddenPosition;
        SetTouchable(false);

        // Its screen may go first, and would bring it back.
        if (leaves) Node.Active = false;
    }

    void Animate()
    {
        StopRoutine(animationRoutine);
        SetTouchable(false);
        if (IsRunning && duration > 0f) animationRoutine = StartRoutine(Slide(Destination));
        else Complete();
    }

    IEnumerator Slide(Vector2 destination)
    {
        // Starting from where it stands lets a slide turn round halfway without a jump.
        var origin = Rect.Position;
        for (float elapsed = 0f; elapsed < duration;)
        {
            yield return null;
            elapsed += Math.Min(Time.UnscaledFrame, LongestStep);
            float share = Maths.Clamp01(elapsed / duration);
            Rect.Position = Vector2.Lerp(origin, destination, ShownTarget ? Easing.OutCubic(share) : Easing.InCubic(share));
        }

        // Forgotten first, because Complete may switch the node off, and OnDisable would then stop
        // the very routine that is running.
        animationRoutine = null;
        Complete();
    }

    void Complete()
    {
        Rect.Position = Destination;
        if (ShownTarget) SetTouchable(true);
        else if (leaves) Node.Active = false;
    }

    void SetTouchable(bool touchable)
    {
        // The group is added only while running; otherwise an existing one is changed, and without
        // one nothing happens.
        var group = IsRunning ? Node.GetOrAdd<OpacityGroup>() : Node.Get<OpacityGroup>();
        group?.Interactable = touchable;
        group?.BlocksRaycasts = touchable;
    }
}
