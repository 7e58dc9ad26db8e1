using Vantor.Data;
using Vantor.Economy;
using Vantor.UI.Framework;
using Vantor.UI.Garage;
using Vantor.UI.Online;
using Vantor.UI.Popups;

namespace Vantor.Story;

// From START on a pin's card to the road, and back.
public static partial class MapCareerEvents
{
    /// <summary>True if something started.</summary>
    public static bool Launch(string id)
    {
        MapEventDefinition pin = Find(id);
        if (pin == null || !string.IsNullOrEmpty(BlockReason(pin)) || MenuNavigator.Instance is not { IsBusy: false }) return false;
        if (SideWork.IsSide(pin)) return SideWork.Launch(pin);
        if (id == LowerTurnoutId) return Find(TurnoutChaseId) is { } chase && LaunchNow(chase);
        if (id == Stage1CompleteId) return LaunchStageOne(pin);

        // Awaits ResolvedScenes: the event's visit and scenes come first (RunStandIn without a race, else PlayEventScenes)
        if (!pin.NoRace) return LaunchNow(pin);
        CompleteStandIn(pin);
        return true;
    }

    public static bool LaunchRace(MapEventDefinition pin, out string failure)
    {
        failure = "the menu navigator is missing or busy";
        if (MenuNavigator.Instance is not { IsBusy: false } navigator) return false;
        failure = "its race config could not be built";
        if (BuildConfig(pin) is not { } config) return false;

        // Awaits DriftBattlePrototypeController: PrepareLesson (with NitroLessonDirector) and PrepareDriftMatch, which may accept these
        failure = pin.Kind == MapEventKind.Practice ? "its lesson could not be prepared" : "its drift match could not be prepared";
        if (pin.Kind is MapEventKind.Practice or MapEventKind.Drift) return false;
        failure = Begin(config, navigator) ? null : "the race could not begin";
        return failure == null;
    }

    public static bool Begin(RaceConfig config, MenuNavigator navigator)
    {
        if ((config.LoanerCar ?? CarInventory.ActiveCarDefinition) is not { } car) return false;
        (SelectionState.SelectedCar, SelectionState.SelectedTrack) = (car, config.Track);
        RecordsRaceContext.Clear();
        StoryRaceContext.Begin(config);
        ArmGhost(config);

        // Awaits PartsRunDirector: a career job ends with its EndCareerJobCleanup, and with LandAfterGarageJob where GarageTalk.Applies
        RunKind kind = config.IsCareerJob ? RunKind.PartsRun : config.IsDriftBattle ? RunKind.DriftBattle : RunKind.MapEvent;
        if (navigator.StartRace(RunTicket.ToPrologueMap(kind, EndMapRun))) return true;
        LeaveRace();
        return false;
    }

    public static void EndMapRun()
    {
        // Awaits GhostCar: UseLocalBestGhost() when the active race used a ghost
        LeaveRace();
        StoryMissionFlow.NotifyRaceStageExited();
    }

    static void LeaveRace()
    {
        StoryRaceContext.Clear();
        if (CarInventory.ActiveCarDefinition is { } own) SelectionState.SelectedCar = own;
    }

    static bool LaunchNow(MapEventDefinition pin)
    {
        if (LaunchRace(pin, out string failure)) return true;
        Log.Error($"[MapEvent] {pin.Id} could not launch: {failure}.");
        PopupService.Instance?.ShowMessage("Can't start", "This event could not start. Please try again.");
        return false;
    }

    static void OnStageOnePartFitted(CarDefinition car)
    {
        if (StageOneBuilt && !IsDone(Stage1CompleteId) && Find(Stage1CompleteId) is { } pin) LaunchStageOne(pin);
    }

    static bool LaunchStageOne(MapEventDefinition pin)
    {
        CarPerformanceStore.UpgradePurchased -= OnStageOnePartFitted;
        if (!StageOneBuilt)
        {
            CarPerformanceStore.UpgradePurchased += OnStageOnePartFitted;
            GarageScreenView.PendingPerformance = true;
            MenuNavigator.Instance.OpenGarage();
            return true;
        }
        // Awaits NitroLessonDirector: play the scenes and after-scenes first, and launch NitroPracticeId afterwards
        CompleteStandIn(pin);
        return true;
    }
}
