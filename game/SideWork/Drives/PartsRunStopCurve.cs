namespace Vantor.Story;

/// <summary>A stop at an even deceleration.</summary>
public readonly struct PartsRunStopCurve(float distance, float entrySpeed)
{
    public float Distance { get; } = MathF.Max(distance, 0.1f);
    public float EntrySpeed { get; } = MathF.Max(entrySpeed, 0.5f);
    public float Duration => 2f * Distance / EntrySpeed;

    public void Sample(float elapsed, out float travelled, out float speed, out float progress)
    {
        progress = Maths.Clamp01(elapsed / Duration);
        (travelled, speed) = (Distance * Easing.OutQuad(progress), EntrySpeed * (1f - progress));
    }
}
