/*
 * Spawns a renderer for each sector's parts, edges, structures, ground, faces and paint, then
 * dresses and hides them by index. Targets runs sector by sector, in the order that
 * LevelVisibility numbers its targets, while the other arrays hold one renderer per sector.
 * ApplyMaterials and Cull do not depend on each other, as one sets materials and the other
 * ForcedOff.
 */
using Vantor.Track;

namespace Vantor.Bakery.Levels;

/// <summary>A renderer for every mesh of every sector of a build, so that each can wear a debug material and be culled by itself.</summary>
sealed class SectorDebugViews
{
    const int NotBaked = 2, Strips = 3, TextureFlow = 4;

    readonly List<SectorBuild> sectors;
    readonly MeshRenderer[] edges, structures, ground, faces, paint;

    public SectorDebugViews(Node parent, LevelBuild build)
    {
        // A copy keeps the indices fixed if the build's list changes later.
        sectors = [.. build.sectors];
        var parts = Array.ConvertAll(Enum.GetValues<SectorPart>(), part => Spawn(part.ToString(), sector => sector.parts[(int)part]));
        // Turns the lists by part into one list by sector: with 5 parts, part 1 of sector 2 would
        // land at 2 * 5 + 1 = 11. Target counts on this order.
        Targets = [.. Enumerable.Range(0, sectors.Count).SelectMany(sector => parts.Select(ofPart => ofPart[sector]))];
        edges = Spawn("Edges", sector => sector.edges);
        structures = Spawn("Structures", sector => sector.structures);
        ground = Spawn("Ground", sector => sector.ground);
        faces = Spawn("Faces", sector => sector.faces);
        paint = Spawn("Paint", sector => sector.paint);

        MeshRenderer[] Spawn(string name, Func<SectorBuild, Mesh> meshOf)
        {
            var folder = new Node(name, parent);
            return [.. sectors.Select((sector, index) =>
                LevelRenderer.NewRenderer(folder, $"S{index:000} #{sector.startNodeId}", meshOf(sector)))];
        }
    }

    /// <summary>In the order of the visibility table's targets.</summary>
    public MeshRenderer[] Targets { get; }

    public IEnumerable<MeshRenderer> Renderers => [.. Targets, .. edges, .. structures, .. ground, .. faces, .. paint];

    public void ApplyMaterials(LevelPreview preview, LevelGame level, Material[] wall)
    {
        foreach (var (index, sector) in sectors.Index())
        {
            var road = Target(index, SectorPart.Road);
            // The styled materials go on only if the mesh has a sub-mesh for each; a missing mesh
            // also gets the plain surface.
            road.Materials = preview.IsStyled && road.Mesh?.SubMeshes.Length == preview.roadMaterials.Length
                ? preview.roadMaterials : [preview.surfaceMaterial];
            // The states hold left, then right for a sector, so sector 3 reads entries 6 and 7.
            Target(index, SectorPart.RibbonLeft).Materials = RibbonMaterials(preview, sector.Ribbon(-1), 2 * index);
            Target(index, SectorPart.RibbonRight).Materials = RibbonMaterials(preview, sector.Ribbon(1), 2 * index + 1);
            Target(index, SectorPart.WallLeft).Materials = Target(index, SectorPart.WallRight).Materials = wall;
            edges[index].Materials = preview.edgeMaterials;
            structures[index].Materials = preview.structureMaterials;
            ground[index].Materials = [level.ground, level.water, .. level.waterKinds];
            faces[index].Materials = level.faces;
            paint[index].Materials = [level.groundPaint ?? level.ground];
        }
    }

    public void Cull(LevelVisibility visibility, int cell)
    {
        // A negative cell shows everything.
        for (int target = 0; target < Targets.Length; target++) Targets[target].ForcedOff = cell >= 0 && !visibility.Visible(cell, target);
        for (int sector = 0; sector < sectors.Count; sector++)
        {
            bool hidden = cell >= 0 && !visibility.SectorSeen(cell, sector);
            // Edges follow their road's own visibility, not the sector's, so the targets have to
            // be set first.
            edges[sector].ForcedOff = Target(sector, SectorPart.Road).ForcedOff;
            structures[sector].ForcedOff = ground[sector].ForcedOff = faces[sector].ForcedOff = paint[sector].ForcedOff = hidden;
        }
    }

    MeshRenderer Target(int sector, SectorPart part) => Targets[sector * LevelVisibility.TargetsPerSector + (int)part];

    static Material[] RibbonMaterials(LevelPreview preview, RibbonBake bake, int ribbon)
    {
        Material[] own = !bake.baked || preview.ribbonMaterial == null ? [preview.surfaceMaterial]
            : bake.materials.Length > 0 ? bake.materials : [preview.ribbonMaterial];
        // An unbaked ribbon gets its own slot in whichever debug view is on, since that case is
        // tested before the views.
        int slot = preview.ribbonDebug switch
        {
            RibbonDebugView.Off => -1,
            _ when !bake.baked => NotBaked,
            RibbonDebugView.BakeState => preview.ribbonStates.ElementAtOrDefault(ribbon),
            RibbonDebugView.Strips => Strips,
            _ => TextureFlow,
        };
        // Slot -1, or an empty one, gives null, which leaves the ribbon's own materials in place.
        // The array keeps its length, so the sub-meshes stay matched.
        var debug = preview.ribbonDebugMaterials.ElementAtOrDefault(slot);
        return Array.ConvertAll(own, material => debug ?? material);
    }
}
