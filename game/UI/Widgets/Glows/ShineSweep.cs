namespace Vantor.UI.Widgets;

/// <summary>
/// Slides a slanted band of light across its clipped rect, once or again and again. Its owner ticks it with its own clock.
/// </summary>
public sealed class ShineSweep : Component
{
    [Authored(Optional = true)] UiRect? band;
    [Authored] float everySeconds = 2.6f, sweepSeconds = 0.9f, overshoot = 120f;
    [Authored] Vector2 bandSize = new(120f, 260f);
    [Authored] float bandAngle = 22f;

    bool ready;
    float origin;

    public bool Looping { get; private set; }
    public float SweepSeconds => sweepSeconds;

    public void Prepare()
    {
        if (ready) return;
        ready = true;
        if (Node.ChildCount > 0) band ??= Node.Child(0).Get<UiRect>();
        band?.Size = bandSize;
        band?.Node.LocalRotation = Turn.AboutForward(bandAngle);
        Show(false);
    }

    public void Show(bool on) => band?.Node.Active = on;

    /// <summary>From 0 up to 1; anything else hides the band.</summary>
    public void SetProgress(float progress)
    {
        Prepare();
        Show(progress is >= 0f and < 1f);
        band?.Position = Vector2.Right * (Node.Rect().Width / 2f + overshoot) * (2f * Maths.SmoothStep(progress) - 1f);
    }

    /// <param name="phase">Seconds until the first sweep.</param>
    public void StartLoop(float now, float phase = 0f)
    {
        Stop();
        (Looping, origin) = (true, now + phase);
    }

    public void Stop()
    {
        Looping = false;
        SetProgress(-1f);
    }

    public void Tick(float now)
    {
        if (Looping) SetProgress(now < origin ? -1f : (now - origin) % everySeconds / sweepSeconds);
    }

    protected override void OnCreate() => Prepare();
}
