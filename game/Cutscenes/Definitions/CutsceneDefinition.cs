namespace Vantor.Cutscenes;

/// <summary>A scene that story content can play: its steps, and the cars and things that it stages.</summary>
public sealed class CutsceneDefinition : Asset, IIdentified
{
    public string id = "";
    public string title = "", notes = "";    // for the writers
    public bool skippable = true;
    public string stagingResourcePath = "";    // the set to build when the caller brings no world
    public bool replacesArrival;    // the race's own roll-in is left out
    public bool wipeIn, wipeOut;    // only for a set
    public bool rollingHandoff;    // the race takes the player's car over at the speed it has
    public List<CutsceneExtra> extras = [];
    public List<CutsceneProp> props = [];
    public List<CutsceneStep> steps = [];

    public new string Id => id.OrIfEmpty(Name);
    public string Title => title;
    public string Notes => notes;
    public bool Skippable => skippable;
    public string StagingResourcePath => stagingResourcePath;
    public bool ReplacesArrival => replacesArrival;
    public bool WipeIn => wipeIn;
    public bool WipeOut => wipeOut;
    public bool RollingHandoff => rollingHandoff;
    public IReadOnlyList<CutsceneExtra> Extras => extras;
    public IReadOnlyList<CutsceneProp> Props => props;
    public IReadOnlyList<CutsceneStep> Steps => steps;

    public bool ExtraEngineRuns(CutsceneExtra extra) => extra?.engine switch
    {
        null or CutsceneExtraEngine.Off => false,
        CutsceneExtraEngine.On => true,
        _ => steps.Exists(step => step is { kind: CutsceneStepKind.CarMove or CutsceneStepKind.CarFx } && step.actor == extra.actor),
    };
}
