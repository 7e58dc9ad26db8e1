using Vantor.Audio;
using Vantor.Cutscenes;

namespace Vantor.Story;

public enum RaceStartLayout { SideBySide, LeadFollow }

/// <summary>The rules and the field of one race that is more than a free drive. A target or limit of 0 means none.</summary>
public sealed class RaceConfig
{
    public StoryRaceMode Mode;
    public TrackDefinition Track;
    public string? TrackStageId;    // without one, the stage that is selected
    public RaceStartLayout StartLayout;
    public float PlayerLateralOffset;    // metres to the right
    public bool ReverseDirection;
    public TimeOfDayOverride TimeOfDay;
    public WeatherOverride Weather;
    public List<RaceOpponent> Opponents = [];

    public bool IsCustomRace;    // set up outside the story
    public bool IsPlayerCustomRace;    // by the player, so that it pays
    public bool IsRanked;
    public bool IsDailyRace;
    public bool UseFullLoop;
    public bool BattleOnStage;
    public bool IsEndless;

    public bool IsDriftBattle;
    public List<string> DriftSections = [];
    public int DriftWinsNeeded = 1;
    public BotDriverDefinition? DriftRival;

    public bool IsPartsRunPrototype;
    public string SideOfferId;
    public SideWorkKind SideKind;
    public bool HotPromised;    // its card offered double pay when START was pressed
    public string JobCourseId;
    public string? JobDropId;
    public float JobLegMetres;
    public float JobClockSeconds;

    public bool IsChase;
    public int ChaseTargetCount;
    public bool ChaseRivalsTogether;

    public int CareerTier;
    public int BattleLapCount = 1;
    public float BattleWinGap = 150;    // metres of lead that end a battle early
    public int TargetScore;
    public float TargetTime;
    public float DamageLimit;    // a full slam costs about 1
    public CarDefinition LoanerCar;
    public BotDriverDefinition? LoanerLoadout;
    public int CashOverride;    // what a win pays, whatever the race's length
    public int XpReward;

    public string MapEventId;
    public float GhostStartDelay;
    public bool UsesGhost;
    public int AssistTier;
    public float SupportLevel;
    public int AttemptIndex;
    public string EventAttemptId;

    public string CareerChallengeId;
    public bool IsCareerRun;
    public string? MissionId;
    public int MissionStageIndex;

    public RadioSongDefinition MusicOverride;
    public string Title;
    public string? Subtitle;
    public bool IsDrivingTutorial;
    public bool StartsAtGarage;
    public int StartControlPoint = -1;    // -1: the stage's own start
    public string? FinishAtEndOf;    // the stage whose end is the finish line
    public CutsceneDefinition? PreRaceCutscene;
    public bool PreRaceCutsceneSeen;
    public CutsceneDefinition? WinCutscene;
    public bool ForceRetryOnLoss;
    public StarterCarOffer? TutorialCarOffer;
    public RaceOpponent TutorialRival;

    public bool IsSideWork => !string.IsNullOrEmpty(SideOfferId);
    public bool IsMapEvent => !string.IsNullOrEmpty(MapEventId);
    public bool IsMissionRace => !string.IsNullOrEmpty(MissionId);
    public bool HasCareerChallenge => !string.IsNullOrEmpty(CareerChallengeId);
    public bool HasOpponents => Opponents is { Count: > 0 };
    public bool HasDressedLoaner => LoanerCar != null && LoanerLoadout != null;

    public bool IsOneWayDelivery => Mode == StoryRaceMode.Delivery && !string.IsNullOrEmpty(JobCourseId);
    public bool IsCareerPartsRun => MapEventId == MapCareerEvents.PartsRunId;
    public bool IsPartsRunJob => IsCareerPartsRun || (IsSideWork && SideKind is SideWorkKind.PartsRun or SideWorkKind.PartsDelivery);

    public bool IsCollectJob =>
        MapEventId == MapCareerEvents.CollectId || (IsSideWork && SideKind is SideWorkKind.Collect or SideWorkKind.CarPickup);

    public bool IsCareerJob => IsCollectJob || IsPartsRunJob;

    /// <summary>Settled by the workshop's run, not like a race.</summary>
    public bool IsWorkshopJob => IsPartsRunPrototype || IsCareerJob;

    public bool IsCareerChase => IsChase && (IsCareerRun || IsMapEvent);
    public bool IsFiniteChase => IsChase && ChaseTargetCount > 0;
    public bool BotsDriftLikeLead => IsDriftBattle;
    public bool IsDriftScored => Mode == StoryRaceMode.DriftTrial;
    public bool IsTimedTarget => Mode is StoryRaceMode.TimeTrial or StoryRaceMode.Delivery;

    public bool PaysRace => !(IsWorkshopJob || IsDrivingTutorial || IsMissionRace || IsRanked || IsDailyRace)
        && (IsCareerRun || IsMapEvent || IsPlayerCustomRace || HasCareerChallenge);

    public TrackConditions ConditionsFor(TrackDefinition? track) => TrackConditions.Resolve(track, TimeOfDay, Weather);

    /// <summary>Deliveries run without a clock.</summary>
    public RaceConfig ApplyDeliveryClockRule()
    {
        if (Mode == StoryRaceMode.Delivery || SideKind == SideWorkKind.PartsDelivery) TargetTime = JobClockSeconds = 0;
        return this;
    }
}
