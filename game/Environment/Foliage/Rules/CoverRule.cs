namespace Vantor.Environment;

/// <summary>A strip of ground cover between two distances from the asphalt. It thins out over its last <see cref="fade"/> metres.</summary>
public struct CoverRule(float spacing, float density, float minEdge, float maxEdge, float fade)
{
    public float spacing = spacing, density = density, minEdge = minEdge, maxEdge = maxEdge, fade = fade;
}

public enum CoverBandAnchor { WallCrest, WaterLine, ViewOpening, CutFace, RoadEdge }

public enum CoverBandSides { All, RailOnly }

/// <summary>Ground cover that follows a feature of the roadside. Four-part values go by <see cref="CoverKind"/>.</summary>
public struct CoverBand
{
    public CoverBandAnchor anchor;
    public float spacing, depth, density;
    public Vector4 shares;
    public float scale;
    public Vector4 kindSpacing, kindDensity;
    public float fade;
    public Vector2 nearBand;
    public float farShare, shrubFrom, eyeHeight, dipDegrees, start, narrowHalfWidth, narrowStart, widenedSkip;
    public CoverBandSides sides;
}
