using Vantor.Cutscenes;

namespace Vantor.Data;

/// <summary>One mountain road: the level it is raced on, its stages, and its usual light and weather.</summary>
public sealed partial class TrackDefinition : Asset, IIdentified
{
    public const string KeyArtFolder = "TrackKeyArt";

    const float LoopGap = 1;    // metres between the ends of a centre line that still counts as closed

    public string displayName = "";
    public string levelKey = "";
    public List<Vector3> racedCenterline;    // written by the level tools
    public List<TrackStageDefinition> stages = [];
    public int garageControlPointIndex = -1;    // where deliveries start; -1: no garage
    public CutsceneDefinition garageDeparture;
    public TrackTimeOfDay timeOfDay = TrackTimeOfDay.Night;
    public TrackWeather defaultWeather;
    public float surfaceGripMultiplier = 1;
    public Sprite previewImage;    // the minimap's line
    public Sprite selectPreviewImage;
    public Sprite keyArtImage;

    string stageCodesFor;

    public new string Id => Name;
    public string DisplayName => ContentLocalization.Field(this, "track", "displayName", displayName);

    public string ShortName
    {
        get
        {
            string name = DisplayName ?? Name;
            return name.IndexOf(' ') is > 0 and var blank ? name[..blank] : name;
        }
    }

    public IReadOnlyList<TrackStageDefinition> Stages
    {
        get
        {
            EnsureStageCodes();
            return stages;
        }
    }

    public bool HasStages => stages is { Count: > 0 };
    public TrackStageDefinition? DefaultStage => HasStages ? Stages[0] : null;
    public bool HasBakedCenterline => racedCenterline is { Count: > 1 };
    public IReadOnlyList<Vector3>? RacedCenterline => HasBakedCenterline ? racedCenterline : null;

    public bool IsClosedLoop =>
        racedCenterline is { Count: > 2 } && Vector3.DistanceSquared(racedCenterline[0], racedCenterline[^1]) <= LoopGap * LoopGap;

    public string LevelKey => levelKey;
    public int GarageControlPointIndex => garageControlPointIndex;
    public CutsceneDefinition GarageDeparture => garageDeparture;
    public TrackTimeOfDay TimeOfDay => timeOfDay;
    public TrackWeather DefaultWeather => defaultWeather;
    public float SurfaceGripMultiplier => surfaceGripMultiplier;
    public Sprite PreviewImage => previewImage;
    public Sprite SelectPreviewImage => selectPreviewImage;
    public Sprite KeyArtImage => KeyArtFor(new TrackConditions(TrackTimeOfDay.Sunset, TrackWeather.Clear));

    public static string KeyArtName(string trackName, TrackConditions conditions) =>
        $"{trackName}_{conditions.TimeOfDay}_{conditions.Weather}";

    public Sprite KeyArtFor(TrackConditions conditions) => Assets.Load<Sprite>(KeyArtPath(conditions)) ?? keyArtImage;

    /// <summary>For where frames are seen: reading a picture takes longer than one, so this may answer some frames later.</summary>
    public void FindKeyArt(TrackConditions conditions, Action<Sprite> use) =>
        Assets.LoadAside<Sprite>(KeyArtPath(conditions), art => use(art ?? keyArtImage));

    string KeyArtPath(TrackConditions conditions) => $"{KeyArtFolder}/{KeyArtName(Name, conditions)}";

    /// <summary>The stage with this id, else the first.</summary>
    public TrackStageDefinition? GetStage(string? stageId) => FindStage(stageId) ?? DefaultStage;

    public TrackStageDefinition? FindStage(string? stageId) =>
        HasStages && !string.IsNullOrEmpty(stageId) ? Stages.FirstOrDefault(stage => stage?.Id == stageId) : null;

    public string CourseTitle(string? stageId) => (GetStage(stageId)?.DisplayName ?? ShortName).ToUpperInvariant();

    /// <summary>Names the stages after the track, again whenever the language has renamed it.</summary>
    public void EnsureStageCodes()
    {
        string name = DisplayName ?? Name;
        if (!HasStages || name == stageCodesFor) return;
        stageCodesFor = name;
        for (int index = 0; index < stages.Count; index++) stages[index]?.SetCode($"{ShortName} S{index + 1}", $"S{index + 1}");
    }
}
