/*
 * Assembles the LevelGame that the build hands on: tables, lights, materials and the merged meshes
 * of each group. WriteGame creates the object, has WriteMaterials fill the material arrays, and
 * then merges the sectors' meshes in parallel. Material arrays are addressed by index, so their
 * order and the entries appended at their ends matter. The sectors must be meshed before, since
 * their ribbons and meshes are read here. The sun cover starts out open and is only a first state
 * for later steps to work on.
 */
using Vantor.Track;

namespace Vantor.Bakery.Levels;

public sealed partial class LevelBaker
{
    /// <summary>For whatever has no style.</summary>
    const string PlainMaterial = "Materials/World/Plain";

    void WriteGame()
    {
        // The order of this array is the numbering that the building sectors use, so both must
        // come from the same array.
        LevelBuilding[] buildings = [.. data.buildings, .. PlacementSites.Standing];
        LevelGame game = Build.game = new LevelGame
        {
            sourceHash = Build.levelHash,
            sectorCount = Build.sectors.Count,
            sectorsPerGroup = 1,    // on a winding road, groups of four draw more than twice the triangles that can be seen
            partsWritten = LevelGame.Parts,
            visibility = Build.visibility,
            sunCover = Build.sunCover = OpenSky(),
            sky = data.sky,
            views = MeshViews(),
            look = data.look,
            buildings = buildings,
            trains = [.. RailTrains.Runs(Layout, source.Houses.Count)],
            buildingSectors = Build.buildingSectors = SectorsOfBuildings(buildings),
            lightPoints =
                [.. PlacementSites.Lights.Select(LightPoint), .. BuildingPoints.Lamps(data.buildings), .. TunnelLamps(), .. GalleryLamps()],
        };
        // Only baked ribbons count, as a plain one may still carry the materials of an earlier
        // build. The same array goes to WriteMaterials and to the merging, so that both number the
        // ribbon materials alike.
        Material[] textured =
            [.. Build.sectors.SelectMany(sector => sector.ribbons).Where(bake => bake.baked).SelectMany(bake => bake.materials).Distinct()];
        WriteMaterials(game, textured);

        // Rounds up so that a partly filled last group counts: 10 sectors in groups of 4 give 13 /
        // 4 = 3.
        int groups = (game.sectorCount + game.sectorsPerGroup - 1) / game.sectorsPerGroup;
        // Each group owns a run of LevelGame.Parts slots, with a part at group * Parts + part. The
        // parallel merges therefore never write to the same slot.
        game.groupMeshes = new Mesh[groups * LevelGame.Parts];
        Parallel.For(0, groups, threads, group =>
            RenderGroups.MergeGroup(Build, group, game.sectorsPerGroup, data.roadStyle != null, textured, game.groupMeshes,
                group * LevelGame.Parts));
    }

    void WriteMaterials(LevelGame game, Material[] texturedRibbons)
    {
        var plain = Assets.Load<Material>(PlainMaterial);
        game.asphalt = data.roadStyle?.asphalt ?? plain;
        if (data.roadStyle is { } road) game.overlays = [road.patches, road.antiSkid, road.markings];
        // The plain material comes last, at the index just past the textured ones.
        game.ribbons = [.. texturedRibbons, plain];
        (game.ground, game.water) = (data.terrainStyle?.ground, data.terrainStyle?.water);
        (game.pads, game.groundPaint) = (data.frontageStyle?.material, data.stripStyle?.paint);
        List<Material> faces = [];
        data.faceStyle?.Materials(faces);
        game.faces = [.. faces];
        game.waterKinds = [.. (data.waterStyle?.kinds ?? []).Select(kind => kind.material)];
        RenderGroups.SplitEdgeMaterials(data.edgeStyle?.Materials(), out game.structures, out game.retaining, out game.trim,
            out game.fences);
        // The gutter's concrete is appended even when it is null, so the array has the same length
        // with and without drainage.
        game.retaining = [.. game.retaining, data.drainage?.profiles.FirstOrDefault(profile => profile.transverse)?.concreteMaterial];
        RenderGroups.SplitStructureMaterials(data.structureStyle?.Materials(), data.placementStyle, out game.bores, out game.props,
            out game.glow);
        // Without a placement style the wire and placement arrays keep their defaults.
        if (data.placementStyle is not { } placements) return;

        game.wires = [.. Enumerable.Range(0, placements.WireSubCount).Select(placements.WireMaterial)];
        // The glow goes after the palette, so palette indexes stay valid in this array.
        game.placements = [.. placements.palette, placements.catalog?.glow];
        // A copy, because SwitchOff overwrites entries and the lit materials must survive.
        game.placementsUnlit = [.. game.placements];
        foreach (PlacementKind kind in placements.catalog?.kinds ?? []) SwitchOff(kind, placements, game.placementsUnlit);
    }

    /// <summary>Swaps in the materials that a kind shows while the lamps are out.</summary>
    static void SwitchOff(PlacementKind kind, PlacementStyle style, Material[] palette)
    {
        if (PlacementMesher.Model(kind) is not { } model) return;
        // Pieces beyond the model's materials are cut off, and a kind without a lit list changes
        // nothing.
        foreach (var (piece, unlit) in (kind.lit ?? []).Take(model.materials.Length).Index())
        {
            // A negative index means that the palette lacks the material. A null replacement
            // leaves the piece as it is when lit. Where kinds share an entry, the last replacement
            // holds.
            int entry = style.PaletteIndex(PlacementMesher.PieceMaterial(kind, model, piece));
            if (unlit != null && entry >= 0) palette[entry] = unlit;
        }
    }

    static LevelLightPoint LightPoint(PlacementLight light) =>
        new() { position = light.position, color = light.color, range = light.range, strength = light.strength, always = !light.litOnly };

    /// <summary>
    /// These lamps burn always, unlike those of the galleries. The style is read only per position
    /// found, so a level without tunnel lamps never reaches it.
    /// </summary>
    IEnumerable<LevelLightPoint> TunnelLamps() =>
        StructureMesher.TunnelLampPositions(g, ctx, data.structureStyle, data.edgeStyle).Select(place => new LevelLightPoint
        {
            position = place,
            color = data.structureStyle.lampLightColor,
            range = data.structureStyle.lampLightRange,
            strength = data.structureStyle.lampLightStrength,
            always = true,
        });

    /// <summary>They are lit with the street's lamps, whose pools the map from above shows on the road and on the cars.</summary>
    IEnumerable<LevelLightPoint> GalleryLamps() =>
        StructureMesher.GalleryLampPositions(g, ctx, data.structureStyle, data.edgeStyle).Select(place => new LevelLightPoint
        {
            position = place,
            color = data.structureStyle.lampLightColor,
            range = data.structureStyle.lampLightRange,
            strength = data.structureStyle.lampLightStrength,
        });

    /// <summary>A table in which nothing covers the sun of any look.</summary>
    LevelSunCover OpenSky()
    {
        // A look's sun direction is the normalised centre of its sun mesh. Looks with an equal
        // direction share one entry.
        Vector3[] suns = [.. (data.sky?.looks ?? [])
            .Where(look => look.sunMesh != null).Select(look => look.sunMesh.Bounds.Center.Normalized()).Distinct()];
        // One byte per segment and sun, all at 255: 100 segments and 2 suns give 200 bytes.
        // Without suns the table is empty.
        return new LevelSunCover
        {
            directions = suns,
            cellCount = g.SegmentCount,
            cover = [.. Enumerable.Repeat(byte.MaxValue, g.SegmentCount * suns.Length)],
            levelHash = Build.levelHash,
        };
    }

    /// <summary>A building is drawn with every sector whose road passes near it.</summary>
    BuildingSectors SectorsOfBuildings(LevelBuilding[] buildings)
    {
        // The sectors of building b are list[start[b]] up to, but not including, list[start[b +
        // 1]]. Two buildings with sectors 3, 4 and 4 give start 0, 2, 3 and list 3, 4, 4. So start
        // has one entry more than there are buildings.
        List<int> start = [0], list = [], near = [];
        foreach (LevelBuilding building in buildings)
        {
            near.Clear();
            int nearest = g.NearestSample(building.position.XZ);
            float toRoad = Vector2.Distance(g.Sample(nearest).Plan, building.position.XZ);
            // The reach is added to the distance to the nearest sample, so a building far from the
            // road still finds the sectors closest to it.
            g.SamplesNear(building.position.XZ, toRoad + BuildingPoints.Reach(building), near);
            list.AddRange(near.Select(sample => g.SectorOfSegment(g.SegmentOf(sample))).Distinct().Order());
            start.Add(list.Count);
        }
        return new BuildingSectors { start = [.. start], list = [.. list] };
    }
}
