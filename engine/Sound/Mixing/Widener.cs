using Vantor.Engine.Signal;

namespace Vantor.Engine;

/// <summary>
/// Spreads what stands in the middle over both ears, by two faint echoes. The one ear hears them upside down, so that they cancel out
/// on a single speaker, which plays the sound as it was.
/// </summary>
internal sealed class Widener(float rate)
{
    const float LowCutHz = 350f, Echo = 0.22f, FirstSeconds = 0.0087f, SecondSeconds = 0.0151f;

    readonly float[] line = new float[BitOperations.RoundUpToPowerOf2((uint)(rate * SecondSeconds) + 1)];
    readonly int first = (int)(rate * FirstSeconds), second = (int)(rate * SecondSeconds);
    readonly float lowCut = Dsp.Pole(LowCutHz, rate);
    float low;
    int now;

    /// <summary>What to add on the left and take away on the right.</summary>
    public float SideOf(float left, float right)
    {
        float middle = 0.5f * (left + right) + Dsp.Tiny;
        low += (middle - low) * lowCut;
        int mask = line.Length - 1;
        now = (now + 1) & mask;
        line[now] = middle - low;
        return Echo * (line[(now - first) & mask] + line[(now - second) & mask]);
    }
}
