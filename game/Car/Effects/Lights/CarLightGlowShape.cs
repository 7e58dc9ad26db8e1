namespace Vantor.Car.Effects;

/// <summary>A region of a light chart, as glow shapes and their cut-outs share it.</summary>
public interface ICarLightGlowRegion
{
    CarLightGlowShapeType RegionShape { get; set; }
    Vector2 RegionCenter { get; set; }
    Vector2 RegionSize { get; set; }
    float RegionRotation { get; set; }
    float RegionInnerRatio { get; set; }
    float RegionCornerRadius { get; set; }
    List<Vector2> RegionPolygon { get; set; }
}

public abstract class CarLightGlowRegion : ICarLightGlowRegion
{
    public CarLightGlowShapeType shape;
    public Vector2 center = new(0.5f), size;

    /// <summary>Degrees about the centre.</summary>
    public float rotation;

    /// <summary>A donut's hole as a share of the whole, and a rounded rectangle's corner as a share of its shorter side.</summary>
    public float innerRatio = 0.55f, cornerRadius = 0.2f;

    /// <summary>In the chart as it stands: neither moved by the centre nor turned.</summary>
    public List<Vector2> polygon = [];

    public CarLightGlowShapeType RegionShape { get => shape; set => shape = value; }
    public Vector2 RegionCenter { get => center; set => center = value; }
    public Vector2 RegionSize { get => size; set => size = value; }
    public float RegionRotation { get => rotation; set => rotation = value; }
    public float RegionInnerRatio { get => innerRatio; set => innerRatio = value; }
    public float RegionCornerRadius { get => cornerRadius; set => cornerRadius = value; }
    public List<Vector2> RegionPolygon { get => polygon; set => polygon = value; }
}

/// <summary>A part of a lens that lights up with one signal, and may carry a flare.</summary>
public sealed class CarLightGlowShape : CarLightGlowRegion
{
    public string name = "Glow";
    public CarLightSignal signal = CarLightSignal.LowBeam;
    public Color color = new(1, 0.92f, 0.72f);
    public float standbyEmission, emission = 8;
    public List<CarLightGlowCutout> cutouts = [];
    public CarLightGlowFillMode fillMode;
    public float edgeBrightness = 0.28f, coreFalloff = 1.8f;
    public float outerGlow = 0.35f, spread = 0.055f, spreadFalloff = 2.2f;
    public float patternInfluence = 0.4f;
    public bool createFlare = true;
    public float flareIntensity = 1, flareSize = 1;
    public bool castBeam;
    public float beamIntensity = 8, beamAngle = 54, beamRange = 32;

    public CarLightGlowShape() => (shape, size) = (CarLightGlowShapeType.Circle, new Vector2(0.24f));
}

/// <summary>A dark region taken out of a glow shape.</summary>
public sealed class CarLightGlowCutout : CarLightGlowRegion
{
    public string name = "Dark region";

    public CarLightGlowCutout() => (shape, size) = (CarLightGlowShapeType.RoundedRectangle, new Vector2(0.28f, 0.2f));
}
