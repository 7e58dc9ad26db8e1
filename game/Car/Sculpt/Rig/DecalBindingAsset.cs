namespace Vantor.BodySculpt;

/// <summary>The influences on the vertices of each body part, for stickers and whatever else is made from the body's meshes.</summary>
public sealed class DecalBindingAsset : Asset
{
    public RigAsset rig;

    /// <summary>By part; null where the car's version lacks it.</summary>
    public PackedPartBindings[] parts = [];

    public PackedPartBindings? Of(int part) => parts.ElementAtOrDefault(part);
}
