using Vantor.Environment;

namespace Vantor.Bakery.Levels;

/// <summary>Turns the names in a mix into models of a level's palette.</summary>
public sealed class PlantChoice(LevelFoliage foliage)
{
    readonly Dictionary<string, int[]> trees = IndicesByName(foliage.palette.Select(entry => entry.template));
    readonly Dictionary<string, int[]> cover = IndicesByName(foliage.coverPalette.Select(entry => entry.template));

    public TreeField.Variant[] Models { get; } = foliage.Snapshots();
    public GroundPlantField.Variant[] CoverModels { get; } = foliage.CoverSnapshots();

    /// <summary>The names in a mix that the palette lacks.</summary>
    public IEnumerable<string> Unknown(FoliageMix mix) =>
        mix.trees.Concat(mix.clusters).Concat(mix.bigBushes).Concat(mix.overhangs).Concat(mix.mountain.rocks)
            .Where(plant => !trees.ContainsKey(plant.prefab)).Concat(mix.cover.Where(plant => !cover.ContainsKey(plant.prefab)))
            .Select(plant => plant.prefab);

    /// <summary>The plant at a share of the summed weights; null when there is none to choose.</summary>
    public static T ByWeight<T>(T[] plants, float share) where T : FoliageMix.Plant
    {
        float left = share * plants.Sum(plant => plant.weight);
        return Array.Find(plants, plant => (left -= plant.weight) < 0f) ?? plants.LastOrDefault();
    }

    /// <summary>Most plants of a patch are of the patch's own kind.</summary>
    public static T InPatch<T>(T[] plants, Vector2 point, float patchSize, FoliageMix mix,
        ref Xorshift chance) where T : FoliageMix.Plant =>
        ByWeight(plants,
            chance.Next01() < mix.patchFollow ? GrovePatch.Sample(point.X, point.Y, patchSize, mix.seed).Selector : chance.Next01());

    public int Tree(FoliageMix.Plant plant, ref Xorshift chance) => OneOf(trees[plant.prefab], ref chance);

    public int Cover(FoliageMix.Plant plant, ref Xorshift chance) => OneOf(cover[plant.prefab], ref chance);

    /// <summary>One of a plant's pictures in their order; the last when there are not so many.</summary>
    public int Cover(FoliageMix.Plant plant, int picture) => cover[plant.prefab] is var own ? own[Math.Min(picture, own.Length - 1)] : 0;

    public Color ColourOf(FoliageMix.Plant plant) => Models[trees[plant.prefab][0]].leafColour;

    static int OneOf(int[] indices, ref Xorshift chance) => indices[chance.Range(0, indices.Length)];

    static Dictionary<string, int[]> IndicesByName(IEnumerable<string> names) =>
        names.Index().GroupBy(entry => entry.Item, entry => entry.Index).ToDictionary(group => group.Key, group => group.ToArray());
}
