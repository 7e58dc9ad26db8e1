/*
 * Gives side job offers a one-way course and turns that choice into race settings. Pick filters
 * the course table by kind, road, stage and leg length, and stores the chosen ends in the offer.
 * Later calls find the row again from the offer's kind, track and two places, so these must not
 * change in between. TryOneWayLeg measures the leg from the baked places, and ApplyOneWay writes
 * it to the race config.
 */
namespace Vantor.Story;

/// <summary>Chooses and measures the legs that one-way jobs are driven over, from one place by the road to another or to a house.</summary>
public static class SideJobCourses
{
    public const float PartsMinLegMetres = 1500;
    public const float CarMinLegMetres = 1000;
    public const float MaxLegMetres = 3500;

    /// <summary>A leg starts this far past the mouth of its first place.</summary>
    public const float ReleaseOffsetMetres = 14;

    public static float MinLegMetres(JobCourseKind kind) => kind == JobCourseKind.PartsDelivery ? PartsMinLegMetres : CarMinLegMetres;

    public static float ClockMargin(SideWorkKind kind) => kind switch
    {
        SideWorkKind.PartsDelivery => 1.4f,
        SideWorkKind.CarPickup => 1.55f,
        _ => 1.25f,
    };

    /// <summary>On a closed road a leg may run over the start line.</summary>
    public static float LegMetres(JobPlaces places, JobPlace start, float stopStation)
    {
        // On a loop of 5000 m with the mouth at 4500 and the stop at 1000, this gives -3514, which
        // wraps to 1486: enough for a car job, too short for parts. On an open road a stop behind
        // the start stays negative and LegFits refuses it.
        float metres = stopStation - (start.mouthStation + ReleaseOffsetMetres);
        return places.LoopLength > 0 ? Maths.Repeat(metres, places.LoopLength) : metres;
    }

    public static bool LegFits(float metres, JobCourseKind kind) => metres >= MinLegMetres(kind) && metres <= MaxLegMetres;

    /// <summary>Gives a new offer a one-way course, if one fits its stage. About half of those that may end at a house do.</summary>
    public static bool Pick(SideWorkOffer offer, int seed)
    {
        if (offer == null) return false;
        // Cleared before the search, so that a false return leaves no earlier course in the offer.
        offer.placeA = null;
        offer.placeB = null;
        offer.dropId = null;
        offer.dropStation = 0;
        offer.dropSide = 0;
        // An empty list is refused too, as the remainder below would divide by zero.
        if (FittingRows(offer.Kind, offer.trackId, offer.stageId) is not { Count: > 0 } rows) return false;
        // Drops the sign bit, because a negative remainder would be no valid index.
        seed &= int.MaxValue;
        var row = rows[seed % rows.Count];
        (offer.placeA, offer.placeB) = (row.PlaceA, row.PlaceB);
        // Row, coin toss and house use different parts of the seed. With seed 100 and 3 rows, row
        // 1 is taken; 100 / 7 is 14, which is even, so a house is tried with 7, and of 4 houses
        // that is number 3.
        if (row.AllowDrops && seed / 7 % 2 == 0) PickDrop(offer, row, seed / 7 / 2);
        return true;
    }

    /// <summary>A customer's car can always be delivered along the stage; every other job needs its course.</summary>
    public static bool Valid(SideWorkOffer offer) => offer != null
        && (offer.Kind == SideWorkKind.Delivery
            || (JobCourseTable.TryResolve(CourseIdFor(offer), out var row) && row.CoursePrefab != null));

    /// <summary>
    /// A car delivery needs no course prefab, so its rows count without one.
    /// </summary>
    public static bool HasOneWayRow(SideWorkKind kind, string trackId, string stageId) =>
        FittingRows(kind, trackId, stageId).Exists(row => kind == SideWorkKind.Delivery || row.CoursePrefab != null);

    /// <summary>
    /// Two kinds have a fixed course; the rest, and a null offer, go through the row lookup, which
    /// may give null.
    /// </summary>
    public static string? CourseIdFor(SideWorkOffer offer) => offer?.Kind switch
    {
        SideWorkKind.Collect => JobCourseTable.VuzezadCollect,
        SideWorkKind.PartsRun => JobCourseTable.VuzezadPartsRun,
        _ => OneWayCourseId(offer),
    };

    public static string? OneWayCourseId(SideWorkOffer? offer) => OneWayRow(offer)?.CourseId;

    /// <summary>A car pickup's pin stands where the car is collected, any other at the stop.</summary>
    public static bool TryOneWayLeg(SideWorkOffer offer, out float from, out float leg, out float pinStation)
    {
        from = leg = pinStation = 0;
        if (OneWayRow(offer) == null || JobPlaces.Load(offer.trackId) is not { } places) return false;
        if (!places.TryPlace(offer.placeA, out var start) || StopStation(places, offer) is not { } stop) return false;
        // Only a leg above zero passes here; the proper limits for its kind are checked in
        // ApplyOneWay.
        if (LegMetres(places, start, stop) is not (> 0 and var metres)) return false;
        (from, leg) = (start.mouthStation + ReleaseOffsetMetres, metres);
        pinStation = offer.Kind == SideWorkKind.CarPickup ? start.mouthStation : stop;
        return true;
    }

    public static bool ApplyOneWay(RaceConfig config, SideWorkOffer offer)
    {
        if (config == null || OneWayRow(offer) is not { } row) return false;
        if (!TryOneWayLeg(offer, out _, out float leg, out _) || !LegFits(leg, row.Kind)) return false;
        (config.JobCourseId, config.JobDropId, config.JobLegMetres) = (row.CourseId, offer.dropId.OrIfEmpty(null), leg);
        config.JobClockSeconds = SideWork.PostedSecondsFor(leg, offer.tier, ClockMargin(offer.Kind));
        return true;
    }

    /// <summary>
    /// A kind without one-way rows gives null, which equals no row's kind, so OneWayRows comes back
    /// empty.
    /// </summary>
    static JobCourseKind? RowKind(SideWorkKind kind) => kind switch
    {
        SideWorkKind.Delivery => JobCourseKind.CarDelivery,
        SideWorkKind.PartsDelivery => JobCourseKind.PartsDelivery,
        SideWorkKind.CarPickup => JobCourseKind.CarPickup,
        _ => null,
    };

    static IEnumerable<JobCourse> OneWayRows(SideWorkKind kind, string trackId) => (JobCourseTable.Instance?.courses ?? [])
        .Where(row => row is { IsOneWay: true, Track: not null } && row.Kind == RowKind(kind) && row.Track.Id == trackId);

    /// <summary>
    /// The house is not compared: PickDrop leaves PlaceB in the offer, so the row is still found.
    /// </summary>
    static JobCourse? OneWayRow(SideWorkOffer? offer) => offer is { IsOneWay: true }
        ? OneWayRows(offer.Kind, offer.trackId).FirstOrDefault(row => row.PlaceA == offer.placeA && row.PlaceB == offer.placeB)
        : null;

    static List<JobCourse> FittingRows(SideWorkKind kind, string trackId, string stageId) =>
        JobPlaces.Load(trackId) is { } places ? [.. OneWayRows(kind, trackId).Where(row => Fits(row, places, stageId))] : [];

    /// <summary>
    /// The start must belong to this very stage or name none, while the end may lie in another
    /// stage if that one is open.
    /// </summary>
    static bool Fits(JobCourse row, JobPlaces places, string stageId) => places.TryPlace(row.PlaceA, out var start)
        && start.stageId.OrIfEmpty(stageId) == stageId
        && places.TryPlace(row.PlaceB, out var end)
        && MayEndAt(row, places, end.stageId, end.mouthStation);

    static bool MayEndAt(JobCourse row, JobPlaces places, string stageId, float station) => MapCareerEvents.StageOpen(row.Track.Id, stageId)
        && places.TryPlace(row.PlaceA, out var start)
        && LegFits(LegMetres(places, start, station), row.Kind);

    static void PickDrop(SideWorkOffer offer, JobCourse row, int seed)
    {
        // Pick comes here only after FittingRows has loaded the same places, so they are not null.
        var places = JobPlaces.Load(offer.trackId);
        // Each house is measured anew, since its leg differs in length from the one to the far
        // place.
        var drops = Array.FindAll(places!.drops ?? [], drop => drop != null && MayEndAt(row, places, drop.stageId, drop.stopStation));
        // With no fitting house, the offer keeps the row's far place as its end.
        if (drops.Length == 0) return;
        var chosen = drops[seed % drops.Length];
        (offer.dropId, offer.dropStation, offer.dropSide) = (chosen.id, chosen.rawStation, chosen.side);
    }

    static float? StopStation(JobPlaces places, SideWorkOffer offer)
    {
        // A house outranks the far place, and an unknown house gives null instead of falling back
        // to PlaceB.
        if (!string.IsNullOrEmpty(offer.dropId)) return places.TryDrop(offer.dropId, out var drop) ? drop.stopStation : null;
        return places.TryPlace(offer.placeB, out var end) ? end.mouthStation : null;
    }
}
