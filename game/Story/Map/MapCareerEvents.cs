namespace Vantor.Story;

/// <summary>The career on the city map: its events, their stars, the roads they open and the races they start.</summary>
public static partial class MapCareerEvents
{
    static CareerEventDefinition[] builtFrom;
    static MapEventDefinition[] built = [];

    /// <summary>Raised when an event was settled somewhere other than on the results screen.</summary>
    public static event Action EventsChanged;

    /// <summary>In the story's order.</summary>
    public static MapEventDefinition[] Definitions
    {
        get
        {
            if (ContentRegistry.CareerEvents == builtFrom) return built;
            builtFrom = ContentRegistry.CareerEvents;
            var placed = builtFrom.Where(authored => authored is { Id.Length: > 0, MapStageId.Length: > 0 });
            return built = [.. placed.Select(MapEventDefinition.From)];
        }
    }

    public static IReadOnlyList<MapEventDefinition> All => Definitions;

    public static MapEventDefinition? NextStory => Array.Find(Definitions, IsOpenStory);

    /// <summary>The event that stands for the story so far: the next one, else the last one done.</summary>
    public static MapEventDefinition? FrontStory => NextStory ?? Array.FindLast(Definitions, pin => !pin.Repeatable && IsDone(pin.Id));

    public static bool StoryComplete =>
        Definitions.Length > 0 && Array.TrueForAll(Definitions, pin => pin.Repeatable || pin.Id == TurnoutChaseId || IsDone(pin.Id));

    public static bool OpeningGuided => !IsDone(PaintTourId);

    public static MapEventDefinition? Find(string? id) =>
        SideWork.IsSideId(id) ? SideWork.Definition(id) : Ids.FirstWith(Definitions, id, pin => pin.Id);

    public static MapEventDefinition? NextStoryAfter(MapEventDefinition? first)
    {
        int index = Array.IndexOf(Definitions, first);
        if (index >= 0) index = Array.FindIndex(Definitions, index + 1, IsOpenStory);
        return index < 0 ? null : Definitions[index];
    }

    public static void NotifyChanged()
    {
        InvalidateRegions();
        EventsChanged.Raise();
    }

    static bool IsOpenStory(MapEventDefinition pin) => !pin.Repeatable && Visible(pin);
}
