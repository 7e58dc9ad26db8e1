using Vantor.Cutscenes;
using Vantor.Data;
using Vantor.Environment;
using Vantor.Places;
using Vantor.Story;
using Vantor.Track;
using Vantor.UI.Framework;
using Vantor.UI.Online;
using Vantor.Vehicle;

namespace Vantor.Race;

public sealed partial class GameManager
{
    CutsceneDefinition garageDepartureScene;
    TrackDefinition spawnedTrack;

    IEnumerator SpawnSelectedContentAsync()
    {
        RaceConfig config = StoryRaceContext.Active;
        TrackDefinition track = SelectionState.SelectedTrack;
        var entry = PlayerEntry.For(config);
        bool sameRoad = Track != null && track == spawnedTrack;
        ClearContent();
        if (config != null) RaceSession.Instance?.PrepareStoryRace(config);
        else RaceSession.Instance?.PrepareSoloRace();
        yield return null;

        // A retry needs the very assets that would be let go.
        if (!sameRoad) Assets.UnloadUnused();
        if (MenuAreaManager.Instance is { } areas) yield return areas.ReclaimInactiveAreasForRace();
        Node root = MenuAreaManager.Instance?.Get<RacingArea>()?.Node;
        SpawnTrack(track, config, root);
        yield return null;

        PlayerCar = entry.Spawn(track, Track, root);
    }

    void ClearContent()
    {
        foreach (CarController_V2 car in Scenes.FindAll<CarController_V2>(Search.All)) car.Node.Destroy();
        foreach (RaceTrack road in Scenes.FindAll<RaceTrack>(Search.All))
        {
            TrackConditionApplier.Forget(road);
            road.Node.Destroy();
        }
        (PlayerCar, Track, garageDepartureScene) = (null, null, null);
    }

    void SpawnTrack(TrackDefinition track, RaceConfig config, Node root)
    {
        Track = track is { HasWorld: true } ? track.Spawn(root) : null;
        if (Track == null) throw RaceStartException.NoRoad();
        spawnedTrack = track;
        TrackConditionApplier.Apply(Track, StoryRaceContext.ConditionsFor(track));

        bool recordLoop = RecordsRaceContext.Active && RecordKey.RacingFullLoop;
        string stageId = recordLoop ? track.DefaultStage?.Id : SelectionState.SelectedStageId;
        bool fullLoop = recordLoop || (VersusContext.IsActive && VersusContext.FullLoop);
        garageDepartureScene = RaceCourse.Configure(Track, track, config, stageId, SelectionState.RaceReversed, fullLoop);
        Track.DriveReversed = SelectionState.RaceReversed;
        FitCameraToTrack();
        StreetLightPoolDraper.DrapeAllUnder(Track);
    }

    /// <summary>What lies beyond the far plane has the colour of the haze.</summary>
    public void FitCameraToTrack()
    {
        if (GameplayCamera?.Node.Get<Camera>() is not { } camera) return;
        (camera.far, camera.background) = (Track.CameraFarPlane, EnvironmentAtmosphereSettings.Active?.fogColor ?? Color.Black);
    }
}
