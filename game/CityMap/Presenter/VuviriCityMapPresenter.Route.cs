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

    readonly List<StageWindow> driftSections = [];
    StageWindow route, joined;
    Vector3 startGatePoint, finishGatePoint;
    float routeMetres, directionFlow;
    bool startGateShown = true, finishGateShown = true, wholeLoop;

    public bool HasRoute => visualStage != null && route.Stage == visualStage;
    public float RouteMetres => HasRoute ? routeMetres : 0f;
    public bool RaceGatesValid { get; private set; }

    public void PrepareRaceGates(int pin)
    {
        Course course = ComputeRoute(pin);
        (route, joined, visualStage) = (course.Window, default, course.Window.Stage);
        driftSections.Clear();
        wholeLoop = HasRoute && MapPins.EventAt(pin) is { FullLoop: true };
        if (wholeLoop) routeMetres = route.Stage.Track.Stages.Sum(static stage => stage.Metres);
        else if (HasRoute)
        {
            routeMetres = route.Share * route.Stage.Metres * (course.RoundTrip ? 2f : 1f);
            ResolveContinuation(pin);
            ResolveDriftSections(MapPins.EventAt(pin));
        }
        RaceGatesValid = HasRoute && course.Gates;
        bool reverse = MapPins.ReverseOf(pin);
        directionFlow = !RaceGatesValid ? 0f : reverse ? -1f : 1f;
        if (RaceGatesValid) PlaceRaceGates(reverse, EventAnchor(pin));
        ApplyVisuals();
    }

    void ResolveContinuation(int pin)
    {
        MapEventDefinition definition = MapPins.EventAt(pin);
        if (definition != null && OneWayLegOf(definition) is var (track, start, length, _))
        {
            routeMetres = length;
            MapStage next = route.ReachesEnd ? track?.StageAt(start + length - 1f) : route.ReachesStart ? track?.StageAt(start + 1f) : null;
            if (next != route.Stage && StageWindow.Between(next, start, start + length) is { Share: > 0.01f } rest) joined = rest;
            return;
        }
        MapStage last = definition == null
            ? route.Stage.Track.Stage(MapPins.OpeningRace(pin)?.FinishAtEndOf)
            : StageNamed(definition.TrackId, definition.FinishAtEndOf);
        if (!route.ReachesEnd || last == route.Stage || last is not { Shown: true }) return;
        joined = new StageWindow(last);
        routeMetres += last.Metres;
    }

    void ResolveDriftSections(MapEventDefinition definition)
    {
        if (definition is not { Kind: MapEventKind.Drift or MapEventKind.Practice }) return;
        driftSections.AddRange(DriftSectionsOf(definition)
            .Where(section => section.trackId == route.Stage.Track.Bake.trackId)
            .Select(section => StageWindow.Between(route.Stage, section.judgedStart, section.judgedEnd))
            .Where(window => window.Share >= 0.005f).Take(MaxDriftSections).OrderBy(window => window.From));
        if (driftSections.Count < 2) driftSections.Clear();
        for (int i = 1; i < driftSections.Count; i++)
        {
            var (before, after) = (driftSections[i - 1], driftSections[i]);
            float push = MathF.Max(0f, DriftGapMin / route.Stage.Bake.length - (after.From - before.To)) / 2f;
            (driftSections[i - 1], driftSections[i]) = (before with { To = before.To - push }, after with { From = after.From + push });
        }
    }

    /// <param name="pin">Where the open pin stands, which would cover a gate beside it.</param>
    void PlaceRaceGates(bool reverse, Vector3 pin)
    {
        StageWindow far = joined.Stage != null ? joined : route;
        Vector3 nearEnd = FaceGate(reverse ? raceFinishGate : raceStartGate, route.Stage, route.From);
        Vector3 farEnd = FaceGate(reverse ? raceStartGate : raceFinishGate, far.Stage, far.To);
        (startGatePoint, finishGatePoint) = reverse ? (farEnd, nearEnd) : (nearEnd, farEnd);
        float bannerWidth = raceStartGate.BannerWidth * raceStartGate.Node.LocalScale.X;
        startGateShown = !IsBehindPin(startGatePoint - pin, bannerWidth);
        finishGateShown = !IsBehindPin(finishGatePoint - pin, bannerWidth)
            && Vector2.Distance(nearEnd.XZ, farEnd.XZ) >= GateMergeBanners * bannerWidth;
        StandGates();
    }

    /// <summary>Whether this pin would stand before a gate of the open pin's race.</summary>
    public bool PinCoversGate(int pin)
    {
        Vector3 anchor = EventAnchor(pin);
        float bannerWidth = raceStartGate.BannerWidth * raceStartGate.Node.LocalScale.X;
        return RaceGatesValid && ((startGateShown && IsBehindPin(startGatePoint - anchor, bannerWidth))
            || (finishGateShown && IsBehindPin(finishGatePoint - anchor, bannerWidth)));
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
        if (!RaceGatesValid) return;
        Node eye = cameraRig.Camera.Node;
        raceStartGate.Node.Position = MapHorizon.Rolled(eye, Node.Position + startGatePoint);
        raceFinishGate.Node.Position = MapHorizon.Rolled(eye, Node.Position + finishGatePoint);
    }
}
