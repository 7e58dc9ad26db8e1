/*
 * Turns a kind and a region into an offer that can stand on the map. NewOffer fills in the plain
 * fields; BuildOffer then places a race's pin, may cast a regular, sets the lifetime and picks a
 * job's course, drawing from the caller's dice by ref. A false result can leave the offer half
 * changed, so a caller must drop it and start again with a fresh one.
 */
namespace Vantor.Story;

// Gives a drawn offer its pin, its rival, its course and its lifetime.
public static partial class SideWork
{
    const int RegularShare = 60;    // per cent of the sprints
    const int LifeMinSeconds = 21600, LifeMaxSeconds = 43200;

    static SideWorkOffer NewOffer(string id, SideWorkKind kind, MapRegion region, string? finishStageId, SideTwist twist, int tier) => new()
    {
        id = id,
        kind = (int)kind,
        trackId = region.TrackId,
        stageId = region.StageId,
        finishStageId = finishStageId,
        tier = tier,
        anchor = 0.5f,
        reverse = twist == SideTwist.Reverse,
        weather = (int)(twist == SideTwist.Rain ? WeatherOverride.Rain : WeatherOverride.Clear),
        time = (int)(twist switch
        {
            SideTwist.Night => TimeOfDayOverride.Night,
            SideTwist.Sunset => TimeOfDayOverride.Sunset,
            _ => TimeOfDayOverride.TrackDefault,
        }),
        drawnUtc = StoryClock.NowUnixSeconds,
    };

    /// <summary>False when there is no room or no course for it.</summary>
    static bool BuildOffer(SideWorkOffer offer, SideState state, int courseSeed, ref SideRng dice)
    {
        if (!offer.IsJob && !PlaceRacePin(offer, ref dice)) return false;
        if (offer is { Kind: SideWorkKind.Sprint, hot: false, grudge: false } && dice.Next(100) < RegularShare)
            CastRegular(offer, state, ref dice);
        // Next leaves out its upper bound, so the + 1 lets a life be anything from 6 to 12 hours,
        // both included.
        offer.lifeSeconds = LifeMinSeconds + dice.Next(LifeMaxSeconds - LifeMinSeconds + 1);
        if (SideJobCourses.Pick(offer, courseSeed)) (offer.reverse, offer.finishStageId) = (false, null);
        if (state.TooShort(offer)) return false;
        // A job's pin depends on its course, so crowding can be judged only once Pick has run.
        return !offer.IsJob || (SideJobCourses.Valid(offer) && !JobCrowded(offer));
    }

    // A drift battle's pin stays inside its stretch, however near the others stand.
    static bool PlaceRacePin(SideWorkOffer offer, ref SideRng dice)
    {
        if (offer.Kind != SideWorkKind.DriftBattle) return TryAnchor(offer, AnchorMin, AnchorMax, AnchorClearanceMetres, ref dice);
        if (DriftStretchCount(offer.trackId, offer.stageId) is not (> 0 and var count)) return false;
        var stretch = DriftStretchAt(offer.trackId, offer.stageId, dice.Next(count))!;
        offer.driftSection = stretch.Name;
        if (!TryStretchFractions(offer.trackId, offer.stageId, stretch, out float from, out float to))
            return TryAnchor(offer, AnchorMin, AnchorMax, 0, ref dice);
        // Keeps 15 per cent of the stretch free at either end: one from 0.2 to 0.6 gets its pin
        // between 0.26 and 0.54.
        float margin = AnchorClearance * (to - from);
        return TryAnchor(offer, from + margin, to - margin, 0, ref dice);
    }
}
