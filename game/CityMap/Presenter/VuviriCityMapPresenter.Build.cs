/*
 * Turns the bake into the map's renderers and into the MapTrack and MapStage objects that the rest
 * of the presenter reads. Build does this once: scenery first, then tracks, then the stages, which
 * look up their track by index. Only when both lists exist are the stages handed to their tracks,
 * introduced to one another and joined into routes. Optional meshes go through AddScenery, which
 * may answer null.
 */
using Vantor.Story;

namespace Vantor.CityMap;

// The renderers, made once from the bake.
public sealed partial class VuviriCityMapPresenter
{
    [Authored] Material terrainMaterial, propsMaterial, garageSignMaterial, routeMaterial, stageModelMaterial;
    [Authored] List<TrackTerrain> trackTerrains = [];

    MeshRenderer stageModel, joinedModel, garageSign;

    /// <summary>The size of the letters over the garage; at 0 they are gone.</summary>
    public float GarageSignSize
    {
        set
        {
            if (garageSign == null || !TryLocation(GarageLocationId, out var garage)) return;
            garageSign.Enabled = value > 0f;
            garageSign.Node.LocalScale = new Vector3(value);
            // Scaling pulls the mesh towards the node's origin, so this offset holds the anchor
            // still: at size 0.5 the point there lands on half the anchor plus half the anchor.
            garageSign.Node.LocalPosition = garage.anchor * (1f - value);
        }
    }

    public void Build()
    {
        if (IsBuilt) return;
        if (Bake?.backdropMesh == null)
        {
            // IsBuilt stays false here, so a later call tries again.
            Log.Error("[VuviriCityMap] The area has no bake; build the content again.");
            return;
        }
        AddRenderer("Backdrop", bake.backdropMesh, terrainMaterial);
        AddScenery("Props", bake.propsMesh, propsMaterial);
        garageSign = AddScenery("GarageSign", bake.garageSignMesh, garageSignMaterial)!;
        foreach (var (index, sign) in bake.landmarkSigns.Index()) AddScenery($"LandmarkSign_{index}", sign.mesh, sign.material);
        tracks = [.. bake.tracks.Select(BuildTrack)];
        stages = [.. bake.stages.Select(BuildStage)];
        foreach (MapTrack track in tracks)
        {
            track.Stages = Array.FindAll(stages, stage => stage.Track == track);
            // Meet is called for each pair within a track, in both directions and also with the
            // stage itself, before the joined routes are cached.
            foreach (MapStage stage in track.Stages) Array.ForEach(track.Stages, stage.Meet);
            track.CacheJoinedRoutes();
        }
        stageModel = AddRenderer("StageModel", null, stageModelMaterial);
        joinedModel = AddRenderer("JoinedStageModel", null, stageModelMaterial);
        IsBuilt = true;
    }

    MapTrack BuildTrack(VuviriTrackBake track, int index)
    {
        // An entry without a material is passed over; a track left without one shares
        // terrainMaterial.
        Material? own = trackTerrains.Find(terrain => terrain.material != null && terrain.trackId == track.trackId)?.material;
        AddRenderer("Terrain_" + track.trackId, track.terrainMesh, own ?? terrainMaterial);
        return new MapTrack(index, track) { RouteRenderer = AddRenderer("Route_" + track.trackId, track.routeMesh, routeMaterial) };
    }

    MapStage BuildStage(VuviriStageBake baked, int index)
    {
        // The baked index counts in the order of bake.tracks, which BuildTrack's results keep.
        MapTrack track = tracks[baked.trackIndex];
        var stage = new MapStage(index, baked, track)
        {
            Renderer = AddRenderer("Stage_" + baked.key, baked.mesh, routeMaterial),
            Region = MapCareerEvents.RegionFor(track.Bake.trackId, baked.stageId),
        };
        stage.ReadRibbon();
        return stage;
    }

    MeshRenderer? AddScenery(string name, Mesh mesh, Material material) =>
        mesh != null && material != null ? AddRenderer(name, mesh, material) : null;

    MeshRenderer AddRenderer(string name, Mesh? mesh, Material material) =>
        new Node(name, content) { Layer = content.Layer }.Add(new MeshRenderer { Mesh = mesh, Material = material });

    public sealed class TrackTerrain
    {
        public string trackId;
        public Material material;
    }
}
