/*
 * Describes one mission step as authored data, with type telling which kind of step it is. The
 * fields hold the values and the properties expose them, mostly unchanged; only GridSpacing and
 * IsGameplay work something out. One class serves all the types, so a stage also carries fields
 * that its type may have no use for.
 */
using Vantor.Audio;
using Vantor.Cutscenes;
using Vantor.Story;

namespace Vantor.Data;

/// <summary>
/// The numbers run 0 to 3, skip 4, and go on from 5 to FitRims at 9. Add new types at the end: one
/// put in the middle would shift those after it, and data stored by number would change its
/// meaning.
/// </summary>
public enum MissionStageType { Dialogue, Race, SelectStarterCar, InstallUpgrade, SetPlayerName = 5, CarCare, Payout, Cutscene, FitRims }

/// <summary>One step of a mission. A target or limit of 0 means none.</summary>
public sealed class MissionStage
{
    const float SmallestGridSpacing = 4;

    public string stageId;    // saved progress is keyed by it: never change or reuse one
    public MissionStageType type;
    public DialogueDefinition dialogue;
    public CutsceneDefinition cutscene;

    public TrackDefinition track;
    public string trackStageId;
    public StoryRaceMode mode = StoryRaceMode.TimeTrial;
    public bool reverseDirection;
    public TimeOfDayOverride timeOfDay;
    public WeatherOverride weather;
    public List<OpponentEntry> opponents = [];
    public float gridSpacing = 10;    // metres
    public float targetTime;    // seconds
    public int targetScore;
    public float damageLimit;    // a full slam costs about 1
    public CarDefinition loanerCar;
    public RadioSongDefinition musicOverride;
    public bool drivingTutorial;
    public bool startAtGarage;
    public string finishAtEndOf;    // another stage, whose end is the finish line
    public CutsceneDefinition preRaceCutscene;
    public CutsceneDefinition winCutscene;
    public bool forceRetryOnLoss;
    public int grantCash;    // handed over once, when the stage starts

    /// <summary>
    /// Raises a spacing that is too small, zero or negative to 4 metres: 2 gives 4, while the
    /// default 10 stays 10. Read this and not the field.
    /// </summary>
    public float GridSpacing => Math.Max(gridSpacing, SmallestGridSpacing);
    /// <summary>
    /// Names the two types that are only watched, so any other counts as gameplay, even Payout, and
    /// so will a newly added type unless it is listed here.
    /// </summary>
    public bool IsGameplay => type is not (MissionStageType.Dialogue or MissionStageType.Cutscene);

    public string StageId => stageId;
    public MissionStageType Type => type;
    public DialogueDefinition Dialogue => dialogue;
    public CutsceneDefinition Cutscene => cutscene;
    public TrackDefinition Track => track;
    public string TrackStageId => trackStageId;
    public StoryRaceMode Mode => mode;
    public bool ReverseDirection => reverseDirection;
    public TimeOfDayOverride TimeOfDay => timeOfDay;
    public WeatherOverride Weather => weather;
    public IReadOnlyList<OpponentEntry> Opponents => opponents;
    public float TargetTime => targetTime;
    public int TargetScore => targetScore;
    public float DamageLimit => damageLimit;
    public CarDefinition LoanerCar => loanerCar;
    public RadioSongDefinition MusicOverride => musicOverride;
    public bool DrivingTutorial => drivingTutorial;
    public bool StartAtGarage => startAtGarage;
    public string FinishAtEndOf => finishAtEndOf;
    public CutsceneDefinition PreRaceCutscene => preRaceCutscene;
    public CutsceneDefinition WinCutscene => winCutscene;
    public bool ForceRetryOnLoss => forceRetryOnLoss;
    public int GrantCash => grantCash;
}
