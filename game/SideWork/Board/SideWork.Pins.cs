/*
 * Turns an offer's stage and fraction, or a job's course, into a point on the track, and finds
 * free spots for new offers. On a track with a baked centerline TryAnchor tries random fractions
 * and measures the metres to other pins; without one, TryAnchorAtAStep compares fractions on the
 * same stage. Both look at the visible story pins and at what Data.offers holds at that moment, so
 * an offer must be in the list before the next one is placed.
 */
namespace Vantor.Story;

// Where offers stand on the map, and how they keep clear of each other and of the story's pins.
public static partial class SideWork
{
    const int PerSectionCap = 3;
    const int AnchorTries = 8;
    const float AnchorClearanceMetres = 260;

    // As fractions of a stage.
    const float AnchorMin = 0.1f, AnchorMax = 0.9f;
    const float AnchorClearance = 0.15f;
    static readonly float[] AnchorSteps = [0.12f, 0.3f, 0.5f, 0.7f, 0.88f];
    static readonly (string StageId, float Fraction)[] ProloguePins = [("vuzezad-s1", 0.2f), ("vuzezad-s2", 0.2f)];

    public static int SectionPins(string trackId, string stageId) =>
        Data.offers.Count(offer => offer.trackId == trackId && offer.stageId == stageId);

    public static string PinTrack(MapEventDefinition pin) => pin.MapTrackId.OrIfEmpty(MapCareerEvents.VuzezadId);

    public static bool TryPinPoint(TrackDefinition track, string stageId, float fraction, out Vector3 point)
    {
        point = default;
        if (track?.RacedCenterline is not { } line || track.FindStage(stageId) is not { CenterlineStart: >= 0, CenterlineEnd: >= 0 } stage)
            return false;
        var (first, segments) = RaceCycle.CenterlineSpan(track, stage);
        // The remainder carries a stage past the end of the line back to its start: with 100
        // points, first 90, 20 segments and a fraction of 0.75, the index is 105 % 100 = 5.
        point = line[(first + Maths.RoundToInt(Maths.Clamp01(fraction) * segments)) % line.Count];
        return true;
    }

    public static bool TryPointAtMetres(TrackDefinition track, float metres, out Vector3 point)
    {
        point = default;
        if (track?.RacedCenterline is not { } line) return false;
        // Walks the line and takes off the length of what lies behind: 25 m over segments of 10 m
        // ends halfway along the third.
        for (int index = 1; index < line.Count; index++)
        {
            float length = Vector3.Distance(line[index - 1], line[index]);
            point = Vector3.Lerp(line[index - 1], line[index], Maths.InverseLerp(0, length, metres));
            if (metres <= length) break;
            metres -= length;
        }
        return true;
    }

    /// <summary>A race's pin stands at its anchor, a job's where its truck or car is wanted.</summary>
    public static bool TryOfferPoint(TrackDefinition? track, SideWorkOffer offer, out Vector3 point)
    {
        point = default;
        if (track == null || offer == null) return false;
        // The course is asked before the anchor, as BuildOffer runs no TryAnchor for a job.
        if (SideJobCourses.TryOneWayLeg(offer, out _, out _, out float station)) return TryPointAtMetres(track, station, out point);
        if (RoundTripCourse(offer.Kind) is { Supplier: { } supplier } course && course.Track == track)
            return TryPointAtMetres(track, supplier.RawStation, out point);
        if (offer.Kind != SideWorkKind.Delivery) return TryPinPoint(track, offer.stageId, offer.anchor, out point);
        // A delivery stands at the start of its stage when reversed, or else at the end of its
        // finish stage, or of its own stage when it has none.
        if (offer.reverse) return TryPinPoint(track, offer.stageId, 0, out point);
        return TryPinPoint(track, offer.finishStageId.OrIfEmpty(offer.stageId), 1, out point);
    }

    /// <summary>Measured on the flat; infinite on a track without pins.</summary>
    public static float NearestPinMetres(TrackDefinition track, Vector3 point, SideWorkOffer skip)
    {
        float nearest = float.PositiveInfinity;
        foreach (var (stageId, fraction) in StoryPins(track.Id))
        {
            if (TryPinPoint(track, stageId, fraction, out var pin)) nearest = Math.Min(nearest, (pin - point).Flat.Length());
        }
        // The offer being measured must not count itself, or its room would be zero.
        foreach (var offer in Data.offers.Where(offer => offer != skip && offer.trackId == track.Id))
        {
            if (TryOfferPoint(track, offer, out var pin)) nearest = Math.Min(nearest, (pin - point).Flat.Length());
        }
        return nearest;
    }

    /// <summary>
    /// An offer whose point cannot be found counts as not crowded.
    /// </summary>
    static bool JobCrowded(SideWorkOffer offer) =>
        TryOfferPoint(offer.Track, offer, out var point) && NearestPinMetres(offer.Track!, point, offer) < AnchorClearanceMetres;

    /// <summary>Anchors an offer at the roomiest of a few spots between two fractions of its stage.</summary>
    static bool TryAnchor(SideWorkOffer offer, float low, float high, float clearanceMetres, ref SideRng dice)
    {
        if (SectionPins(offer.trackId, offer.stageId) >= PerSectionCap) return false;
        // The limits and the clearance play no part here, as without baked points there are no
        // metres to measure.
        if (offer.Track is not { HasBakedCenterline: true } track) return TryAnchorAtAStep(offer, dice.Next(AnchorSteps.Length));

        // Starts below zero so that even a spot right on another pin is taken first and then
        // bettered. With a clearance of 0 the roomiest try passes, however tight it is.
        float mostRoom = -1;
        for (int attempt = 0; attempt < AnchorTries; attempt++)
        {
            float fraction = (high - low) * dice.Next(1000) * 0.001f + low;
            if (!TryPinPoint(track, offer.stageId, fraction, out var point)) return false;
            float room = NearestPinMetres(track, point, offer);
            if (room > mostRoom) (offer.anchor, mostRoom) = (fraction, room);
        }
        return mostRoom >= clearanceMetres;
    }

    static bool TryAnchorAtAStep(SideWorkOffer offer, int firstStep)
    {
        for (int step = 0; step < AnchorSteps.Length; step++)
        {
            // The walk wraps round: a first step of 3 tries 0.7, 0.88, 0.12, 0.3 and 0.5.
            offer.anchor = AnchorSteps[(firstStep + step) % AnchorSteps.Length];
            if (ClearOnSection(offer.trackId, offer.stageId, offer.anchor)) return true;
        }
        return false;
    }

    /// <summary>
    /// A pin at 0.2 rules out the steps 0.12 and 0.3, being 0.08 and 0.1 away, and leaves 0.5.
    /// </summary>
    static bool ClearOnSection(string trackId, string stageId, float fraction) => !StoryPins(trackId)
        .Concat(Data.offers.Where(offer => offer.trackId == trackId).Select(offer => (StageId: offer.stageId, Fraction: offer.anchor)))
        .Any(pin => pin.StageId == stageId && Math.Abs(pin.Fraction - fraction) < AnchorClearance);

    static IEnumerable<(string StageId, float Fraction)> StoryPins(string trackId) => MapCareerEvents.All
        .Where(pin => PinTrack(pin) == trackId && MapCareerEvents.Visible(pin))
        .Select(pin => (pin.StageId, pin.AnchorFraction))
        .Concat(trackId == MapCareerEvents.VuzezadId && !PrologueProgress.Complete ? ProloguePins : []);

    /// <summary>
    /// Null sends TryOfferPoint on to the stage and its anchor.
    /// </summary>
    static PartsRunCourse? RoundTripCourse(SideWorkKind kind) => kind switch
    {
        SideWorkKind.Collect => PartsRunCourse.Load(PartsRunCourse.CollectPath),
        SideWorkKind.PartsRun => PartsRunCourse.Load(PartsRunCourse.PartsRunPath),
        _ => null,
    };
}
