/*
 * Plants the level's vegetation and builds the mountainside beyond the road, then writes both into
 * Game. BakeForest runs a chain of named steps in which each takes the results of those before it:
 * roadside, land, cover and land mesh first, then plants, and last what depends on the finished
 * plants, such as sight, sun cover and the map from above. Plant fills one slot per sector, and
 * WriteFoliage turns the slots into game data. Game must already hold its sector grouping,
 * visibility and sun cover.
 */
using Vantor.Environment;

namespace Vantor.Bakery.Levels;

// The forest comes last: it stands on the meshed ground and keeps clear of all that is built.
public sealed partial class LevelBaker
{
    /// <summary>The colours that the mountainside's shader has for its woods.</summary>
    const int WoodColours = 4;

    FoliageBuild BakeForest()
    {
        // Without a default mix nothing here touches Game, and the caller gets null.
        if (data.foliage?.defaultMix is not { } mix) return null;
        var roadside = Step("roadside", () => new Roadside(Layout, ground, Build.sectors));
        var land = Step("land", () => LandShaper.Shape(roadside, mix, threads));
        var landCover = Step("land cover", () => new LandCover(land, mix, threads));
        var landMesh = Step("land mesh", () => new LandMesher(land));
        var choice = new PlantChoice(data.foliage);
        var planter = new Planter(roadside, land, landCover, choice);
        var plants = Step("plants", () => Plant(planter, choice));
        // Must come before the cards, which are made from the trees that remain.
        Step("crowded trees", new CrowdedTrees(g, plants).TakeAway);
        Step("cards", () => WriteFoliage(plants));

        // A lookup gives an empty sequence for a tile without groves, so every tile still gets a
        // mesh at its own index.
        var groves = Step("groves", () => planter.Groves().ToLookup(grove => landMesh.TileAt[land.IndexNear(grove.position.XZ)]));
        // Samples the middle of four equal shares, 0.125, 0.375, 0.625 and 0.875, so a cluster of
        // great weight can fill several colours.
        var woods = Enumerable.Range(0, WoodColours).Select(i => PlantChoice.ByWeight(mix.clusters, (i + 0.5f) / WoodColours));
        var mountainside = Game.mountainside = new Mountainside
        {
            ground = landMesh.Tiles,
            groves = [.. landMesh.Tiles.Select((_, tile) => TreeCards.Write(new Mesh(), groves[tile], choice.Models))],
            groundMaterial = landCover.Paint([.. woods.Select(choice.ColourOf)]),
            groveMaterial = mix.mountain.groves,
            hamlets = planter.HamletLights(),
            hamletMaterial = mix.mountain.hamlets,
        };
        var sight = new LandSight(roadside, land, landMesh.TileAt);
        float groveReach = mix.mountain.groves.Properties.GetVector(FoliageDrawer.FadeRangeId).W;
        // The table is made from the mountainside itself, so its ground and groves have to be set
        // by now.
        mountainside.sight = Step("sight", () => sight.Table(mountainside, groveReach, plants.style.ImpostorRange.W, threads));
        Step("sun cover", () => sight.CoverSun(Game.sunCover, plants, threads));
        Game.leafWind = LeafStretches.Of(Layout, roadside, choice);
        Game.aboveMap = Step("map from above", () => AboveMapPainter.Paint(roadside, plants, Game));
        return plants;
    }

    T Step<T>(string name, Func<T> work)
    {
        T result = default;
        // The braces make this lambda fit only the overload without a result. As a bare expression
        // it would bind to this method again and recurse without end.
        Step(name, () => { result = work(); });
        return result;
    }

    FoliageBuild Plant(Planter planter, PlantChoice choice)
    {
        var plants = new FoliageBuild { style = data.foliage.style, models = choice.Models, coverModels = choice.CoverModels };
        // The slots must exist before the loop, in which a sector writes only to its own.
        plants.Resize(Build.sectors.Count);
        ForEachSector(sector =>
        {
            var (trees, cover) = (plants.sectors[sector], plants.cover[sector]) = (planter.Trees(sector), planter.Cover(sector));
            var boxes = trees.Select(tree => TreeCards.BoxOf(tree, choice.Models[tree.variant]));
            // Both corners of each box count, so the bounds hold whole trees and not just their
            // positions. An empty sector keeps its default bounds.
            if (trees.Length > 0) plants.bounds[sector] = Bounds.Around([.. boxes.SelectMany(box => new[] { box.Min, box.Max })]);
            if (cover.Length > 0) plants.coverBounds[sector] = Bounds.Around([.. cover.Select(plant => plant.position)]);
        });
        return plants;
    }

    void WriteFoliage(FoliageBuild plants)
    {
        // Flags the variants that occur: 0, 2 and 2 with a count of 4 give true, false, true,
        // false. The set is built once, when the method group is formed.
        static bool[] Used(IEnumerable<int> variants, int count) => [.. Enumerable.Range(0, count).Select(variants.ToHashSet().Contains)];

        plants.ToGame(Game);
        // One mesh per group, in the order of the groups; the last group may hold fewer sectors.
        Game.treeCards = [.. plants.sectors.Chunk(Game.sectorsPerGroup)
            .Select(group => TreeCards.Write(new Mesh(), group.SelectMany(sector => sector), plants.models))];
        Game.foliageModels = new FoliageModels();
        Game.foliageModels.Store(plants.models, Used(Game.trees.Select(tree => (int)tree.variant), plants.models.Length),
            plants.coverModels, Used(Game.cover.Select(plant => (int)plant.variant), plants.coverModels?.Length ?? 0));

        // One viewpoint per road segment, at the segment's first sample.
        RoadSample[] eyes = [.. Enumerable.Range(0, g.SegmentCount).Select(segment => g.Sample(g.SegmentStart(segment)))];
        Game.foliageCapacity = FoliageCapacity.Measure(plants, plants.models, plants.coverModels,
            [.. eyes.Select(eye => eye.position)], [.. eyes.Select(eye => eye.right)], Game.visibility);
    }
}
