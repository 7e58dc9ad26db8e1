/*
 * Moves a body along a line of points, by a distance measured from the line's start. OnFrame
 * rearms the train when a replay begins, ends or goes back, starts the run when the watched car is
 * in the trigger window, steps it and then sounds the wheels. Pose turns the distance into
 * position and rotation and tells the sink when the sector changes. Measure must have run for the
 * current path before Pose can read it.
 */
using Vantor.Replay;
using Vantor.Track;

namespace Vantor.Environment;

/// <summary>Hears in which sector of a level a moving thing is, so that it can be culled with that sector.</summary>
public interface IInstanceSectors
{
    void SetInstanceSector(int instance, int sector);
}

/// <summary>A train that stands at its station until the watched car comes near; then it pulls in from the start of its line, once.</summary>
public sealed partial class RailTrainMover : Component
{
    [Authored] Vector3[] path = [];
    [Authored] float stationDistance;
    [Authored] float triggerDistance = 5750f, triggerWindow = 300f;
    [Authored] float cruiseSpeed = 16.7f, acceleration = 0.8f;
    [Authored(Optional = true)] Node body;

    float[] cumulative = [];
    int[] sectors;
    IInstanceSectors sink;
    RaceTrack? road;
    /// <summary>
    /// Point is the far end of the current stretch, so it starts at 1. The extreme sector makes the
    /// first Pose after Setup report whatever sector it finds.
    /// </summary>
    int instance = -1, point = 1, sector = int.MinValue;
    float speed, replayedTo;
    bool fired, replaying;

    public float Distance { get; private set; }
    public bool Running { get; private set; }
    public float StationDistance => stationDistance;
    public float PathLength => cumulative.Length > 0 ? cumulative[^1] : 0f;

    public void Setup(Vector3[] line, int[] pointSectors, float station, float trigger, float window, float speed, float accel,
        Node movingBody, RaceTrack? track, IInstanceSectors culling, int instanceIndex)
    {
        path = line;
        sectors = pointSectors;
        body = movingBody;
        road = track ?? road;
        stationDistance = station;
        triggerDistance = trigger;
        triggerWindow = window;
        cruiseSpeed = speed;
        acceleration = accel;
        (sink, instance, sector) = (culling, instanceIndex, int.MinValue);
        // Has to come before the reset, which poses the body from these lengths.
        Measure();
        ResetToStation();
    }

    public void ResetToStation() => StandAt(stationDistance, running: false);
    public void Rearm() => ResetToStation();
    public void StartRun() => StandAt(0f, running: true);

    protected override void OnCreate()
    {
        road ??= Node.FindInParents<RaceTrack>();
        Measure();
    }

    protected override void OnEnable() => ResetToStation();

    protected override void OnFrame()
    {
        // It comes once in the race, and again whenever a replay gets there.
        bool inReplay = LastRaceReplayManager.Watched != null;
        float time = LastRaceReplayManager.WatchedTime;
        // Time that runs backwards means that the replay was rewound or begun again, so the train
        // must be able to come once more.
        if (inReplay != replaying || time < replayedTo) Rearm();
        (replaying, replayedTo) = (inReplay, time);
        if (!fired && IsTriggered()) StartRun();
        if (Running) Step(Time.Frame);
        SoundWheels();
    }

    /// <summary>
    /// By default this holds from 5750 to 6050 along the road, so a car that is put down beyond the
    /// window does not start the train.
    /// </summary>
    bool IsTriggered() => road.IsAlive() && !road.DriveReversed && WatchedCar.DistanceOn(road) is { } distance
        && distance >= triggerDistance && distance <= triggerDistance + triggerWindow;

    void StandAt(float distance, bool running)
    {
        Distance = distance;
        speed = 0f;
        point = 1;
        Running = running;
        // Arrival clears Running but not this, which keeps the train at the station until it is
        // rearmed.
        fired = running;
        Pose();
    }

    void Step(float dt)
    {
        float left = stationDistance - Distance;
        // The greatest speed from which it can still brake in what is left: at 0.8 with 10 to go,
        // the root of 16, so 4.
        float stoppable = MathF.Sqrt(Math.Max(2f * acceleration * left, 0f));
        speed = Math.Min(Math.Min(cruiseSpeed, speed + acceleration * dt), stoppable);
        Distance += speed * dt;
        // The braking limit shrinks with the rest of the way, so the train would creep at the end;
        // it is set onto the station instead.
        if (left <= 0.05f || (left < 1f && speed < 0.05f)) (Distance, speed, Running) = (stationDistance, 0f, false);
        Pose();
    }

    void Measure()
    {
        cumulative = new float[path.Length];
        // Stretches of 3 and 4 give 0, 3 and 7.
        for (int i = 1; i < path.Length; i++) cumulative[i] = cumulative[i - 1] + Vector3.Distance(path[i - 1], path[i]);
    }

    void Pose()
    {
        if (!body.IsAlive() || path.Length < 2) return;
        // The search goes on from the last stretch and starts over only when the distance has
        // fallen behind it.
        if (Distance < cumulative[point - 1]) point = 1;
        while (point < path.Length - 1 && cumulative[point] < Distance) point++;
        float share = Maths.InverseLerp(cumulative[point - 1], cumulative[point], Distance);
        var run = path[point] - path[point - 1];
        body.LocalPosition = path[point - 1] + run * share;
        // Two points in one place give no direction, so the body keeps its last rotation.
        if (run.LengthSquared() > 1e-6f) body.LocalRotation = Turn.Look(run);

        // Needs one sector for each point; the nearer end of the stretch decides.
        if (sink == null || sectors?.Length != path.Length) return;
        int reached = sectors[share < 0.5f ? point - 1 : point];
        if (reached != sector) sink.SetInstanceSector(instance, sector = reached);
    }
}
