using Vantor.Environment;

namespace Vantor.Bakery.Levels;

/// <summary>Says where the mountainside is wooded, meadow or bare rock, and paints that with its slopes into one texture.</summary>
public sealed class LandCover
{
    /// <summary>Growth runs from rock at 0 over forest at a half to meadow at 1; the shader cuts at the same two values.</summary>
    const float RockBelow = 0.25f, MeadowAbove = 0.75f;

    /// <summary>Land whose normal points up by less than this is bare, however near the road.</summary>
    const float Cliff = 0.42f;

    readonly LandGrid land;
    readonly FoliageMix mix;
    readonly float[] growth;
    readonly Color32[] texels;

    /// <summary>Takes the land's slopes as they are before it is meshed: the light shows more than the triangles do.</summary>
    public LandCover(LandGrid land, FoliageMix mix, ParallelOptions threads)
    {
        this.land = land;
        this.mix = mix;
        growth = new float[land.heights.Length];
        texels = new Color32[land.heights.Length];
        Parallel.For(0, growth.Length, threads, index =>
        {
            var (point, normal) = (land.Plan(index), land.NormalAt(index));
            growth[index] = GrowthAt(point, normal.Y, land.roadDistance[index], Prominence(index));
            texels[index] = new Color(normal.X * 0.5f + 0.5f, normal.Z * 0.5f + 0.5f, growth[index], Stand(point));
        });
    }

    /// <summary>Asked of the painted land, so that what looks wooded is. The triangles may be steeper here and there.</summary>
    public bool IsCliff(Vector2 point) => land.Sample(growth, point) < 0.05f;

    public bool IsRock(Vector2 point) => land.Sample(growth, point) < RockBelow;

    public bool IsMeadow(Vector2 point) => land.Sample(growth, point) > MeadowAbove;

    /// <summary>From 0 where the first of the mix's clusters grows to 1 where the last does.</summary>
    public float Stand(Vector2 point) => Maths.Clamp01((GrovePatch.Smooth(point.X, point.Y, 150f, mix.seed + 3) - 0.5f) * 2.2f + 0.5f);

    /// <param name="stands">The colours of the woods, from the first of the mix's clusters to the last.</param>
    public Material Paint(Color[] stands)
    {
        var texture = new Texture(land.Side, land.Side, mips: Mips.Automatic);
        texels.CopyTo(texture.Edit<Color32>());
        var (material, area) = (mix.mountain.material.Copy(), land.Area.Grown(land.Spacing / 2f));
        material.Properties.Set("_Land", texture);
        material.Properties.Set("_LandRect", new Vector4(area.X, area.Y, 1f / area.Width, 1f / area.Height));
        material.Properties.Set("_Woods", [.. stands.Select(colour => (Vector4)colour)]);
        material.Properties.Set("_Meadow", mix.mountain.meadow);
        material.Properties.Set("_Stone", mix.mountain.stone);
        return material;
    }

    /// <summary>How many metres a point stands over the land round it: much on a summit, less on a crest.</summary>
    float Prominence(int index)
    {
        const float Round = 60f;
        Vector2 point = land.Plan(index);
        return land.heights[index] - Enumerable.Range(0, 8).Average(turn => land.HeightAt(point + Round * Vector2.FromAngle(45f * turn)));
    }

    float GrowthAt(Vector2 point, float levelness, float roadDistance, float prominence)
    {
        float Patches(float size, int salt, float share) =>
            GrovePatch.Smooth(point.X, point.Y, size, mix.seed + salt) - 0.78f + 0.62f * share;
        if (levelness < Cliff) return 0f;
        float meadow = Patches(120f, 1, mix.mountain.clearings) + 0.25f * (levelness - 0.85f);

        // A meadow on a summit would show as a smooth cone against the sky.
        meadow -= Maths.SmoothRamp(4f, 12f, prominence);

        // Seen across the water, young woods on a low bank would be a dark strip.
        float inside = WaterSpans.At(point, out int body, out float pastShore) && !WaterSpans.All[body].distant ? pastShore : float.MinValue;
        meadow += Maths.SmoothRamp(-16f, -8f, inside);
        float rock = Patches(70f, 2, mix.mountain.crags) + 0.45f * (0.78f - levelness);
        float shown = 5f * Math.Max(Maths.SmoothRamp(0f, 80f, roadDistance), Maths.SmoothRamp(-4f, 0f, inside));
        return Maths.Clamp01(0.5f + shown * (rock > meadow ? -Math.Max(0f, rock + 0.05f) : Math.Max(0f, meadow + 0.05f)));
    }
}
