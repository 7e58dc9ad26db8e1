namespace Vantor.Car.Look;

/// <summary>Marks the node of a car that sways on its springs, and puts its meshes on the lit layer.</summary>
public sealed class BodyController : Component
{
    public const int LitLayer = 6;

    protected override void OnFirstFrame()
    {
        foreach (var renderer in Node.FindAllInChildren<MeshRenderer>()) renderer.Node.Layer = LitLayer;
    }
}
