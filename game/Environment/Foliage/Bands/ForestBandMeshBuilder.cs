namespace Vantor.Environment;

/// <summary>Turns the strips of a far tree line into geometry.</summary>
public static class ForestBandMeshBuilder
{
    /// <summary>How deep a strip's foot stands in the ground, and how solid it is there.</summary>
    public const float Burial = 0.75f;
    public const byte FootAlpha = 205;

    const float AtlasInset = 0.002f;

    public static void AppendRun(ScatterMeshBuilder.Buffers buffers, ReadOnlySpan<ForestBandData.Sample> samples, in ForestBandData.Run run,
        Vector3 origin, float tileMeters, int atlasVariants, float tallHeight)
    {
        int count = run.sampleCount;
        if (count < 2) return;
        buffers.EnsureCapacity(2 * count, 6 * (count - 1));
        buffers.usesUv = true;
        int first = buffers.vertexCount;
        float rows = Math.Max(1, atlasVariants), u = run.uStart;
        for (int i = 0; i < count; i++)
        {
            ref readonly var sample = ref samples[run.firstSample + i];
            if (i > 0) u += StepU(samples[run.firstSample + i - 1], sample, tileMeters, tallHeight);
            float along = (run.flags & ForestBandData.Run.Mirrored) != 0 ? -u : u;
            var normal = new Vector3(sample.viewBlend / 255f, 1f, 0f);
            buffers.AddVertex(sample.ground + Vector3.Down * Burial - origin, normal,
                new Vector2(along, run.atlasVariant / rows + AtlasInset), sample.tint.WithAlpha(FootAlpha));
            buffers.AddVertex(sample.ground with { Y = sample.topY } - origin, normal,
                new Vector2(along, (run.atlasVariant + 1) / rows - AtlasInset), sample.tint.WithAlpha(byte.MaxValue));
        }
        for (int foot = first; foot + 2 < buffers.vertexCount; foot += 2) buffers.AddIndices(foot, 0, 1, 3, 0, 3, 2);
    }

    /// <summary>How far the picture moves on from one sample to the next. On tall strips it is stretched both ways.</summary>
    public static float StepU(in ForestBandData.Sample previous, in ForestBandData.Sample sample, float tileMeters, float tallHeight)
    {
        float height = (previous.topY - previous.ground.Y + sample.topY - sample.ground.Y) / 2f;
        float stretch = tallHeight > 0f ? Math.Max(1f, height / tallHeight) : 1f;
        return Vector3.Distance(previous.ground, sample.ground) / (Math.Max(1f, tileMeters) * stretch);
    }
}
