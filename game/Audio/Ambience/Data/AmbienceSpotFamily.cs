namespace Vantor.Audio;

/// <summary>One kind of call, such as a bird's, in a few takes. Gains and rates go by day, sunset and night.</summary>
public sealed class AmbienceSpotFamily
{
    public const int VariantCount = 3;

    public string label = "";
    public AudioClip[] variants = new AudioClip[VariantCount];
    public AmbienceCategory category = AmbienceCategory.Life;
    public float[] gain = new float[AmbienceBed.TimeCount];
    public float[] callsPerMinute = new float[AmbienceBed.TimeCount];
    public float rainMultiplier = 1f;    // on both level and rate

    public void EnsureArrays()
    {
        Array.Resize(ref variants, VariantCount);
        Array.Resize(ref gain, AmbienceBed.TimeCount);
        Array.Resize(ref callsPerMinute, AmbienceBed.TimeCount);
    }
}
