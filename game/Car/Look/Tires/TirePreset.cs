namespace Vantor.Car.Look;

/// <summary>A whole tyre, ready to be given to a mesh source.</summary>
public sealed class TirePreset : Asset
{
    public TireSpec Spec = TireSpec.Default;
    public TireShape Shape = TireShape.Default;
    public TireAppearance Appearance = TireAppearance.Default;
    public TireQuality Quality = TireQuality.Balanced;
    public Material Material;
}
