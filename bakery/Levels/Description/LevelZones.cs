namespace Vantor.Bakery.Levels;

/// <summary>A stretch of road with fog of its own.</summary>
public sealed class LevelFogZone
{
    public string name;
    public int startNode;
    public float startOffset;
    public int endNode;
    public float endOffset;
    public float blendIn = 120f, blendOut = 120f;
    public List<LevelFogZoneLook> looks = [];
}

/// <summary>The fog of a zone at one time of day and in one weather.</summary>
public sealed class LevelFogZoneLook
{
    public TrackTimeOfDay time = TrackTimeOfDay.Day;
    public TrackWeather weather = TrackWeather.Clear;
    public float densityScale = 1f;
    public Color lowColor = new(0f, 0f, 0f, 1f);
    public float lowWeight;
    public float gradientTop;
    public Color ridgeShade = new(1f, 1f, 1f, 1f);
    public float ridgeWeight;
    public float smokeOpacityScale = 1f;
}

/// <summary>A stretch of road from which the distant city is not shown.</summary>
public sealed class LevelCityHide
{
    public string name;
    public int startNode;
    public float startOffset;
    public int endNode;
    public float endOffset;
    public float blendIn = 150f, blendOut = 150f;
}
