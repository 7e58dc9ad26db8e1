namespace Vantor.Audio;

/// <summary>A long loop that lies under everything.</summary>
public sealed class AmbienceBed
{
    /// <summary>What is given by the time of day has three values: day, sunset, night.</summary>
    public const int TimeCount = 3;

    public string label = "";
    public AudioClip clip;
    public AmbienceCategory category;
    public float[] gain = new float[TimeCount];
    public float rainMultiplier = 1f;

    public float GainAt(int time, bool raining) => Math.Max(0f, gain.ElementAtOrDefault(time) * (raining ? rainMultiplier : 1f));

    public void EnsureArrays() => Array.Resize(ref gain, TimeCount);
}

/// <summary>The loop that plays while it rains.</summary>
public sealed class AmbienceRainBed
{
    public string label = "";
    public AudioClip clip;
    public float gain = 1f;
}
