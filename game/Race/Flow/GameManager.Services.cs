/*
 * Sets up the components that accompany a run and finds the camera that follows the car.
 * InstallServices gives each service its own child node under the manager's, and Install passes
 * over a type that the scene already holds. FinishLineTrigger, for one, subscribes to the
 * manager's events as it is enabled, so moving an Install line can change who reacts first.
 */
using Vantor.Audio;
using Vantor.Multiplayer;
using Vantor.Replay;
using Vantor.Story;
using Vantor.UI.Framework;

namespace Vantor.Race;

public sealed partial class GameManager
{
    static bool HasMenus => Scenes.Find<MenuNavigator>() != null;

    /// <summary>Also once the other player has left: what was still loading for two does not become a race for one.</summary>
    internal static bool IsTwoPlayerRace =>
        MultiplayerRaceController.HasActiveRace || MenuNavigator.Instance is { ActiveTicket.Kind: RunKind.Online };

    /// <summary>
    /// Looked up anew at each call, and null when neither the main camera nor the scene has one, so
    /// callers must check.
    /// </summary>
    public static ChaseCameraController? GameplayCamera =>
        Camera.Main?.Node.Get<ChaseCameraController>() ?? Scenes.Find<ChaseCameraController>(Search.All);

    /// <summary>The services hear of a run's events in this order.</summary>
    void InstallServices()
    {
        MultiplayerSessionService.EnsureMultiplayerRoot();
        Install<FinishLineTrigger>();
        Install<RaceSession>();
        Install<GhostRecorder>();
        Install<GhostCar>();
        Install<StoryRaceDirector>();
        Install<DrivingTutorialDirector>();
        Install<VersusRaceDirector>();
        Install<DrivingWearTracker>();
        Install<RaceAudioListenerFollower>();
        Install<DriftCompetitionDirector>();
        Install<RunAnalysisRecorder>();
        Install<LastRaceReplayManager>();
        Install<ChaseSessionDirector>();
        Install<PartsRunDirector>();
        Install<CarDeliveryEnds>();
        Install<DailyMissionRuntime>();
        Install<StatsRecorder>();
        Install<RaceGateDirector>();
        Install<RaceEndingDirector>();
        Install<NearCarFade>();
        Install<ClosedLaybys>();
    }

    void Install<T>() where T : Component, new()
    {
        // Calling this again adds no second copy.
        if (Scenes.Find<T>(Search.All) == null) new Node(typeof(T).Name, Node).Add<T>();
    }

    static void EnsureGameplayCamera()
    {
        // Without a main camera nothing is added, and GameplayCamera stays null.
        if (GameplayCamera == null) Camera.Main?.Node.Add<ChaseCameraController>();
    }
}
