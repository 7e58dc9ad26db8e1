/*
 * Describes one pin of the city map as plain data, plus the few answers that follow from that data
 * alone. From builds an instance out of an authored career event, and MapCareerEvents.Definitions
 * keeps the results until the registry's event array is replaced. Readers therefore share the same
 * instances, and a changed field shows up for all of them. Whether a pin is done, visible or open
 * is not held here: MapCareerEvents works that out from these fields and the save.
 */
namespace Vantor.Story;

/// <summary>One pin of the city map: an event of the career, or an offer of side work.</summary>
public sealed class MapEventDefinition
{
    /// <summary>In <see cref="Opponents"/>, a rival who is generated.</summary>
    public const string LocalOpponent = "local";

    public string Id;
    public string Title;
    public int Order;
    public MapEventKind Kind;
    public bool Whitebox;    // no gameplay yet
    public string Location;
    public string? StarSource;    // what the save notes for its star, if it gives one

    // Where the pin stands.
    public string MapTrackId;
    public string StageId;
    public float AnchorFraction;
    public string? PinRegion;

    // What is raced.
    public string TrackId;
    public string RaceStageId;
    public string? FinishAtEndOf;
    public bool FullLoop;
    public bool Reverse;
    public string? RaceRegion;
    public float Difficulty01;
    public TimeOfDayOverride Time;
    public WeatherOverride Weather;
    public IReadOnlyList<string> Opponents = [];    // driver sheets by asset name
    public IReadOnlyList<string> DriftSections = [];

    public IReadOnlyList<string> RequiresEvents = [];
    /// <summary>
    /// One finished event of these is enough, whereas RequiresEvents needs all of its own. An empty
    /// list demands nothing.
    /// </summary>
    public IReadOnlyList<string> RequiresAnyEvents = [];
    public IReadOnlyList<string> ShownAfterEvents = [];    // once these are done the pin shows, even while it is locked
    /// <summary>
    /// Only a lower bound: StarsRequired takes the larger of this and the pin's star gate, so 5
    /// here on an event behind gap 1 still means 9.
    /// </summary>
    public int RequiresStars;
    public IReadOnlyList<string> RequiresRegions = [];
    public IReadOnlyList<string> GrantsRegions = [];

    public IReadOnlyList<string> Scenes = [];
    public IReadOnlyList<string> AfterScenes = [];
    public IReadOnlyList<string> TriggerScenes = [];    // such as "win:some.dialogue"
    public string SpeakerId;
    public string WhiteboxLine;

    public bool GivesStar => !string.IsNullOrEmpty(StarSource);

    /// <summary>
    /// A drift pin has no race only while it names no drift sections; a null list counts as none.
    /// </summary>
    public bool NoRace =>
        Kind is MapEventKind.Visit or MapEventKind.Milestone || (Kind == MapEventKind.Drift && DriftSections is not { Count: > 0 });

    /// <summary>
    /// Repeatable pins stay visible after they are done and are left out when the next story event
    /// is sought. For a ghost challenge only the id decides, and a star source changes nothing.
    /// </summary>
    public bool Repeatable =>
        Kind == MapEventKind.GhostChallenge ? Id != MapCareerEvents.RaceYourselfId : Kind == MapEventKind.Collect && !GivesStar;

    internal static bool NamesDriver(string? opponent) => !string.IsNullOrEmpty(opponent) && opponent != LocalOpponent;

    /// <summary>
    /// Checks neither Id nor MapStageId; Definitions drops events that lack either before it calls
    /// this. A field missing from the initializer keeps its default without any error, so each new
    /// field must be added there too.
    /// </summary>
    internal static MapEventDefinition From(CareerEventDefinition authored)
    {
        // Settled first because MapTrackId and PinRegion must agree: the region has to be looked
        // up on the fallback track when none is authored.
        string mapTrackId = authored.MapTrackId.OrIfEmpty(MapCareerEvents.VuzezadId);
        return new()
        {
            Id = authored.Id,
            Title = authored.Title,
            Order = authored.Order,
            Kind = authored.Kind,
            Whitebox = authored.Whitebox,
            Location = authored.Location,
            StarSource = authored.StarSource.OrIfEmpty(null),
            MapTrackId = mapTrackId,
            StageId = authored.MapStageId,
            AnchorFraction = authored.AnchorFraction,
            PinRegion = MapCareerEvents.RegionFor(mapTrackId, authored.MapStageId),
            TrackId = authored.TrackId,
            RaceStageId = authored.RaceStageId,
            FinishAtEndOf = authored.FinishAtEndOf,
            FullLoop = authored.FullLoop,
            Reverse = authored.Reverse,
            RaceRegion = authored.FullLoop ? null : MapCareerEvents.RegionFor(authored.TrackId, authored.RaceStageId),
            Difficulty01 = authored.Difficulty01,
            Time = authored.Time,
            Weather = authored.Weather,
            Opponents = authored.Opponents,
            DriftSections = authored.DriftSections,
            RequiresEvents = authored.RequiresEvents,
            RequiresAnyEvents = authored.RequiresAnyEvents,
            ShownAfterEvents = authored.ShownAfterEvents,
            RequiresStars = authored.RequiresStars,
            RequiresRegions = authored.RequiresRegions,
            GrantsRegions = authored.GrantsRegions,
            Scenes = authored.Scenes,
            AfterScenes = authored.AfterScenes,
            TriggerScenes = authored.TriggerScenes,
            SpeakerId = authored.SpeakerId,
            WhiteboxLine = authored.WhiteboxLine,
        };
    }
}
