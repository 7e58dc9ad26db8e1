/*
 * Finds out what has to happen before a cutscene can play, and makes it happen through a scripted
 * player. A scene with a staging of its own is played at once; one whose id ends in ".win" needs a
 * race that is won; any other is hung before a race as its opening. Begin returns only when the
 * scene has the world on stage.
 */
using Vantor.Cutscenes;
using Vantor.Race;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>Brings the running game to the place where one of the season's cutscenes plays, and starts it there.</summary>
public static class SceneRehearsal
{
    const string WinEnding = ".win";
    const float Leap = 60f, InReach = 40f, JustAhead = 8f, SetBack = -16f, Speed = 16f;
    const int MostFrames = 2000;

    /// <summary>
    /// Null as long as no rival is active, which the caller has to allow for.
    /// </summary>
    static CarController_V2 ChasedCar => ChaseSessionDirector.Instance.ActiveRivalBot?.Car;

    public static void Begin(ScriptedPlayer player, CutsceneDefinition scene)
    {
        if (scene.StagingResourcePath != "") CutsceneRunner.Play(scene);
        else if (scene.Id.EndsWith(WinEnding)) Win(player, scene);
        else StartRace(player, scene, preRace: scene);
        // The pattern also holds when there is no GameManager, as a scene with its own staging may
        // have none.
        player.WaitUntil(() => CutsceneRunner.StagesWorld && GameManager.Instance is not { HeldForReveal: true }, $"the scene {scene.Id}");
    }

    static void Win(ScriptedPlayer player, CutsceneDefinition scene)
    {
        var game = GameManager.Instance;
        StartRace(player, scene, preRace: null);
        new Newcomer(player).CarryOn(() => game.CurrentState == GameState.Racing, "the start", 40f);

        // A race is won in leaps. A chase counts no leap of the player's, so there the rival is set back: first within reach, since one
        // who comes up from far behind has got away.
        for (int frame = 0; frame < MostFrames && StoryRaceContext.LastOutcome == RaceOutcome.None; frame++)
        {
            // In a chase with a gap of 100 the rival is first put 8 ahead of the player. Once the
            // gap is no more than 40, it is put 16 behind. In other races the player's car goes 60
            // further each frame.
            var (car, by) = !StoryRaceContext.Active.IsChase ? (game.PlayerCar, Leap)
                : (ChasedCar, ChaseSessionDirector.Instance.LogicalGap > InReach ? JustAhead : SetBack);
            // Both cases count from the player's place on the road, whichever car is moved.
            car?.TeleportToDistance(game.Track.AdvanceRaceDistance(game.PlayerCar.RoadDistance, by), Speed);
            player.Frame();
        }
    }

    static void StartRace(ScriptedPlayer player, CutsceneDefinition scene, CutsceneDefinition preRace)
    {
        RaceConfig config = RaceOf(scene) ?? throw new PlayException($"No race plays the scene {scene.Id}.");
        // Set to null for a won race, so that no opening scene stands before the start. The
        // configuration must be complete before the navigator starts the race.
        config.PreRaceCutscene = preRace;
        SelectionState.SelectedTrack = config.Track;
        StoryRaceContext.Begin(config);
        player.Navigator.StartRace(RunTicket.ToOrigin(RunKind.MapEvent));
    }

    static RaceConfig RaceOf(CutsceneDefinition scene)
    {
        // An event's winning scene carries the event's id, so "x.win" leads to "x"; the turnout
        // scene is the exception and is known by its asset. If no event on the map has that id,
        // the missions are searched for a stage that opens with the scene, and null means that
        // there is none.
        string eventId = scene == Assets.Load<CutsceneDefinition>(MapCareerEvents.TurnoutCutscenePath)
            ? MapCareerEvents.TurnoutChaseId
            : scene.Id.Replace(WinEnding, "");
        if (MapCareerEvents.Find(eventId) is { } pin) return MapCareerEvents.BuildConfig(pin);
        return Assets.LoadAll<StoryMissionDefinition>("StoryMissions")
            .SelectMany(mission => mission.Stages.Index()
                .Where(stage => stage.Item.PreRaceCutscene == scene)
                .Select(stage => RaceConfigFactory.FromMissionStage(mission, stage.Item, stage.Index)))
            .FirstOrDefault();
    }
}
