namespace Vantor.Audio;

/// <summary>What a loop of sliding tyres is made from.</summary>
public sealed class TyreSquealTimbre
{
    public float duration = 5f;    // seconds
    public int sampleRate = 48000;
    public int seed = 61;
    public float outputVolume = 0.82f;    // the loop's peak
    public float pitchScale = 0.85f;
    public float warmth = 0.55f;    // below 0 it is cold
    public float scrapeAmount = 0.8f;
    public float brightness = 0.65f;
    public float flutterAmount = 1f;
    public float quality = 1f;    // scales the number of partials
}
