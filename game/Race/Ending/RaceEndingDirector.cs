using Vantor.Car;
using Vantor.Multiplayer;
using Vantor.Rendering;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Race;

/// <summary>Takes the cars over at the finish: they coast to the left shoulder, and later roll onto their marks for the results.</summary>
public sealed partial class RaceEndingDirector : RaceService<RaceEndingDirector>
{
    public const float CoastDeceleration = 5.5f;

    const float MaxRerouteDeceleration = 9f, MaxRerouteDistance = 110f, RunIn = 24f, RunInSpeed = 11f;
    const float SlowestReroute = 3f;    // whatever hardly rolls any more would creep to its mark
    const float FinishInSight = 120f;    // metres before its sparks come on
    const float ArrivalInView = 4f, SkipStep = 0.05f;
    const float ShoulderClearance = 2.2f, ShortestCoast = 18f, CoastMargin = 6f, AnchorBeyondStop = 6f;
    const float LevelMetres = 6f, CoastLane = 2.4f, WallClearance = 1.3f;
    const float TwoPlayerStop = 90f;    // metres beyond the line

    sealed class Slot
    {
        public readonly ScriptedDrivePath Path = new(128);
        public readonly ScriptedDriveRun Run = new();

        /// <summary>Null while the slot is free.</summary>
        public CarController_V2 Car;
        public float StartDistance;
        public double DrivenUntil;
        public bool Driving;
    }

    readonly List<Slot> slots = new(6);
    readonly List<StageMark> marks = new(4);
    RaceTrack road;

    /// <summary>Where the field is parked. It stays there, however often the results are opened.</summary>
    float? anchor;

    /// <summary>While true, opponents leave their cars unfrozen at the finish.</summary>
    public static bool ClaimsField => Instance is { IsRunning: true };

    public bool Active { get; private set; }
    public bool Composed { get; private set; }

    /// <summary>The cars are where the finish let them roll. A scene played since has moved them, and the finish's camera looks past them.</summary>
    public bool Coasting => Active && !Composed && slots.Exists(static slot => slot.Driving);

    public float PlayerStopDistance => GameManager.Instance?.PlayerCar is { } car ? StopDistance(car) : 0f;

    public void Begin(CarController_V2 playerCar, RaceTrack? track)
    {
        Release();
        road = track.OrNull()!;
        if (road == null) return;
        Active = true;
        IReadOnlyList<Entrant> field = RaceSession.Instance?.Entrants ?? [];
        float? side = TwoPlayerSide;
        int lanes = side != null ? 2 : field.Select(entrant => LaneOf(entrant.Car, field) + 1).Append(1).Max();
        Claim(playerCar, CoastDeceleration, side == null ? LaneOf(playerCar, field) : side > 0f ? 1 : 0, lanes);
        foreach (Entrant entrant in field)
            if (entrant.Bot != null) Claim(entrant.Car, CoastDeceleration, LaneOf(entrant.Car, field), lanes);
    }

    /// <summary>Brings one car to rest, and says where on the road that will be.</summary>
    public float Coast(CarController_V2 car, RaceTrack track, float deceleration)
    {
        if (!car.IsAlive()) return 0f;
        if (!track.IsAlive() || car.ActualSpeed < 1f) return car.RoadDistance;
        (road, Active) = (track, true);
        if (FindSlot(car) is { } slot) Free(slot);
        Claim(car, deceleration);
        return StopDistance(car);
    }

    public float SpeedOf(CarController_V2 car) =>
        FindSlot(car) is { Driving: true } slot ? slot.Run.Speed : car.OrNull()?.ActualSpeed ?? 0f;

    public void Claim(CarController_V2 car, float deceleration) => Claim(car, deceleration, lane: 0, lanes: 1);

    void Claim(CarController_V2 car, float deceleration, int lane, int lanes)
    {
        if (!RaceSession.IsCarActive(car) || !road.IsAlive() || FindSlot(car) != null) return;
        Slot slot = NextSlot(car);
        float speed = car.ActualSpeed, to = road.AdvanceRaceDistance(car.RoadDistance, CoastLength(speed, deceleration));
        var start = new RouteStart(car.Node.Position, TravelDirection(car), speed, car.RoadDistance, SlipOf(car));
        BuildRoute(slot, start, to, CoastLateral(lanes > 1 ? car.RoadDistance : to, to, lane, lanes), deceleration);
        slot.Run.RollsOut = speed > RunInSpeed;
        car.EndNitroRace();
        StartDriving(slot);
    }

    /// <summary>Sends the cast to its marks, and says what the camera should frame and where the spotlight stands.</summary>
    public bool Compose(IReadOnlyList<StagedCar> cast, List<StagePose> poses,
        out Vector3 focus, out float focusDistance, out Vector3 litPoint, out Vector3 litUp)
    {
        poses.Clear();
        focus = Vector3.Zero;
        focusDistance = 0f;
        litPoint = Vector3.Zero;
        litUp = Vector3.Up;
        if (!Active || !road.IsAlive()) return false;
        float? side = TwoPlayerSide;
        anchor ??= side == null ? road.AdvanceRaceDistance(PlayerStopDistance, AnchorBeyondStop)
            : road.AdvanceRaceDistance(road.RaceEndDistance, TwoPlayerStop);
        if (!FinishStage.ComputeMarks(road, cast, anchor.Value, marks)) return false;
        if (side != null) marks[0] = marks[0] with { Lateral = side.Value };
        ScriptedDriveKinematics.MarkCameraCut();

        float first = marks[0].Distance, alongSum = 0f;
        foreach (StageMark mark in marks)
        {
            if (!RoadPoint(mark.Distance, mark.Lateral, out Vector3 point, out Vector3 tangent) || !Stage(cast[mark.CastIndex], mark))
                continue;
            if (mark.CastIndex == 0) FinishStage.MarkSurface(road, mark, out litPoint, out litUp);
            poses.Add(new StagePose(point, Turn.Look(tangent)));
            focus += point;
            alongSum += road.SignedDistanceDelta(first, mark.Distance);
        }
        if (side != null && RoadPoint(first, -side.Value, out Vector3 beside, out Vector3 onwards))
        {
            poses.Add(new StagePose(beside, Turn.Look(onwards)));
            focus += beside;
        }
        if (poses.Count == 0) return false;
        (focus, focusDistance) = (focus / poses.Count, road.AdvanceRaceDistance(first, alongSum / poses.Count));
        HideUnstagedCars(cast);
        SkipToArrival();
        return Composed = true;
    }

    /// <summary>A car that can still stop for its mark is steered there; any other rolls in afresh from behind it.</summary>
    public void SendToMark(CarController_V2 car, StageMark mark)
    {
        FinishStage.StopDriver(car);
        Slot slot = FindSlot(car) ?? NextSlot(car);
        ScriptedDriveRun run = slot.Run;
        float current = slot.Driving ? CurrentDistance(slot) : car.RoadDistance, ahead = road.SignedDistanceDelta(current, mark.Distance);
        // Not by the distance, which in a bend is longer or shorter than the way in its lane.
        if (slot.Driving && run.Done && RoadPoint(mark.Distance, mark.Lateral, out Vector3 place, out _)
            && Vector3.Distance(run.Position, place) < 1f) return;

        float stoppingRoom = MathF.Max(4f, run.Speed * run.Speed / (2f * MaxRerouteDeceleration));
        float runInFrom = road.AdvanceRaceDistance(mark.Distance, -RunIn);
        RouteStart start;
        if (slot.Driving && run.Speed > SlowestReroute && ahead > stoppingRoom && ahead <= MaxRerouteDistance)
            start = new RouteStart(run.Position, slot.Path.Direction(run.Distance), run.Speed, current, run.Slip);
        else if (RoadPoint(runInFrom, mark.Lateral, out Vector3 point, out Vector3 tangent))
            start = new RouteStart(point, tangent, RunInSpeed, runInFrom, Slip: 0f);
        else return;
        BuildRoute(slot, start, mark.Distance, mark.Lateral, CoastDeceleration);
        StartDriving(slot);
    }

    public void Release()
    {
        slots.ForEach(Free);
        anchor = null;
        Active = Composed = false;
    }

    protected override void OnEnable() => FinishLineTrigger.RunStarted += Release;

    protected override void OnDisable()
    {
        FinishLineTrigger.RunStarted -= Release;
        Release();
    }

    protected override void OnFrame()
    {
        if (Active || IsFinishNear) FakeLightManager.ExpectLooseLight();
        if (!Active) return;
        foreach (Slot slot in slots)
        {
            slot.Driving &= slot.Car.IsAlive() && !GameManager.IsCutscenePlaying;
            if (slot.Driving) Drive(slot);
        }
    }

    /// <summary>In a race between two each device parks its own player's car only, and leaves the place beside it to the other's.</summary>
    static float? TwoPlayerSide => MultiplayerRaceController.HasActiveRace ? MultiplayerRaceController.Instance?.Side : null;

    static bool IsFinishNear => GameManager.Instance is { CurrentState: GameState.Racing }
        && FinishLineTrigger.Instance is { Endless: false, RemainingDistance: < FinishInSight };

    bool Stage(StagedCar member, StageMark mark)
    {
        if (member.IsPlayback) return FinishStage.StagePlayback(road, member, mark.Distance, mark.Lateral);
        if (!member.Car.IsAlive()) return false;
        member.Car.Node.Active = true;
        SendToMark(member.Car, mark);
        return true;
    }

    // The picture cuts to the marks here, so it also cuts the seconds in which they would stand empty.
    void SkipToArrival()
    {
        foreach (Slot slot in slots)
        {
            if (!slot.Driving) continue;
            while (slot.Run.Remaining > ArrivalInView && slot.Run.Step(SkipStep)) { }
            Drive(slot);
        }
    }

    // Scripted cars pass through one another, so those without a mark leave with the cut.
    void HideUnstagedCars(IReadOnlyList<StagedCar> cast)
    {
        foreach (Slot slot in slots)
        {
            if (!slot.Car.IsAlive() || marks.Exists(mark => cast[mark.CastIndex].Car == slot.Car)) continue;
            if (slot.Car == GameManager.Instance?.PlayerCar) continue;
            slot.Car.Node.Active = false;
            Free(slot);
        }
    }

    Slot? FindSlot(CarController_V2 car)
    {
        foreach (Slot slot in slots)
            if (car != null && slot.Car == car) return slot;
        return null;
    }

    Slot NextSlot(CarController_V2 car)
    {
        Slot? free = slots.Find(static slot => slot.Car == null);
        if (free == null) slots.Add(free = new Slot());
        free.Car = car;
        return free;
    }

    float CurrentDistance(Slot slot) => road.AdvanceRaceDistance(slot.StartDistance, slot.Run.Distance);

    float StopDistance(CarController_V2 car) =>
        FindSlot(car) is { Path.Count: > 1 } slot ? road.AdvanceRaceDistance(slot.StartDistance, slot.Path.Length) : car.RoadDistance;

    static float CoastLength(float speed, float deceleration) =>
        MathF.Max(ShortestCoast, speed * speed / (2f * deceleration) + CoastMargin);

    /// <summary>
    /// Scripted cars pass through one another, so whoever is level with another, or will be as they coast, keeps to its side.
    /// Counted from the left.
    /// </summary>
    int LaneOf(CarController_V2 car, IReadOnlyList<Entrant> field)
    {
        int lane = 0;
        foreach (Entrant entrant in field)
        {
            CarController_V2 other = entrant.Car;
            if (!RaceSession.IsCarActive(other) || !RaceSession.IsCarActive(car) || other.LateralOffset >= car.LateralOffset) continue;
            float now = road.SignedDistanceDelta(car.RoadDistance, other.RoadDistance);
            float then = now + CoastLength(other.ActualSpeed, CoastDeceleration) - CoastLength(car.ActualSpeed, CoastDeceleration);
            if (MathF.Min(now, then) < LevelMetres && MathF.Max(now, then) > -LevelMetres) lane = Math.Max(lane, LaneOf(other, field) + 1);
        }
        return lane;
    }

    /// <summary>
    /// The left shoulder, or a lane beside whoever has that. Three cars need the whole road. Each car stops at another place, and if the road is
    /// wider there, its lane must not move into its neighbour's.
    /// </summary>
    float CoastLateral(float from, float to, int lane, int lanes)
    {
        float left = NarrowerHalfWidth(from, to, -1f), shoulder = -MathF.Max(0f, left - ShoulderClearance);
        float rightmost = MathF.Max(0f, NarrowerHalfWidth(from, to, 1f) - WallClearance);
        return lanes > 2
            ? Maths.Lerp(-MathF.Max(0f, left - WallClearance), rightmost, lane / (lanes - 1f))
            : MathF.Min(shoulder + lane * CoastLane, rightmost);
    }

    float NarrowerHalfWidth(float here, float there, float side) =>
        MathF.Min(road.GetHalfWidthAtDistance(here, side), road.GetHalfWidthAtDistance(there, side));

    static void Free(Slot slot) => (slot.Car, slot.Driving) = (null!, false);
}
