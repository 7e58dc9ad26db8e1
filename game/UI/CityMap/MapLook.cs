/*
 * Sorts each pin into a family and, from that, picks its colours, outline, badge and portrait.
 * FamilyOf comes first: StyleOf and ShowsFace take its answer, and BadgeFor asks it again before
 * it looks at finer differences. Faces are found by trying a known character and then an unknown
 * driver. Nothing is kept between calls, and colours and icons come from one shared asset.
 */
using Vantor.CityMap;
using Vantor.Story;
using Vantor.UI.Widgets;

namespace Vantor.UI.CityMap;

/// <summary>What kind of event a pin and its card stand for; a place is the garage.</summary>
public enum MapPinFamily { Race, Drift, Time, Job, Lesson, Talk, Goal, Place }

/// <summary>The colours and outlines of one family.</summary>
public sealed class CardStyle
{
    public Color rim = Color.White, light = Color.Grey, dark = Color.Black;
    public MapMarkerGraphic.CardCorners corners;
    public MapMarkerGraphic.PinShape shape;

    /// <summary>Stands in where there is neither a face nor a car.</summary>
    public Sprite emblem;
}

/// <summary>How the map's pins and cards look, and which pictures each gets.</summary>
public sealed class MapLook : Asset
{
    const string VurovCharacterId = "vurov_sato", ZaruzaCharacterId = "duvade_zaruza";

    /// <summary>
    /// StyleOf uses the family's number as the index, so the entries must stand in the order of
    /// MapPinFamily, one for each; a family inserted in the middle shifts those behind it.
    /// </summary>
    public CardStyle[] cardStyles = [];
    public Sprite flagsIcon, stopwatchIcon, targetIcon, beginnerIcon;

    public static MapLook Current => Assets.Load<MapLook>("UI/CityMap/MapLook")!;

    public static CardStyle StyleOf(MapPinFamily family) => Current.cardStyles[(int)family];

    /// <summary>
    /// Side work is sorted by its own kind before the event's Kind is looked at, so that order
    /// matters. A pin without an event is Time on the first run and Race elsewhere. Place is not
    /// among the answers, so whoever wants its style must name it.
    /// </summary>
    public static MapPinFamily FamilyOf(int pin) => MapPins.EventAt(pin) switch
    {
        null => pin == MapPins.FirstRun ? MapPinFamily.Time : MapPinFamily.Race,
        var side when SideWork.IsSide(side) => SideWork.KindOf(side) switch
        {
            SideWorkKind.DriftBattle => MapPinFamily.Drift,
            var kind => SideWork.IsJob(kind) ? MapPinFamily.Job : MapPinFamily.Race,
        },
        { Kind: MapEventKind.Delivery or MapEventKind.Collect or MapEventKind.PartsRun } => MapPinFamily.Job,
        { Kind: MapEventKind.GhostChallenge } => MapPinFamily.Time,
        { Kind: MapEventKind.Visit } => MapPinFamily.Talk,
        { Kind: MapEventKind.Practice } => MapPinFamily.Lesson,
        { Kind: MapEventKind.Drift } => MapPinFamily.Drift,
        { Kind: MapEventKind.Milestone } => MapPinFamily.Goal,
        _ => MapPinFamily.Race,
    };

    /// <summary>
    /// Time, Goal and Job are left out because MapCarPicture may have a car for them.
    /// </summary>
    public static bool ShowsFace(MapPinFamily family) =>
        family is MapPinFamily.Race or MapPinFamily.Drift or MapPinFamily.Lesson or MapPinFamily.Talk;

    public static (Sprite? Icon, string? Text) BadgeFor(int pin)
    {
        MapEventDefinition? definition = MapPins.EventAt(pin);
        bool side = pin >= MapPins.FirstSidePin;
        // Side pins are compared by their side work and story pins by the event's Kind, so one
        // test serves both; a story pin without an event matches nothing.
        bool Is(MapEventKind story, SideWorkKind work) => side ? SideWork.KindOf(definition) == work : definition?.Kind == story;
        // The first match wins, so the narrower cases stand above the broader. A chase is of the
        // Race family but gets the target, not the flags; a Collect job falls through to no badge
        // at all.
        return FamilyOf(pin) switch
        {
            MapPinFamily.Race when Is(MapEventKind.Chase, SideWorkKind.Chase) => (Current.targetIcon, null),
            MapPinFamily.Race => pin == MapPins.Vurov ? (null, "VS") : (Current.flagsIcon, null),
            MapPinFamily.Drift when !side => (null, LocalizationService.Get(LocKey.UiMapPinCup, "CUP")),
            MapPinFamily.Time => (Current.stopwatchIcon, null),
            MapPinFamily.Job when Is(MapEventKind.Delivery, SideWorkKind.Delivery) => (Current.stopwatchIcon, null),
            MapPinFamily.Lesson => (Current.beginnerIcon, null),
            _ => (null, null),
        };
    }

    /// <summary>
    /// The unknown driver is also tried when a character is found but has no picture of this sort.
    /// </summary>
    public static Sprite? FaceOf(int pin) => CharacterOf(pin)?.MapFace ?? StrangerOf(pin)?.MapFace;

    public static Sprite? PortraitOf(int pin) => CharacterOf(pin)?.Portrait ?? StrangerOf(pin)?.Portrait;

    /// <summary>Who sends the player out on a job.</summary>
    public static Sprite? EmployerOf(int pin) =>
        MapPins.EventAt(pin) is { Kind: MapEventKind.Delivery or MapEventKind.Collect or MapEventKind.PartsRun }
            ? ContentRegistry.GetCharacterById(ZaruzaCharacterId)?.Portrait
            : null;

    public static CharacterDefinition? CharacterOf(int pin)
    {
        // Answered before the event lookup, so this pin needs no event to have a face.
        if (pin == MapPins.Vurov) return ContentRegistry.GetCharacterById(VurovCharacterId);
        return pin < MapPins.FirstSidePin && MapPins.EventAt(pin) is { } story ? MapCareerEvents.FaceCharacter(story) : null;
    }

    static UnknownDriverDefinition? StrangerOf(int pin) =>
        MapPins.EventAt(pin) is { Id: var id } ? DriverArtwork.UnknownFace(SideWork.IsSideId(id) ? SideWork.FaceKey(id) : id, 0) : null;
}
