namespace Vantor.Story;

/// <summary>Sets up the races of missions and challenges, their grids, and the rivals whom nobody authored.</summary>
public static partial class RaceConfigFactory
{
    // In metres.
    public const float SideBySideLateral = 2.6f;
    public const float SideBySideRowGap = 7;
    public const float DefaultLeadGap = 10;

    public static RaceConfig? FromMissionStage(StoryMissionDefinition mission, MissionStage stage, int stageIndex)
    {
        if (mission == null || stage?.Type != MissionStageType.Race) return null;
        var config = new RaceConfig
        {
            MissionId = mission.Id,
            MissionStageIndex = stageIndex,
            Title = mission.DisplayName,
            Mode = stage.Mode,
            Track = stage.Track,
            TrackStageId = stage.TrackStageId,
            FinishAtEndOf = stage.FinishAtEndOf,
            ReverseDirection = stage.ReverseDirection,
            TimeOfDay = stage.TimeOfDay,
            Weather = stage.Weather,
            MusicOverride = stage.MusicOverride,
            LoanerCar = stage.LoanerCar,
            TargetScore = stage.TargetScore,
            TargetTime = stage.TargetTime,
            DamageLimit = stage.DamageLimit,
            PreRaceCutscene = stage.PreRaceCutscene,
            WinCutscene = stage.WinCutscene,
            ForceRetryOnLoss = stage.ForceRetryOnLoss,
            IsDrivingTutorial = stage.DrivingTutorial,
            StartsAtGarage = stage.StartAtGarage,
        };
        config.Subtitle = Subtitle(config, RaceModeInfo.DisplayName(config.Mode));
        if (!config.IsDrivingTutorial) PlayerSupport.Grant(config);
        foreach (var entry in stage.Opponents) AddMissionOpponent(config, entry);
        ApplySideBySideGrid(config);
        return config.ApplyDeliveryClockRule();
    }

    public static RaceOpponent AddOpponent(RaceConfig config, BotDriverDefinition? driver, CarDefinition car)
    {
        var opponent = new RaceOpponent { Driver = driver!, Car = car };
        config.Opponents.Add(opponent);
        return opponent;
    }

    public static RaceOpponent AddMapOpponent(RaceConfig config, BotDriverDefinition driver, CarDefinition car) =>
        AddOpponent(config, driver, car);

    /// <summary>The player on the left with the first opponent beside them, and the others in rows of two ahead.</summary>
    public static void ApplySideBySideGrid(RaceConfig config)
    {
        if (config is not { StartLayout: RaceStartLayout.SideBySide, HasOpponents: true }) return;
        config.PlayerLateralOffset = -SideBySideLateral;
        foreach (var (index, opponent) in config.Opponents.Index())
        {
            opponent.LateralOffset = index % 2 == 0 ? SideBySideLateral : -SideBySideLateral;
            opponent.StartAhead = (index + 1) / 2 * SideBySideRowGap;
        }
    }

    static void AddMissionOpponent(RaceConfig config, OpponentEntry entry)
    {
        if (entry?.Driver == null || CarOf(entry) is not { } car) return;
        int slot = config.Opponents.Count;
        var opponent = AddOpponent(config, entry.Driver, car);
        opponent.Difficulty = RaceDifficultyResolver.ForMissionStage(config.MissionId, config.MissionStageIndex);
        if (DriverArtwork.IsAnonymous(entry.Driver))
            opponent.UnknownFace = DriverArtwork.UnknownFace($"{config.MissionId}/{config.MissionStageIndex}", slot);
    }

    static CarDefinition? CarOf(OpponentEntry entry) => entry.ResolveCar() ?? SelectionState.SelectedCar;

    static string Subtitle(RaceConfig config, string kind) => config.Track == null
        ? ""
        : $"{config.Track.CourseTitle(config.TrackStageId)} · {kind}{(config.ReverseDirection ? " · REVERSE" : "")}";
}
