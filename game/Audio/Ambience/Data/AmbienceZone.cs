namespace Vantor.Audio;

/// <summary>A stretch of road with more or less wind, leaves and wildlife. Its metres run the way that the level is written.</summary>
public sealed class AmbienceZone
{
    public string name = "";
    public float startMetres, endMetres;
    public float wind = 1f, foliage = 1f, life = 1f;
    public AmbienceBed extraBed = new();    // kept with the zone, not played
}
