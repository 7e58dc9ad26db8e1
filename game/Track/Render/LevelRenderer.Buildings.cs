/*
 * Spawns a level's buildings, trains and backdrop views, and switches them by lamps and weather.
 * The spawn methods fill lists that the culling code walks whenever the camera's cell changes.
 * Draws and roots share the index of level.buildings, so an entry must never be removed from one
 * alone. ForgetBuildingsAndViews empties the lists and resets the cell, which makes the next
 * refresh cull afresh.
 */
using Vantor.Environment;
using Vantor.Rendering;

namespace Vantor.Track;

// What stands beside the road without being merged into it: buildings, trains, lamps and painted views.
public sealed partial class LevelRenderer
{
    /// <summary>A backdrop view's renderers and the sectors from which it can be seen.</summary>
    public readonly record struct ViewDraw(List<Renderer> Renderers, int FirstSector, int LastSector);

    [Authored] bool lampsLit;

    readonly List<List<Renderer>> buildingDraws = [];
    /// <summary>
    /// A root is null where the building has no template, and may have been destroyed since, hence
    /// the checks for life. Night lights form a flat list that does not follow the building index.
    /// </summary>
    readonly List<Node> buildingRoots = [], buildingNightLights = [];
    readonly List<ViewDraw> viewDraws = [];
    readonly List<RailTrainMover> trainMovers = [];

    /// <summary>The places of the lamps that cannot be seen from the camera's cell.</summary>
    readonly HashSet<Vector3> hiddenLamps = [];

    public bool LampsLit => lampsLit;
    public IReadOnlyList<List<Renderer>> BuildingDraws => buildingDraws;
    public IReadOnlyList<ViewDraw> ViewDraws => viewDraws;
    public IReadOnlyList<RailTrainMover> TrainMovers => trainMovers;

    public Node? SpawnedBuilding(int index) => buildingRoots.ElementAtOrDefault(index);

    public void SetLampsLit(bool lit)
    {
        if (lit == lampsLit) return;
        lampsLit = lit;
        // Must come before ApplyMaterials, which gathers the lamps through ApplyLights, and that
        // search finds only points on active nodes.
        ApplyNightLights();
        ApplyMaterials();
    }

    /// <summary>Hands the lamps that burn now to the fake lights: those of the buildings first, then the level's own.</summary>
    public void ApplyLights()
    {
        var ofBuildings = buildingNightLights
            .Where(node => lampsLit && node.IsAlive())
            .SelectMany(node => node.FindAllInChildren<FakeLightPoint>(Search.ActiveOnly))
            .Where(point => point.IsRunning)
            .Select(point => new FakeLightManager.StaticLight(point.Node.Position, point.Color, point.Range, point.Strength));
        // The level can be null here, because ApplyMaterials calls this method before it checks
        // for a bound level.
        var ofLevel = (level?.lightPoints ?? [])
            .Where(point => point.always || lampsLit)
            .Select(point => new FakeLightManager.StaticLight(point.position, point.color, point.range, point.strength));
        FakeLightManager.SetLevelLights(this, [.. ofBuildings, .. ofLevel], hiddenLamps);
    }

    void FindHiddenLamps()
    {
        hiddenLamps.Clear();
        // Leaves the set empty, so no lamp counts as hidden, while everything is seen or when the
        // level has no lamp table.
        if (CurrentCell < 0 || level.lampSight == null) return;
        hiddenLamps.EnsureCapacity(level.lightPoints.Length);
        for (int lamp = 0; lamp < level.lightPoints.Length; lamp++)
            if (!level.lampSight.Visible(CurrentCell, lamp)) hiddenLamps.Add(level.lightPoints[lamp].position);
    }

    void SpawnBuildings(Node parent)
    {
        LevelBuildings.Spawn(parent, level.buildings, buildingDraws, buildingRoots, buildingNightLights);
        // Null means that a building stands still and is culled by its baked sectors. The array
        // must have its new size before parked vehicles and trains receive this renderer, since
        // adopting draws or setting a sector reads it by building index.
        instanceSector = new int?[buildingRoots.Count];
        foreach (Node site in buildingRoots.Where(Liveness.IsAlive)) LotParkedVehicles.Of(site)?.Park(this);
        LevelTrains.Spawn(parent, level.trains, buildingRoots, Node.FindInParents<RaceTrack>(), this, trainMovers);
        ApplyNightLights();
        ApplyWeather();
    }

    void ApplyWeather()
    {
        // ApplyLook can come here with no level bound; the list is then empty and the level is not
        // touched. Without a look, fair-weather buildings are shown.
        foreach (var (index, site) in buildingRoots.Index())
            if (level.buildings[index].fairWeather && site.IsAlive()) site.Active = Look?.weather != TrackWeather.Rain;
    }

    void ApplyNightLights()
    {
        foreach (var node in buildingNightLights.Where(Liveness.IsAlive)) node.Active = lampsLit;
    }

    void SpawnViews(Node parent)
    {
        foreach (var (index, view) in level.views.Index())
        {
            List<Renderer> renderers = [];
            if (view.floor != null) renderers.Add(NewRenderer(parent, $"View {index}", view.floor, view.floorMaterial ?? level.viewFloor));
            foreach (var (layer, mesh) in (view.layers ?? []).Index())
            {
                AddLayer($"View {index} Layer {layer}", mesh, view.layerMaterials?.ElementAtOrDefault(layer));
                // The same mesh is drawn a second time with its depth material; a layer lacking
                // either material simply gets one renderer fewer.
                AddLayer($"View {index} Layer {layer} Depth", mesh, view.depthMaterials?.ElementAtOrDefault(layer));
            }
            // With no layers, the only renderer is the floor, so index 0 is certain to be it.
            if (PreviewsBuild && view.layers == null && renderers.Count > 0)
                renderers[0].Materials = [view.floorMaterial, EditorBuild.ViewMaterial];
            // Added even when nothing was created, which keeps the index equal to the view's. The
            // sector range may wrap: 95 to 3 of 100 passes through 99 and 0.
            viewDraws.Add(new ViewDraw(renderers, view.firstSector, view.lastSector));

            void AddLayer(string name, Mesh mesh, Material? material)
            {
                if (mesh != null && material != null) renderers.Add(NewRenderer(parent, name, mesh, material));
            }
        }
    }

    void ForgetBuildingsAndViews()
    {
        buildingDraws.Clear();
        buildingRoots.Clear();
        buildingNightLights.Clear();
        trainMovers.Clear();
        viewDraws.Clear();
        // Differs from every result of FindCell, including -1 for no cell, so the next Refresh
        // enters its cell and culls whatever was spawned meanwhile.
        CurrentCell = NoCellYet;
    }
}
