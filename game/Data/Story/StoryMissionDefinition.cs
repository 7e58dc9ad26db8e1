/*
 * Describes a story mission as authored data and answers lookups over its stage list. The lookups
 * by type and by id step over null entries and take the first match, and a mission without artwork
 * borrows the card art of its chapter.
 */
namespace Vantor.Data;

/// <summary>One mission: its stages in order, and what finishing it for the first time brings.</summary>
public sealed class StoryMissionDefinition : Asset, IIdentified
{
    public string id = "";
    public string displayName = "";
    public string objective = "";
    public StoryChapterDefinition chapter;
    public int order;
    public Sprite artwork;
    public int xpRequirement;    // a threshold, never spent
    public int cashReward;
    public int xpReward;
    public List<TrackDefinition> unlockTracks = [];
    public List<MissionStage> stages = [];

    public new string Id => id.OrIfEmpty(Name);
    public string DisplayName => ContentLocalization.Field(this, "mission", "displayName", displayName.OrIfEmpty(Name));
    public string Objective => ContentLocalization.Field(this, "mission", "objective", objective);
    public Sprite? CardArt => artwork ?? chapter?.CardArt;
    /// <summary>
    /// The order of the list decides which race is the primary one; null if the mission has no
    /// race.
    /// </summary>
    public MissionStage? PrimaryRaceStage => stages.Find(stage => stage?.Type == MissionStageType.Race);
    public MissionStage? PrimaryGameplayStage => stages.Find(stage => stage is { IsGameplay: true });

    public StoryChapterDefinition Chapter => chapter;
    public int Order => order;
    public Sprite Artwork => artwork;
    public int XpRequirement => xpRequirement;
    public int CashReward => cashReward;
    public int XpReward => xpReward;
    public IReadOnlyList<TrackDefinition> UnlockTracks => unlockTracks;
    public IReadOnlyList<MissionStage> Stages => stages;

    /// <summary>
    /// An empty id gives -1 before the search, so it cannot match a stage whose own id is empty.
    /// </summary>
    public int IndexOfStage(string stageId) => string.IsNullOrEmpty(stageId) ? -1 : stages.FindIndex(stage => stage?.StageId == stageId);
}
