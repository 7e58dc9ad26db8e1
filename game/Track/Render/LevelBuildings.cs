using Vantor.Environment;

namespace Vantor.Track;

/// <summary>Stands a level's building templates beside its road.</summary>
public static class LevelBuildings
{
    /// <summary>Fills the first two lists with one entry a building, also for one without a template.</summary>
    public static void Spawn(
        Node parent, IEnumerable<LevelBuilding> buildings, List<List<Renderer>> draws, List<Node> spawned, List<Node> nightLights)
    {
        draws.Clear();
        spawned.Clear();
        nightLights.Clear();
        foreach (var building in buildings ?? [])
        {
            var root = building.prefab?.Instantiate(building.position, Normalised(building.rotation), parent);
            spawned.Add(root!);
            draws.Add(root?.FindAllInChildren<Renderer>() ?? []);
            if (root == null) continue;
            root.Name = string.IsNullOrEmpty(building.name) ? building.prefab!.Name : building.name;
            foreach (var collider in root.FindAllInChildren<Collider>().Where(SwitchesOff)) collider.Enabled = false;
            nightLights.AddRange(root.FindAllInChildren<NightLights>().Select(marker => marker.Node));
        }
    }

    /// <summary>A building must never act as road or as boundary wall.</summary>
    public static bool SwitchesOff(Collider collider) => collider.Node.Layer is LevelPath.RoadLayer or LevelPath.WallLayer;

    public static Quaternion Normalised(Quaternion rotation) => rotation == default ? Quaternion.Identity : rotation;
}
