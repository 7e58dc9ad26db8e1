namespace Vantor.Car.Sculpt;

/// <summary>The controls by which one car body can be reshaped.</summary>
public sealed class RigAsset : Asset;

/// <summary>What the garage needs in order to edit a rig.</summary>
public sealed class EditAsset : Asset
{
    public RigAsset rig;
}
