/*
 * Holds what is open in the career at one moment and answers what may be offered on a track or
 * stage. SideWork.BuildState fills it, and the draws then ask it which kinds are legal on a pass,
 * which stages suit a kind and where a run finishes. Its rules rest on OpenRegions, so a stage
 * counts as open only if its region is in that list.
 */
namespace Vantor.Story;

/// <summary>What the career allows the board to offer at one moment. A pass is one track, counted in the map's order.</summary>
public sealed class SideState
{
    /// <summary>
    /// The position in this array is the pass number used by the other methods, so the order of the
    /// map's regions fixes the numbering.
    /// </summary>
    static readonly string[] PassTracks = [.. MapCareerEvents.Regions.Select(region => region.TrackId).Distinct()];

    public static int PassCount => PassTracks.Length;

    public IReadOnlyList<MapRegion> OpenRegions { get; init; } = [];

    /// <summary>Draws favour it.</summary>
    public MapRegion? NewestRegion { get; init; }

    public bool Jobs { get; init; }
    public bool Races { get; init; }
    public int TopTier { get; init; }

    /// <summary>-1 for a track that is not on the map.</summary>
    public static int PassOf(string? trackId) => Array.IndexOf(PassTracks, trackId);

    public IEnumerable<MapRegion> OpenRegionsOf(int pass) => OpenRegions.Where(region => PassOf(region.TrackId) == pass);

    public bool PassOpen(int pass) => OpenRegionsOf(pass).Any();

    public bool StageOpenFor(string trackId, string? stageId) =>
        OpenRegions.Any(region => region.TrackId == trackId && region.StageId == stageId);

    /// <summary>One offer for each open stage, and one more for a pass that is open all round.</summary>
    public int PassQuota(int pass)
    {
        int open = OpenRegionsOf(pass).Count();
        // Without the test for open > 0, a pass number with no regions would compare 0 with 0 and
        // earn the bonus. On a track of three stages, two open ones give twice StageShare, and the
        // bonus comes with the third.
        bool whole = open > 0 && open == MapCareerEvents.Regions.Count(region => PassOf(region.TrackId) == pass);
        return open * SideWork.StageShare + (whole ? SideWork.FullPassBonus : 0);
    }

    /// <summary>
    /// Null means that the track has no following stage or that this stage is still closed.
    /// </summary>
    public string? NextOpenStage(string trackId, string stageId) =>
        RaceCycle.TryNextStage(ContentRegistry.GetTrackById(trackId), stageId, out string? next) && StageOpenFor(trackId, next)
            ? next
            : null;

    public bool PassHasOpenPair(string trackId) =>
        OpenRegions.Any(region => region.TrackId == trackId && NextOpenStage(trackId, region.StageId) != null);

    /// <summary>Once a pass has two stages in a row, no sprint or delivery over a single one is offered there.</summary>
    public bool TooShort(SideWorkOffer offer) =>
        offer is { Kind: SideWorkKind.Sprint or SideWorkKind.Delivery, HasFinishStage: false, IsOneWay: false }
        && PassHasOpenPair(offer.trackId);

    /// <summary>
    /// Sprints and deliveries may go on with a null finish, which means a run over the single
    /// stage. A chase needs a route from the table and fails without one; the other kinds have no
    /// finish stage here.
    /// </summary>
    public bool TryFinishFor(SideWorkKind kind, MapRegion region, out string? finishStageId)
    {
        finishStageId = kind is SideWorkKind.Sprint or SideWorkKind.Delivery ? NextOpenStage(region.TrackId, region.StageId) : null;
        if (kind != SideWorkKind.Chase) return true;
        if (ChaseRoutes.TryFor(region.TrackId, region.StageId, out var route)) finishStageId = route.FinishStageId;
        return route != null;
    }

    public bool Allows(SideWorkKind kind, MapRegion region) => Allows(kind, region.TrackId, region.StageId);

    /// <summary>
    /// Jobs pass the first test even before races open. PartsRun and PartsDelivery ask for Races
    /// again in KindLegalOn, since this test lets them through.
    /// </summary>
    public bool Allows(SideWorkKind kind, string trackId, string stageId) =>
        (Races || SideWork.IsJob(kind)) && KindLegalOn(kind, trackId, stageId);

    public bool KindAvailable(SideWorkKind kind) => OpenRegions.Any(region => Allows(kind, region));

    public bool KindLegalOnPass(SideWorkKind kind, int pass) => OpenRegionsOf(pass).Any(region => Allows(kind, region));

    bool KindLegalOn(SideWorkKind kind, string trackId, string stageId) => kind switch
    {
        SideWorkKind.Sprint => IsLongestRunOpen(trackId, stageId),
        SideWorkKind.Chase => ChaseRoutes.TryFor(trackId, stageId, out var route) && StageOpenFor(trackId, route.FinishStageId),
        SideWorkKind.DriftBattle => SideWork.DriftStretchCount(trackId, stageId) > 0,
        SideWorkKind.Delivery => IsLongestRunOpen(trackId, stageId) || SideJobCourses.HasOneWayRow(kind, trackId, stageId),
        SideWorkKind.Collect => (trackId, stageId) is (MapCareerEvents.VuzezadId, "vuzezad-s1"),
        SideWorkKind.PartsRun => Races && (trackId, stageId) is (MapCareerEvents.VuzezadId, "vuzezad-s2"),
        SideWorkKind.PartsDelivery => Races && SideJobCourses.HasOneWayRow(kind, trackId, stageId),
        SideWorkKind.CarPickup => SideJobCourses.HasOneWayRow(kind, trackId, stageId),
        _ => false,
    };

    /// <summary>
    /// With stages 1 and 2 of a pass open and 3 closed, only stage 1 qualifies, as the start of the
    /// pair. With stage 1 alone open there is no pair, and it qualifies by itself.
    /// </summary>
    bool IsLongestRunOpen(string trackId, string stageId) => NextOpenStage(trackId, stageId) != null || !PassHasOpenPair(trackId);
}
