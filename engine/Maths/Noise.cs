namespace Vantor.Engine;

/// <summary>Smooth noise that is the same on every run.</summary>
public static class Noise
{
    static readonly Vector2[] Slopes = [.. Enumerable.Range(0, 16).Select(i => Vector2.FromAngle((i + 0.5f) * 22.5f))];

    /// <summary>Gradient noise in 0..1 with about one swell a unit; 0.5 at whole coordinates.</summary>
    public static float Perlin(float x, float y)
    {
        // Unit slopes reach at most the root of a half.
        const float ToHalfRange = 0.70710678f;
        var cell = Int2.Floor(new(x, y));
        var inside = new Vector2(x, y) - cell;
        float across = Maths.SmootherStep(inside.X);
        float low = Maths.LerpUnclamped(Corner(cell, 0, 0, inside), Corner(cell, 1, 0, inside), across);
        float high = Maths.LerpUnclamped(Corner(cell, 0, 1, inside), Corner(cell, 1, 1, inside), across);
        return Maths.Clamp01(0.5f + ToHalfRange * Maths.SmootherStep(low, high, inside.Y));
    }

    /// <summary>Layers of noise, each twice as fine and half as strong as the last, in 0..1.</summary>
    public static float Fractal(float x, float y, int octaves)
    {
        const float LayerShift = 17.3f;
        var (sum, total, scale) = (0f, 0f, 1f);
        for (int octave = 0; octave < Math.Max(octaves, 1); octave++)
        {
            sum += Perlin(x * scale + octave * LayerShift, y * scale - octave * LayerShift) / scale;
            total += 1f / scale;
            scale *= 2f;
        }
        return sum / total;
    }

    /// <summary>Well-mixed bits for a cell.</summary>
    public static uint Hash(int x, int y)
    {
        uint bits = (uint)x * 0x9E3779B1u + (uint)y * 0x85EBCA77u + 0x2545F491u;
        bits = (bits ^ bits >> 15) * 0x2C1B3C6Du;
        bits = (bits ^ bits >> 12) * 0x297A2D39u;
        return bits ^ bits >> 15;
    }

    static float Corner(Int2 cell, int right, int up, Vector2 inside) =>
        Vector2.Dot(Slopes[Hash(cell.X + right, cell.Y + up) % 16], inside - new Vector2(right, up));
}
