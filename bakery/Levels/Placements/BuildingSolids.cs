using Vantor.Track;

namespace Vantor.Bakery.Levels;

/// <summary>The triangles of all a level's buildings, in the world, for whatever has to keep clear of them.</summary>
public sealed class BuildingSolids
{
    readonly TriangleTree triangles;

    public BuildingSolids(IEnumerable<LevelBuilding> buildings)
    {
        Vector3[] corners = [.. buildings.SelectMany(CornersOf)];
        if (corners.Length > 0) triangles = new TriangleTree(corners, [.. Enumerable.Range(0, corners.Length)]);
    }

    public bool Blocks(Vector3 from, Vector3 to) =>
        triangles != null && triangles.Raycast(from, (to - from).Normalized(), Vector3.Distance(from, to), out _, Faces.Both);

    /// <summary>Also tries the lines that run this far beside, above and below.</summary>
    public bool Blocks(Vector3 from, Vector3 to, float margin)
    {
        Vector3[] shifts = [Vector3.Zero, Vector3.Up, Vector3.Down, Vector3.Right, -Vector3.Right, Vector3.Forward, -Vector3.Forward];
        return shifts.Any(shift => Blocks(from + shift * margin, to + shift * margin));
    }

    static IEnumerable<Vector3> CornersOf(LevelBuilding building) => ModelCache.Of(building.prefab) is { } model
        ? model.pieces.SelectMany(piece => piece).Select(i => building.position + Vector3.Transform(model.vertices[i], building.rotation))
        : [];
}
