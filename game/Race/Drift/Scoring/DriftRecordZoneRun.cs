/*
 * Takes the player's car through the scoring zones of a drift course and turns its pass into
 * score, splits and HUD updates. Begin creates the component and Prepare sets up zones, mesh,
 * edges and target. OnPhysicsStep then grades the car's position, hands bonuses to the scorer and
 * notes the score as zone edges are passed. OnFrame gives the scorer the multiplier that the
 * latest step left in a field, and refreshes paint and HUD.
 */
using Vantor.Track;
using Vantor.UI.Hud;
using Vantor.UI.Online;
using Vantor.Vehicle;

namespace Vantor.Race;

/// <summary>
/// The zones of a drift race against the board, on a course that has any. They add to the score and multiply what is slid in them, and
/// cut it into splits, against which the player's next run is held.
/// </summary>
public sealed partial class DriftRecordZoneRun : Component
{
    const string ObjectName = "DriftRecordZones", ZoneFolder = "DriftRecords/";
    const float VergeMetres = 1f;

    CarController_V2 car;
    RaceTrack road;
    DriftCompetitionScorer scorer;
    DriftBattleZoneMesh? mesh;
    float multiplier = 1f, startDistance, length;
    int hudZoneSerial;
    bool hudBound;

    static DriftRecordZoneRun() => GameLoop.Resetting += static () => Active = null;

    public static DriftRecordZoneRun? Active { get; private set; }

    public DriftBattleZones Zones { get; private set; }
    public DriftBattleZoneLayout Layout => Zones.Layout;
    public int Score => scorer.OrNull()?.RunScore ?? 0;
    /// <summary>
    /// Prepare keeps length at 1 or more, so the division holds even for an empty stretch. With a
    /// start of 100 and a length of 200, a car at 150 gives 0.25.
    /// </summary>
    public float Progress01 => car.IsAlive() ? Maths.Clamp01((CarDistance - startDistance) / length) : 0f;

    /// <summary>A car that stands just behind the start of a lap is before the course, and not at the end of the road.</summary>
    float CarDistance => road.RaceStartDistance + road.RaceDistanceFromStart(car.RoadDistance);

    static DriftBattleHud? Hud => RacingHudScreenView.Current?.DriftBattle;
    static bool IsRacing => GameManager.Instance is { CurrentState: GameState.Racing };

    /// <summary>The course and direction count, whichever rule the cars are raced under.</summary>
    static DriftBattleSectionDefinition? ZoneAsset =>
        Assets.Load<DriftBattleSectionDefinition>(ZoneFolder + RecordKey.WithoutRule(RecordKey.Current()).Replace('.', '_'));

    public static bool Applies() => DriftCompetitionDirector.IsDriftCompetition && RecordsRaceContext.Active && !Data.VersusContext.IsActive
        && ZoneAsset != null;

    /// <returns>Null for a course without zones.</returns>
    public static DriftRecordZoneRun? Begin(CarController_V2 playerCar, DriftCompetitionScorer playerScorer, RaceTrack? road)
    {
        // The node is created after these checks, so a null result leaves nothing behind in the
        // scene.
        if (!playerCar.IsAlive() || playerScorer == null || !road.IsAlive() || ZoneAsset is not { zones.Length: > 0 } asset) return null;
        var run = new Node(ObjectName, playerCar.Node.Parent).Add<DriftRecordZoneRun>();
        run.Prepare(playerCar, playerScorer, road, asset);
        return Active = run;
    }

    protected override void OnPhysicsStep()
    {
        if (!car.IsAlive() || Zones == null) return;
        if (!FinishLineTrigger.IsRunUnderWay)
        {
            // OnFrame goes on using this field, so without the return to 1 the last zone's rate
            // would outlast the run.
            multiplier = 1f;
            mesh?.SetLive(-1, 0);
            return;
        }
        bool onRoad = MathF.Abs(car.LateralOffset) <= Layout.HalfWidth + VergeMetres;
        float distance = CarDistance;
        // No points object is passed, as bonus and multiplier reach the scorer through this class
        // instead.
        int left = Zones.Tick(DriftBattleRunState.Running, onRoad, distance, car.LateralOffset, car.RoadRelativeBodyYaw,
            car.BodyDriftAngle, Time.Step, points: null);
        multiplier = DriftBattleZones.MultiplierFor(Zones.LiveGrade);
        if (left >= 0)
        {
            // Added before the loop below reads Score, so when a zone is left and an edge passed
            // in the same step, the bonus goes ahead of the split.
            scorer.AddZoneBonus(DriftBattleZones.Bonus[Zones.GradeOf(left)]);
            mesh?.Flash(left, Zones.GradeOf(left));
        }
        while (nextEdge < edges.Length && distance >= edges[nextEdge]) splits[nextEdge++] = Score;
        mesh?.SetLive(Zones.LiveZone, Zones.LiveGrade);
    }

    protected override void OnFrame()
    {
        scorer.OrNull()?.Tick(Time.Frame, multiplier);
        mesh?.SetVisible(IsRacing);
        mesh?.Tick(Time.Frame);
        if (Hud is not { } hud) return;
        hud.SetShown(IsRacing);
        if (!IsRacing) return;
        // The first frame with a HUD in the race stores LeaveSerial without showing a grade, so a
        // zone left earlier is not announced. After that, a changed serial means a new grade.
        if (!hudBound)
        {
            hud.SetRivalName(TargetName);
            hud.SetMatch(0, 0, 0, 0);
            hud.SetWatching(false, parked: false);
        }
        else if (hudZoneSerial != Zones.LeaveSerial) hud.ShowZoneGrade(Zones.LastGrade);
        (hudBound, hudZoneSerial) = (true, Zones.LeaveSerial);
        hud.SetZoneCount(Zones.Hits, Layout.Count);
    }

    protected override void OnDestroy()
    {
        mesh?.Destroy();
        // A later Begin may have replaced Active, and that run has to stay.
        if (Active == this) Active = null;
    }

    void Prepare(CarController_V2 playerCar, DriftCompetitionScorer playerScorer, RaceTrack track, DriftBattleSectionDefinition asset)
    {
        car = playerCar;
        scorer = playerScorer;
        road = track;
        var layout = new DriftBattleZoneLayout(asset);
        layout.Configure(road.RoadWidth / 2f);
        Zones = new DriftBattleZones(layout);
        // Measures the front and rear offsets that PlaceEdges reads further down.
        Zones.ConfigureCar(car);
        mesh = DriftBattleZoneMesh.Create(Node);
        mesh?.Build(road, layout);
        (startDistance, length) = (asset.judgedStart, MathF.Max(1f, asset.judgedEnd - asset.judgedStart));
        // Needs startDistance and the car's offsets, and must precede ResolveTarget, which accepts
        // a ghost's splits if their number matches the edges.
        PlaceEdges();
        ResolveTarget();
        Log.Info($"[Records] Drift zones on {RecordKey.Current()}: {Layout.Count} boxes, target {targetScore} ({TargetName}), "
            + (targetSplits != null ? "pace from its zone splits." : "pace spread evenly."));
    }
}
