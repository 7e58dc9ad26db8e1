using Vantor.UI.Framework;
using Vantor.UI.Online;

namespace Vantor.Story;

/// <summary>The race in which driving is taught: on the first day, and again from the settings.</summary>
public static class DrivingTutorialRace
{
    public const string ReplayTitle = "Driving Tutorial";

    /// <summary>The share of its power, and of its pace, that the car starts with.</summary>
    public const float PerformanceCap = 0.7f, OpeningPace = 0.7f;

    public static bool IsActive => StoryRaceContext.Active is { IsDrivingTutorial: true };

    public static bool TryFindStage([NotNullWhen(true)] out StoryMissionDefinition? mission, [NotNullWhen(true)] out MissionStage? stage, out int stageIndex)
    {
        mission = Array.Find(ContentRegistry.StoryMissions, candidate => candidate.stages.Exists(IsTutorial));
        stageIndex = mission?.stages.FindIndex(IsTutorial) ?? -1;
        stage = mission?.Stages[stageIndex];
        return stage != null;
    }

    /// <summary>The game was closed on the way, behind at least one corner.</summary>
    public static bool IsHalfDriven(StoryMissionDefinition? mission) =>
        StorySave.Data.drivingCornersPassed > 0 && mission?.stages.Exists(IsTutorial) == true;

    public static bool IsTutorial(MissionStage stage) => stage is { Type: MissionStageType.Race, DrivingTutorial: true };

    public static StarterCarOffer? ResolveCarOffer() => SplashDisplayCar.Offer;

    /// <summary>Lends the title screen's car, and keeps the rival off the grid: he comes after the lessons.</summary>
    public static void Dress(RaceConfig? config)
    {
        if (config == null) return;
        (config.IsDrivingTutorial, config.TutorialCarOffer, config.PlayerLateralOffset) = (true, ResolveCarOffer(), 0f);
        if (!config.HasOpponents) return;
        config.TutorialRival = config.Opponents[0];
        config.Opponents.Clear();
    }

    /// <summary>The tutorial's road and car, without its lessons.</summary>
    public static RaceConfig? BuildStagedConfig(out StoryMissionDefinition mission, out int stageIndex)
    {
        RaceConfig? config = BuildDressed(out mission, out stageIndex);
        config?.IsDrivingTutorial = false;
        return config?.TutorialCarOffer?.Car == null ? null : config;
    }

    /// <summary>Drives it again, outside the story and for no pay. False when it cannot start now.</summary>
    public static bool Replay()
    {
        if (StoryMissionFlow.IsActive || StoryRaceContext.IsActive || BuildDressed(out _, out _) is not { } config) return false;
        config.MissionId = null;
        config.MissionStageIndex = 0;
        config.Title = ReplayTitle;
        config.XpReward = 0;
        if (config.TutorialCarOffer?.Car == null)
        {
            Log.Warning("[DrivingTutorial] No delivery car to replay the tutorial in.");
            return false;
        }
        TrackDefinition? selected = SelectionState.SelectedTrack;
        SelectionState.SelectedTrack = config.Track;
        // A friend's challenge that was turned down leaves it.
        RecordsRaceContext.Clear();
        StoryRaceContext.Begin(config);
        if (MenuNavigator.Instance?.StartRace(RunTicket.ToMainMenu(RunKind.DrivingTutorial)) == true) return true;
        StoryRaceContext.Clear();
        SelectionState.SelectedTrack = selected;
        return false;
    }

    public static void Leave() => MenuNavigator.Instance?.EndRun();

    static RaceConfig? BuildDressed(out StoryMissionDefinition mission, out int stageIndex)
    {
        if (!TryFindStage(out mission!, out MissionStage? stage, out stageIndex) || stage.Track == null) return null;
        RaceConfig? config = RaceConfigFactory.FromMissionStage(mission, stage, stageIndex);
        Dress(config);
        return config;
    }
}
