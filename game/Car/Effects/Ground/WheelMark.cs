/*
 * Keeps a wheel's mark samples in a fixed ring, where index 0 is the oldest and Count - 1 the
 * newest. DriveMark first drops what has faded, then starts a segment, moves the last sample on or
 * adds one. The dropping stops at the first sample that is still young, so samples must come in
 * order of time.
 */
namespace Vantor.Car.Effects;

/// <summary>The rubber that one wheel has left on the road in the last seconds, oldest first.</summary>
public sealed class WheelMark
{
    /// <param name="Side">Across the strip, of unit length.</param>
    /// <param name="StartsSegment">Nothing joins it to the sample before.</param>
    public record struct MarkSample(Vector3 Position, Vector3 Side, float Time, float Strength, bool StartsSegment)
    {
        public readonly float OpacityAt(float now) => Strength * Maths.InverseLerp(FadeDuration, 0f, now - Time);
    }

    public const float FadeDuration = 7f, MinVertexDistance = 0.02f;
    /// <summary>
    /// Over 7 s this allows 60 new samples a second; beyond that the oldest go before they have
    /// faded.
    /// </summary>
    public const int MaxSamplesPerWheel = 420;

    readonly MarkSample[] ring = new MarkSample[MaxSamplesPerWheel];
    int first;
    bool isEmitting;

    public int Count { get; private set; }

    public ref MarkSample this[int index] => ref ring[(first + index) % MaxSamplesPerWheel];

    public void Clear() => Count = 0;

    /// <summary>Call it every frame, also while the wheel leaves nothing.</summary>
    public void DriveMark(Vector3 contact, float intensity, Node car, float now)
    {
        while (Count > 0 && now - this[0].Time > FadeDuration) DropOldest();
        // Read before isEmitting is overwritten, while it still holds the state of the last call.
        bool continues = isEmitting && Count > 0;
        isEmitting = intensity > 0.01f;
        if (!isEmitting) return;

        Vector3 step = continues ? contact - this[Count - 1].Position : car.Forward;
        var sample = new MarkSample(contact, GetMarkSide(step, car), now, Maths.Clamp01(intensity), !continues);
        if (continues && step.Length() < MinVertexDistance)
        {
            // Moves the last sample instead of adding one. Its start flag has to survive, or the
            // segment would join the one before.
            ref MarkSample last = ref this[Count - 1];
            last = sample with { Strength = MathF.Max(last.Strength, sample.Strength), StartsSegment = last.StartsSegment };
            return;
        }
        if (Count == MaxSamplesPerWheel) DropOldest();
        this[Count++] = sample;
    }

    static Vector3 GetMarkSide(Vector3 step, Node car)
    {
        Vector3 up = car.Up.Y >= 0.7f ? car.Up : Vector3.Up;
        Vector3 direction = GroundFx.Along(step.ProjectOnPlane(up), car.Forward.ProjectOnPlane(up).Normalized());
        return GroundFx.Along(Vector3.Cross(up, direction), car.Right);
    }

    void DropOldest()
    {
        (first, Count) = ((first + 1) % MaxSamplesPerWheel, Count - 1);
        // Its neighbour is gone, so nothing may join it. If the ring is now empty, the next sample
        // overwrites this slot.
        this[0].StartsSegment = true;
    }
}
