namespace Vantor.UI.Framework;

/// <summary>The pace of the menus' fades and slides: real time, but a slow frame never makes one jump.</summary>
public static class MenuMotion
{
    public const float MaxTransitionFrameStep = 1f / 30f;

    const float ShortestSeconds = 0.01f, AppearSeconds = 0.18f, GrowingUnitsPerSecond = 1800f, FasterShare = 0.9f;

    public static float Step => MathF.Min(Time.UnscaledFrame, MaxTransitionFrameStep);

    /// <summary>Shows the share of the time that has passed, once a frame and beginning at once; the last share is 1.</summary>
    public static IEnumerator Over(float seconds, Action<float> show)
    {
        seconds = MathF.Max(seconds, ShortestSeconds);
        for (float elapsed = 0f; elapsed < seconds;)
        {
            elapsed += Step;
            show(Maths.Clamp01(elapsed / seconds));
            yield return null;
        }
    }

    /// <summary>For a picture that comes late.</summary>
    public static IEnumerator Appear(Graphic? picture)
    {
        try
        {
            yield return Over(AppearSeconds, t => picture.OrNull()?.Alpha = Ease(t));
        }
        finally
        {
            picture.OrNull()?.Alpha = 1f;    // a page that goes in between ends this
        }
    }

    public static IEnumerator Appear(OpacityGroup group) => Over(AppearSeconds, t => group.Alpha = Ease(t));

    /// <summary>The height of a panel in sight one frame later, on its way to another: it grows or shrinks, and never leaps.</summary>
    public static float Grow(float height, float wanted) => Maths.MoveTowards(height, wanted, GrowingUnitsPerSecond * Step);

    /// <summary>
    /// Lets one frame pass, and then a few more while they are slow and get faster, as they do after loading. Where all are alike, whether the
    /// computer is slow or the player chose fewer frames, waiting would change nothing.
    /// </summary>
    public static IEnumerator Settle(int mostSlowFrames)
    {
        yield return null;
        float last = float.PositiveInfinity;
        for (int i = 0; i < mostSlowFrames && Time.UnscaledFrame > MaxTransitionFrameStep && Time.UnscaledFrame < last * FasterShare; i++)
        {
            last = Time.UnscaledFrame;
            yield return null;
        }
    }

    /// <summary>Waits until some real time has passed since a moment; not at all if it has.</summary>
    public static IEnumerator HoldUntil(float since, float seconds)
    {
        while (Time.UnscaledNow - since < seconds) yield return null;
    }

    public static float Ease(float t) => t * t * (3f - 2f * t);

    public static float Ease(Curve curve, float t) => curve is { IsEmpty: false } ? Maths.Clamp01(curve.Evaluate(t)) : Ease(t);
}
