using Vantor.Story;
using Vantor.Track;

namespace Vantor.CityMap;

// The route of the event whose card is open: its length, where it goes on, its drift sections and its two gates.
public sealed partial class VuviriCityMapPresenter
{
    const int MaxDriftSections = 3;
    const float DriftGapMin = 110f, DriftFeather = 5f, GateMergeBanners = 1.2f, GateLift = 0.8f;

    // In widths of a gate's banner: what an open pin covers to both sides of its foot, and from there up the screen.
    const float PinCoversAside = 1.1f, PinCoversBelow = 0.3f, PinCoversAbove = 1.5f;

    [Authored] HologramRaceGate raceStartGate, raceFinishGate;

    // The light of the last route fades before the open one's comes.
    OpenRoute open = new(), lit = new();

    public bool HasRoute => open.Route.Stage != null;
    public float RouteMetres => open.RouteMetres;
    public bool RaceGatesValid => open.GatesValid;

    public void PrepareRaceGates(int pin)
    {
        Course course = ComputeRoute(pin);
        open = new OpenRoute { Pin = pin, Route = course.Window };
        open.WholeLoop = HasRoute && MapPins.EventAt(pin) is { FullLoop: true };
        if (open.WholeLoop) open.RouteMetres = open.Route.Stage.Track.Stages.Sum(static stage => stage.Metres);
        else if (HasRoute)
        {
            open.RouteMetres = open.Route.Share * open.Route.Stage.Metres * (course.RoundTrip ? 2f : 1f);
            ResolveContinuation(pin);
            ResolveDriftSections(MapPins.EventAt(pin));
        }
        open.GatesValid = HasRoute && course.Gates;
        open.DirectionFlow = !RaceGatesValid ? 0f : MapPins.ReverseOf(pin) ? -1f : 1f;
        ApplyVisuals();
    }

    void ResolveContinuation(int pin)
    {
        MapEventDefinition? definition = MapPins.EventAt(pin);
        if (definition != null && OneWayLegOf(definition) is var (track, start, length, _))
        {
            open.RouteMetres = length;
            MapStage? next = open.Route.ReachesEnd ? track?.StageAt(start + length - 1f)
                : open.Route.ReachesStart ? track?.StageAt(start + 1f)
                : null;
            if (next != open.Route.Stage && StageWindow.Between(next, start, start + length) is { Share: > 0.01f } rest) open.Joined = rest;
            return;
        }
        MapStage? last = definition == null
            ? open.Route.Stage.Track.Stage(MapPins.OpeningRace(pin)?.FinishAtEndOf)
            : StageNamed(definition.TrackId, definition.FinishAtEndOf);
        if (!open.Route.ReachesEnd || last == open.Route.Stage || last is not { Shown: true }) return;
        open.Joined = new StageWindow(last);
        open.RouteMetres += last.Metres;
    }

    void ResolveDriftSections(MapEventDefinition? definition)
    {
        if (definition is not { Kind: MapEventKind.Drift or MapEventKind.Practice }) return;
        open.DriftSections.AddRange(DriftSectionsOf(definition)
            .Where(section => section.trackId == open.Route.Stage.Track.Bake.trackId)
            .Select(section => StageWindow.Between(open.Route.Stage, section.judgedStart, section.judgedEnd))
            .Where(window => window.Share >= 0.005f).Take(MaxDriftSections).OrderBy(window => window.From));
        if (open.DriftSections.Count < 2) open.DriftSections.Clear();
        for (int i = 1; i < open.DriftSections.Count; i++)
        {
            var (before, after) = (open.DriftSections[i - 1], open.DriftSections[i]);
            float push = MathF.Max(0f, DriftGapMin / open.Route.Stage.Bake.length - (after.From - before.To)) / 2f;
            (open.DriftSections[i - 1], open.DriftSections[i]) = (before with { To = before.To - push }, after with { From = after.From + push });
        }
    }

    void PlaceRaceGates()
    {
        // The open pin would cover a gate beside it.
        Vector3 pin = EventAnchor(lit.Pin);
        bool reverse = lit.DirectionFlow < 0f;
        StageWindow far = lit.Joined.Stage != null ? lit.Joined : lit.Route;
        Vector3 nearEnd = FaceGate(reverse ? raceFinishGate : raceStartGate, lit.Route.Stage, lit.Route.From);
        Vector3 farEnd = FaceGate(reverse ? raceStartGate : raceFinishGate, far.Stage, far.To);
        (lit.StartGatePoint, lit.FinishGatePoint) = reverse ? (farEnd, nearEnd) : (nearEnd, farEnd);
        float bannerWidth = raceStartGate.BannerWidth * raceStartGate.Node.LocalScale.X;
        lit.StartGateShown = !IsBehindPin(lit.StartGatePoint - pin, bannerWidth);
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
        float aside = Vector3.Dot(fromPin, cameraRig.View.Right) / bannerWidth, up = Vector3.Dot(fromPin, cameraRig.View.Up) / bannerWidth;
        return MathF.Abs(aside) < PinCoversAside && up is > -PinCoversBelow and < PinCoversAbove;
    }

    /// <summary>Lays the gate along the road with its banner to the camera, and answers where it stands.</summary>
    Vector3 FaceGate(HologramRaceGate gate, MapStage stage, float share)
    {
        int vertex = Math.Min(stage.IndexAt(share), stage.Line.Length - 2);
        gate.Node.LocalRotation = Turn.Look((stage.Line[vertex + 1] - stage.Line[vertex]).Flat);
        gate.FaceBanner(cameraRig.View);
        return stage.PointAt(share) + Vector3.Up * GateLift;
    }

    // The gates' own shader knows nothing of the horizon.
    void StandGates()
    {
        if (!lit.GatesValid) return;
        Node eye = cameraRig.Camera.Node;
        raceStartGate.Node.Position = MapHorizon.Rolled(eye, Node.Position + lit.StartGatePoint);
        raceFinishGate.Node.Position = MapHorizon.Rolled(eye, Node.Position + lit.FinishGatePoint);
    }

    /// <summary>Made anew for each card.</summary>
    sealed class OpenRoute
    {
        public readonly List<StageWindow> DriftSections = [];
        public int Pin;
        public StageWindow Route, Joined;
        public Vector3 StartGatePoint, FinishGatePoint;
        public float RouteMetres, DirectionFlow;
        public bool GatesValid, StartGateShown, FinishGateShown, WholeLoop;
    }
}
