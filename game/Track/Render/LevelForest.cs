/*
 * Builds a level's foliage, slope and grove tiles and hamlets under one node and keeps them in
 * step with the atmosphere and the camera. Show handles a change of atmosphere, while Tick passes
 * the eye to the foliage and forces off what the sight table hides from the current cell. Tiles
 * and foliage groups are switched only when the cell used for that table changes, and a negative
 * cell draws everything. Dispose releases the foliage and the map texture.
 */
using Vantor.App;
using Vantor.Environment;

namespace Vantor.Track;

/// <summary>
/// What a level renderer shows of the forest: the roadside's plants, the mountainside, and the shade and lamplight below.
/// </summary>
public sealed class LevelForest : IDisposable
{
    /// <summary>The sight table holds for eyes near the road; from further away, or higher up, everything is drawn.</summary>
    const float SightRange = 36f, SightHeight = 10f;

    readonly LevelGame level;
    readonly Func<int, bool> sectorSeen;
    /// <summary>
    /// The index is also the target number in the sight table, so ground tiles must stay ahead of
    /// the groves. Empty without a mountainside.
    /// </summary>
    readonly MeshRenderer[] tiles = [];
    readonly MeshRenderer hamlets;
    readonly Texture? above;
    /// <summary>
    /// Starts at a value that no cell has, so that the first Tick applies even cell -1.
    /// </summary>
    int shownCell = int.MinValue;
    EnvironmentAtmosphereSettings? shownAtmosphere;

    public LevelForest(Node parent, LevelGame level, Func<int, bool> sectorSeen)
    {
        (this.level, this.sectorSeen, above) = (level, sectorSeen, level.aboveMap?.NewTexture());
        Root = new Node("Forest", parent);
        Foliage = FoliageDrawer.Create(Root, FoliageBuild.FromGame(level), level.sectorsPerGroup, level.treeCards, level.foliageCapacity,
            level.foliageModels);
        if (level.mountainside is not { } land) return;
        hamlets = LevelRenderer.NewRenderer(Root, "Hamlets", land.hamlets, land.hamletMaterial);
        tiles =
        [
            .. land.ground.Select((mesh, tile) => LevelRenderer.NewRenderer(Root, $"Slope {tile}", mesh, land.groundMaterial)),
            .. land.groves.Select((mesh, tile) => LevelRenderer.NewRenderer(Root, $"Groves {tile}", mesh, land.groveMaterial)),
        ];
    }

    public Node Root { get; }

    public FoliageDrawer? Foliage { get; }

    public void Show(EnvironmentAtmosphereSettings atmosphere)
    {
        // Without an atmosphere the comparison is false, which hides the hamlets.
        hamlets?.Enabled = atmosphere?.windowLight > 0f;
        if (atmosphere == shownAtmosphere) return;
        level.aboveMap?.Show(above!, atmosphere, isBlank: shownAtmosphere == null);
        shownAtmosphere = atmosphere;
    }

    /// <param name="cell">Negative while everything counts as seen.</param>
    public void Tick(Vector3 eye, int cell, bool cellChanged)
    {
        Foliage?.Tick(eye, sectorSeen, cellChanged, GraphicsProfileController.Current.World.GroundCover);
        // Too far from the cell's path point the table no longer holds, so the cell becomes -1 and
        // the loops below show everything.
        if (cell >= 0 && !InSightTable(eye - level.visibility.cellPath[cell])) cell = -1;
        if (cell == shownCell || level.mountainside is not { } land) return;

        shownCell = cell;
        for (int target = 0; target < tiles.Length; target++) tiles[target].ForcedOff = cell >= 0 && !land.sight.Visible(cell, target);
        for (int group = 0; group < (Foliage?.GroupCount ?? 0); group++) Foliage!.SetGroupSeen(group, cell < 0 || GroupSeen(cell, group));
    }

    public void Dispose()
    {
        Foliage?.Dispose();
        if (above == null) return;
        AboveMap.Withdraw(above);
        above.Destroy();
    }

    /// <summary>
    /// Height counts only upwards: an eye 20 to the side and 12 above is about 23 away, within
    /// range, yet too high.
    /// </summary>
    static bool InSightTable(Vector3 fromRoad) => fromRoad.Length() <= SightRange && fromRoad.Y <= SightHeight;

    bool GroupSeen(int cell, int group)
    {
        // The last group may be short: with 20 sectors in groups of 8, group 2 covers 16 to 19.
        int first = group * level.sectorsPerGroup;
        for (int sector = first; sector < Math.Min(level.sectorCount, first + level.sectorsPerGroup); sector++)
            if (level.mountainside.sight.Visible(cell, level.mountainside.SectorTarget(sector))) return true;
        return false;
    }
}
