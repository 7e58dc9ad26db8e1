using Vantor.Race;
using Vantor.Vehicle;
using RacingLinePoint = Vantor.Track.RacingLineAnalyzer.RacingLinePoint;

namespace Vantor.Track;

/// <summary>
/// Shows the player the best line for their car as arrows on the road, and serves each car the road's speeds worked out for it.
/// </summary>
public sealed partial class CornerMarkerVisualizer : Component
{
    const string MarkerRootName = "__CornerMarkers";

    [Authored(Optional = true), AllowNull] RaceTrack road;
    [Authored] CornerVisualizerSettings settings;

    List<CornerAnalyzer.CornerInfo> corners = [];

    // Made when somebody asks, since a car that is being set up changes it several times over.
    List<RacingLinePoint>? mergedRacingLinePoints;
    TrackSpeedBakeData? runtimeSpeedProfile;
    TrackSpeedVehicleModel? runtimeVehicle;
    int lastSettingsVersion = -1;
    (int Revision, bool Reversed) builtFor;

    [AllowNull] Node markerRoot;
    [AllowNull] GuideStrip playerGuide;
    float playerGuideAlpha;
    bool runtimeStarted;

    protected override int Order => HookOrder.Presentation;

    CornerVisualizerSettings Settings => settings ?? CornerVisualizerSettings.InForce;
    (int Revision, bool Reversed) RoadState => (road.GeometryRevision, road.DriveReversed);
    List<RacingLinePoint> RacingLine => mergedRacingLinePoints ??= corners.Count == 0 ? [] : RebuildVehicleOptimizedRacingLine();

    /// <summary>Shapes the line and the speeds for the player's car.</summary>
    public void UseVehicle(TrackSpeedVehicleModel vehicle)
    {
        runtimeVehicle = vehicle?.Copy();
        (runtimeSpeedProfile, mergedRacingLinePoints) = (null, null);
    }

    /// <summary>The road's speeds for one car.</summary>
    public TrackSpeedBakeData? CreateVehicleProfile(TrackSpeedVehicleModel vehicle)
    {
        if (!road.IsAlive()) AutoAssignReferencesIfMissing();
        if (vehicle == null || !road.IsAlive()) return null;
        return TrackSpeedBaker.Resimulate(TrackSpeedBaker.ResolveRuntimeGeometry(road, Settings), vehicle, Settings);
    }

    public bool TrySampleAllowedSpeed(Vector3 worldPoint, out float speedKmh) =>
        TrySampleAllowedSpeed(worldPoint, ResolveSpeedProfile(), out speedKmh);

    public bool TrySampleAllowedSpeed(Vector3 worldPoint, TrackSpeedBakeData? profile, out float speedKmh)
    {
        speedKmh = 0f;
        if (!road.IsAlive() || !road.GetNearestSplinePoint(worldPoint, out var centre, out _, out float distance)) return false;
        road.GetPointAtDistance(distance, out _, out _, out var right);
        return TrySampleAllowedSpeed(distance, Vector3.Dot(worldPoint - centre, right), profile, out speedKmh);
    }

    public bool TrySampleAllowedSpeed(float distance, float lateralOffset, out float speedKmh) =>
        TrySampleAllowedSpeed(distance, lateralOffset, ResolveSpeedProfile(), out speedKmh);

    public bool TrySampleAllowedSpeed(
        float distance, float lateralOffset, [NotNullWhen(true)] TrackSpeedBakeData? profile, out float speedKmh)
    {
        speedKmh = 0f;
        return profile != null && road.IsAlive()
            && profile.TrySampleAllowedSpeed(road.DriveReversed, distance, lateralOffset, out speedKmh);
    }

    public bool TryGetRacingLineOffset(float distance, out float lateralOffset)
    {
        lateralOffset = RacingLineAnalyzer.OffsetAlong(RacingLine, distance);
        return RacingLine.Count > 0;
    }

    /// <summary>Builds the line and its guide anew. A road without corners gets neither.</summary>
    public void BuildMarkers()
    {
        ClearMarkers();
        if (!road.IsAlive()) return;
        builtFor = RoadState;
        corners = CornerAnalyzer.Analyze(road, -1f, -1f);
        if (corners.Count == 0) return;
        markerRoot = new Node(MarkerRootName, Node);
        playerGuide = new GuideStrip(markerRoot, Settings);
    }

    public void ClearMarkers()
    {
        (corners, mergedRacingLinePoints) = ([], null);
        playerGuide?.Dispose();
        markerRoot?.Destroy();
        (playerGuide, markerRoot, playerGuideAlpha) = (null, null, 0f);
    }

    protected override void OnEnable()
    {
        AutoAssignReferencesIfMissing();
        if (runtimeStarted) BuildMarkers();
    }

    protected override void OnFirstFrame()
    {
        runtimeStarted = true;
        BuildMarkers();
    }

    protected override void OnDisable() => ClearMarkers();

    protected override void OnLateFrame()
    {
        // A line made for the other direction would lead the player to the wrong side of every corner.
        if (road.IsAlive() && builtFor != RoadState)
        {
            runtimeSpeedProfile = null;
            BuildMarkers();
        }
        if (playerGuide == null) return;
        UpdatePlayerGuide();
        if (runtimeVehicle != null) PrepareForCar();
    }

    void AutoAssignReferencesIfMissing() => road = Node.FindInParents<RaceTrack>() ?? road.OrNull() ?? Scenes.Find<RaceTrack>();

    TrackSpeedBakeData? ResolveSpeedProfile()
    {
        if (!road.IsAlive()) return null;
        if (lastSettingsVersion != CornerVisualizerSettings.Version)
            (runtimeSpeedProfile, lastSettingsVersion) = (null, CornerVisualizerSettings.Version);
        return runtimeSpeedProfile ??=
            TrackSpeedBaker.Resimulate(TrackSpeedBaker.ResolveRuntimeGeometry(road, Settings), runtimeVehicle, Settings);
    }

    /// <summary>While the car stands on the grid, so that the first frame of its race has no more to do than any other.</summary>
    void PrepareForCar()
    {
        var profile = ResolveSpeedProfile();
        if (RacingLine.Count > 0 && GameManager.Instance?.PlayerCar is { } car) FitGuidePlan(car, profile);
    }

    List<RacingLinePoint> RebuildVehicleOptimizedRacingLine()
    {
        var vehicle = runtimeVehicle ?? ResolveSpeedProfile()?.vehicle ?? Settings.speedVehicle;
        return ContinuousRacingLine.Build(road, corners, vehicle, runtimeVehicle?.TransitionResponse ?? 1f, Settings);
    }

    void UpdatePlayerGuide()
    {
        var car = RacingPlayerCar();
        float response = Math.Max(0.1f, Settings.playerGuideFadeResponse);
        playerGuideAlpha = Smooth.Towards(playerGuideAlpha, car != null ? 1f : 0f, response, Time.Frame);
        if (car == null || playerGuideAlpha <= GuideStrip.Invisible) playerGuide.Hide();
        else if (playerGuide.Sections != GuideStrip.SectionsOf(Settings)) BuildMarkers();
        else LayGuideAround(car);
    }

    // A car that is held or drives itself has no use for a line, as where a job's load was lost.
    static CarController_V2? RacingPlayerCar() =>
        GameManager.Instance is { CurrentState: GameState.Racing, PlayerCar: { IsRunning: true, HasRoadSample: true } car }
            && !car.ControlsFrozen ? car : null;

    void LayGuideAround(CarController_V2 car)
    {
        var profile = ResolveSpeedProfile();
        float behind = Math.Clamp(Settings.playerGuideBehind, 0f, 30f), span = behind + Math.Clamp(Settings.playerGuideAhead, 2f, 30f);
        float endFade = Math.Clamp(Settings.playerGuideEndFade, 0f, span / 2f), mostRelevant = 0f;
        for (int section = 0; section < playerGuide.Sections; section++)
        {
            float along = span * section / (playerGuide.Sections - 1);
            float distance = road.AdvanceRaceDistance(car.RoadDistance, along - behind);
            var plan = GuidePlanAt(distance, car, profile);
            float fade = endFade > 0f ? Maths.SmoothStep(Math.Min(along, span - along) / endFade) : 1f;
            road.GetPointAtDistance(distance, out _, out _, out var right);
            var across = RaceTrack.SurfaceRight(right.Flat.Normalized(), road.GetCrossSlopeAtDistance(distance));

            // The arrows are counted on through a loop's seam; wrapped, a whole lap of them would crowd into one section.
            float arrowDistance = road.ClosedLoop ? car.RoadDistance + along - behind : distance;
            playerGuide.SetSection(section, RacingLinePointAt(distance), across, arrowDistance, plan, fade * playerGuideAlpha);
            mostRelevant = Math.Max(mostRelevant, plan.Relevance);
        }
        if (mostRelevant > GuideStrip.Invisible) playerGuide.Show();
        else playerGuide.Hide();
    }

    Vector3 RacingLinePointAt(float distance) =>
        RacingLineAnalyzer.SampleWorldPoint(road, distance, RacingLineAnalyzer.OffsetAlong(RacingLine, distance));
}
