namespace Vantor.Track;

public enum SkyLayer { Gradient, Stars, Ridges, City, Clouds, Sun }

/// <summary>The shapes of a level's sky, and the looks under which the level can be shown.</summary>
public sealed class LevelSky : Asset
{
    public const int LayerCount = 6;

    public Mesh dome, stars, ridges, city, cloudsClear, cloudsRain;
    public string ridgeShape, cityShape;
    public float ridgeYaw, cityYaw;
    public LevelLook[] looks = [];

    /// <summary>The look shown in place of one that the level lacks.</summary>
    public int defaultLook;

    /// <summary>Effects shown under every look.</summary>
    public Template sharedEffects;

    public int IndexOf(TrackTimeOfDay time, TrackWeather weather) =>
        Array.FindIndex(looks, look => look.time == time && look.weather == weather);

    /// <summary>The look at an index, or the default one.</summary>
    public LevelLook? Look(int index)
    {
        if (looks.Length == 0) return null;
        return looks[index >= 0 && index < looks.Length ? index : Math.Clamp(defaultLook, 0, looks.Length - 1)];
    }

    public Mesh? Shape(SkyLayer layer, LevelLook look) => layer switch
    {
        SkyLayer.Gradient => dome,
        SkyLayer.Stars => stars,
        SkyLayer.Ridges => ridges,
        SkyLayer.City => city,
        SkyLayer.Clouds => look?.weather == TrackWeather.Rain ? cloudsRain ?? cloudsClear : cloudsClear,
        _ => look?.sunMesh,
    };
}
