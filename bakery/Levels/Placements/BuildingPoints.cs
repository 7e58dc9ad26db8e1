using Vantor.Track;

namespace Vantor.Bakery.Levels;

/// <summary>What a building tells the bake through the named points of its template.</summary>
public static class BuildingPoints
{
    const float LampRange = 16f, LampStrength = 1.4f;

    static readonly Color LampColour = Color.Parse("#FFB050");

    /// <summary>Each point "Lamp" throws a pool as a street lamp does.</summary>
    public static IEnumerable<LevelLightPoint> Lamps(IEnumerable<LevelBuilding> buildings) =>
        from building in buildings
        from place in Named(building, "Lamp")
        select new LevelLightPoint { position = place, color = LampColour, range = LampRange, strength = LampStrength };

    /// <summary>Nothing grows round a building's origin, nor round its points "Clearing".</summary>
    public static IEnumerable<Vector2> Clearings(IEnumerable<LevelBuilding> buildings) =>
        from building in buildings
        from place in Named(building, "Clearing").Prepend(building.position)
        select place.XZ;

    /// <summary>The forest there sets one of its own plants on each point "Tree" and "Bush", to overgrow rock and walls.</summary>
    public static IEnumerable<(Vector3 Foot, bool IsTree)> Plants(IEnumerable<LevelBuilding> buildings) =>
        from building in buildings
        from name in (string[])["Tree", "Bush"]
        from place in Named(building, name)
        select (place, name == "Tree");

    /// <summary>The walls, roofs and rock of the buildings that carry plants, in the world.</summary>
    public static TriangleTree Beds(IEnumerable<LevelBuilding> buildings)
    {
        Vector3[] corners =
        [
            .. from building in buildings
               where Plants([building]).Any()
               let mesh = building.prefab.Root.Get<MeshRenderer>().Mesh
               let points = mesh.ReadPositions()
               from index in mesh.ReadTriangles()
               select building.position + Vector3.Transform(points[index], building.rotation),
        ];
        return new TriangleTree(corners, [.. Enumerable.Range(0, corners.Length)]);
    }

    /// <summary>It is drawn with any road this near: what is long reaches far, and what is tall shows over the trees.</summary>
    public static float Reach(LevelBuilding building)
    {
        const float Least = 20f, TreeHeight = 12f, MetresForEachAbove = 6f;
        if (building.prefab?.Root.Get<MeshRenderer>()?.Mesh.Bounds is not { } box) return Least;
        return Math.Max(Least, box.Extents.XZ.Length() + MetresForEachAbove * Math.Max(0f, box.Max.Y - TreeHeight));
    }

    static IEnumerable<Vector3> Named(LevelBuilding building, string name) =>
        from node in building.prefab?.Root.Children.ToArray() ?? []
        where node.Name == name
        select building.position + Vector3.Transform(node.LocalPosition, building.rotation);
}
