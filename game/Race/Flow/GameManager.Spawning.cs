using Vantor.Car.Preview;
using Vantor.Cutscenes;
using Vantor.Environment;
using Vantor.Places;
using Vantor.Rendering;
using Vantor.Story;
using Vantor.Track;
using Vantor.UI.Framework;
using Vantor.UI.Online;
using Vantor.Vehicle;

namespace Vantor.Race;

public sealed partial class GameManager
{
    CutsceneDefinition? garageDepartureScene;
    (TrackDefinition Track, string? StageId, bool Reversed, TrackConditions Look)? courseToKeep;
    bool roadIsNew;

    IEnumerator SpawnSelectedContentAsync()
    {
        RaceConfig? config = StoryRaceContext.Active;
        TrackDefinition track = SelectionState.SelectedTrack;
        var entry = PlayerEntry.For(config);
        RaceTrack? before = Track, kept = RoadToKeep(track, config);
        roadIsNew = kept == null;
        ClearContent(kept);
        VantorHeadlightPropSizing.ReleaseClones();
        if (config != null) RaceSession.Instance.PrepareStoryRace(config);
        else RaceSession.Instance.PrepareSoloRace();

        // A start between two frames would else load the new road beside the old one, with both their lights.
        do yield return null;
        while (before != kept && before.IsAlive());

        if (MenuAreaManager.Instance is { } areas) yield return areas.ReclaimInactiveAreasForRace(roadChanges: kept == null);
        else if (kept == null) Assets.UnloadUnused(loadsNext: true);
        Node? root = MenuAreaManager.Instance?.Get<RacingArea>()?.Node;
        RaceReadAhead? ahead = roadIsNew && track != null ? new RaceReadAhead(track, config) : null;
        // The rivals' card stands before all this, and goes on moving while other threads read.
        while (Graphics.IsPaced && ahead is { IsRoadRead: false }) yield return null;
        ahead?.WaitForRoad();
        Track = kept.OrNull() ?? (track is { HasWorld: true } ? track.Spawn(root) : null) ?? throw RaceStartException.NoRoad();
        SetUpCourse(track!, config);
        yield return null;

        PlayerCar = entry.Spawn(track!, Track, root);

        // While it was being built nobody knew it for the player's, so the guide on the road still shows any car's line.
        PlayerCar.RefreshPersonalSpeedProfile();
        ahead?.WaitForCars();

        // Before the first frame sends all of this to the driver; what that leaves behind goes after it.
        if (roadIsNew) Assets.TidyUp();
    }

    /// <summary>Lets go of car and road when the player leaves for the menus, whose stages need the room. Call it under a cover.</summary>
    public void ReleaseWorld()
    {
        ClearContent(kept: null);
        // The menus load on top of what the race has left, since the road itself goes only with this frame; its shaders go now.
        Assets.UnloadUnused(loadsNext: true);
        StartRoutine(FreeMemory());

        // What is destroyed goes at the end of the frame.
        IEnumerator FreeMemory()
        {
            yield return null;
            if (!SpawnInProgress) Assets.UnloadUnused();
        }
    }

    /// <summary>
    /// A retry is quick because its road stays. A job's does not: it leaves things standing on it. Nor does it stay for another hour or
    /// weather, whose shaders and pictures would come on top of the last one's.
    /// </summary>
    RaceTrack? RoadToKeep(TrackDefinition track, RaceConfig? config)
    {
        var course = (track, config?.TrackStageId ?? SelectionState.SelectedStageId, SelectionState.RaceReversed,
            StoryRaceContext.ConditionsFor(track));
        bool keep = course == courseToKeep;
        courseToKeep = config is { IsWorkshopJob: true } or { Mode: StoryRaceMode.Delivery } ? null : course;
        return keep ? Track : null;
    }

    void ClearContent(RaceTrack? kept)
    {
        // Cars on show belong to their stages.
        foreach (var car in Scenes.FindAll<CarController_V2>(Search.All).Where(car => car.Node.Get<DisplayCar>() == null))
            car.Node.Destroy();
        foreach (RaceTrack road in Scenes.FindAll<RaceTrack>(Search.All).Where(road => road != kept))
        {
            TrackConditionApplier.Forget(road);
            road.Node.Destroy();
        }
        (PlayerCar, Track, garageDepartureScene) = (null!, null!, null);
    }

    void SetUpCourse(TrackDefinition track, RaceConfig? config)
    {
        Track.ClearRaceStage();
        TrackConditionApplier.Apply(Track, StoryRaceContext.ConditionsFor(track));

        bool fullLoop = (RecordsRaceContext.Active && RecordKey.RacingFullLoop) || (VersusContext.IsActive && VersusContext.FullLoop);
        // A loop begins at the track's own line, whatever stage was last picked on it: a ranked ghost sets off from there.
        bool ownLine = fullLoop || config is { UseFullLoop: true };
        string? stageId = ownLine ? track.DefaultStage?.Id : SelectionState.SelectedStageId;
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
