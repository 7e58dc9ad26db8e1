using Vantor.Environment;

namespace Vantor.Track;

/// <summary>A level at one time of day in one weather: its air, its sky, its lamps and its effects.</summary>
public sealed class LevelLook
{
    public TrackTimeOfDay time;
    public TrackWeather weather;
    public EnvironmentAtmosphereSettings atmosphere;
    public Material gradient, stars, ridges, city, clouds, sun;

    /// <summary>The centre of its bounds gives the sun's direction; without it the look has no sun.</summary>
    public Mesh sunMesh;

    public bool lampsLit;
    public Template effects;

    /// <summary>How the mist of the effects looks.</summary>
    public SmokeFogSettings smoke;

    public string Name => $"{time} {weather}";

    public Material Material(SkyLayer layer) => layer switch
    {
        SkyLayer.Gradient => gradient,
        SkyLayer.Stars => stars,
        SkyLayer.Ridges => ridges,
        SkyLayer.City => city,
        SkyLayer.Clouds => clouds,
        _ => sun,
    };
}
