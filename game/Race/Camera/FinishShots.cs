using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Race;

/// <summary>After the line the race camera lets the car go, then frames the parked field or looks back at the one car.</summary>
sealed partial class FinishShots(ChaseCameraController chase, Camera cam)
{
    enum FinishShot { None, EaseOut, Stage, LookBack }

    const float FinishEaseBack = 10.5f, FinishEaseHeight = 4.2f, FinishRoofedHeight = 2.1f, FinishEaseLookAhead = 9f, FinishEaseFov = 52f, FinishLookHeight = 0.6f;
    const float FinishEasePositionTime = 0.45f, FinishEaseRotationTime = 0.22f, FinishEaseFovTime = 0.5f, FinishEaseFacingRate = 2.5f;
    const float FinishRisePerMetre = 0.12f;

    /// <summary>The share of the car's way on which it takes the lens along. A fast one would be a dot in a moment.</summary>
    const float FinishEaseCarried = 0.8f;
    const float FinishHeroAhead = 5.5f, FinishHeroSide = 3.1f, FinishHeroHeight = 1.45f, FinishHeroFov = 58f;
    const float SpeakerDip = 6f;    // degrees
    const float HeroHalfLength = 2.3f, HeroRoomPerMetre = 5.5f, HeroRisePerMetre = 0.6f, HeroRoomWhenNarrow = 5f;
    const float ShotLookHeight = 0.75f, ShotClearanceRadius = 0.4f, SightRadius = 0.12f, SightSlack = 0.2f;
    const int MostObstacles = 16, ObstacleMask = Layers.AllMask;

    readonly Collider[] overlaps = new Collider[MostObstacles];
    readonly RayHit[] hits = new RayHit[MostObstacles];

    // Pairs of raw distances between which the road lies under a roof.
    readonly List<float> roofs = [], roofedSurface = [];

    FinishShot finishShot;

    /// <summary>The metres by which half the car is longer than an ordinary one: a truck needs more room.</summary>
    float heroExcess;
    Vector3 finishShotPosition, finishEaseFacing, finishEaseVelocity;

    /// <summary>Where the car was in the last frame of letting it go.</summary>
    Vector3? finishEaseTarget;
    float finishEaseFovVelocity, finishRoomBehind;

    /// <summary>How far the lens has turned from how it followed the car to its new look, and how the first differed from a look straight at it.</summary>
    Damped finishEaseTurn;
    Quaternion finishEaseTilt, finishEaseLook;

    public bool FinishShotActive => finishShot != FinishShot.None;
    public bool LetsCarGo => finishShot == FinishShot.EaseOut;

    Node Node => chase.Node;
    Node Target => chase.Target;
    CarController_V2? Car => chase.Car;
    RaceTrack road => chase.Road;

    /// <param name="chaser">Metres to a rival behind the car, who belongs into the picture.</param>
    public void BeginFinishEaseOut(float chaser)
    {
        if (!Target.IsAlive()) return;
        finishRoomBehind = chaser;
        (finishShot, finishEaseFacing, finishEaseFovVelocity) = (FinishShot.EaseOut, ChaseCameraController.Facing(Target), 0f);
        // The lens travels with the car at this moment; from rest it would fall behind with a jerk.
        finishEaseVelocity = (Car?.WorldVelocity ?? Vector3.Zero) * (1f - FinishEaseCarried);
        finishEaseTarget = null;
        ReadRoofs();
    }

    void ReadRoofs()
    {
        roofs.Clear();
        roofedSurface.Clear();
        road.OrNull()?.AppendCoveredSpans(roofs, roofedSurface);
    }

    public void BeginFinishLookBack()
    {
        if (!Target.IsAlive() || finishShot == FinishShot.LookBack) return;
        (finishShot, finishShotPosition) = (FinishShot.LookBack, ChooseHeroPosition());
        ShowFinishShot();
    }

    public void End() => finishShot = FinishShot.None;

    public bool ShowFinishShot()
    {
        if (finishShot == FinishShot.Stage) ShowFinishStage();
        if (finishShot == FinishShot.EaseOut) ShowEaseOut(MathF.Max(Time.UnscaledFrame, 1e-4f));
        if (finishShot == FinishShot.LookBack) chase.Shoot(finishShotPosition, Target.Position + Vector3.Up * ShotLookHeight, FinishHeroFov);
        return FinishShotActive;
    }

    void ShowEaseOut(float dt)
    {
        if (finishEaseTarget is not { } before)
        {
            // From the bonnet this is a cut, since the way from there to behind the car leads through its cabin.
            float heading = Turn.Heading(Node.Forward);
            chase.UpdateSignals(Time.Frame);
            chase.PlaceBehind();
            if (!chase.OnBonnet) finishEaseVelocity += Swing(Maths.DeltaAngle(heading, Turn.Heading(Node.Forward))) / dt;
            (finishEaseTarget, finishEaseTurn, finishEaseLook) = (Target.Position, default, Node.Rotation);
            finishEaseTilt = LookAtCar().Inverted() * Node.Rotation;
            chase.ShowOwnRush(1f);
            return;
        }
        Vector3 facing = Vector3.Slerp(finishEaseFacing, ChaseCameraController.Facing(Target), Smooth.Factor(FinishEaseFacingRate, dt));
        finishEaseFacing = facing.Flat.NormalizedOr(finishEaseFacing);
        float height = IsUnderRoof() ? FinishRoofedHeight : FinishEaseHeight + FinishRisePerMetre * finishRoomBehind;
        Vector3 goal = Target.Position - finishEaseFacing * (FinishEaseBack + finishRoomBehind) + Vector3.Up * height;
        Vector3 carried = (Target.Position - before) * FinishEaseCarried;
        finishEaseTarget = Target.Position;
        Node.Position = Smooth.Damp(Node.Position + carried, goal, ref finishEaseVelocity, FinishEasePositionTime, dt);
        Vector3 sight = Target.Position + finishEaseFacing * FinishEaseLookAhead + Vector3.Up * FinishLookHeight - Node.Position;
        Quaternion wanted = Turn.Look(sight) * chase.RoomForSpeaker(SpeakerDip);
        finishEaseLook = Smooth.Towards(finishEaseLook, wanted, 1f / FinishEaseRotationTime, dt);
        float share = finishEaseTurn.Toward(1f, FinishEaseRotationTime, dt);
        Node.Rotation = Turn.Slerp(LookAtCar() * finishEaseTilt, finishEaseLook, share);
        cam.fieldOfView = Smooth.Damp(cam.fieldOfView, FinishEaseFov, ref finishEaseFovVelocity, FinishEaseFovTime, dt);
        cam.drop = ChaseCameraController.PictureDrop * (1f - share);
        chase.ShowOwnRush(cam.drop / ChaseCameraController.PictureDrop);
    }

    /// <summary>The lens's own way round the car as it turns by so many degrees.</summary>
    Vector3 Swing(float turn)
    {
        Vector3 fromCar = Node.Position - Target.Position;
        return fromCar - Turn.AboutUp(-turn) * fromCar;
    }

    Quaternion LookAtCar() => Turn.Look(Target.Position - Node.Position);

    bool IsUnderRoof() => Car != null && IsRoofed(Car.RoadDistance);

    bool IsRoofed(float distance)
    {
        if (roofs.Count == 0 || !road.IsAlive()) return false;
        float raw = road.RawDistance(distance);
        for (int i = 0; i + 1 < roofs.Count; i += 2)
            if (raw >= roofs[i] && raw <= roofs[i + 1]) return true;
        return false;
    }

    /// <summary>The first free place that sees the car, else the first free one, else where the camera is.</summary>
    Vector3 ChooseHeroPosition()
    {
        if (!road.IsAlive() || Car == null) return Node.Position;
        heroExcess = MathF.Max(0f, Car.BodyHalfLength - HeroHalfLength);
        Vector3[] free = [.. HeroCandidates().Where(IsVolumeClear)];
        Vector3 aim = Target.Position + Vector3.Up * ShotLookHeight;
        return free.Where(place => IsLineClear(place, aim, SightRadius, SightSlack, node => node.IsWithin(Target)))
            .Concat(free).FirstOrDefault(Node.Position);
    }

    IEnumerable<Vector3> HeroCandidates()
    {
        // An upright picture shows the whole car only from further away.
        float room = HeroRoomPerMetre * heroExcess + HeroRoomWhenNarrow * Maths.Clamp01(1f - cam.Aspect);
        foreach (float ahead in (float[])[FinishHeroAhead, FinishHeroAhead + 2.5f, FinishHeroAhead - 2f])
        {
            float distance = Car!.RoadDistance + ahead + room;
            if (!road.GetPointAtDistance(distance, out Vector3 point, out _, out Vector3 right)) continue;
            foreach (float higher in (float[])[0f, 0.9f, 1.8f])
            {
                foreach (float share in (float[])[1f, -1f, 0.55f, -0.55f])
                {
                    float side = FinishHeroSide * share, height = FinishHeroHeight + higher + HeroRisePerMetre * heroExcess + road.GetSurfaceRiseAtDistance(distance, side);
                    yield return point + right.Normalized() * side + Vector3.Up * height;
                }
            }
        }
    }

    bool IsVolumeClear(Vector3 position) =>
        overlaps.Take(Physics.OverlapSphere(position, ShotClearanceRadius, overlaps, ObstacleMask))
            .All(other => other.Node.IsWithin(Target));

    /// <param name="slack">What is hit within this many metres of the end does not count.</param>
    bool IsLineClear(Vector3 from, Vector3 to, float radius, float slack, Func<Node, bool> harmless)
    {
        float length = Vector3.Distance(from, to);
        if (length <= 0.1f) return true;
        int count = Physics.SphereCast(from, radius, (to - from) / length, hits, length, ObstacleMask);
        return hits.Take(count).All(hit => hit.Distance >= length - slack || harmless(hit.Collider.Node));
    }

    static bool IsCar(Node node) => node.FindInParents<CarController_V2>() != null;
}
