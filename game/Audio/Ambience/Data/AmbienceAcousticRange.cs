namespace Vantor.Audio;

public enum AmbienceAcousticKind { None, Stone, Panel, Gallery, Garage }

/// <summary>A stretch of road that echoes although it is neither tunnel nor gallery, such as a deep cutting.</summary>
public sealed class AmbienceAcousticRange
{
    public string name = "";
    public AmbienceAcousticKind kind;
    public float startMetres, endMetres;
    public float weight = 1f;
}
