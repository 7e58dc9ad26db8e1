using Vantor.Replay;

namespace Vantor.Race;

public enum RecordRule { EqualPerformance, YourBuild }

/// <summary>
/// Names a course for everything that is filed by course: Pass.Upper__rev__yb is a stage, reversed, in the player's own build;
/// Pass.loop the whole loop. Saves, ghost files and the boards hold these texts, so their form never changes.
/// </summary>
public static class RecordKey
{
    public const string ReverseSuffix = "__rev", YourBuildSuffix = "__yb", LoopSuffix = "loop";

    static (TrackDefinition Track, string? StageId, bool Reversed, RecordRule Rule, bool Loop) cachedFor;
    static string? cachedKey;

    static RecordKey() => GameLoop.Resetting += static () =>
    {
        ActiveRule = default;
        FullLoop = false;
        cachedFor = default;
        cachedKey = null;
    };

    public static RecordRule ActiveRule { get; set; }
    public static bool FullLoop { get; set; }
    public static bool RacingFullLoop => FullLoop && HasLoopBoard(SelectionState.SelectedTrack);

    public static void SetRule(RecordRule rule) => ActiveRule = rule;

    public static void SetFullLoop(bool fullLoop) => FullLoop = fullLoop;

    public static bool HasLoopBoard(TrackDefinition track) => track is { IsClosedLoop: true, HasStages: true };

    /// <summary>The key of what is selected; the same string for as long as that stays.</summary>
    public static string Current()
    {
        (TrackDefinition track, TrackStageDefinition? stage) = (SelectionState.SelectedTrack, SelectionState.SelectedStage);
        var selection = (track, stage?.Id, SelectionState.RaceReversed, ActiveRule, FullLoop);
        if (cachedKey != null && selection == cachedFor) return cachedKey;
        cachedFor = selection;
        return cachedKey = RacingFullLoop ? ForLoop(track, ActiveRule) : For(track, stage, SelectionState.RaceReversed, ActiveRule);
    }

    /// <summary>What a ghost is armed under for the coming race.</summary>
    public static string ArmingKey() => GhostRecorder.CurrentTrackKey();

    public static string For(
        TrackDefinition track, TrackStageDefinition? stage, bool reversed, RecordRule rule = RecordRule.EqualPerformance)
    {
        if (track == null) return "";
        string direction = reversed ? ReverseSuffix : "";
        return stage == null ? track.Id + direction : $"{track.Id}.{StageSuffix(track, stage.Id)}{direction}{RuleSuffix(rule)}";
    }

    public static string ForLoop(TrackDefinition track, RecordRule rule) =>
        track == null ? "" : $"{track.Id}.{LoopSuffix}{RuleSuffix(rule)}";

    /// <summary>A stage's id without the track's name in front.</summary>
    public static string StageSuffix(TrackDefinition track, string stageId)
    {
        if (string.IsNullOrEmpty(stageId) || string.IsNullOrEmpty(track?.Id)) return stageId ?? "";
        string prefix = track.Id + "-";
        bool prefixed = stageId.Length > prefix.Length && stageId.StartsWith(prefix, StringComparison.OrdinalIgnoreCase);
        return prefixed ? stageId[prefix.Length..] : stageId;
    }

    public static RecordRule RuleOf(string? key) => EndsWith(key, YourBuildSuffix) ? RecordRule.YourBuild : RecordRule.EqualPerformance;

    [return: NotNullIfNotNull(nameof(key))]
    public static string? WithoutRule(string? key) => Without(key, YourBuildSuffix);

    public static string WithRule(string key, RecordRule rule) =>
        string.IsNullOrEmpty(key) ? key : WithoutRule(key) + (key.Contains('.') ? RuleSuffix(rule) : "");

    public static bool IsReversed(string? key) => EndsWith(WithoutRule(key), ReverseSuffix);

    public static bool IsFullLoop(string? key) => AfterTrack(WithoutRule(key)) == LoopSuffix;

    public static string BaseTrack(string? key) =>
        string.IsNullOrEmpty(key) ? "" : key.IndexOf('.') is >= 0 and var dot ? key[..dot] : Without(WithoutRule(key), ReverseSuffix);

    /// <summary>True when the track is known; the stage may still be none, as for a loop.</summary>
    public static bool TryResolve(string? key, [NotNullWhen(true)] out TrackDefinition? track, out TrackStageDefinition? stage)
    {
        TrackDefinition? found = ContentRegistry.GetTrackById(BaseTrack(key));
        (track, stage) = (found, null);
        if (found is { HasStages: true } && AfterTrack(Without(WithoutRule(key), ReverseSuffix)) is { } suffix)
            stage = found.Stages.FirstOrDefault(each => each != null && Ids.SameIgnoringCase(StageSuffix(found, each.Id), suffix));
        return found != null;
    }

    public static string CourseTitle(string? key)
    {
        if (!TryResolve(key, out TrackDefinition? track, out TrackStageDefinition? stage)) return "";
        if (IsFullLoop(key)) return $"{track.ShortName.ToUpperInvariant()} {LocalizationService.Get("ui.custom.full_loop", "FULL LOOP")}";
        return stage == null ? track.ShortName.ToUpperInvariant() : track.CourseTitle(stage.Id);
    }

    /// <summary>Every key under which a track's bests are kept.</summary>
    public static IEnumerable<string> Variants(TrackDefinition track)
    {
        if (track == null) return [];
        if (!track.HasStages) return [track.Id];
        RecordRule[] rules = Enum.GetValues<RecordRule>();
        var stages =
            from stage in track.Stages where stage != null from rule in rules select For(track, stage, stage.ReversedByDefault, rule);
        return HasLoopBoard(track) ? stages.Concat(rules.Select(rule => ForLoop(track, rule))) : stages;
    }

    static string RuleSuffix(RecordRule rule) => rule == RecordRule.YourBuild ? YourBuildSuffix : "";

    static string? AfterTrack(string? key) => key?.IndexOf('.') is >= 0 and int dot ? key[(dot + 1)..] : null;

    static bool EndsWith([NotNullWhen(true)] string? key, string suffix) => key != null && key.EndsWith(suffix, StringComparison.Ordinal);

    [return: NotNullIfNotNull(nameof(key))]
    static string? Without(string? key, string suffix) => EndsWith(key, suffix) ? key[..^suffix.Length] : key;
}
