/*
 * Turns the plan into meshes, textures, materials and one bake object that ties them together.
 * Build first collects faults and stops if there are any, then lets landmarks, ways and towns
 * claim ground in a shared record, and only afterwards meshes the land around them. Materials are
 * written before the bake, which refers to them by mesh name. Tracks are appended last, one by
 * one, and the bounds of all routes follow from their stages.
 */
using System.Security.Cryptography;
using System.Text;
using Vantor.Bakery.Levels;
using Vantor.Bakery.Painting;

namespace Vantor.Bakery.CityMap;

/// <summary>Bakes a ".map" text, a <see cref="MapPlan"/> in JSON, into the city map's bake, materials and clouds in its folder.</summary>
public sealed class CityMapRecipe : ContentRecipe
{
    const string CloudAtlas = "Environment/Skies/Clouds";

    public override string Ending => ".map";
    public override string[] Code =>
        ["bakery/CityMap", "bakery/Levels/Text", "bakery/Levels/Pipeline", "bakery/Levels/Geometry", AtlasRecipe.CodeFolder];

    /// <summary>After the garage's model and the cloud atlas.</summary>
    public override int Stage => 2;

    public override void Build(ContentJob job)
    {
        var plan = Definitions.Fill(new MapPlan(), job.Text, job.File);
        // TrackOf reports a fault and yields null for a bad level, so the array may hold nulls
        // until the check for faults below.
        TrackDefinition[] tracks = [.. plan.passes.Select(pass => TrackOf(job, pass.track))];
        int home = Array.FindIndex(plan.passes, pass => pass.track == plan.garageTrack);
        // Noted before loading, so the job depends on the model even when it is missing and the
        // build stops.
        job.DependOn(plan.garageModel + ".solid");
        var garageModel = Assets.Load<Template>(plan.garageModel);
        if (home < 0 || garageModel == null) job.Fault(1, "expected one of the passes as garageTrack and a solid as garageModel");
        if (plan.districts.Length == 0) job.Fault(1, "expected at least one district: the first is the city's heart");
        // All faults are gathered before leaving. What follows relies on this: it indexes passes
        // by home, reads the first district and uses every track.
        if (job.HasFaults) return;

        MapPass[] passes = [.. plan.passes.Zip(tracks, (pass, track) => new MapPass(pass, track))];
        Vector3 garage = passes[home].BehindGarage(plan.garageScale * 14f);
        var land = new MapLand(plan, passes, garage);

        // What is built first keeps the later things off its ground.
        var parts = new MapParts(plan);
        foreach (MapPass pass in passes) parts.Taken.Approach(pass.Line, 60f, 4f);
        var (towns, landmarks) = (new MapTowns(plan, land, parts), new MapLandmarks(plan, land, parts));
        Mesh garageSign = landmarks.Garage(garageModel, garage + Vector3.Up * 2f, Turn.AboutUp(plan.garageTurn).Forward);
        landmarks.Build();
        new MapWays(plan, land, passes, parts, towns).Build();
        towns.Build();
        // Comes after everything is built, when the taken ground is complete.
        var mesher = new MapLandMesher(plan, land, built: parts.Taken);

        var painter = new MapPainter(plan, land, passes, parts);
        Dictionary<string, Material> materials = WriteMaterials(job, plan, painter);
        WriteClouds(job);
        // Each sign finds its material by its mesh's name, so the names of these meshes must be
        // among the shaders listed in WriteMaterials; another name would throw.
        var bake = new VuviriCityMapBake
        {
            bakeVersion = VuviriCityMapBake.CurrentVersion,
            sourceHash = Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(job.Text))),
            worldSizeXZ = new Vector2(plan.size),
            backdropMesh = mesher.Backdrop(), propsMesh = parts.FinishProps(painter.LamplightAt), garageSignMesh = garageSign,
            landmarkSigns =
            [
                .. new[] { mesher.Water(), parts.Finish(parts.Ways, "Ways"), parts.Finish(parts.Lights, "Lights"), Sky() }
                    .Select(mesh => new VuviriSignBake { mesh = mesh, material = materials[mesh.Name] }),
            ],
            locations =
            [
                new()
                {
                    id = plan.garageId, anchor = Vector3.Transform(garage + Vector3.Up * plan.garageScale * 21f, plan.ToMap),
                    yawDegrees = Maths.Repeat(plan.garageTurn + plan.heading, 360f),
                    focusSize = plan.garageFocusSize, brightRadius = plan.garageBrightRadius,
                },
            ],
        };
        // The tile's number is read before AddTrack appends, so it equals the position of the
        // pass: 0, 1 and so on.
        foreach (MapPass pass in passes) AddTrack(bake, plan, pass, mesher.Tile(bake.tracks.Length), land);
        // Needs the stages of all tracks, so it has to follow the loop.
        bake.routeBounds = Bounds.Around([.. bake.stages.SelectMany(stage => stage.polyline)]);
        job.Write(Beside(job, nameof(VuviriCityMapBake)), bake);
    }

    /// <summary>
    /// Cuts the job's name off the end of its path and puts another there: "Maps/City" with the
    /// name "City" gives "Maps/" plus the new name.
    /// </summary>
    static string Beside(ContentJob job, string name) => job.AssetPath[..^job.Name.Length] + name;

    static void AddTrack(VuviriCityMapBake bake, MapPlan plan, MapPass pass, Mesh terrain, MapLand land)
    {
        var routes = new MapRoutes(pass, plan.ToMap);
        // All stages lie in one array, and a track keeps its start and count. After a first track
        // with 3 stages, the second starts at 3, so this must be read before its own stages are
        // appended.
        var track = new VuviriTrackBake
        {
            trackId = pass.Plan.track, displayName = pass.Track.displayName, terrainMesh = terrain, routeMesh = routes.Route(),
            bounds = routes.Bounds, labelAnchor = Vector3.Transform(land.Ground(pass.Plan.at), plan.ToMap),
            firstStage = bake.stages.Length, stageCount = pass.Track.stages.Count,
        };
        // The stages are made at once, while the number of tracks is still this track's own index;
        // appending the track first would shift it by one.
        bake.stages = [.. bake.stages, .. Enumerable.Range(0, track.stageCount).Select(stage => routes.Stage(bake.tracks.Length, stage))];
        bake.tracks = [.. bake.tracks, track];
    }

    // Each gets what its shader declares of the baked pictures and numbers; colours stay the shader's own.
    static Dictionary<string, Material> WriteMaterials(ContentJob job, MapPlan plan, MapPainter painter)
    {
        // The keys are the shaders' property names; the files drop the underscore, so "_Ground"
        // becomes "Textures/Ground".
        Dictionary<string, Texture> pictures = new()
        {
            ["_Ground"] = painter.Ground(), ["_Woods"] = painter.Woods(),
            ["_Trees"] = MapTiles.Trees(plan.seed), ["_Windows"] = MapTiles.Windows(plan.seed),
        };
        foreach (var (name, picture) in pictures) job.Write(Beside(job, $"Textures/{name[1..]}"), picture);
        Dictionary<string, Material> materials = [];
        foreach (string shader in new[] { "Land", "Water", "Props", "Ways", "Lights", "Sky", "Cloud" })
        {
            var material = materials[shader] = new Material(Shader.Find($"Shaders/Map/{shader}"));
            // One set of pictures is offered to all materials, and each takes only those its
            // shader has.
            foreach (var (name, picture) in pictures.Where(pair => material.Has(pair.Key))) material.Properties.Set(name, picture);
            if (material.Has("_City")) material.Properties.Set("_City", Vector3.Transform(plan.districts[0].at.AtHeight(0f), plan.ToMap));
            if (material.Has("_PlanSize")) material.Properties.Set("_PlanSize", plan.size);
            job.Write(Beside(job, $"Materials/{shader}"), material);
        }
        return materials;
    }

    // A track and its level have the same name.
    static TrackDefinition TrackOf(ContentJob job, string id)
    {
        // A missing text and a draft without a track both end as null and share one fault.
        TrackDefinition track = job.ReadText(LevelDraft.FileOf(id)) is { } text ? new LevelDraft(id, text, job.ReadText).Track : null;
        if (track == null) job.Fault(1, $"expected a level \"{id}\" without faults that names a track");
        return track;
    }

    // The top fifth of the picture, in clip space; the horizon lies within it.
    static Mesh Sky()
    {
        var builder = new MeshBuilder();
        // One large triangle covers the strip without a seam: its slanted side falls from 1.4 at x
        // = -1 to .6 at x = 3 and so passes y = 1 at x = 1, the picture's top right corner.
        builder.Positions.AddRange([new(-1f, 0.6f, 0f), new(-1f, 1.4f, 0f), new(3f, 0.6f, 0f)]);
        builder.AddTriangle(0, 1, 2);
        Mesh mesh = builder.ToMesh("Sky");
        // The positions are in clip space and say nothing about a place in the world, so culling
        // by them would be wrong.
        mesh.Bounds = Mesh.NeverCulled;
        return mesh;
    }

    // Each cloud is one painted card of the sky's atlas, which its shader turns to the camera.
    static void WriteClouds(ContentJob job)
    {
        const float Width = 10f;
        foreach (var (index, cell) in PaintedAtlas.Load(job, CloudAtlas).Named("heap").Index())
        {
            var builder = new MeshBuilder();
            // The card is centred in x, stands on y = 0 and is 10 wide for a hull of full width.
            // With an aspect of 2 the corner (1, 1) lands at (5, 5).
            foreach (Vector2 corner in cell.hull)
                builder.AddVertex(new Vector3(corner.X - 0.5f, corner.Y / cell.aspect, 0f) * Width, uv: cell.uv.PointAt(corner));
            // Uses the first four corners in the hull's own order, so a hull needs at least four.
            builder.AddQuad(0, 1, 2, 3);
            job.Write(Beside(job, $"Clouds/Cloud{index}"), builder.ToMesh());
        }
    }
}
