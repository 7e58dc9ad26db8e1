namespace Vantor.Engine;

/// <summary>A piece of sound: its samples from -1 to 1, channel after channel for each moment.</summary>
public sealed class AudioClip : Asset
{
    public float[] samples = [];
    public int channels = 1;
    public int sampleRate = 48000;
}
