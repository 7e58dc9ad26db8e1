namespace Vantor.Engine.UI;

/// <summary>
/// Cuts everything below its node to the shape of a graphic: the one on the same node, or any other.
/// Inverted, it cuts that shape out, as a window in a backdrop through which the 3D stage shows.
/// </summary>
public sealed class ShapeClip : Component
{
    [Authored(Optional = true)] Graphic? shape;
    [Authored] bool inverted;
    [Authored] bool showShape = true;

    public Graphic? Shape { get => shape.OrNull() ?? Node.Get<Graphic>(); set => shape = value; }
    public bool Inverted { get => inverted; set => inverted = value; }

    /// <summary>Whether a shape on the same node is drawn as well.</summary>
    public bool ShowShape { get => showShape; set => showShape = value; }
}
