/*
 * Loads the drift stretches once, keeps them sorted, and finds them by name, track, stage or
 * index. PlaceRacePin asks for a stage's count, draws an index, stores the stretch's name in the
 * offer and places the pin by TryStretchFractions; DriftStretchMatches later checks that the name
 * still belongs to the offer's stage.
 */
using Vantor.Race;

namespace Vantor.Story;

// The stretches of road on which drift battles are offered.
public static partial class SideWork
{
    public const string DriftLessonStretch = "AkebiDeroduLesson";

    const float ShortestStretchFraction = 0.02f;

    static DriftBattleSectionDefinition[]? driftStretches;

    /// <summary>
    /// Ordinal order does not vary with the player's language, so with the same assets an index
    /// means the same stretch everywhere.
    /// </summary>
    public static IReadOnlyList<DriftBattleSectionDefinition> DriftStretches => driftStretches ??=
    [
        .. Assets.LoadAll<DriftBattleSectionDefinition>(DriftBattleSectionDefinition.Folder)
            .Where(stretch => stretch is { Name: not DriftLessonStretch, reversed: false, stageId.Length: > 0 })
            .OrderBy(stretch => stretch.Name, StringComparer.Ordinal),
    ];

    public static DriftBattleSectionDefinition? DriftStretch(string? name) => Ids.FirstWith(DriftStretches, name, stretch => stretch.Name);

    /// <summary>Its place among the stretches of its track; -1 for an unknown name.</summary>
    public static int DriftStretchIndex(string name) => DriftStretch(name) is { } found
        ? DriftStretches.TakeWhile(stretch => stretch != found).Count(stretch => stretch.trackId == found.trackId)
        : -1;

    /// <summary>
    /// Empties the caller's list first, so one list can serve call after call.
    /// </summary>
    public static int DriftStretchesOn(string trackId, List<DriftBattleSectionDefinition> found)
    {
        found.Clear();
        found.AddRange(DriftStretches.Where(stretch => stretch.trackId == trackId));
        return found.Count;
    }

    public static int DriftStretchCount(string trackId, string stageId) => StretchesOfStage(trackId, stageId).Count;

    public static DriftBattleSectionDefinition? DriftStretchAt(string trackId, string stageId, int index) =>
        StretchesOfStage(trackId, stageId) is { Count: > 0 } stretches ? stretches[Maths.Wrap(index, stretches.Count)] : null;

    public static bool DriftStretchMatches(SideWorkOffer offer) =>
        DriftStretch(offer?.driftSection) is { } stretch && stretch.trackId == offer!.trackId && stretch.stageId == offer.stageId;

    /// <summary>The judged part of a stretch, as fractions of its stage.</summary>
    public static bool TryStretchFractions(
        string trackId, string stageId, DriftBattleSectionDefinition stretch, out float from, out float to)
    {
        (from, to) = (0, 1);
        if (stretch == null || ContentRegistry.GetTrackById(trackId) is not { HasBakedCenterline: true } track) return false;
        if (track.FindStage(stageId) is not { CenterlineStart: >= 0 } stage || stage.CenterlineEnd <= stage.CenterlineStart) return false;
        // A length near zero would leave nothing to divide by below.
        if (RaceCycle.StageMetres(track, stageId) is not (> 1 and var length)) return false;

        float start = RaceCycle.CenterlineMetres(track, 0, stage.CenterlineStart);
        // The judged ends count metres from the start of the centerline, as start does: on a stage
        // that begins at 1000 m and is 2000 m long, 1500 and 2100 give 0.25 and 0.55.
        from = Maths.InverseLerp(start, start + length, stretch.judgedStart);
        to = Maths.InverseLerp(start, start + length, stretch.judgedEnd);
        // A stretch that covers 2 per cent of the stage or less is refused, and PlaceRacePin then
        // takes any spot from 0.1 to 0.9.
        return to - from > ShortestStretchFraction;
    }

    static List<DriftBattleSectionDefinition> StretchesOfStage(string trackId, string stageId) =>
        [.. DriftStretches.Where(stretch => stretch.trackId == trackId && stretch.stageId == stageId)];
}
