/*
 * Gives every pin a number and answers questions about it. Pins 0 and 1 are the opening races,
 * career events follow in the order of their list, and the slots of side work come last; with 10
 * career events, side work starts at pin 12. EventAt turns a number into a definition, and the
 * other lookups build on it, treating null as an opening race or an empty slot.
 */
using Vantor.Story;

namespace Vantor.CityMap;

/// <summary>
/// The numbers of the map's pins, and what stands behind each: the two opening races, the career's events, then side work.
/// </summary>
public static class MapPins
{
    public const int FirstRun = 0, Vurov = 1, FirstEvent = 2;

    public static int FirstSidePin => MapCareerEvents.All.Count + FirstEvent;
    public static int EventCount => FirstSidePin + SideWork.MaxOffers;

    /// <summary>
    /// Null once the prologue is complete, and also while the job is hidden or after it is done.
    /// </summary>
    public static MapEventDefinition? OpeningJob =>
        !PrologueProgress.Complete && MapCareerEvents.Find(MapCareerEvents.CollectId) is { } job
        && MapCareerEvents.Visible(job) && !MapCareerEvents.IsDone(job.Id) ? job : null;

    public static bool NextStoryReady => !PrologueProgress.Complete && PrologueProgress.VurovUnlocked;
    public static bool VurovLocked => !PrologueProgress.Complete && !PrologueProgress.VurovUnlocked;

    /// <summary>The pin that carries the story on and can be started, or -1.</summary>
    public static int NextStoryPin
    {
        get
        {
            // The order decides here: the first run while it is visible, then the opening job,
            // then Vurov if unlocked, then the career's next story event.
            if (EventVisible(FirstRun)) return FirstRun;
            MapEventDefinition? next = OpeningJob;
            if (next == null && NextStoryReady) return Vurov;
            next ??= MapCareerEvents.NextStory;
            // A locked event gives -1; no later one is tried in its place.
            return next == null || IsLocked(next) ? -1 : PinOf(next);
        }
    }

    /// <summary>None for the opening races and for an empty slot of side work.</summary>
    public static MapEventDefinition? EventAt(int pin)
    {
        if (pin < FirstEvent || pin >= EventCount) return null;
        return pin < FirstSidePin ? MapCareerEvents.All[pin - FirstEvent] : SideWork.SlotDefinition(pin - FirstSidePin);
    }

    public static int PinOf(MapEventDefinition? definition)
    {
        // Searches the pins in turn, so side work is found by the slot it holds now. Null gives
        // -1.
        for (int pin = FirstEvent; definition != null && pin < EventCount; pin++)
            if (EventAt(pin) == definition) return pin;
        return -1;
    }

    /// <summary>
    /// Row 0 shows the opening job or else the next story event; other rows show the event after
    /// that next one.
    /// </summary>
    public static int StoryChipPin(int row) =>
        PinOf(row == 0 ? OpeningJob ?? MapCareerEvents.NextStory : MapCareerEvents.NextStoryAfter(MapCareerEvents.NextStory));

    /// <summary>The id of the pin's event or opening mission.</summary>
    public static string? IdOf(int pin) => pin switch
    {
        FirstRun => PrologueProgress.FirstRunMissionId,
        Vurov => PrologueProgress.VurovMissionId,
        _ => EventAt(pin)?.Id,
    };

    public static StoryMissionDefinition? OpeningMission(int pin) =>
        pin is FirstRun or Vurov ? ContentRegistry.GetStoryMissionById(IdOf(pin)) : null;

    public static MissionStage? OpeningRace(int pin) => OpeningMission(pin)?.PrimaryRaceStage;

    public static string TrackIdOf(MapEventDefinition definition) =>
        string.IsNullOrEmpty(definition.MapTrackId) ? MapCareerEvents.VuzezadId : definition.MapTrackId;

    /// <summary>
    /// The first run goes as soon as one star is held, while Vurov stays until the prologue is
    /// complete, even when locked. An empty slot is not visible.
    /// </summary>
    public static bool EventVisible(int pin) => pin switch
    {
        FirstRun => CareerStars.Total == 0 && !PrologueProgress.Complete,
        Vurov => !PrologueProgress.Complete,
        _ => EventAt(pin) is { } definition && MapCareerEvents.Visible(definition),
    };

    /// <summary>
    /// Of the pins without a definition only the first run offers a star.
    /// </summary>
    public static bool OffersStar(int pin) => EventAt(pin) is { } definition ? OffersStar(definition) : pin == FirstRun;

    public static bool OffersStar(MapEventDefinition definition) =>
        SideWork.IsSide(definition) ? StarGates.SideWinGivesStar : MapCareerEvents.HasStarToWin(definition);

    /// <summary>
    /// Of the pins without a definition only Vurov can be locked.
    /// </summary>
    public static bool IsLocked(int pin) => EventAt(pin) is { } definition ? IsLocked(definition) : pin == Vurov && VurovLocked;

    public static bool IsLocked(MapEventDefinition definition) =>
        !MapCareerEvents.PrerequisitesMet(definition) || !MapCareerEvents.StarsMet(definition);

    public static int StarsRequired(int pin) =>
        EventAt(pin) is { } definition ? MapCareerEvents.StarsRequired(definition) : pin == Vurov ? PrologueProgress.VurovStarsRequired : 0;

    /// <summary>Whether the pin's race runs its stage backwards.</summary>
    public static bool ReverseOf(int pin) => EventAt(pin) switch
    {
        null => OpeningRace(pin)?.ReverseDirection ?? false,
        { Kind: MapEventKind.GhostChallenge } ghost => OpeningRace(FirstRun)?.ReverseDirection ?? ghost.Reverse,
        var definition => definition.Reverse,
    };
}
