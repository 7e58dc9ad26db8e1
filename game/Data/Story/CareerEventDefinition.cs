/*
 * Holds the authored data of one career event: its place on the map, its race, its scenes and what
 * it requires and grants. The public fields carry the values and the properties give the rest of
 * the game a read-only way in. Nothing is checked or decided here, so the rules for unlocking
 * belong to the callers.
 */
using Vantor.Story;

namespace Vantor.Data;

/// <summary>One pin of the career on the city map.</summary>
public sealed class CareerEventDefinition : Asset
{
    public string id = "";
    public string title = "";
    public int order;
    public MapEventKind kind;
    public bool whitebox;    // no gameplay yet: it plays its scenes and counts as done
    public string location = "";
    public string mapStageId = "";
    public bool reverse;
    /// <summary>
    /// A share of the stage's length, so the default of 0.5 puts the pin halfway.
    /// </summary>
    public float anchorFraction = 0.5f;    // where along its map stage the pin stands
    public float difficulty01 = 0.1f;
    public TimeOfDayOverride time;
    public WeatherOverride weather;
    public string starSource = "";

    public List<string> requiresEvents = [];
    public int requiresStars;
    public List<string> requiresRegions = [];
    public List<string> grantsRegions = [];
    public List<string> scenes = [];
    public List<string> afterScenes = [];
    public List<string> triggerScenes = [];
    public string speakerId = "";
    public string whiteboxLine = "";
    public string studioStatus = "";    // a note for the writers

    public string trackId = "";
    public string raceStageId = "";
    public bool fullLoop;
    public string finishAtEndOf = "";
    public string mapTrackId = "";    // empty: the home pass
    public List<string> opponents = [];
    public List<string> driftSections = [];
    public List<string> requiresAnyEvents = [];
    public List<string> shownAfterEvents = [];

    /// <summary>
    /// Hides the Id of Asset, so code that holds this event as an Asset gets the other one. It does
    /// not fall back to the asset's name as a CareerChallengeDefinition does: an empty id stays
    /// empty.
    /// </summary>
    public new string Id => id;
    /// <summary>
    /// Names inside the text are resolved at each read, so show this and not the raw field.
    /// </summary>
    public string Title => ContentLocalization.ResolveNames(title);

    public int Order => order;
    public MapEventKind Kind => kind;
    public bool Whitebox => whitebox;
    public string Location => location;
    public string MapStageId => mapStageId;
    public bool Reverse => reverse;
    public float AnchorFraction => anchorFraction;
    public float Difficulty01 => difficulty01;
    public TimeOfDayOverride Time => time;
    public WeatherOverride Weather => weather;
    public string StarSource => starSource;
    /// <summary>
    /// This and the other list properties return the list itself under a read-only type, not a
    /// copy, so a later change to the field's list shows through.
    /// </summary>
    public IReadOnlyList<string> RequiresEvents => requiresEvents;
    public int RequiresStars => requiresStars;
    public IReadOnlyList<string> RequiresRegions => requiresRegions;
    public IReadOnlyList<string> GrantsRegions => grantsRegions;
    public IReadOnlyList<string> Scenes => scenes;
    public IReadOnlyList<string> AfterScenes => afterScenes;
    public IReadOnlyList<string> TriggerScenes => triggerScenes;
    public string SpeakerId => speakerId;
    public string WhiteboxLine => whiteboxLine;
    public string StudioStatus => studioStatus;
    public string TrackId => trackId;
    public string RaceStageId => raceStageId;
    public bool FullLoop => fullLoop;
    public string FinishAtEndOf => finishAtEndOf;
    public string MapTrackId => mapTrackId;
    public IReadOnlyList<string> Opponents => opponents;
    public IReadOnlyList<string> DriftSections => driftSections;
    public IReadOnlyList<string> RequiresAnyEvents => requiresAnyEvents;
    public IReadOnlyList<string> ShownAfterEvents => shownAfterEvents;
}
