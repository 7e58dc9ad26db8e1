/*
 * Builds the race configuration for a map event. BuildConfig hands the pin to BuildConfigCore,
 * which picks a builder by side work, kind and track id, and then applies the delivery clock rule
 * to whatever came back. Track and home events both start from NewRace and let a builder for their
 * kind fill in the rest; side work and workshop jobs make their config elsewhere. A null result
 * means that there is no race. Time and score targets are worked out from the stage length in
 * metres.
 */
using Vantor.Cutscenes;

namespace Vantor.Story;

// Turns an event into its race.
public static partial class MapCareerEvents
{
    public const float MetresPerControlPoint = 8;
    public const float ReferenceSpeedMs = 19;
    public const float ReferencePointsPerMetre = 3;

    const float ShortestStageMetres = 200;
    const int TargetScoreStep = 250;
    const int SectionsOfALongMatch = 3;

    /// <summary>Events without a track of their own are raced on this stage's.</summary>
    public static MissionStage? FirstRunStage => ContentRegistry.GetStoryMissionById(PrologueProgress.FirstRunMissionId)?.PrimaryRaceStage;

    public static TrackDefinition? MapTrack => FirstRunStage?.Track;

    public static int AssistTierFor(RaceConfig? config) => PlayerSupport.AssistTierFor(LossesInARow(config));

    public static RaceConfig? BuildConfig(MapEventDefinition? pin) => BuildConfigCore(pin)?.ApplyDeliveryClockRule();

    /// <summary>The same race for another try, with the help that the losses so far have earned.</summary>
    public static RaceConfig? Rebuild(RaceConfig config)
    {
        // When no new race can be built, the old config comes back as the same object. Otherwise
        // only the seen flag is carried over, and the rest is built again from the pin.
        if (BuildConfig(Find(config?.MapEventId)) is not { } next) return config;
        next.PreRaceCutsceneSeen = config!.PreRaceCutsceneSeen;
        return next;
    }

    /// <summary>
    /// Counts control points at 8 metres each, with a floor of 200: points 10 to 60 give 400,
    /// points 10 to 20 give 80 and so 200. A stage that the track doesn't know falls back to time
    /// at 19 m/s, so 2 minutes count as 2280 metres.
    /// </summary>
    public static float StageMetres(TrackDefinition track, string stageId)
    {
        if (track.FindStage(stageId) is not { } stage) return RaceCycle.Minutes(track, 1) * 60 * ReferenceSpeedMs;
        return Math.Max((stage.EndControlPointIndex - stage.StartControlPointIndex) * MetresPerControlPoint, ShortestStageMetres);
    }

    /// <summary>
    /// The order of the arms matters. Side work is taken out before its kind or track is looked at,
    /// and ghost, practice and chase events go to BuildHomeEvent even when they name a track.
    /// </summary>
    static RaceConfig? BuildConfigCore(MapEventDefinition? pin) => pin switch
    {
        null => null,
        _ when SideWork.IsSide(pin) => SideWork.BuildConfig(pin),
        { NoRace: true } => null,
        { Kind: MapEventKind.PartsRun } => BuildPartsRunCourse(pin),
        { Kind: MapEventKind.Collect } => BuildCollectCourse(pin),
        { TrackId.Length: > 0, Kind: not (MapEventKind.GhostChallenge or MapEventKind.Practice or MapEventKind.Chase) } =>
            BuildTrackEvent(pin),
        _ => BuildHomeEvent(pin),
    };

    static RaceConfig NewRace(MapEventDefinition pin, TrackDefinition track)
    {
        RaceConfig config = new()
        {
            MapEventId = pin.Id,
            Title = pin.Title,
            Track = track,
            Subtitle = track.DisplayName,
            TimeOfDay = pin.Time,
            Weather = pin.Weather,
            ReverseDirection = pin.Reverse,
        };
        PlayerSupport.Grant(config);
        return config;
    }

    static RaceConfig? BuildHomeEvent(MapEventDefinition pin)
    {
        if (MapTrack is not { } track) return null;
        var config = NewRace(pin, track);
        config.TrackStageId = pin.StageId;
        // A kind that is not listed keeps the config as it is, unlike in BuildTrackEvent, where it
        // gives null.
        switch (pin.Kind)
        {
            case MapEventKind.Sprint: AddLocal(config, pin.Id, pin.Difficulty01); break;
            case MapEventKind.Delivery: BuildDelivery(config, pin.Id, pin.Difficulty01, config.AssistTier); break;
            case MapEventKind.GhostChallenge: BuildGhostChallenge(config, FirstRunStage!); break;
            case MapEventKind.Practice: return BuildLesson(config, pin);
            case MapEventKind.Chase: return BuildChase(config, pin);
        }
        return config;
    }

    static RaceConfig? BuildTrackEvent(MapEventDefinition pin)
    {
        if (ContentRegistry.GetTrackById(pin.TrackId) is not { } track)
        {
            Log.Warning($"[MapEvent] {pin.Id}: unknown track '{pin.TrackId}'.");
            return null;
        }
        var config = NewRace(pin, track);
        config.UseFullLoop = pin.FullLoop;
        if (!pin.FullLoop) (config.TrackStageId, config.FinishAtEndOf) = (pin.RaceStageId, pin.FinishAtEndOf);
        (config.PreRaceCutscene, config.WinCutscene) = (PreRaceCutscene(pin), WinCutscene(pin));

        // Joined stages count too, so the targets below cover the run up to the end of
        // FinishAtEndOf.
        float metres = StageMetres(track, pin.RaceStageId) + RaceCycle.JoinedStageMetres(track, pin.RaceStageId, pin.FinishAtEndOf);
        switch (pin.Kind)
        {
            case MapEventKind.Sprint: AddOpponents(config, pin); break;
            case MapEventKind.Delivery: BuildDelivery(config, pin.Id, pin.Difficulty01, config.AssistTier); break;
            case MapEventKind.Drift: BuildDriftMatch(config, pin); break;
            case MapEventKind.Battle: BuildBattle(config, pin); break;
            case MapEventKind.TimeTrial: BuildTimeTrial(config, metres); break;
            case MapEventKind.DriftScore: BuildDriftTrial(config, metres); break;
            default: return null;
        }
        return config;
    }

    static void BuildDriftMatch(RaceConfig config, MapEventDefinition pin)
    {
        MakeOpenEnded(config);
        config.IsDriftBattle = true;
        config.DriftSections = [.. pin.DriftSections];
        // One or two sections are decided by a single win; three or more need two.
        config.DriftWinsNeeded = pin.DriftSections.Count < SectionsOfALongMatch ? 1 : 2;
        config.DriftRival = NamedDriver(pin, 0);
    }

    static void BuildBattle(RaceConfig config, MapEventDefinition pin)
    {
        config.Mode = StoryRaceMode.Battle;
        // Exactly one of stage and full loop holds: a pin without a stage id is raced as a loop
        // even if its FullLoop is false, and the stage id is then cleared.
        config.BattleOnStage = !pin.FullLoop && !string.IsNullOrEmpty(pin.RaceStageId);
        config.UseFullLoop = !config.BattleOnStage;
        if (config.UseFullLoop) config.TrackStageId = null;
        AddOpponents(config, pin);
    }

    /// <summary>
    /// Rounded up to whole seconds: 400 / 19 = 21.05 becomes 22.
    /// </summary>
    static void BuildTimeTrial(RaceConfig config, float metres) =>
        (config.Mode, config.TargetTime) = (StoryRaceMode.TimeTrial, MathF.Ceiling(metres / ReferenceSpeedMs));

    static void BuildDriftTrial(RaceConfig config, float metres)
    {
        config.Mode = StoryRaceMode.DriftTrial;
        // Rounds to the nearest step of 250: 400 metres give 1200 points, which is 4.8 steps, and
        // so a target of 1250.
        config.TargetScore = TargetScoreStep * Maths.RoundToInt(metres * ReferencePointsPerMetre / TargetScoreStep);
    }

    /// <summary>A run without a finish line, which its own director ends.</summary>
    internal static void MakeOpenEnded(RaceConfig config) =>
        (config.Mode, config.IsEndless, config.StartLayout) = (StoryRaceMode.TimeTrial, true, RaceStartLayout.LeadFollow);

    /// <summary>Plays the scene of an event that was just won. When it answers false, the caller shows the results itself.</summary>
    public static bool PlayWinCutscene(Action showResults) => StoryRaceContext.Active is { IsMapEvent: true } && WinScene.Play(showResults);

    static CutsceneDefinition? PreRaceCutscene(MapEventDefinition pin) => Assets.Load<CutsceneDefinition>(CareerCutscenePath + pin.Id);

    internal static CutsceneDefinition? WinCutscene(MapEventDefinition pin) => Assets.Load<CutsceneDefinition>($"{CareerCutscenePath}{pin.Id}.win");
}
