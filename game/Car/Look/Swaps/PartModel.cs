namespace Vantor.Car.Look;

/// <summary>What rims, exhausts and spoilers share: the finest mesh on a node, and the lighter ones on its hidden children.</summary>
public static class PartModel
{
    /// <summary>The meshes for the show, race and middle versions of a car.</summary>
    public static Mesh[] VersionsOf(MeshRenderer part) =>
        [part.Mesh!, VersionOf(part, CarDetailLevel.Race), VersionOf(part, CarDetailLevel.Middle)];

    /// <summary>Takes a part out of its car at once, so that another swap in the same frame does not find it.</summary>
    public static void Retire(this Node part)
    {
        part.Active = false;
        part.SetParentInPlace(null);
        part.Destroy();
    }

    static Mesh VersionOf(MeshRenderer part, CarDetailLevel level) =>
        part.Node.Find(level.ToString())?.Get<MeshRenderer>()?.Mesh ?? part.Mesh!;
}
