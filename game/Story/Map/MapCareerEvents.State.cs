using Vantor.App;

namespace Vantor.Story;

// Whether an event is done, shows on the map, and can be started.
public static partial class MapCareerEvents
{
    const string MoreStarsRequired = "MORE STARS REQUIRED";

    static readonly SaveMemo<int> activeCarStage = new(() => CarInventory.AskActiveCar(CarPerformanceStore.CompletedStage));

    public static int ActiveCarStage => activeCarStage.Value;

    public static bool MeetupReceived => FindRecord(LowerTurnoutId) is { wins: > 0 };

    public static int StoryStarTotal
    {
        get
        {
            int stars = StorySave.Data.mapStarSourceIds.Contains(FirstRunId) ? 1 : 0;
            foreach (var pin in Definitions) stars += StarEarned(pin) ? 1 : 0;
            return stars;
        }
    }

    public static int StarTotal => StoryStarTotal + StarGates.SideStars;

    /// <summary>The first run's, the events', and as many side stars as have been earned.</summary>
    public static int StarsAvailable => 1 + Definitions.Count(pin => pin.GivesStar) + StarGates.SideStars;

    // The steps of the opening are no events of their own, but others may require them.
    public static bool IsDone(string id) => id switch
    {
        null or "" => false,
        DeliveryId => CarInventory.ActiveCar != null || PrologueProgress.MissionDone(PrologueProgress.FirstRunMissionId),
        FirstRunId => StorySave.Data.mapStarSourceIds.Contains(FirstRunId),
        MaintenanceId => PrologueProgress.MissionDone(PrologueProgress.FirstUpgradeMissionId),
        VurovId => PrologueProgress.Complete,
        PaintTourId => EarlyCareerReceipts.HasReceipt(EarlyCareerReceipts.PaintTourCompleted),
        LowerTurnoutId => IsDone(TurnoutChaseId),
        _ => StarEarned(Find(id)) || FindRecord(id) is { wins: > 0 },
    };

    public static bool StarEarned(MapEventDefinition? pin) =>
        pin is { GivesStar: true } && StorySave.Data.mapStarSourceIds.Contains(pin.StarSource!);

    /// <summary>The Owls are met and chased at one pin, and each of the two gives a star.</summary>
    public static bool HasStarToWin(MapEventDefinition pin) =>
        (pin is { GivesStar: true } && !StarEarned(pin)) || (pin?.Id == LowerTurnoutId && !IsDone(TurnoutChaseId));

    public static EventAttemptRecord? FindRecord(string? id) =>
        Ids.FirstWith(SaveCoordinator.Data.onboarding.eventAttempts, id, record => record.eventId);

    /// <param name="paintTourPassed">Counts the visit to the paint shop as made.</param>
    public static bool PrerequisitesMet(MapEventDefinition pin, bool paintTourPassed = false)
    {
        if (pin == null || !Every(pin.RequiresEvents, paintTourPassed ? IsDoneOrPaintTour : IsDone)) return false;
        bool noneOfAny = pin.RequiresAnyEvents is { Count: > 0 } && Every(pin.RequiresAnyEvents, id => !IsDone(id));
        return !noneOfAny && Every(pin.RequiresRegions, RegionOpen);
    }

    public static bool ShownEarly(MapEventDefinition pin) => pin?.ShownAfterEvents is { Count: > 0 } && AllDone(pin.ShownAfterEvents);

    public static int StarsRequired(MapEventDefinition pin) => pin == null ? 0 : Math.Max(pin.RequiresStars, StarGates.StarsNeeded(pin.Id));

    public static bool StarsMet(MapEventDefinition pin) => pin != null && StarTotal >= StarsRequired(pin);

    public static bool Visible([NotNullWhen(true)] MapEventDefinition? pin)
    {
        if (pin == null || pin.Id == TurnoutChaseId) return false;
        return (PrerequisitesMet(pin, PrologueProgress.Complete) || ShownEarly(pin)) && (pin.Repeatable || !IsDone(pin.Id));
    }

    /// <summary>What the event's card says in place of its start button.</summary>
    public static string? BlockReason(MapEventDefinition? pin)
    {
        if (!Visible(pin)) return "LOCKED";
        if (!PrerequisitesMet(pin)) return ShownEarly(pin) ? MoreStarsRequired : "FINISH YOUR GARAGE VISIT";
        if (!StarsMet(pin)) return MoreStarsRequired;
        if (!NeedsOwnCar(pin)) return null;
        if (CarInventory.ActiveCar == null) return "CAR NOT READY";
        return LacksStageOne(pin) ? "FIT STAGE I ON THIS CAR" : null;
    }

    /// <summary>The player has changed to a car without nitro.</summary>
    public static bool LacksStageOne(MapEventDefinition? pin) => pin?.Id == NitroPracticeId && ActiveCarStage < 1;

    internal static bool AllDone(IReadOnlyList<string> ids) => Every(ids, IsDone);

    static bool IsDoneOrPaintTour(string id) => id == PaintTourId || IsDone(id);

    static bool NeedsOwnCar(MapEventDefinition pin) =>
        pin.Kind is not (MapEventKind.Collect or MapEventKind.PartsRun) && (!pin.NoRace || pin.Id == LowerTurnoutId);

    // The map asks on every frame, so no enumerator is made.
    static bool Every(IReadOnlyList<string> ids, Func<string, bool> holds)
    {
        for (int index = 0; index < ids?.Count; index++)
        {
            if (!holds(ids[index])) return false;
        }
        return true;
    }
}
