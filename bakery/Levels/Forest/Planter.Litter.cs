/*
 * Scatters the cover plants of kind Leaf, which Cover leaves out of its rows. Litter takes places
 * along both sides of a sector from Along, thins them by noise, asks Lie for a bed and picks plant
 * and model by weight. The draws share one chance, so adding one shifts those after it.
 */
using Vantor.Environment;

namespace Vantor.Bakery.Levels;

// Fallen leaves and petals, which drift together along the asphalt's edges.
public sealed partial class Planter
{
    const float LitterDrift = 9f, LitterLift = 0.02f, LitterRoom = 0.4f, SteepestLitter = 0.3f;

    IEnumerable<GroundPlantField.Placement> Litter(int sector, FoliageMix mix)
    {
        var strip = mix.leaves.strip;
        FoliageMix.CoverPlant[] fallen = [.. mix.cover.Where(plant => plant.kind == CoverKind.Leaf)];
        if (fallen.Length == 0 || strip.density <= 0f) yield break;
        foreach (var found in Along(sector, mix, strip.spacing, new Vector2(strip.minEdge, strip.maxEdge), 0, Tier.Litter))
        {
            // Each draw advances the chance, and a read-only loop variable would not keep that.
            var spot = found;
            var (point, verge) = (spot.Point, spot.Verge);
            // Noise up to 0.35 leaves the ground bare; from 0.6 the strip's full density holds.
            float drift = Maths.SmoothRamp(0.35f, 0.6f, GrovePatch.Smooth(point.X, point.Y, LitterDrift, mix.seed + 31));
            if (spot.Chance.Next01() > strip.density * drift) continue;
            if (StructureSpans.Covered(verge.Side, roadside.Layout.Context.along[verge.Sample], 0f) || Lie(point) is not { } bed) continue;

            var plant = PlantChoice.ByWeight(fallen, spot.Chance.Next01());
            yield return new GroundPlantField.Placement
            {
                position = point.AtHeight(bed.Height + LitterLift),
                variant = choice.Cover(plant, SizeClass(mix.leaves.classShares, spot.Chance.Next01())),
                scale = spot.Chance.Range(plant.scaleRange.X, plant.scaleRange.Y),
                yawDegrees = Maths.Repeat(Turn.Heading(g.Sample(verge.Sample).right) + 35f * spot.Chance.NextSigned(), 360f),
                tintSeed = spot.Chance.Range(60, 230),
                shade = spot.Chance.Range(0.1f, 0.5f),
                tiltDegrees = MathF.Acos(bed.Normal.Y) * Maths.Rad2Deg,
                tiltDirectionDegrees = Maths.Repeat(Turn.Heading(bed.Normal), 360f),
            };
        }
    }

    /// <summary>The surface under a heap of leaves; none across a kerb or at the foot of a wall.</summary>
    (float Height, Vector3 Normal)? Lie(Vector2 point)
    {
        // Heights are probed at the point and 0.4 m along x and z. A step of 0.15 m gives a slope
        // of 0.375, above 0.3, so nothing lies there. Asphalt passes, as only a miss is refused.
        Span<float> heights = stackalloc float[3];
        for (int i = 0; i < heights.Length; i++)
        {
            var offset = i == 0 ? Vector2.Zero : i == 1 ? Vector2.UnitX * LitterRoom : Vector2.UnitY * LitterRoom;
            if (roadside.Under(point + offset, out heights[i]) == Roadside.Surface.None) return null;
        }
        Vector2 slope = new Vector2(heights[1] - heights[0], heights[2] - heights[0]) / LitterRoom;
        return slope.Length() > SteepestLitter ? null : (heights[0], new Vector3(-slope.X, 1f, -slope.Y).Normalized());
    }

    /// <summary>The class, from thin to thick, at a share of the summed weights.</summary>
    static int SizeClass(Vector4 weights, float share)
    {
        // With weights 1, 2, 1, 0 and share 0.5, left goes from 2 to 1 to -1, so the class is 1. A
        // share of 1 or all-zero weights stop at 3.
        float left = share * Vector4.Dot(weights, Vector4.One);
        int size = 0;
        while (size < 3 && (left -= weights[size]) >= 0f) size++;
        return size;
    }
}
