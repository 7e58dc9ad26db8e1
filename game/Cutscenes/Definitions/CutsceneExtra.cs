namespace Vantor.Cutscenes;

/// <summary>A car that is no part of the race, staged on the road or at a site.</summary>
public sealed class CutsceneExtra
{
    public CutsceneActor actor = CutsceneActor.Extra1;
    public string label = "";
    public string character = "";    // whose car it is
    public bool anonymous;
    public CarDefinition car;    // in place of their own
    public bool useChaseRival;
    public int chaseRivalIndex;
    public float along, lateral;
    public string site = "";    // in place of the road
    public Vector2 siteSpot;
    public float siteHeading;
    public bool lightsOn = true;
    public CutsceneExtraEngine engine;
}
