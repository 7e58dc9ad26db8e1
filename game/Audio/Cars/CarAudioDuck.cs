namespace Vantor.Audio;

/// <summary>One level for the sounds of all cars, which a tutorial lowers while it holds time still.</summary>
public static class CarAudioDuck
{
    /// <summary>The share by which a voice follows it in one sample.</summary>
    public const float SampleAlpha = 0.00006f;

    static volatile float target = 1f;

    static CarAudioDuck() => GameLoop.Resetting += () => target = 1f;

    public static float Target { get => target; set => target = value > 0f ? Math.Min(value, 1f) : 0f; }
}
