namespace Vantor.Environment;

/// <summary>Patches in which trees grow far larger. An edge is a distance from the road's edge; there are no giants close to it.</summary>
/// <param name="scale">The smallest and the largest giant.</param>
public readonly record struct GiantStands(
    Vector2 scale, float patchSize, float threshold, float softness, float minEdge, float ramp, float bandScale, int seed)
{
    public bool Any => scale.Y > 1f;

    public float Strength(float x, float z) =>
        Any ? Maths.SmoothStep((GrovePatch.Smooth(x, z, patchSize, seed) - threshold) / Math.Max(softness, 0.01f)) : 0f;

    public float Strength(float x, float z, float edge) => Any ? Strength(x, z) * Maths.SmoothStep((edge - minEdge) / ramp) : 0f;

    public float TreeScale(float x, float z, float edge)
    {
        float least = Math.Max(1f, Math.Min(scale.X, scale.Y));
        return Maths.Lerp(1f, Maths.Lerp(least, Math.Max(scale.Y, least), GrovePatch.PointHash(x, z, seed)), Strength(x, z, edge));
    }

    public float BandScale(float x, float z, float edge) =>
        Maths.Lerp(1f, bandScale > 0f ? bandScale : (scale.Y + Math.Max(1f, scale.X)) / 2f, Strength(x, z, edge));
}

public sealed class GiantRule
{
    public Vector2 scale;
    public float patchSize = 150f, threshold = 0.62f, softness = 0.1f, minEdge = 12f, ramp = 14f, bandScale;
}
