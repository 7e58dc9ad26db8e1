using Vantor.Environment;

namespace Vantor.Bakery.Levels;

// Grass, ferns and flowers, in rows along the road that swell and thin out.
public sealed partial class Planter
{
    /// <summary>The width of one row of cover, and the length of a drift of one plant, in metres.</summary>
    const float RowWidth = 2f, DriftSize = 14f;

    public GroundPlantField.Placement[] Cover(int sector)
    {
        if (!foliage.coverOn || choice.CoverModels == null) return [];
        return
        [
            .. Mixes.SelectMany(mix => mix.cover.Where(plant => plant.kind != CoverKind.Leaf).GroupBy(plant => plant.kind)
                .SelectMany(kind => Rows(sector, mix, [.. kind]))),
            .. Mixes.SelectMany(mix => mix.bands.SelectMany((band, row) => Band(sector, mix, band, row))),
            .. Mixes.SelectMany(mix => Litter(sector, mix)),
        ];
    }

    IEnumerable<GroundPlantField.Placement> Rows(int sector, FoliageMix mix, FoliageMix.CoverPlant[] plants)
    {
        var (kind, rule) = (plants[0].kind, mix.Rule(plants[0].kind));
        for (int row = 0; rule.minEdge + row * RowWidth < rule.maxEdge; row++)
        {
            var edges = Vector2.Min(new Vector2(row, row + 1) * RowWidth + new Vector2(rule.minEdge), new Vector2(rule.maxEdge));
            foreach (var spot in Along(sector, mix, rule.spacing, edges, 8 * row + (int)kind, Tier.Cover))
                if (Sprout(mix, rule, plants, spot) is { } plant) yield return plant;
        }
    }

    GroundPlantField.Placement? Sprout(FoliageMix mix, in CoverRule rule, FoliageMix.CoverPlant[] plants, Spot spot)
    {
        var (point, edge) = (spot.Point, spot.Verge.Edge);
        float drift = Maths.SmoothRamp(0.25f, 0.6f, GrovePatch.Smooth(point.X, point.Y, DriftSize, mix.seed + 20 + (int)plants[0].kind));
        float fading = rule.fade > 0f ? Maths.Clamp01((rule.maxEdge - edge) / rule.fade) : 1f;
        if (spot.Chance.Next01() > rule.density * drift * fading) return null;
        if (roadside.Under(point, out float ground) != Roadside.Surface.Ground || !roadside.IsFree(point, spot.Verge)) return null;

        // What grows far below the road's edge is never seen from it.
        if (ground < spot.Verge.RoadHeight - 2f || !roadside.IsClearOfStrips(point, kind => kind.clearCover)) return null;
        return Root(mix, plants, spot, ground, size: 1f);
    }

    GroundPlantField.Placement Root(FoliageMix mix, FoliageMix.CoverPlant[] plants, Spot spot, float ground, float size)
    {
        var (point, edge) = (spot.Point, spot.Verge.Edge);
        var plant = PlantChoice.InPatch(plants, point, 2f * DriftSize, mix, ref spot.Chance);
        int variant = choice.Cover(plant, ref spot.Chance);
        float scale = Math.Min(size * spot.Chance.Range(plant.scaleRange.X, plant.scaleRange.Y), edge / choice.CoverModels[variant].radius);
        if (plant.kind == CoverKind.Shrub) StepBack(spot.Verge, choice.CoverModels[variant].radius * scale / 2f, ref point, ref ground);
        // Always somewhat askew: a card that drivers see squarely is thin as a blade from across the road.
        float askew = spot.Chance.NextSigned();
        float yaw = Turn.Heading(g.Sample(spot.Verge.Sample).forward) + MathF.CopySign(20f, askew) + 22f * askew + 180f * spot.Chance.Range(0, 2);
        return new GroundPlantField.Placement
        {
            position = point.AtHeight(ground - 0.08f * scale),
            variant = variant,
            scale = scale,
            yawDegrees = Maths.Repeat(yaw, 360f),
            tintSeed = spot.Chance.Range(90, 256),
            shade = spot.Chance.Range(0f, 0.3f),
        };
    }

    /// <summary>The closed foot of a shrub would hang before the wall that it grows behind.</summary>
    void StepBack(in Verge verge, float room, ref Vector2 point, ref float ground)
    {
        var back = point + g.Sample(verge.Sample).right.XZ * verge.Side * Math.Max(0f, room - RoomBehindWall(verge));
        if (roadside.Under(back, out float height) == Roadside.Surface.Ground) (point, ground) = (back, height);
    }
}
