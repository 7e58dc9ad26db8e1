namespace Vantor.Bakery.Skies;

/// <summary>
/// Cuts the far mountains out like paper, one piece a peak, so that flanks meet only where one peak stands before another.
/// A vertex's uv0 is its degrees beside and below its peak, its own elevation and its peak's seed; its colour is how near its range
/// is, and whether it carries snow.
/// </summary>
sealed class RidgeMesher(int seed, float radius)
{
    /// <summary>Degrees of elevation down to which every peak reaches; it has faded into the mist by then.</summary>
    const float Foot = -5f;
    const float ColumnWidth = 1.7f;

    readonly MeshBuilder builder = new();
    Xorshift chance = new(Noise.Hash(seed, 1));

    public Mesh Build(SkyPlan.Range[] ranges)
    {
        foreach (var (index, range) in ranges.Index())
        {
            float nearness = index / Math.Max(1f, ranges.Length - 1f), spacing = 360f / range.peaks;
            if (range.volcano.Y > 0f) AddPeak(range.volcano.X, range.volcano.Y, range.volcano.Y * 4.2f, new Color(nearness, 1f, 0f));
            var peaks = Enumerable.Range(0, range.peaks)
                .Select(peak => (Heading: spacing * (peak + chance.Range(0f, 0.7f)), Height: chance.Range(range.height.X, range.height.Y)));
            foreach (var (heading, height) in peaks.OrderByDescending(peak => peak.Height))
                AddPeak(heading, height, (height - Foot) * chance.Range(2.6f, 3.6f), new Color(nearness, 0f, 0f));
        }
        return builder.ToMesh();
    }

    void AddPeak(float heading, float height, float halfWidth, Color kind)
    {
        int columns = 2 * Maths.CeilToInt(halfWidth / ColumnWidth);
        float peakSeed = chance.Next01();
        for (int column = 0; column <= columns; column++)
        {
            float across = 2f * column / columns - 1f;
            if (kind.G > 0f) across *= MathF.Pow(Math.Abs(across), 0.8f); // most of them draw the crater
            float beside = across * halfWidth;
            float crest = Maths.LerpUnclamped(Foot, height, kind.G > 0f ? Cone(across) : Crag(across, beside, peakSeed * 90f));
            int low = builder.VertexCount;
            foreach (float elevation in (float[])[Foot, Math.Max(Foot, crest)])
            {
                builder.AddVertex(SkyRecipe.Direction(heading + beside, 0f).WithY(MathF.Tan(elevation * Maths.Deg2Rad)) * radius,
                    color: kind);
                builder.Uvs().Add(new Vector4(beside, height - elevation, elevation, peakSeed));
            }
            if (column < columns) builder.AddQuad(low, low + 1, low + 3, low + 2);
        }
    }

    static float Cone(float across) => Math.Min(CraterRim(across), 1.08f * MathF.Pow(1f - Math.Abs(across), 1.7f));

    // It dips between two lips, of which one is lower.
    static float CraterRim(float across)
    {
        float inside = Math.Max(0f, 1f - across * across / 0.0016f);
        return 1f - 0.03f * inside - 0.3f * Math.Max(0f, across) + 0.005f * MathF.Sin(across * 260f);
    }

    static float Crag(float across, float beside, float offset)
    {
        float slope = 1f - Math.Abs(across), roughness = Noise.Fractal(beside * 0.16f, offset, 3) - 0.5f;
        return MathF.Pow(slope, 1.1f) + roughness * 0.42f * MathF.Sqrt(slope) * Math.Min(1f, 0.25f + 5f * Math.Abs(across));
    }
}
