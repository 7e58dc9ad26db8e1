namespace Vantor.UI.Widgets;

/// <summary>Tells that a strip scrolls sideways, by cues at its ends and a thumb. A strip that fits stands still in the middle.</summary>
public sealed class ScrollCues : Component
{
    const float EndTolerance = 0.02f;

    static bool nudged;

    [Authored] ScrollView scroll;
    [Authored(Optional = true)] Node startCue, endCue;
    [Authored(Optional = true)] UiRect track, thumb;
    [Authored] float nudgeDistance = 70f, nudgeDuration = 0.6f;
    [Authored] bool nudgeWhenShown;

    bool? inertiaBeforeNudge;

    static ScrollCues() => GameLoop.Resetting += () => nudged = false;

    bool Overflows => scroll?.Content?.Width > scroll?.Viewport.Width + 1f;

    /// <summary>Lays the strip out again and puts it back to its start.</summary>
    public void Refresh()
    {
        if (scroll?.Content is not { } content) return;
        Layouts.RebuildNow(content.Node);
        scroll.Horizontal = true;
        scroll.NormalizedPosition = scroll.NormalizedPosition.WithX(0f);
        scroll.Horizontal = Overflows;
        if (!Overflows) content.Position += Vector2.Right * (scroll.Viewport.Local.Center.X - content.BoundsIn(scroll.Viewport).Center.X);
    }

    /// <summary>Slides the strip a little and back, once in a run of the game.</summary>
    public void NudgeOnce()
    {
        if (nudged || !Overflows || !IsRunning) return;
        nudged = true;
        StartRoutine(Nudge(scroll.Content));
    }

    protected override void OnEnable() => Refresh();

    protected override void OnFirstFrame()
    {
        // Whatever its owner has scrolled to already stays in sight.
        if (!Overflows || scroll.NormalizedPosition.X <= 0f) Refresh();
        if (nudgeWhenShown) NudgeOnce();
    }

    // In every frame, since a strip that is filled anew and scrolled back at once raises no event.
    protected override void OnLateFrame()
    {
        float along = Maths.Clamp01(scroll.NormalizedPosition.X);
        startCue?.Active = Overflows && along > EndTolerance;
        endCue?.Active = Overflows && along < 1f - EndTolerance;
        track?.Node.Active = Overflows;
        if (!Overflows || track == null || thumb == null) return;
        thumb.Width = track.Width * scroll.Viewport.Width / scroll.Content.Width;
        thumb.Position = thumb.Position.WithX(along * (track.Width - thumb.Width));
    }

    protected override void OnDisable() => EndNudge();

    IEnumerator Nudge(UiRect content)
    {
        var home = content.Position;
        (inertiaBeforeNudge, scroll.Inertia) = (scroll.Inertia, false);
        for (float time = 0f; time < nudgeDuration && !scroll.IsDragging; time += Time.UnscaledFrame)
        {
            content.Position = home + Vector2.Left * nudgeDistance * Maths.Square(MathF.Sin(Maths.Pi * time / nudgeDuration));
            yield return null;
        }

        if (!scroll.IsDragging) content.Position = home;
        scroll.Stop();
        EndNudge();
    }

    void EndNudge()
    {
        if (inertiaBeforeNudge is { } inertia) scroll.Inertia = inertia;
        inertiaBeforeNudge = null;
    }
}
