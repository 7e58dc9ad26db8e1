/*
 * Plants the cover of one band in one sector. Spots are first scattered from zero to the band's
 * depth, as if the band began at the asphalt, and thinned by chance. Each survivor is then pushed
 * outward to where its feature begins at that sample, and is rooted only if it lands on free
 * ground there.
 */
using Vantor.Environment;

namespace Vantor.Bakery.Levels;

// Cover that follows a feature of the roadside: the crest of a wall, a shore, an opening in the forest.
public sealed partial class Planter
{
    const float CrestRise = 0.8f, FaceRise = 0.3f, SearchStep = 0.4f, WidestWall = 6f, FarthestShore = 46f, OpenFrom = 0.5f;

    IEnumerable<GroundPlantField.Placement> Band(int sector, FoliageMix mix, CoverBand band, int row)
    {
        foreach (var plants in mix.cover.GroupBy(plant => plant.kind).Where(kind => (int)kind.Key < 4))
        {
            int kind = (int)plants.Key;
            // A kind density of zero means unset and counts as 1: a share of 0.5 at density 0.8
            // gives 0.4.
            float share = band.shares[kind] * band.density * (band.kindDensity[kind] > 0f ? band.kindDensity[kind] : 1f);
            if (share <= 0f) continue;
            FoliageMix.CoverPlant[] choices = [.. plants];
            float spacing = band.kindSpacing[kind] > 0f ? band.kindSpacing[kind] : band.spacing;
            // Kinds stay below 4 and rows lie 8 apart, so no two pairs of row and kind get the
            // same number: row 2, kind 3 gives 83.
            foreach (var found in Along(sector, mix, spacing, new Vector2(0f, band.depth), 64 + 8 * row + kind, Tier.Cover))
            {
                var spot = found;
                var (sample, side, into, height) = spot.Verge;
                // With a depth of 6 and a fade of 2, a spot 5 m in keeps half its chance.
                float fading = band.fade > 0f ? Maths.Clamp01((band.depth - into) / band.fade) : 1f;
                // The draw comes first, so that the stepwise search for a start runs only for
                // spots that pass it.
                if (spot.Chance.Next01() > share * fading || StartOf(band, sample, side) is not { } start) continue;
                spot = spot with
                {
                    Point = spot.Point + g.Sample(sample).right.XZ * (side * start),
                    Verge = new Verge(sample, side, start + into, height),
                };
                if (roadside.Under(spot.Point, out float ground) == Roadside.Surface.Ground && roadside.IsFree(spot.Point, spot.Verge)
                    && roadside.IsClearOfStrips(spot.Point, strip => strip.clearCover))
                    yield return Root(mix, choices, spot, ground, band.scale > 0f ? band.scale : 1f);
            }
        }
    }

    /// <summary>Metres from the asphalt at which a band begins here; none where the road has no such feature.</summary>
    float? StartOf(in CoverBand band, int sample, int side)
    {
        RoadSample road = g.Sample(sample);
        if (band.sides == CoverBandSides.RailOnly && !EdgeSpans.IsRail(road.Edge(side))) return null;
        // A shore at 10 m with a depth of 4 starts the band at 6, so that it ends at the water.
        // Where no shore is found, the null passes through the subtraction.
        return band.anchor switch
        {
            CoverBandAnchor.WallCrest => Crest(road, side, CrestRise),
            CoverBandAnchor.CutFace => Crest(road, side, FaceRise),
            CoverBandAnchor.WaterLine => Shore(road, side) - band.depth,
            CoverBandAnchor.ViewOpening => road.Shrink(side) >= OpenFrom ? band.start : null,
            _ => band.start,
        };
    }

    /// <summary>
    /// Steps outward from the road's edge to the first ground higher than the road by the given
    /// rise, so a smaller rise begins no farther out.
    /// </summary>
    float? Crest(in RoadSample road, int side, float rise)
    {
        if (!EdgeSpans.IsCutting(road.Edge(side))) return null;
        for (float edge = SearchStep; edge < WidestWall; edge += SearchStep)
        {
            var surface = roadside.Under(road.Beside(side, road.Width(side) + edge), out float height);
            if (surface == Roadside.Surface.Ground && height > road.position.Y + rise) return edge;
        }
        return null;
    }

    static float? Shore(in RoadSample road, int side)
    {
        if (WaterSpans.All.Count == 0) return null;
        for (float edge = 1f; edge < FarthestShore; edge += 2f * SearchStep)
            if (WaterSpans.At(road.Beside(side, road.Width(side) + edge), out _, out float inside) && inside > 0f) return edge;
        return null;
    }
}
