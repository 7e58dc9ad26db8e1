/*
 * Works out a pin's route: its stretches, length, direction, drift sections and the places of its
 * two gates. PrepareRaceGates fills a new open route and applies the visuals. Once the old light
 * is gone, ApplyRoads makes that route the lit one and calls PlaceRaceGates, which stores the
 * gates' places in lit. The public length and validity are therefore answered from open, while
 * gates are placed and tested against lit.
 */
using Vantor.Race;
using Vantor.Story;
using Vantor.Track;

namespace Vantor.CityMap;

// The route of the event whose card is open: its length, where it goes on, its drift sections and its two gates.
public sealed partial class VuviriCityMapPresenter
{
    /// <summary>
    /// The drift vectors sent to the shader have room for three sections, so raising this alone
    /// would not show more.
    /// </summary>
    const int MaxDriftSections = 3;
    const float DriftGapMin = 110f, DriftFeather = 5f, GateMergeBanners = 1.2f, GateLift = 0.8f;

    // In widths of a gate's banner: what an open pin covers to both sides of its foot, and from there up the screen.
    const float PinCoversAside = 1.1f, PinCoversBelow = 0.45f, PinCoversAbove = 1.5f;

    [Authored] HologramRaceGate raceStartGate, raceFinishGate;

    // The light of the last route fades before the open one's comes.
    OpenRoute open = new(), lit = new();

    public bool HasRoute => open.Stretches.Count > 0;
    public float RouteMetres => open.RouteMetres;
    public bool RaceGatesValid => open.GatesValid;

    public void PrepareRaceGates(int pin)
    {
        Course course = ComputeRoute(pin);
        // Replaced before the stage is tested, so a pin without a route also clears the route of
        // the pin before it.
        open = new OpenRoute { Pin = pin };
        if (course.Window.Stage != null) ResolveStretches(pin, course);
        // The order matters: HasRoute reads the stretches resolved above, and the direction below
        // reads GatesValid. Without valid gates the direction is 0 and no arrows run.
        open.GatesValid = HasRoute && course.Gates;
        open.DirectionFlow = !RaceGatesValid ? 0f : MapPins.ReverseOf(pin) ? -1f : 1f;
        ApplyVisuals();
    }

    void ResolveStretches(int pin, Course course)
    {
        var (window, track, definition) = (course.Window, course.Window.Stage.Track, MapPins.EventAt(pin));
        // The deconstructing pattern does not match null, so an event without a one-way leg goes
        // on below. A leg brings its own length and gets no drift sections.
        if (definition != null && OneWayLegOf(definition) is var (_, start, length, _))
        {
            // The two longest have a glow.
            open.Stretches.AddRange(track.Along(start, length).OrderByDescending(static stretch => stretch.Share));
            open.RouteMetres = length;
            return;
        }
        if (definition is { FullLoop: true }) open.Stretches.AddRange(track.Stages.Select(static stage => new StageWindow(stage)));
        else
        {
            open.Stretches.Add(window);
            MapStage? last = definition == null
                ? track.Stage(MapPins.OpeningRace(pin)?.FinishAtEndOf)
                : StageNamed(definition.TrackId, definition.FinishAtEndOf);
            // The route goes on into the finishing stage only if the window reaches its own
            // stage's end and the other stage is shown.
            if (window.ReachesEnd && last != window.Stage && last is { Shown: true }) open.Stretches.Add(new StageWindow(last));
        }
        // Half of a 3000 metre stage and all of a 1200 metre one make 2700 metres, or 5400 as a
        // round trip. It must come before the drift sections, which add to this sum.
        open.RouteMetres = open.Stretches.Sum(static stretch => stretch.Share * stretch.Stage.Metres) * (course.RoundTrip ? 2f : 1f);
        ResolveDriftSections(definition);
    }

    void ResolveDriftSections(MapEventDefinition? definition)
    {
        if (definition is not { Kind: MapEventKind.Drift or MapEventKind.Practice }) return;
        DriftBattleSectionDefinition[] sections = DriftSectionsOf(definition);
        // Sections on another stage than the first one's add their judged length. An empty array
        // is harmless, as sections[0] is read only inside the filter.
        open.RouteMetres += sections.Where(section => section.stageId != sections[0].stageId).Sum(section => section.judgedEnd - section.judgedStart);
        // Take comes before OrderBy: the first three usable sections in the definition's order are
        // kept, and only then sorted along the road, which the gap loop below relies on.
        open.DriftSections.AddRange(sections
            .Where(section => section.trackId == open.Route.Stage.Track.Bake.trackId)
            .Select(section => StageWindow.Between(open.Route.Stage, section.judgedStart, section.judgedEnd))
            .Where(window => window.Share >= 0.005f).Take(MaxDriftSections).OrderBy(window => window.From));
        // A single section is not marked.
        if (open.DriftSections.Count < 2) open.DriftSections.Clear();
        for (int i = 1; i < open.DriftSections.Count; i++)
        {
            var (before, after) = (open.DriftSections[i - 1], open.DriftSections[i]);
            // On a stage 2200 long the smallest gap is a share of 0.05. Sections that end at 0.40
            // and start at 0.42 lack 0.03, so each gives up 0.015 and they become 0.385 and 0.435.
            // A gap that is wide enough gives a push of 0.
            float push = MathF.Max(0f, DriftGapMin / open.Route.Stage.Bake.length - (after.From - before.To)) / 2f;
            (open.DriftSections[i - 1], open.DriftSections[i]) = (before with { To = before.To - push }, after with { From = after.From + push });
        }
    }

    void PlaceRaceGates()
    {
        // The open pin would cover a gate beside it.
        Vector3 pin = EventAnchor(lit.Pin);
        bool reverse = lit.DirectionFlow < 0f;
        // Valid gates imply at least one stretch, so the last one exists. With a single stretch it
        // is also the near one.
        StageWindow far = lit.Stretches[^1];
        // In a reversed race the finish gate stands at the near end and the start gate at the far
        // one.
        Vector3 nearEnd = FaceGate(reverse ? raceFinishGate : raceStartGate, lit.Route.Stage, lit.Route.From);
        Vector3 farEnd = FaceGate(reverse ? raceStartGate : raceFinishGate, far.Stage, far.To);
        (lit.StartGatePoint, lit.FinishGatePoint) = reverse ? (farEnd, nearEnd) : (nearEnd, farEnd);
        float bannerWidth = raceStartGate.BannerWidth * raceStartGate.Node.LocalScale.X;
        lit.StartGateShown = !IsBehindPin(lit.StartGatePoint - pin, bannerWidth);
        // The finish gate also gives way when it would merge with the start gate: with banners 50
        // wide the two must stand at least 60 apart.
        lit.FinishGateShown = !IsBehindPin(lit.FinishGatePoint - pin, bannerWidth)
            && Vector2.Distance(nearEnd.XZ, farEnd.XZ) >= GateMergeBanners * bannerWidth;
        StandGates();
    }

    /// <summary>Whether this pin would stand before a gate of the open pin's race.</summary>
    public bool PinCoversGate(int pin)
    {
        Vector3 anchor = EventAnchor(pin);
        float bannerWidth = raceStartGate.BannerWidth * raceStartGate.Node.LocalScale.X;
        return (lit.StartGateShown && IsBehindPin(lit.StartGatePoint - anchor, bannerWidth))
            || (lit.FinishGateShown && IsBehindPin(lit.FinishGatePoint - anchor, bannerWidth));
    }

    bool IsBehindPin(Vector3 fromPin, float bannerWidth)
    {
        // Measured along the camera's axes in banner widths. With a banner of 40, a gate 30 to the
        // right and 50 up lies at 0.75 and 1.25 and is covered, while one 20 below lies at -0.5
        // and is free.
        float aside = Vector3.Dot(fromPin, cameraRig.View.Right) / bannerWidth, up = Vector3.Dot(fromPin, cameraRig.View.Up) / bannerWidth;
        return MathF.Abs(aside) < PinCoversAside && up is > -PinCoversBelow and < PinCoversAbove;
    }

    /// <summary>Lays the gate along the road with its banner to the camera, and answers where it stands.</summary>
    Vector3 FaceGate(HologramRaceGate gate, MapStage stage, float share)
    {
        // The direction needs a next vertex, so an index at the line's last point steps back to
        // the last segment. The line must have at least two points.
        int vertex = Math.Min(stage.IndexAt(share), stage.Line.Length - 2);
        gate.Node.LocalRotation = Turn.Look((stage.Line[vertex + 1] - stage.Line[vertex]).Flat);
        gate.FaceBanner(cameraRig.View);
        return stage.PointAt(share) + Vector3.Up * GateLift;
    }

    // The gates' own shader knows nothing of the horizon.
    void StandGates()
    {
        // The stored points are flat map points. The roll depends on where the eye is, so Tick
        // repeats this after the camera has moved.
        if (!lit.GatesValid) return;
        Node eye = cameraRig.Camera.Node;
        raceStartGate.Node.Position = MapHorizon.Rolled(eye, Node.Position + lit.StartGatePoint);
        raceFinishGate.Node.Position = MapHorizon.Rolled(eye, Node.Position + lit.FinishGatePoint);
    }

    /// <summary>Made anew for each card.</summary>
    sealed class OpenRoute
    {
        public readonly List<StageWindow> Stretches = [], DriftSections = [];
        public int Pin;
        /// <summary>
        /// With no stretches this is a default window whose Stage is null, which ShowGlow takes as
        /// nothing to show.
        /// </summary>
        public StageWindow Route => Stretches.ElementAtOrDefault(0);
        public StageWindow Joined => Stretches.ElementAtOrDefault(1);
        public Vector3 StartGatePoint, FinishGatePoint;
        public float RouteMetres, DirectionFlow;
        public bool GatesValid, StartGateShown, FinishGateShown;
    }
}
