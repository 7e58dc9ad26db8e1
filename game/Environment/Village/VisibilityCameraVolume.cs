namespace Vantor.Environment;

/// <summary>A box beside the road from which a camera may look, as in a cutscene. What it sees counts as visible.</summary>
public sealed class VisibilityCameraVolume : Component
{
    [Authored] Vector3 center = new(0f, 6f, 0f), size = new(40f, 12f, 20f);

    public Vector3 Center => center;
    public Vector3 Size => size;
}
