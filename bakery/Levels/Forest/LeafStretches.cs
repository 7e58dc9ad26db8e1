/*
 * Walks the road sample by sample and joins neighbouring samples, where the mix on either side
 * sheds leaves, into stretches. These are kept as a flat list of from and to distances. The first
 * shedding mix met gives the leaves their colour, and the level's foliage style gives their size
 * and seed.
 */
using Vantor.Environment;
using Vantor.Track;

namespace Vantor.Bakery.Levels;

/// <summary>Finds where leaves blow over the road: beside every mix that sheds them.</summary>
public static class LeafStretches
{
    const string LeafMaterial = "Foliage/Materials/BlownLeaf";
    const float ShortestStretch = 40f;

    /// <summary>Its material is missing where nothing sheds.</summary>
    public static LevelLeafWind Of(LevelLayout layout, Roadside roadside, PlantChoice choice)
    {
        var (g, along) = (layout.Geometry, layout.Context.along);
        FoliageMix Shedding(int sample) => Sides.Both.ToArray().Select(side => roadside.Mix(new Verge(sample, side, 0f, 0f)))
            .FirstOrDefault(mix => mix?.leaves.roadDensity > 0f);

        List<float> spans = [];
        FoliageMix first = null;
        float? start = null;
        // Runs one step past the last sample: the null mix there closes a stretch that is still
        // open, at the layout's full length.
        for (int sample = 0; sample <= g.SampleCount; sample++)
        {
            var mix = sample < g.SampleCount ? Shedding(sample) : null;
            // Stays set even if its own stretch proves too short.
            first ??= mix;
            if (mix != null) start ??= along[sample];
            else if (start is { } from)
            {
                float to = sample < g.SampleCount ? along[sample] : layout.Length;
                // Shedding from 100 m to 130 m is dropped; from 100 m to 145 m it adds 100 and
                // 145.
                if (to - from >= ShortestStretch) spans.AddRange(from, to);
                start = null;
            }
        }
        if (spans.Count == 0) return default;

        // Trees that reach over the road are those whose leaves fall on it.
        var plant = first.overhangs.Concat(first.trees).First();
        FoliageStyle style = layout.Data.foliage.style;
        return new LevelLeafWind
        {
            material = Assets.Load<Material>(LeafMaterial),
            length = style.leafWindLength,
            width = style.leafWindWidth,
            tint = choice.ColourOf(plant),
            seed = style.leafWindSeed,
            spans = [.. spans],
        };
    }
}
