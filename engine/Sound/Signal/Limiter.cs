using static System.MathF;
using static Vantor.Engine.Signal.Dsp;

namespace Vantor.Engine.Signal;

/// <summary>The last stage: looks 5 ms ahead and lets no sample past the ceiling.</summary>
public sealed class Limiter(float rate)
{
    public const float CeilingDb = -1.5f;

    readonly (float Left, float Right, float Gain)[] ahead = [.. Enumerable.Repeat((0f, 0f, 1f), (int)(0.005f * rate))];
    readonly float ceiling = Gain(CeilingDb), release = Lag(0.15f, 1f / rate);
    double sum = (int)(0.005f * rate);
    float held = 1f;
    int now, holdLeft;

    public float LastGain { get; private set; }

    // The lowest gain wanted is held for the whole look-ahead, so its mean over that time is low enough when the peak comes out.
    public (float Left, float Right) Step(float left, float right)
    {
        float wanted = ceiling / Max(ceiling, Max(Abs(left), Abs(right)));
        if (wanted < 1f) holdLeft = ahead.Length;
        else if (holdLeft > 0) holdLeft--;
        else held += (1f - held) * release;
        held = Min(held, wanted);

        var due = ahead[now];
        LastGain = (float)(sum / ahead.Length);
        sum += held - due.Gain;
        ahead[now] = (left, right, held);
        now = (now + 1) % ahead.Length;
        return (due.Left * LastGain, due.Right * LastGain);
    }
}
