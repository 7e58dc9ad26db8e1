/*
 * Holds plants sector by sector and converts them to and from the flat, packed records of a
 * LevelGame. ToGame joins the sector arrays into one run with a table of starts, and rounds
 * angles, tilt and shade to bytes; FromGame cuts the run up again and widens the bytes. The round
 * trip is lossy, and silhouette trees do not survive it. Both directions have to use the same
 * scales, so a change to one needs its counterpart in the other and alters how stored levels read.
 */
using Vantor.Track;

namespace Vantor.Environment;

/// <summary>A level's trees and ground cover by sector. A sector that has none has no array.</summary>
public sealed class FoliageBuild
{
    /// <summary>
    /// Fits a full turn into a byte: 90 degrees is stored as 64 and read back as 90, and 90.5 falls
    /// on the same step.
    /// </summary>
    const float DegreesAStep = 360f / 256f;

    public FoliageStyle style;
    /// <summary>
    /// FromGame leaves this null, so a build read from a level is drawn only if stored models are
    /// passed to FoliageDrawer.Create.
    /// </summary>
    public TreeField.Variant[] models;
    public GroundPlantField.Variant[] coverModels;
    public TreeField.Placement[][] sectors = [];
    public GroundPlantField.Placement[][] cover = [];
    public Bounds[] bounds = [], coverBounds = [];

    /// <summary>
    /// The cast turns a negative sector into a huge number, so one comparison rejects both ends.
    /// </summary>
    public int Count(int sector) => (uint)sector < sectors.Length ? sectors[sector]?.Length ?? 0 : 0;

    public int CoverCount(int sector) => (uint)sector < cover.Length ? cover[sector]?.Length ?? 0 : 0;

    /// <summary>
    /// Keeps the four arrays equally long, since they share the sector number as index. Remaining
    /// sectors keep their contents; new ones start as null.
    /// </summary>
    public void Resize(int sectorCount)
    {
        Array.Resize(ref sectors, sectorCount);
        Array.Resize(ref bounds, sectorCount);
        Array.Resize(ref cover, sectorCount);
        Array.Resize(ref coverBounds, sectorCount);
    }

    /// <summary>Silhouette trees are left out: they live on in the baked cards only.</summary>
    public void ToGame(LevelGame game)
    {
        // Tilt is stored as a share of the style's: where that is 10, a tree tilted by 2 becomes
        // 51. The 1 avoids a division by zero.
        float tiltScale = style?.tilt > 0.001f ? style.tilt : 1f;
        (game.foliageStyle, game.treeBounds, game.coverBounds) = (style, [.. bounds], [.. coverBounds]);
        (game.trees, game.treeStart) =
            Flatten(sectors.Select(trees => (trees ?? []).Where(tree => !tree.silhouette).Select(tree => new LevelGameTree
            {
                position = tree.position,
                scale = tree.scale,
                variant = (byte)tree.variant,
                yaw = Byte(tree.yawDegrees / DegreesAStep),
                tilt = Byte(tree.tiltDegrees / tiltScale * 255f),
                tiltDirection = Byte(tree.tiltDirectionDegrees / DegreesAStep),
                shade = Byte(tree.shade * 255f),
            })));
        (game.cover, game.coverStart) = Flatten(cover.Select(plants => (plants ?? []).Select(plant => new LevelGamePlant
        {
            position = plant.position,
            scale = plant.scale,
            variant = (byte)plant.variant,
            yaw = Byte(plant.yawDegrees / DegreesAStep),
            tint = (byte)plant.tintSeed,
            tilt = Byte(plant.tiltDegrees / GroundPlantField.MaxTiltDegrees * 255f),
            tiltDirection = Byte(plant.tiltDirectionDegrees / DegreesAStep),
            shade = Byte(plant.shade * 255f),
        })));
    }

    /// <summary>Null for a level without foliage. The models are not read: they are in the level's <see cref="FoliageModels"/>.</summary>
    public static FoliageBuild? FromGame(LevelGame game)
    {
        // A sector's end is the next sector's start, so the table needs one entry more than there
        // are sectors.
        if (game?.foliageStyle == null || game.treeStart.Length != game.sectorCount + 1) return null;
        var build = new FoliageBuild { style = game.foliageStyle };
        build.Resize(game.sectorCount);
        // Cover is optional: if its table does not fit, the trees are still read.
        bool hasCover = game.coverStart.Length == game.treeStart.Length;
        for (int sector = 0; sector < game.sectorCount; sector++)
        {
            // An empty slice leaves the sector's array null and its bounds at their default.
            if (game.trees[game.treeStart[sector]..game.treeStart[sector + 1]] is { Length: > 0 } trees)
                (build.sectors[sector], build.bounds[sector]) = (Array.ConvertAll(trees, build.Read), game.treeBounds[sector]);
            if (hasCover && game.cover[game.coverStart[sector]..game.coverStart[sector + 1]] is { Length: > 0 } plants)
                (build.cover[sector], build.coverBounds[sector]) = (Array.ConvertAll(plants, Read), game.coverBounds[sector]);
        }
        return build;
    }

    /// <summary>
    /// Clamping comes before the cast, so a value out of range stops at 0 or 255 instead of
    /// wrapping.
    /// </summary>
    static byte Byte(float value) => (byte)Math.Clamp(Maths.RoundToInt(value), 0, 255);

    /// <summary>
    /// Sectors of 3, 0 and 2 records give the starts 0, 3, 3, 5; the equal pair marks the empty
    /// sector.
    /// </summary>
    static (T[] All, int[] Starts) Flatten<T>(IEnumerable<IEnumerable<T>> bySector)
    {
        List<T> all = [];
        List<int> starts = [0];
        foreach (var records in bySector)
        {
            all.AddRange(records);
            starts.Add(all.Count);
        }
        return ([.. all], [.. starts]);
    }

    /// <summary>
    /// Takes the scale of the tilt from the style, so FromGame has to set that before it converts
    /// any tree.
    /// </summary>
    TreeField.Placement Read(LevelGameTree tree) => new()
    {
        position = tree.position,
        scale = tree.scale,
        variant = tree.variant,
        yawDegrees = tree.yaw * DegreesAStep,
        tiltDegrees = tree.tilt * style.tilt / 255f,
        tiltDirectionDegrees = tree.tiltDirection * DegreesAStep,
        shade = tree.shade / 255f,
    };

    /// <summary>
    /// Can be static because cover tilt is scaled by a constant and not by the style.
    /// </summary>
    static GroundPlantField.Placement Read(LevelGamePlant plant) => new()
    {
        position = plant.position,
        scale = plant.scale,
        variant = plant.variant,
        tintSeed = plant.tint,
        yawDegrees = plant.yaw * DegreesAStep,
        tiltDegrees = plant.tilt * GroundPlantField.MaxTiltDegrees / 255f,
        tiltDirectionDegrees = plant.tiltDirection * DegreesAStep,
        shade = plant.shade / 255f,
    };
}
