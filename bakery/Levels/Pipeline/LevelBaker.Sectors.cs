/*
 * Meshes each sector's ground, road, edges, structures and ribbons, and keeps the meshes whose
 * inputs have not changed. Each styled part has a hash of its inputs in the SectorBuild, and
 * Refresh rebuilds the part only when that hash differs or the mesh is missing. Parts without a
 * style go through MeshPlain, which builds anew each time. MeshSectors has to run before
 * MeshRibbons, because a ribbon's hash includes the ground hash of its sector.
 */
using Vantor.Track;

namespace Vantor.Bakery.Levels;

public sealed partial class LevelBaker
{
    /// <summary>
    /// What one side of the road needs for its ribbons, planned once and then read by all sectors;
    /// Plans is indexed by sector.
    /// </summary>
    sealed record RibbonSide(List<RibbonBaker.Plan> Plans, RibbonLooks Looks);

    int meshesBuilt;

    /// <summary>How many styled sector meshes could not be taken over from the earlier build.</summary>
    public int MeshesBuilt => meshesBuilt;

    void MeshSectors()
    {
        // The style hashes are the same for all sectors, so they are taken once before the loop.
        // The settings are folded into those of terrain and edges, so a changed setting rebuilds
        // these two.
        uint settings = BuildHash.Style(data.settings);
        uint terrainStyle = TerrainMesher.StyleHash(data) ^ settings;
        uint roadStyle = RoadSurfaceMesher.StyleHash(data.roadStyle, data.edgeStyle);
        uint edgeStyle = EdgeMesher.StyleHash(data.edgeStyle, data.roadStyle) ^ settings;
        uint faceStyle = FaceMesher.StyleHash(data.faceStyle);
        uint structureStyle = StructureMesher.StyleHash(data.structureStyle, data.edgeStyle);
        ForEachSector(sector =>
        {
            SectorBuild record = Build.sectors[sector];
            // A report is written only when the ground is built, so a kept sector adds none.
            Refresh(ref record.ground, ref record.groundHash, TerrainMesher.InputHash(g, ctx, data, sector, record, terrainStyle),
                mesh => TerrainReports[sector] = TerrainMesher.Build(g, ctx, data, sector, record, mesh));
            Refresh(ref record.edges, ref record.edgeHash, EdgeMesher.InputHash(g, ctx, sector, record, edgeStyle),
                mesh => EdgeMesher.Build(g, ctx, data.edgeStyle, Layout.RoadStyle, sector, mesh));
            Refresh(ref record.faces, ref record.faceHash, FaceMesher.InputHash(g, data, sector, record, faceStyle),
                mesh => FaceMesher.Build(g, ctx, data, sector, mesh));
            Refresh(ref record.structures, ref record.structureHash,
                StructureMesher.InputHash(g, ctx, data.structureStyle, data.edgeStyle, record, structureStyle),
                mesh => StructureMesher.Build(g, ctx, data.structureStyle, data.edgeStyle, record, mesh));
            Refresh(ref record.placements, ref record.placementHash, PlacementMesher.InputHash(record.alongStart, record.alongEnd),
                mesh => PlacementMesher.Build(record.alongStart, record.alongEnd, mesh));
            MeshRoad(sector, record, roadStyle);
            MeshPlain(sector, SectorPart.WallLeft);
            MeshPlain(sector, SectorPart.WallRight);
        });
    }

    void MeshRoad(int sector, SectorBuild record, uint styleHash)
    {
        uint hash = RoadSurfaceMesher.InputHash(g, ctx, data.roadStyle, sector, record, styleHash);
        if (data.roadStyle != null)
        {
            Refresh(ref record.parts[(int)SectorPart.Road], ref record.roadHash, hash,
                mesh => RoadSurfaceMesher.Build(g, ctx, data.roadStyle, data.edgeStyle, sector, mesh));
            return;
        }
        // The hash is kept up to date although the plain mesh does not depend on it, so roadHash
        // still follows the road's inputs.
        record.roadHash = hash;
        MeshPlain(sector, SectorPart.Road);
    }

    /// <summary>
    /// Always replaces the mesh, and does not count towards MeshesBuilt.
    /// </summary>
    void MeshPlain(int sector, SectorPart part) => SectorMesher.Build(g, sector, part, Build.sectors[sector].parts[(int)part] = new Mesh());

    void Refresh(ref Mesh mesh, ref uint storedHash, uint hash, Action<Mesh> build)
    {
        // A missing mesh is built even when the hash matches, so setting a mesh to null is enough
        // to force a build.
        if (mesh != null && storedHash == hash) return;
        (mesh, storedHash) = (new Mesh(), hash);
        build(mesh);
        // Atomic, because sectors can be worked on by several threads.
        Interlocked.Increment(ref meshesBuilt);
    }

    /// <summary>The texture is always planned for the whole road: joined onto kept sectors it would depend on the order of edits.</summary>
    void MeshRibbons()
    {
        RibbonFeet.Measure(Layout, ground);
        // Marks every sector as taking part in the plan, including those whose meshes will be
        // kept.
        bool[] all = [.. Build.sectors.Select(_ => true)];
        // A null side tells MeshRibbon to build the plain strip.
        RibbonSide Prepare(int side) => data.ribbonStyle == null
            ? null
            : new(RibbonBaker.PlanSide(g, data.ribbonStyle, Build.sectors, all, side), new RibbonLooks(Layout, side));

        var (left, right) = (Prepare(Sides.Left), Prepare(Sides.Right));
        uint styleHash = RibbonMesher.StyleHash(data.ribbonStyle);
        ForEachSector(sector =>
        {
            // The prepared feet serve both sides, so both ribbons must be meshed before EndFeet.
            TerrainMesher.PrepareFeet(g, ctx, data, sector);
            MeshRibbon(sector, Sides.Left, left, styleHash);
            MeshRibbon(sector, Sides.Right, right, styleHash);
            TerrainMesher.EndFeet();
        });
    }

    void MeshRibbon(int sector, int side, RibbonSide planned, uint styleHash)
    {
        SectorBuild record = Build.sectors[sector];
        SectorPart part = side < 0 ? SectorPart.RibbonLeft : SectorPart.RibbonRight;
        RibbonBake bake = record.Ribbon(side);
        // Stored before the early return below, so the gap is known for plain ribbons too.
        record.RibbonGap(side) = RibbonGap.Hash(g, sector, side);
        bake.baked = planned != null;
        if (planned == null)
        {
            // Clears the hash of an earlier styled ribbon. If it stayed and the style came back
            // unchanged, Refresh would find a match and keep the plain mesh.
            bake.inputHash = 0;
            MeshPlain(sector, part);
            return;
        }

        var (plan, looks) = (planned.Plans[sector], planned.Looks.OfSector(sector));
        uint hash = RibbonMesher.InputHash(g, data.ribbonStyle, sector, side, styleHash, record.groundHash, looks);
        // The plan spans the whole road, so an edit elsewhere can shift the texture here. Mixing
        // in the starts and scales rebuilds the ribbon when that happens.
        BuildHash.MixF(ref hash, [.. plan.uStart, .. plan.uScale]);
        // The texture range and the materials are set only along with the mesh. A kept mesh thus
        // keeps the values that it was built with.
        Refresh(ref record.parts[(int)part], ref bake.inputHash, hash, mesh =>
        {
            List<Material> materials = [];
            (bake.uStart, bake.uEnd) = (plan.uStart, new float[plan.uStart.Length]);
            RibbonMesher.Build(g, data.ribbonStyle, sector, side, plan.uStart, plan.uScale, bake.uEnd, mesh, looks, materials);
            bake.materials = [.. materials];
        });
    }
}
