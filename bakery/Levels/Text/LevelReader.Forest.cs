/*
 * Turns forest lines into the level's foliage. Data.foliage decides what a line means: while it is
 * null ReadForest hands the line to StartForest, which sets it, and from then on to AddForestZone,
 * which appends to it. Bad names are reported and reading goes on, so a zone can hold a null mix.
 */
using Vantor.Environment;

namespace Vantor.Bakery.Levels;

public sealed partial class LevelReader
{
    const string MixFolder = $"{StyleFolder}/Forest", PlantPalette = "Foliage/Plants";

    /// <summary>The first forest line gives the mix of the whole level and its mountain; later ones give stretches another.</summary>
    void ReadForest(LineWords words)
    {
        string name = words.Word("the forest's mix");
        var mix = Assets.Load<FoliageMix>($"{MixFolder}/{name}");
        if (mix == null) words.Fault($"there is no forest \"{name}\"", Among(MixFolder, name ?? ""));
        if (Data.foliage == null) StartForest(words, mix);
        else AddForestZone(words, mix);

        // This has to follow the branch above, because PlantChoice is given the foliage that
        // StartForest sets.
        foreach (string plant in mix == null ? [] : new PlantChoice(Data.foliage).Unknown(mix))
            words.Fault($"the forest \"{name}\" wants an unknown plant, \"{plant}\"", $"add it to content/{PlantPalette}.plants");
    }

    void StartForest(LineWords words, FoliageMix mix)
    {
        var plants = Assets.Load<LevelFoliage>(PlantPalette) ?? new LevelFoliage();
        // The level gets a LevelFoliage of its own that takes over the style and palettes, so the
        // mix and the later zones are not written into the loaded asset.
        Data.foliage =
            new LevelFoliage { style = plants.style, palette = plants.palette, coverPalette = plants.coverPalette, defaultMix = mix };
        if (Data.foliage.Snapshots() == null) words.Fault("the plants cannot be drawn", $"mend content/{PlantPalette}.plants");
        // A null mix passes, as ReadForest has already reported it.
        if (mix is not (null or { clusters.Length: > 0, mountain: { material: not null, groves: not null } }))
            words.Fault($"the forest \"{mix.Name}\" has no mountain",
                "begin with one that has clusters and a mountain with its two materials");
    }

    void AddForestZone(LineWords words, FoliageMix mix)
    {
        // The index of the choice less one is the side: L gives -1, LR 0 and R 1. Without a usable
        // word the zone counts as LR.
        int side = (words.AsChoice(words.Word("the side"), "the side", "L", "LR", "R") ?? 1) - 1;
        var (from, to) = Range(words);
        Data.foliage.zones.Add(new FoliageZone
        {
            label = mix?.Name,
            mix = mix,
            side = side,
            fromNode = from.Node,
            fromOffset = from.Offset,
            toNode = to.Node,
            toOffset = to.Offset,
        });
    }
}
