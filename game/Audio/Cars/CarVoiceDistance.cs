namespace Vantor.Audio;

/// <summary>How the sounds of a car fade with its distance, in metres.</summary>
public static class CarVoiceDistance
{
    public const float FullDistance = 20f, FadeStart = 170f, SilentDistance = 230f, Falloff = 0.8f;
    public const int CurveKeys = 24;

    /// <summary>By the share of the silent distance. Its keys crowd near the listener, where the gain changes fastest.</summary>
    public static Curve Rolloff { get; } = Curve.Polyline(
    [
        .. Enumerable.Range(0, CurveKeys).Select(key => Maths.Square(key / (CurveKeys - 1f)))
            .Select(share => new Vector2(share, Gain(share * SilentDistance))),
    ]);

    public static float Gain(float distance) => distance <= FullDistance
        ? 1f
        : MathF.Pow(FullDistance / distance, Falloff) * (1f - Maths.SmoothRamp(FadeStart, SilentDistance, distance));

    public static void ApplyTo(AudioSource source)
    {
        if (source != null) (source.Spatial, source.MaxDistance, source.Rolloff) = (true, SilentDistance, Rolloff);
    }
}
