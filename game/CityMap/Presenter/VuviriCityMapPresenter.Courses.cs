/*
 * Finds the stretch of road for an event's pin and the point where the pin stands. EventAnchor
 * answers from a cache or asks ComputeAnchor, which turns the course from ComputeRoute into a
 * point on a stage's line. CourseOf picks a raw course by the kind of event; ComputeRoute then
 * replaces roads that are not shown, widens tiny windows and settles the pin's share. The results
 * depend on which stages are shown, so the cache must be emptied when that changes, as
 * RefreshShown does.
 */
using Vantor.Race;
using Vantor.Story;

namespace Vantor.CityMap;

// Which stretch of road an event runs on, and where on it its pin stands.
public sealed partial class VuviriCityMapPresenter
{
    const float ShortestWindow = 0.02f;

    readonly Dictionary<int, Vector3> anchorCache = [];

    public void InvalidateAnchors() => anchorCache.Clear();

    public Vector3 EventAnchor(int pin)
    {
        // Nothing is cached before the build, or the zero point would stay after it.
        if (!IsBuilt) return Vector3.Zero;
        return anchorCache.TryGetValue(pin, out Vector3 anchor) ? anchor : anchorCache[pin] = ComputeAnchor(pin);
    }

    Vector3 ComputeAnchor(int pin)
    {
        if (StageOf(pin) is not { Line.Length: > 0 } own) return Vector3.Zero;
        // A pin without an event stands a fifth of the way through the line's points: index 10 of
        // 50.
        if (MapPins.EventAt(pin) is not { } definition) return own.Line[own.Line.Length / 5];
        Course course = ComputeRoute(pin);
        // PinShare is set whenever a stage is, since ComputeRoute leaves it null only for a pin
        // without an event, handled above. A NoRace event has no stage here and stands on its own
        // road.
        return course.Window.Stage is { } stage
            ? stage.Line[stage.IndexAt(course.PinShare!.Value)]
            : own.Line[own.IndexAt(definition.AnchorFraction)];
    }

    Course ComputeRoute(int pin)
    {
        MapEventDefinition? definition = MapPins.EventAt(pin);
        if (StageOf(pin) is not { } own || definition is { NoRace: true }) return default;
        if (definition == null) return new Course(new StageWindow(own));

        Course course = CourseOf(definition, own, MapPins.ReverseOf(pin));
        // The pin share goes too, because it was measured on the stage that is being replaced.
        if (course.Window.Stage is not { Shown: true }) course = course with { Window = new StageWindow(own), PinShare = null };
        // A window from 0.50 to 0.51 has a share of 0.01 and becomes the whole stage; so does one
        // whose From lies past its To.
        StageWindow window = course.Window.Share < ShortestWindow ? new StageWindow(course.Window.Stage) : course.Window;
        // The authored fraction belongs to the pin's own stage. On another one, -1 falls outside
        // the window and the fallback becomes its middle: 0.4 for 0.2 to 0.6.
        float anchor = window.Stage == own ? definition.AnchorFraction : -1f;
        bool sideRace = SideWork.IsSide(definition) && SideWork.KindOf(definition) is SideWorkKind.Sprint or SideWorkKind.Chase;
        float fallback = anchor >= window.From && anchor <= window.To ? anchor : (window.From + window.To) / 2f;
        // On its own stage a side sprint or chase keeps the authored fraction, even outside the
        // window. Otherwise the course's own share comes before the fallback.
        return course with { Window = window, PinShare = sideRace && window.Stage == own ? anchor : course.PinShare ?? fallback };
    }

    Course CourseOf(MapEventDefinition definition, MapStage own, bool reverse)
    {
        // Matches only when there is a leg, and comes before the switch, so a one-way side job is
        // placed by its station whatever its kind. If no stage holds the station, ComputeRoute
        // puts in the pin's own stage.
        if (OneWayLegOf(definition) is var (track, _, _, pinStation))
        {
            MapStage? holding = track?.StageAt(pinStation, own);
            return new Course(new StageWindow(holding!), holding?.ShareAt(pinStation), Gates: false);
        }
        MapStage raced = StageNamed(definition.TrackId, definition.RaceStageId) ?? own;
        return definition.Kind switch
        {
            MapEventKind.Delivery => DeliveryCourse(raced, reverse),
            MapEventKind.GhostChallenge or MapEventKind.Battle => new Course(new StageWindow(own)),
            MapEventKind.Collect => JobCourse(PartsRunCourse.CollectPath),
            MapEventKind.PartsRun => JobCourse(PartsRunCourse.PartsRunPath),
            MapEventKind.Practice or MapEventKind.Drift => new Course(DriftSpan(definition, raced) ?? new StageWindow(raced)),
            MapEventKind.Chase when SideWork.IsSide(definition) => new Course(new StageWindow(own)),
            MapEventKind.Chase => new Course(StageWindow.FromControlPoint(
                StageNamed(MapCareerEvents.MapTrack?.Id, MapCareerEvents.ChaseStageId), MapCareerEvents.ChaseStartControlPoint, reverse)),
            _ => new Course(new StageWindow(raced)),
        };
    }

    (MapTrack Track, float Start, float Length, float PinStation)? OneWayLegOf(MapEventDefinition definition) =>
        SideWork.IsSide(definition) && SideWork.Offer(definition.Id) is { } offer
        && SideJobCourses.TryOneWayLeg(offer, out float start, out float length, out float pinStation)
            ? (TrackNamed(offer.trackId)!, start, length, pinStation)
            : null;

    static Course DeliveryCourse(MapStage stage, bool reverse)
    {
        // With control points 10 to 50 and the garage at 20, the window is 0.25 to 1 with the pin
        // at 1, or in reverse 0 to 0.25 with the pin at 0.
        var window = StageWindow.FromControlPoint(stage, stage.Track.Definition?.GarageControlPointIndex ?? -1, reverse);
        return new Course(window, reverse ? window.From : window.To);
    }

    Course JobCourse(string path)
    {
        var roundTrip = new Course(default, Gates: false, RoundTrip: true);
        if (PartsRunCourse.Load(path) is not { Track: { } track, Garage.RawStation: var garage, Supplier.RawStation: var supplier })
            return roundTrip;
        // The midpoint chooses the stage. For a garage at 200 and a supplier at 900 that is 550,
        // and the pin stands at the supplier's end, the window's To.
        MapStage? stage = TrackNamed(track.Id)?.StageAt((garage + supplier) / 2f);
        var window = StageWindow.Between(stage, MathF.Min(garage, supplier), MathF.Max(garage, supplier));
        return roundTrip with { Window = window, PinShare = garage < supplier ? window.To : window.From };
    }

    StageWindow? DriftSpan(MapEventDefinition definition, MapStage preferred)
    {
        if (DriftSectionsOf(definition) is not [var first, ..] sections) return null;
        // A match that goes on elsewhere on the pass is shown where it begins.
        DriftBattleSectionDefinition[] here = Array.FindAll(sections, section => section.stageId == first.stageId);
        // One span covers the sections and the gaps between them: 100 to 300 and 500 to 700 give
        // 100 to 700, looked up at 400.
        float start = here.Min(section => section.judgedStart), end = here.Max(section => section.judgedEnd);
        MapStage? stage = end > start ? TrackNamed(first.trackId)?.StageAt((start + end) / 2f, preferred) : null;
        return stage == null ? null : StageWindow.Between(stage, start, end);
    }

    static DriftBattleSectionDefinition[] DriftSectionsOf(MapEventDefinition definition) =>
    [
        .. definition.DriftSections
            .Select(id => Assets.Load<DriftBattleSectionDefinition>($"{DriftBattleSectionDefinition.Folder}/{id}"))
            .Where(section => section != null)!,
    ];

    /// <summary>
    /// PinShare counts along the whole stage, as From and To do, not along the window. Null leaves
    /// the choice to ComputeRoute.
    /// </summary>
    readonly record struct Course(StageWindow Window, float? PinShare = null, bool Gates = true, bool RoundTrip = false);
}
