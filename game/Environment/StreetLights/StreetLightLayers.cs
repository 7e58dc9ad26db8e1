namespace Vantor.Environment;

/// <summary>A lamp's own light is for the cars only: the road has its pool from the map from above.</summary>
public static class StreetLightLayers
{
    public const string CarLayerName = "Car";
    public const int CarLayer = Layers.Car, CarOnlyMask = 1 << CarLayer;
}
