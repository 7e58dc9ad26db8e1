namespace Vantor.Car.Effects;

/// <summary>The look of lens edges and lamp housings that all cars share.</summary>
public sealed class CarLightSurfaceSettings : Asset
{
    /// <summary>The farthest distance from a lens's edge that its mask can tell, in metres.</summary>
    public const float EdgeDistanceEncodingRange = 0.05f;

    static CarLightSurfaceSettings shared;

    public float LensSmoothness = 0.96f;
    public float LensEdgeThickness = 0.005f, LensEdgeFalloff = 0.008f, LensEdgeDarkness = 0.75f;
    public Color HousingTint = new(0.9f, 0.92f, 0.95f);
    public float HousingReflectivity = 0.96f, HousingSmoothness = 0.9f;
    public float LensCavityOffset = 0.018f, HousingDepth = 0.075f, HousingBowl = 0.28f;

    public static CarLightSurfaceSettings Load() =>
        shared = shared.OrNull() ?? Assets.Load<CarLightSurfaceSettings>("CarLightSurfaceSettings") ?? new CarLightSurfaceSettings();
}
