using Vantor.Environment;

namespace Vantor.Bakery.Levels;

/// <summary>
/// Plants a level. Trees stand on jittered grids that are fixed to the world, so bends neither crowd nor thin them, and every
/// place draws its own chance, so that no edit moves the trees of another place.
/// </summary>
public sealed partial class Planter(Roadside roadside, LandGrid land, LandCover landCover, PlantChoice choice)
{
    /// <summary>A plant that a window would cut to less than this share of its size is left out.</summary>
    const float LeastCut = 0.55f;

    /// <summary>Of its width: how far a crown keeps from the asphalt.</summary>
    const float CrownRoom = 0.36f;

    /// <summary>
    /// Level ground takes only a share of the groves' grid; the rest is for steep slopes, which have more ground and show all of it.
    /// </summary>
    const float GroveSpacing = 5.5f, LevelShare = 0.125f;

    enum Tier { Trees, Bushes, Groves, Overhangs, Cover, Hamlets, Litter }

    readonly LevelGeometry g = roadside.Layout.Geometry;
    readonly LevelFoliage foliage = roadside.Layout.Data.foliage;

    IEnumerable<FoliageMix> Mixes => foliage.zones.Select(zone => zone.mix).Prepend(foliage.defaultMix).Distinct();

    /// <summary>Nearest to the road first, so that what is drawn later is mostly hidden already.</summary>
    public TreeField.Placement[] Trees(int sector)
    {
        List<(TreeField.Placement? Tree, float Edge)> planted = [.. Overhangs(sector), .. SetByHand(sector), .. OnBuildings(sector)];
        foreach (var mix in Mixes)
        {
            planted.AddRange(Beside(sector, mix, mix.spacing, mix.band, Tier.Trees).Select(spot => (Tree(mix, spot), spot.Verge.Edge)));
            planted.AddRange(Beside(sector, mix, mix.bushes.spacing, mix.bushes.maxEdge, Tier.Bushes)
                .Select(spot => (Bush(mix, spot), spot.Verge.Edge)));
        }
        return [.. planted.Where(each => each.Tree != null).OrderBy(each => each.Edge).Select(each => each.Tree.Value)];
    }

    /// <summary>The clusters and rocks of the whole mountainside, nearest to the road first.</summary>
    public IEnumerable<TreeField.Placement> Groves()
    {
        const float Beside = 60f;
        var mix = foliage.defaultMix;
        Verge VergeAt(Vector2 point) =>
            roadside.Near(point, Beside) ?? roadside.From(land.nearestSample[land.IndexNear(point)], point);
        return Grid(land.Area, GroveSpacing, mix, Tier.Groves)
            .Where(place => land.Sample(land.roadDistance, place.Point) < mix.farTo)
            .Select(place => new Spot(place.Point, VergeAt(place.Point), place.Chance))
            .OrderBy(spot => spot.Verge.Edge).Select(Grove).OfType<TreeField.Placement>();
    }

    record struct Spot(Vector2 Point, Verge Verge, Xorshift Chance)
    {
        public Xorshift Chance = Chance;
    }

    static Xorshift ChanceAt(int x, int y, FoliageMix mix, Tier tier) =>
        new(ScatterMeshBuilder.Hash(Noise.Hash(x, y), (uint)(mix.seed * 16 + (int)tier)));

    static IEnumerable<(Vector2 Point, Xorshift Chance)> Grid(Rect area, float spacing, FoliageMix mix, Tier tier)
    {
        Int2 low = Int2.Floor(area.Min / spacing), high = Int2.Floor(area.Max / spacing);
        for (int y = low.Y; y <= high.Y; y++)
        {
            for (int x = low.X; x <= high.X; x++)
            {
                var chance = ChanceAt(x, y, mix, tier);
                yield return (new Vector2(x + chance.Range(0.1f, 0.9f), y + chance.Range(0.1f, 0.9f)) * spacing, chance);
            }
        }
    }

    /// <summary>The places of a grid that are nearer to this sector than to any other and belong to a mix.</summary>
    IEnumerable<Spot> Beside(int sector, FoliageMix mix, float spacing, float maxEdge, Tier tier)
    {
        g.SectorSamples(sector, out int first, out int count);
        RoadSample[] samples = [.. Enumerable.Range(first, count).Select(i => g.Sample(g.Wrap(i)))];
        bool GrowsAt(int sample, int side) => roadside.Mix(new Verge(g.Wrap(sample), side, 0f, 0f)) == mix;
        if (!Enumerable.Range(first, count).Any(i => GrowsAt(i, Sides.Left) || GrowsAt(i, Sides.Right))) yield break;

        float reach = maxEdge + samples.Max(sample => Math.Max(sample.widthLeft, sample.widthRight));
        var box = Bounds.Around([.. samples.Select(sample => sample.position)]).Grown(reach);
        foreach (var (point, chance) in Grid(Rect.FromMinMax(box.Min.XZ, box.Max.XZ), Math.Max(1f, spacing), mix, tier))
        {
            if (roadside.Near(point, reach) is { } verge && verge.Edge <= maxEdge && roadside.SectorOf(verge.Sample) == sector
                && roadside.Mix(verge) == mix)
                yield return new Spot(point, verge, chance);
        }
    }

    TreeField.Placement? Tree(FoliageMix mix, Spot spot)
    {
        var (point, edge) = (spot.Point, spot.Verge.Edge);
        float thickness = Maths.SmoothRamp(0.2f, 0.42f, GrovePatch.Smooth(point.X, point.Y, mix.patchSize, mix.seed + 7));
        float clear = g.Clear(spot.Verge.Sample, spot.Verge.Side) - g.Sample(spot.Verge.Sample).Width(spot.Verge.Side);
        if (edge < Math.Max(mix.minEdge, clear) || spot.Chance.Next01() > mix.density * thickness * (1f - 0.62f * edge / mix.band))
            return null;
        if (landCover.IsMeadow(point) || PlantChoice.InPatch(mix.trees, point, mix.patchSize, mix, ref spot.Chance) is not { } plant)
            return null;

        float growth = plant.noGiant ? 1f : mix.Giants.TreeScale(point.X, point.Y, edge);
        var tree = Stand(plant, spot, growth, shade: 0.3f * Maths.SmoothRamp(0f, 2f * mix.lightFrom, edge));
        return mix.silhouetteFrom > 0f && edge >= mix.silhouetteFrom && tree is { } far ? far with { silhouette = true } : tree;
    }

    TreeField.Placement? Bush(FoliageMix mix, Spot spot)
    {
        const float Reach = 1.5f, Rooted = 0.1f, SteepestForRock = 0.6f;
        if (spot.Verge.Edge < mix.bushes.minEdge || spot.Chance.Next01() >= mix.bushes.density
            || PlantChoice.InPatch(mix.bigBushes, spot.Point, mix.patchSize / 3f, mix, ref spot.Chance) is not { } plant) return null;
        var slope = SlopeAt(spot.Point, Reach);
        if (Stand(plant, spot, 1f, shade: 0f) is not { } bush) return null;

        // A leaning boulder would look like a shard that sticks in the bank.
        if (Steepness(slope) > SteepestForRock && choice.Models[bush.variant].leafColour.A == 0) return null;
        float depth = foliage.style.sink - Rooted + FootDepth(choice.Models[bush.variant]) * bush.scale;
        return Lean(bush with { position = bush.position + Vector3.Up * depth * Steepness(slope) }, slope);
    }

    /// <summary>On a slope what is broad leans with the ground and stands on it, or it would be cut off along a slanting line.</summary>
    static TreeField.Placement Lean(TreeField.Placement bush, Vector2 slope) => bush with
    {
        yawDegrees = Maths.Repeat(Turn.Heading(-slope.AtHeight(0f)), 360f),
        tiltDegrees = 16f * Steepness(slope),
    };

    /// <summary>It is 1 where a metre rises by 0.7 or more.</summary>
    static float Steepness(Vector2 slope) => Maths.Clamp01(slope.Length() / 0.7f);

    /// <summary>How many metres the ground rises a metre, along x and along z.</summary>
    Vector2 SlopeAt(Vector2 point, float reach)
    {
        float HeightAt(Vector2 place) => roadside.Under(place, out float ground) == Roadside.Surface.None ? land.FootAt(place) : ground;
        float Rise(Vector2 offset) => (HeightAt(point + offset) - HeightAt(point - offset)) / (2f * reach);
        return new Vector2(Rise(Vector2.UnitX * reach), Rise(Vector2.UnitY * reach));
    }

    TreeField.Placement? Grove(Spot spot)
    {
        const float Nearest = 10f, GroveDrawnNearer = 5f, EdgeDrawnFarther = 4f;
        var (mix, point, edge) = (foliage.defaultMix, spot.Point, spot.Verge.Edge);
        if (edge < Nearest || IsAtShore(point)) return null;

        // On a short steep bank the land's smoothed normal is too level.
        var normal = land.NormalAt(land.IndexNear(point));
        float level = Math.Min(normal.Y, 1f / MathF.Sqrt(1f + SlopeAt(point, 2f).LengthSquared()));
        float behind = BehindForestEdge(spot.Verge, mix.clusterFrom);
        if (behind < mix.farBehind) return null;

        // Broad cards close behind the forest's edge would cut through it, so small ones stand there, and more of them. Thinner groves are larger,
        // so that they still close. Their yaw looks down the slope, which lets any sun shape the mountain.
        float room = Math.Min(behind - mix.farBehind, edge - mix.clusterFrom + 10f);
        float size = Maths.Lerp(0.5f, 1f, room / 10f);
        float kept = Maths.Lerp(1f, mix.farDensity, (edge - mix.clusterFrom) / 260f);
        if (Thinning(point) > kept * mix.clusterShare * LevelShare / (level * Maths.Square(level * size))) return null;
        if (WhatGrowsFarOut(mix, point, ref spot.Chance) is not { } plant) return null;
        float growth = size * MathF.Pow(kept, -0.3f);
        if (Stand(plant, spot, growth, shade: 0.17f, crownRoom: 0.5f) is not { } grove) return null;

        // The shaders draw a grove nearer than it stands, and the forest's edge farther: seen aslant, they would still cut each other.
        float half = choice.Models[grove.variant].width * grove.scale / 2f, free = MathF.Sqrt(Math.Max(0f, behind * behind - half * half));
        float hemmed = 1f - Maths.Clamp01((free - EdgeDrawnFarther) / GroveDrawnNearer);
        return BelowLawn(grove, spot.Verge) with { silhouette = true, yawDegrees = Turn.Heading(normal), hemmed = hemmed };
    }

    /// <summary>A grove's foot reaches below the ground, and would stand in the water there.</summary>
    static bool IsAtShore(Vector2 point)
    {
        const float Room = 6f;
        return WaterSpans.At(point, out _, out float pastShore) && pastShore > -Room;
    }

    /// <summary>
    /// Behind level ground that falls away at its end, a strip of a crown would seem to lie on the lawn. There a grove stays so low that it is hidden,
    /// since other bends look at that slope.
    /// </summary>
    TreeField.Placement BelowLawn(in TreeField.Placement grove, in Verge verge)
    {
        const float Eye = 2f, LevelDrop = 1f, LeastSeen = 0.6f, Room = 0.8f;
        var (road, rim) = (g.Sample(verge.Sample).position, roadside.Rims[Sides.Index(verge.Side)][verge.Sample]);
        float fall = road.Y + Eye - rim.Y, beyond = Vector2.Distance(grove.position.XZ, road.XZ) / Vector2.Distance(rim.XZ, road.XZ);
        float hidden = (road.Y + Eye - fall * beyond - grove.position.Y) / (choice.Models[grove.variant].height * grove.scale);
        bool strip = fall < Eye + LevelDrop && hidden > 1f - LeastSeen;
        return strip ? grove with { scale = grove.scale * Math.Min(1f, Room * hidden) } : grove;
    }

    /// <summary>From 0 to 1, and unlike its neighbours': drawn by lot, the places left out would gather to bare patches.</summary>
    static float Thinning(Vector2 point)
    {
        var cell = Int2.Floor(point / GroveSpacing);
        return Maths.Repeat(0.7549f * cell.X + 0.5698f * cell.Y, 1f);
    }

    /// <summary>
    /// How far behind the forest's edge a place lies; less than 0 before it. Endless where there is hardly an edge, and before one that is far out.
    /// </summary>
    float BehindForestEdge(in Verge verge, float farOut)
    {
        const float Near = 20f, Low = 0.3f;
        ref readonly var road = ref g.Sample(verge.Sample);
        float behind = road.Width(verge.Side) + verge.Edge - g.Edge(verge.Sample, verge.Side);
        bool open = behind < 0f ? verge.Edge >= farOut : behind < Near && RibbonMesher.Scale(g, verge.Sample, verge.Side) < Low;
        return open ? float.MaxValue : behind;
    }

    /// <summary>A few lone trees stand in the meadows and cling to the rocks; cliffs are clad in crags alone, or they would be bare triangles.</summary>
    FoliageMix.Plant WhatGrowsFarOut(FoliageMix mix, Vector2 point, ref Xorshift chance)
    {
        const float LoneShare = 0.2f, StandBlur = 0.2f;
        bool rock = landCover.IsRock(point);
        if (!rock && !landCover.IsMeadow(point))
            return PlantChoice.ByWeight(mix.clusters, landCover.Stand(point) + StandBlur * chance.NextSigned());
        bool lone = chance.Next01() < LoneShare && !landCover.IsCliff(point);
        return PlantChoice.ByWeight(lone ? mix.trees : rock ? mix.mountain.rocks : [], chance.Next01());
    }

    IEnumerable<(TreeField.Placement?, float)> Overhangs(int sector)
    {
        foreach (var (mix, rule) in Mixes.SelectMany(mix => mix.overhangs.Select(rule => (mix, rule))))
        {
            foreach (var found in Along(sector, mix, rule.spacing, rule.trunkFromEdge, TreeFieldData.StableHash(rule.prefab),
                Tier.Overhangs))
            {
                var spot = found;
                if (spot.Chance.Next01() > rule.chance || Stand(rule, spot, 1f, shade: 0f, crownRoom: 0f) is not { } tree) continue;
                var box = TreeCards.BoxOf(tree, choice.Models[tree.variant]);
                if (box.Center.Y - spot.Verge.RoadHeight >= rule.clearance && box.Extents.X - spot.Verge.Edge >= rule.minInvasion)
                    yield return (tree, 0f);
            }
        }
    }

    IEnumerable<(TreeField.Placement?, float)> SetByHand(int sector)
    {
        foreach (var tree in foliage.trees)
        {
            float along = roadside.Layout.Along(tree.node, tree.offset);
            if (roadside.Layout.SectorAt(along) != sector) continue;
            roadside.Ground.PointAt(along, tree.Side, tree.Out, out var foot);
            yield return (new() { position = foot, scale = tree.scale, variant = tree.variant, yawDegrees = tree.yaw * 360f / 256f }, 0f);
        }
    }

    /// <summary>Places about every so many metres along both sides of a sector, between two distances from the asphalt.</summary>
    IEnumerable<Spot> Along(int sector, FoliageMix mix, float spacing, Vector2 edges, int row, Tier tier)
    {
        var (layout, record) = (roadside.Layout, roadside.Layout.Sectors[sector]);
        spacing = Math.Max(0.2f, spacing);
        for (int step = Maths.CeilToInt(record.alongStart / spacing); step * spacing < record.alongEnd; step++)
        {
            for (int side = Sides.Left; side <= Sides.Right; side += 2)
            {
                var chance = ChanceAt(step, 3 * row + side, mix, tier);
                float along = Math.Min((step + chance.Next01()) * spacing, layout.Length - 0.01f), edge = chance.Range(edges.X, edges.Y);
                int sample = layout.SampleAt(along);
                var verge = new Verge(sample, side, edge, g.Sample(sample).position.Y);
                if (roadside.Mix(verge) == mix)
                    yield return new Spot(layout.Point(along, side).XZ + g.Sample(sample).right.XZ * side * edge, verge, chance);
            }
        }
    }

    /// <summary>Sets a plant on whatever ground is at a spot; null where it has no room.</summary>
    TreeField.Placement? Stand(FoliageMix.Plant plant, Spot spot, float growth, float shade, float crownRoom = CrownRoom)
    {
        var surface = roadside.Under(spot.Point, out float ground);
        if (surface == Roadside.Surface.Built || !roadside.IsFree(spot.Point, spot.Verge)) return null;
        if (surface == Roadside.Surface.Ground && !roadside.IsClearOfFurniture(spot.Point)) return null;
        if (surface == Roadside.Surface.Ground && !roadside.IsClearOfStrips(spot.Point, kind => kind.clearTrees)) return null;

        int variant = choice.Tree(plant, ref spot.Chance);
        var model = choice.Models[variant];
        float wanted = spot.Chance.Range(plant.scaleRange.X, plant.scaleRange.Y) * growth;
        float foot = (surface == Roadside.Surface.None ? land.FootAt(spot.Point) : ground) - foliage.style.sink - FootDepth(model) * wanted;
        float scale = Math.Min(wanted, (Ceiling(spot, foot) - foot) / model.height);
        if (crownRoom > 0f) scale = Math.Min(scale, spot.Verge.Edge / ((roadside.IsAtTunnel(spot.Verge) ? 0.6f : crownRoom) * model.width));
        scale = Math.Min(scale, roadside.ToPole(spot.Point) / (CrownRoom * model.width));
        if (FootDepth(model) > 0f) scale = Math.Min(scale, RoomBehindWall(spot.Verge) / (0.5f * model.width));
        if (scale < LeastCut * wanted) return null;
        return new TreeField.Placement
        {
            position = spot.Point.AtHeight(foot),
            variant = variant,
            scale = scale,
            yawDegrees = spot.Chance.Range(0f, 360f),
            shade = Maths.Clamp01(shade + spot.Chance.Range(0f, 0.18f)),
        };
    }

    /// <summary>A crown may also stand before land that already hides the view, as high as that does.</summary>
    float Ceiling(in Spot spot, float foot)
    {
        const float Step = 20f, LeastRise = 0.06f;
        var (verge, rise) = (spot.Verge, 0f);
        var away = (spot.Point - g.Sample(verge.Sample).Plan).Normalized();
        for (float behind = Step; behind <= 3f * Step; behind += Step)
            rise = Math.Max(rise, (land.HeightAt(spot.Point + away * behind) - verge.RoadHeight) / (verge.Edge + behind));
        float open = roadside.Ceiling(verge, foot);
        return rise < LeastRise ? open : Math.Max(open, verge.RoadHeight + rise * verge.Edge);
    }

    /// <summary>A foot that is broad and set deep would stick out of the wall before it.</summary>
    float RoomBehindWall(in Verge verge) =>
        verge.Edge < 2f * WidestWall && Crest(g.Sample(verge.Sample), verge.Side, CrestRise) is { } crest ? verge.Edge - crest : float.MaxValue;

    /// <summary>A card that is broad at its foot is set deep, or its downhill corner would hang in the air.</summary>
    static float FootDepth(TreeField.Variant model) => model.width > 1.25f * model.height ? 0.1f * model.width : 0f;
}
