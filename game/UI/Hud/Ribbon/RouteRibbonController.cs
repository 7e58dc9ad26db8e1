/*
 * Ties the ribbon together: it picks what the line shows, has the builder make the data, hands
 * that to the three line graphics and updates the markers. Bind starts it, Tick keeps it current,
 * and Unbind drops the references. The line shows either the whole course or a window, a stretch
 * of road belonging to the running activity. The adapter supplies progress in both cases, and is
 * the window itself when there is one. A null adapter means there is nothing to update.
 */
using Vantor.Race;
using Vantor.Story;
using Vantor.Track;

namespace Vantor.UI.Hud;

/// <summary>The strip at the left of the HUD: the route as one line, with everybody's place on it.</summary>
public sealed partial class RouteRibbonController : Component
{
    public enum WindowKind { Course, Chase, DriftBattle, Job, Delivery, RecordDrift }

    [Authored] RouteRibbonConfig config;
    [Authored] RouteRibbonGraphic baseGraphic;
    [Authored] RouteRibbonRoadGraphic roadGraphic;
    [Authored] RouteRibbonProgressGraphic progressGraphic;
    [Authored] Text remainingDistanceLabel;

    IRouteRibbonProgressSource adapter;
    RouteRibbonWindow? window;
    RouteRibbonProfile? windowProfile;
    RouteRibbonData data;
    WindowKind kind;
    int zoneStamp;

    /// <summary>
    /// The order is the precedence: when several activities are running, the first match wins.
    /// </summary>
    static WindowKind WantedKind =>
        StoryRaceContext.Active is { IsChase: true } && ChaseSessionDirector.Instance != null ? WindowKind.Chase
        : DriftBattlePrototypeController.Instance is { CurrentSection: not null } ? WindowKind.DriftBattle
        : PartsRunDirector.Instance is { SessionActive: true } ? WindowKind.Job
        : CarDeliveryEnds.Instance is { Active: true } ? WindowKind.Delivery
        : DriftRecordZoneRun.Active != null ? WindowKind.RecordDrift
        : WindowKind.Course;

    public void Bind()
    {
        if (config != null)
        {
            Rebuild();
            return;
        }
        Log.Warning("[RouteRibbon] No configuration asset is assigned; HUD ribbon is disabled.");
        Node.Active = false;
    }

    public void Rebuild()
    {
        if (config == null) return;
        RaceTrack? road = GameManager.Instance?.Track;
        // Without a road the kind stays Course and no window is made, so the builder falls back to
        // its upright line and the adapter is null.
        kind = road == null ? WindowKind.Course : WantedKind;
        window = CreateWindow(road, kind);
        windowProfile = window == null ? null : RouteRibbonBuilder.BuildProfile(new RouteRibbonRoadSource(road!), config);
        // Without a profile the ribbon shows the whole course. The kind keeps its wanted value, so
        // Tick does not try again on each frame.
        if (windowProfile == null) window = null;

        RouteRibbonExistingRaceAdapter? course = road == null ? null : new(road);
        adapter = window ?? (IRouteRibbonProgressSource)course!;
        if (window != null) RebuildWindow();
        else Show(RouteRibbonBuilder.Build(course!, config, data));
        // Places the markers at once. With a null adapter Tick returns before it compares kinds,
        // which keeps the two methods from calling each other endlessly when there is no road.
        Tick();
    }

    public void Unbind()
    {
        adapter = null!;
        window = null;
        windowProfile = null;
        data = null!;
        kind = WindowKind.Course;
        // Forgets the place so that the next binding does not slide from the old one.
        displayedProgress = Unplaced;
        SetOpponentCount(0);
        SetRoadWarning(RoadWarning.None);
    }

    public void Tick()
    {
        if (adapter == null) return;
        // A change of activity replaces data and adapter, and Rebuild ends with a tick of its own,
        // so this one stops here.
        if (WantedKind != kind)
        {
            Rebuild();
            return;
        }
        // A stale window needs new geometry, and rebuilding also renews the zones. If just the
        // zones have changed, the line is kept and the base layer alone gets its data again.
        if (window is { Stale: true }) RebuildWindow();
        else if (window != null && window.ZoneStamp != zoneStamp) SetZones();
        TickRoadWarning();
        UpdatePlayer();
        UpdateRacers();
        ShowRemainingDistance();
    }

    static RouteRibbonWindow? CreateWindow(RaceTrack? road, WindowKind kind) => kind switch
    {
        WindowKind.Chase => new RouteRibbonChaseWindow(road, ChaseSessionDirector.Instance),
        WindowKind.Job => new RouteRibbonJobWindow(road, PartsRunDirector.Instance),
        WindowKind.Delivery => new RouteRibbonDeliveryWindow(road, CarDeliveryEnds.Instance),
        WindowKind.DriftBattle => new RouteRibbonDriftBattleWindow(road),
        WindowKind.RecordDrift => new RouteRibbonRecordDriftWindow(road),
        _ => null,
    };

    void RebuildWindow()
    {
        // Capture comes before Start and TotalLength are read, so the new line is built from the
        // captured stretch.
        window!.Capture();
        Show(RouteRibbonBuilder.BuildWindow(windowProfile, window.Start, window.TotalLength, config, data));
    }

    void Show(RouteRibbonData built)
    {
        (data, displayedProgress) = (built, Unplaced);
        // The new data must be in place by now, because the zones are written into it and the
        // layout reads the finish position from it. The base layer gets its data inside SetZones,
        // the other two below.
        SetZones();
        ApplyLayout();
        roadGraphic.SetData(data, config);
        progressGraphic.SetData(data, config);
    }

    void SetZones()
    {
        List<((float, float) Span, int Grade)> visible = [];
        for (int i = 0; window is { TotalLength: > 0f } && i < window.ZoneCount; i++)
        {
            window.GetZone(i, out float start, out float end);
            // The end is found by adding the zone's length to its start, so it cannot fall before
            // it. In a 500 m window, a 100 m zone that starts at 0.9 would end at 1.1 and is
            // clipped to 0.9 to 1. Zones wholly outside are dropped, together with their grades,
            // so both arrays stay in step.
            float from = window.Fraction(start), to = from + MathF.Max(0f, end - start) / window.TotalLength;
            if (to > 0f && from < 1f) visible.Add(((MathF.Max(0f, from), MathF.Min(1f, to)), window.ZoneGrade(i)));
        }
        data.Zones = [.. visible.Select(zone => zone.Span)];
        data.ZoneGrades = [.. visible.Select(zone => zone.Grade)];
        // Remembered so that Tick can tell when the window's zones change again.
        zoneStamp = window?.ZoneStamp ?? 0;
        baseGraphic.SetData(data, config);
    }

    void ApplyLayout()
    {
        UiRect rect = Node.Rect();
        Vector2 leftMiddle = rect.Pivot = new Vector2(0f, 0.5f);
        // The pivot is at half height, so half the height is added to the wanted bottom edge: -280
        // + 460 puts the middle at 180.
        Vector2 position = rect.Position.WithY(config.BottomEdgeFromScreenCenter + config.Height / 2f);
        rect.Set(leftMiddle, leftMiddle, position, new Vector2(config.Width, config.Height));
        PlaceFixedMarkers();
    }

    void ShowRemainingDistance()
    {
        remainingDistanceLabel.Node.Active = config.ShowRemainingDistance;
        // Rounds up, so 0.2 m still reads as 1 m.
        if (config.ShowRemainingDistance) HudText.ShowInt(remainingDistanceLabel, Maths.CeilToInt(adapter.RemainingDistance), " m");
    }
}
