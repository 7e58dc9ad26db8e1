namespace Vantor.Lighting;

/// <summary>A headlight that the world's shaders know of.</summary>
public sealed partial class VantorHeadlightEmitter : Component
{
    /// <summary>The id of the car that it belongs to.</summary>
    public int OwnerId { get; private set; }

    protected override void OnEnable() => OwnerId = Node.Id;
}
