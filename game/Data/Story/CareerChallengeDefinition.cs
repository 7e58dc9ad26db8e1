using Vantor.Story;

namespace Vantor.Data;

/// <summary>One step of a ladder of races on one track and in one discipline. A target or limit of 0 means none.</summary>
public sealed class CareerChallengeDefinition : Asset, IIdentified
{
    public string id = "";
    public string displayName = "";
    public TrackDefinition track;
    public string trackStageId = "";
    public StoryRaceMode mode;
    public int tier = 1;
    public bool reverseDirection;
    public TimeOfDayOverride timeOfDay;
    public WeatherOverride weather;
    public int targetScore;
    public float targetTime;    // seconds
    public float damageLimit;    // a full slam costs about 1
    public CarDefinition deliveryCar;    // none: one is generated
    public List<RivalEntry> rivals = [];
    public int cashOverride;    // Silver; 0: paid by the length of the race
    public int xpReward = 15;

    public new string Id => id.OrIfEmpty(Name);
    public string DisplayName => displayName.OrIfEmpty(Name);
    public bool HasRivals => rivals is { Count: > 0 };

    public TrackDefinition Track => track;
    public string TrackStageId => trackStageId;
    public StoryRaceMode Mode => mode;
    public int Tier => tier;
    public bool ReverseDirection => reverseDirection;
    public TimeOfDayOverride TimeOfDay => timeOfDay;
    public WeatherOverride Weather => weather;
    public int TargetScore => targetScore;
    public float TargetTime => targetTime;
    public float DamageLimit => damageLimit;
    public CarDefinition DeliveryCar => deliveryCar;
    public IReadOnlyList<RivalEntry> Rivals => rivals;
    public int CashOverride => cashOverride;
    public int XpReward => xpReward;

    public TrackConditions ConditionsFor() => TrackConditions.Resolve(track, timeOfDay, weather);

    /// <summary>One rival of a challenge.</summary>
    public sealed class RivalEntry : OpponentEntry;
}
