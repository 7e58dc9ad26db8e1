/*
 * Takes an event from its card to the road and cleans up afterwards. Launch sorts out special
 * events and plays the opening scenes, LaunchRace builds the config and any director, and Begin
 * fills the shared race context and hands the navigator a ticket. The ticket carries the cleanup,
 * and for a garage job also the landing, which plays the after-scenes in the garage before the map
 * returns.
 */
using Vantor.Race;
using Vantor.Replay;
using Vantor.UI.Framework;
using Vantor.UI.Online;
using Vantor.UI.Popups;

namespace Vantor.Story;

// From START on a pin's card to the road, and back.
public static partial class MapCareerEvents
{
    // The event whose after-scenes wait for its job to land in the garage.
    static string? pendingGarageEventId;

    /// <summary>True if something started.</summary>
    public static bool Launch(string id)
    {
        MapEventDefinition? pin = Find(id);
        if (pin == null || !string.IsNullOrEmpty(BlockReason(pin)) || MenuNavigator.Instance is not { IsBusy: false }) return false;
        if (SideWork.IsSide(pin)) return SideWork.Launch(pin);
        // The meeting has no run of its own; its START leads straight into the chase.
        if (id == LowerTurnoutId) return Find(TurnoutChaseId) is { } chase && LaunchNow(chase);
        if (id == Stage1CompleteId) return LaunchStageOne(pin);
        if (pin.NoRace) return RunStandIn(pin);
        ResolvedScenes scenes = Resolve(pin);

        // Nobody should sit through the scenes of a race that cannot be built.
        if (scenes is { HasVisit: false, Scenes.Count: 0 } || BuildConfig(pin) == null) return LaunchNow(pin);
        // True is returned while the scenes still play. If the launch fails after them, the player
        // learns of it through the message in LaunchNow.
        PlayEventScenes(pin, scenes.Scenes, leaveToMap: false, () => WhenSettled(() => LaunchNow(pin)));
        return true;
    }

    public static bool LaunchRace(MapEventDefinition pin, out string? failure)
    {
        // The reason is set before each step, so whichever step returns false leaves its own
        // reason behind.
        failure = "the menu navigator is missing or busy";
        if (MenuNavigator.Instance is not { IsBusy: false } navigator) return false;
        failure = "its race config could not be built";
        if (BuildConfig(pin) is not { } config) return false;

        failure = "its lesson could not be prepared";
        if (pin.Kind == MapEventKind.Practice && !PrepareLesson(pin)) return false;
        failure = "its drift match could not be prepared";
        if (pin.Kind == MapEventKind.Drift && !PrepareDriftMatch(config)) return false;

        failure = Begin(config, navigator) ? null : "the race could not begin";
        // The match was created before Begin, so it has to be removed when no race follows.
        if (failure != null && config.IsDriftBattle) DriftBattlePrototypeController.Discard();
        return failure == null;
    }

    public static bool Begin(RaceConfig config, MenuNavigator navigator)
    {
        // A loaner comes before the player's own car. Nothing has been changed yet if there is
        // neither.
        if ((config.LoanerCar ?? CarInventory.ActiveCarDefinition) is not { } car) return false;
        (SelectionState.SelectedCar, SelectionState.SelectedTrack) = (car, config.Track);
        RecordsRaceContext.Clear();
        StoryRaceContext.Begin(config);
        ArmGhost(config);

        RunKind kind = config.IsCareerJob ? RunKind.PartsRun : config.IsDriftBattle ? RunKind.DriftBattle : RunKind.MapEvent;
        var ticket = RunTicket.ToPrologueMap(kind, config.IsCareerJob ? PartsRunDirector.EndCareerJobCleanup : EndMapRunCleanup);
        if (config.IsCareerJob && GarageTalk.Applies(Find(config.MapEventId))) ticket = ticket.WithLanding(LandAfterGarageJob);
        // Clears what an earlier run left, so this one cannot land with that event's scenes.
        pendingGarageEventId = null;
        if (navigator.StartRace(ticket)) return true;
        // The context and car selection were set before the navigator was asked, so a refusal has
        // to undo them.
        LeaveRace();
        return false;
    }

    public static void ReturnToMapAfterRun() => MenuNavigator.Instance?.EndRun();

    public static void EndMapRunCleanup()
    {
        // Must come before LeaveRace, which clears the context that is read here.
        if (StoryRaceContext.Active is { UsesGhost: true }) GhostCar.UseLocalBestGhost();
        LeaveRace();
        StoryMissionFlow.NotifyRaceStageExited();
    }

    static void LeaveRace()
    {
        StoryRaceContext.Clear();
        // Undoes the selection of a loaner car.
        CarInventory.SelectActiveCar();
    }

    static bool LaunchNow(MapEventDefinition pin)
    {
        if (LaunchRace(pin, out string? failure)) return true;
        Log.Error($"[MapEvent] {pin.Id} could not launch: {failure}.");
        PopupService.Instance?.ShowMessage("Can't start", "This event could not start. Please try again.");
        return false;
    }

    static void WhenSettled(Action launch)
    {
        if (MenuNavigator.Instance is { IsBusy: true } navigator) navigator.StartRoutine(LaunchWhenSettled(navigator, launch));
        else launch();
    }

    static IEnumerator LaunchWhenSettled(MenuNavigator navigator, Action launch)
    {
        // After the timeout the launch is tried even if the menus are still busy. LaunchRace then
        // refuses, and the player gets a message instead of waiting on.
        float giveUp = Time.UnscaledNow + LaunchSettleTimeout;
        while (navigator.IsBusy && Time.UnscaledNow < giveUp) yield return null;
        launch();
    }

    static void LandAfterGarageJob()
    {
        (string? eventId, pendingGarageEventId) = (pendingGarageEventId, null);
        // Without a waiting event there is nothing to tell in the garage. The id was cleared as it
        // was read, so its scenes play once.
        if (eventId == null)
        {
            MenuNavigator.Instance?.ReturnToPrologueMap();
            return;
        }
        GarageTalk.LandNow();
        PlayAfterScenes(eventId, () => GarageTalk.Leave(NotifyChanged));
    }
}
