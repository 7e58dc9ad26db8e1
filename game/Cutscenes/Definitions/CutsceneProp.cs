namespace Vantor.Cutscenes;

/// <summary>A thing that stands at a site, or else on the road, for the length of a scene.</summary>
public sealed class CutsceneProp
{
    public string label = "";
    public Template prefab;
    public string site = "";
    public Vector2 siteSpot;
    public float siteHeading;
    public float along, lateral, heading;
}
