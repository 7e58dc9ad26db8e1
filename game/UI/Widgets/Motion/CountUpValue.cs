namespace Vantor.UI.Widgets;

/// <summary>Rolls a whole number to a target, fast at first. Its owner ticks it and shows <see cref="Current"/>.</summary>
public struct CountUpValue
{
    long from, to;
    float duration, elapsed;

    public long Current { get; set; }
    public readonly bool Running => elapsed < duration;

    public void Play(long start, long target, float rollDuration)
    {
        from = start;
        to = target;
        elapsed = 0f;
        duration = Math.Max(rollDuration, 0f);
        Current = Running ? start : target;
    }

    /// <summary>True when the value has changed or the roll has just ended.</summary>
    public bool Tick(float frameTime)
    {
        if (!Running) return false;
        elapsed += Math.Max(frameTime, 0f);
        long before = Current;
        Current = Running ? from + (long)Math.Round((to - from) * (double)Easing.OutCubic(elapsed / duration)) : to;
        return Current != before || !Running;
    }

    public void Complete() => (elapsed, Current) = (duration, to);
}
