using Vantor.Car.Preview;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Race;

public enum StagedCountdownShot { None, Orbit, Chase }

/// <summary>Before GO: each car's arrival from the roadside, the player's car revving, and an orbit that ends in the chase view.</summary>
sealed partial class StartShots(ChaseCameraController chase, Camera cam)
{
    const float ArrivalShotAheadMeters = 5.5f, ArrivalSideInset = 0.9f, ArrivalHeight = 1.7f, ArrivalDollySpeed = 0.35f;
    const float ArrivalLookHeight = 0.8f, ArrivalFov = 58f, ArrivalOffRoadSide = 2.2f;
    const float RevShotAngle = 38f, RevShotOrbitDegPerSec = 5f, RevShotRadius = 6.2f, RevShotHeight = 1.15f;
    const float RevShotLookHeight = 0.6f, RevShotFov = 52f;
    const float IntroStartAngle = 140f, IntroOrbitDegPerSec = 10f, IntroStartRadius = 6.4f, IntroMinRadius = 5.6f;
    const float IntroPushInPerSec = 0.2f, IntroHeight = 1.35f, IntroLookHeight = 0.65f, IntroFov = 65f, IntroBlendDuration = 1f;
    // Past the chase view's own angle the way to the bonnet would lead round the car's other side.
    const float IntroLastAngle = 175f;
    const float IntroUprightAngle = 155f, IntroUprightTilt = 10f, BesideLateral = 0.5f, ArrivalUprightRoom = 1.8f;
    const float ArrivalUprightWidth = 4.6f;

    /// <summary>Metres from a car's middle to what is in the middle of the picture: its nose is nearer, and so takes more room.</summary>
    const float ArrivalLookAhead = 1.1f;

    /// <summary>Of the view's height, by which an arriving car stands below its middle. The driver's name has its place beneath.</summary>
    const float ArrivalUprightTilt = 0.085f;
    const float ShortestBlend = 0.2f;

    /// <summary>In which the lens glides from a car's arrival to the rev shot. They are so alike that a cut would look like a hop.</summary>
    const float RevShotGlideSeconds = 1f;

    Node arrivalFocusTransform;
    Vector3 arrivalCamPos, arrivalDollyDir;
    Quaternion arrivalRotation;
    float arrivalSide = 1f, arrivalFov, revShotOrbitAngle, revShotSeconds;
    bool arrivalActive, arrivalRevShot;

    /// <summary>What is seen of the car that arrives, in its own space: wheels and wings may reach beyond its body.</summary>
    Bounds arriving;

    StagedCountdownShot stagedShot;
    /// <summary>Metres by which an upright picture's shot is drawn back.</summary>
    float revShotRoom, introRoom;
    float introSide = 1f, introAngle, introRadius, introMiddle, introBlendElapsed, introBlendSeconds = IntroBlendDuration, lastCountdownTickTime = -1f;
    bool introActive, introBlending;

    float ArrivalAhead => ArrivalShotAheadMeters + (IsUpright ? ArrivalUprightRoom : 0f);
    Node Node => chase.Node;
    Node Target => chase.Target;
    CarController_V2? Car => chase.Car;
    RaceTrack road => chase.Road;
    GameManager orchestrator => chase.Orchestrator;

    /// <summary>Chooses the shot of a start that its mode stages itself. It holds until GO.</summary>
    public void StageCountdownShot(StagedCountdownShot shot) => (stagedShot, introActive, introBlending) = (shot, false, false);

    public void OnCountdownTick(int remaining)
    {
        if (remaining <= 0)
        {
            (lastCountdownTickTime, stagedShot) = (-1f, StagedCountdownShot.None);
            return;
        }
        (introBlending, introBlendElapsed) = (remaining == 1, 0f);
        float beat = lastCountdownTickTime < 0f ? IntroBlendDuration : Time.Now - lastCountdownTickTime;
        (introBlendSeconds, lastCountdownTickTime) = (Maths.Clamp(beat, ShortestBlend, IntroBlendDuration), Time.Now);
    }

    /// <summary>On its way to one view it can't go on to another, so it is there at once.</summary>
    public void EndBlend() => introBlendElapsed = introBlendSeconds;

    public bool ShowStartShot(float dt)
    {
        if (orchestrator is { IntroCinematicActive: true })
        {
            ShowArrival(dt);
            return true;
        }
        if (arrivalActive) chase.SnapNow();
        arrivalActive = false;
        bool counting = orchestrator is { CountdownActive: true } && stagedShot != StagedCountdownShot.Chase;
        if (counting || stagedShot == StagedCountdownShot.Orbit)
        {
            ShowCountdownOrbit(dt);
            return true;
        }
        if (introActive) chase.SnapNow();
        return introActive = false;
    }

    void ShowArrival(float dt)
    {
        Node focus = orchestrator.IntroFocusTransform.OrNull() ?? orchestrator.IntroFocusCar.OrNull()?.Node ?? Target;
        if (!arrivalActive || focus != arrivalFocusTransform) SetUpArrival(focus);
        if (orchestrator.IntroRevsActive && !arrivalRevShot) BeginRevShot(focus);
        if (arrivalRevShot)
        {
            revShotOrbitAngle += arrivalSide * RevShotOrbitDegPerSec * dt;
            revShotSeconds += dt;
            chase.Shoot(RevShotPosition(focus, revShotOrbitAngle, revShotRoom), focus.Position + Vector3.Up * RevShotLookHeight, RevShotFov);
            CentreFrame(-ArrivalUprightTilt * RevShotFov);
            GlideFromArrival(Maths.SmoothRamp(0f, RevShotGlideSeconds, revShotSeconds));
            return;
        }
        arrivalCamPos += arrivalDollyDir * ArrivalDollySpeed * dt;
        arrivalCamPos = chase.ClampToRoad(arrivalCamPos, orchestrator.IntroFocusDistance + ArrivalAhead);
        arrivalFov = ArrivalFovAt(Vector3.Distance(arrivalCamPos, focus.Position));
        chase.Shoot(arrivalCamPos, focus.Position + Vector3.Up * ArrivalLookHeight, arrivalFov);
        FrameArriving(focus);
        CentreFrame(-ArrivalUprightTilt * arrivalFov);
        arrivalRotation = Node.Rotation;
    }

    /// <summary>In an upright picture the lens zooms out as the car comes, which is large and stands low in it from the first frame on.</summary>
    float ArrivalFovAt(float metres) => IsUpright
        ? MathF.Min(2f * Maths.Rad2Deg * MathF.Atan(ArrivalUprightWidth / (2f * metres * cam.Aspect)), ArrivalFov)
        : ArrivalFov;

    void GlideFromArrival(float share)
    {
        Node.SetPose(Vector3.Lerp(arrivalCamPos, Node.Position, share), Turn.Slerp(arrivalRotation, Node.Rotation, share));
        cam.fieldOfView = Maths.Lerp(arrivalFov, RevShotFov, share);
    }

    void BeginRevShot(Node focus)
    {
        arrivalRevShot = true;
        revShotSeconds = 0f;
        FrameArriving(focus);
        // At its end the lens sees most of the car's side.
        float last = revShotOrbitAngle + arrivalSide * RevShotOrbitDegPerSec * orchestrator.introRevHoldSeconds;
        revShotRoom = RoomToFrame(room => RevShotPosition(focus, last, room), RevShotFov);
        FindCutOffCars(focus, focus.Position, RevShotPosition(focus, revShotOrbitAngle, revShotRoom), static _ => RevShotFov);
        FrameArriving(focus);
    }

    void FrameArriving(Node focus)
    {
        framed.Clear();
        FrameBox(focus, arriving.Min, arriving.Max);
    }

    Vector3 RevShotPosition(Node focus, float angle, float room) =>
        chase.ClampToRoad(Around(focus, angle, RevShotRadius + room, RevShotHeight), orchestrator.IntroFocusDistance);

    void SetUpArrival(Node focus)
    {
        arrivalActive = true;
        arrivalRevShot = false;
        arrivalFocusTransform = focus;
        arriving = PreviewBoundsUtility.VisibleBounds(focus, focus.WorldToLocal) ?? default;
        introActive = false;
        arrivalSide = orchestrator.IntroFocusLateral < 0f ? -1f : 1f;
        revShotOrbitAngle = RevShotAngle * arrivalSide;
        float distance = orchestrator.IntroFocusDistance + ArrivalAhead;
        if (road.IsAlive() && road.GetPointAtDistance(distance, out Vector3 point, out Vector3 tangent, out Vector3 right))
        {
            float lateral =
                arrivalSide * MathF.Max(ChaseCameraController.NarrowestShotLane, road.GetHalfWidthAtDistance(distance, arrivalSide) - ArrivalSideInset);
            arrivalCamPos = point + right * lateral + Vector3.Up * (ArrivalHeight + road.GetSurfaceRiseAtDistance(distance, lateral));
            arrivalDollyDir = -tangent;
            road.GetPointAtDistance(orchestrator.IntroFocusDistance, out Vector3 slot, out _, out Vector3 across);
            FindCutOffCars(focus, slot + across * orchestrator.IntroFocusLateral, arrivalCamPos, ArrivalFovAt);
            return;
        }
        arrivalCamPos = focus.Position + focus.Forward * ArrivalAhead - focus.Right * ArrivalOffRoadSide * arrivalSide
            + Vector3.Up * ArrivalHeight;
        arrivalDollyDir = -ChaseCameraController.Facing(focus);
    }

    void ShowCountdownOrbit(float dt)
    {
        if (!introActive) BeginOrbit();
        if (orchestrator is { HeldForReveal: true }) dt = 0f;
        introAngle = MathF.Min(introAngle + IntroOrbitDegPerSec * dt, IntroLastAngle);
        introRadius = MathF.Max(IntroMinRadius, introRadius - IntroPushInPerSec * dt);
        if (introBlending) introBlendElapsed += dt;
        float blend = introBlending ? Maths.SmoothRamp(0f, introBlendSeconds, introBlendElapsed) : 0f;

        // The pose that the follow will take over from. The way to the bonnet leads along the car's free side too, or it would pass through
        // the neighbour.
        chase.UpdateRoadProgress();
        float near = cam.near;
        chase.PlaceCamera();
        (Vector3 follow, Quaternion followRotation, float followDrop) = (Node.Position - Target.Position, Node.Rotation, cam.drop);
        float goal = ChaseCameraController.Facing(Target).SignedAngle(follow.Flat, Vector3.Up);
        Vector3 position = Around(Target, Maths.LerpAngle(introSide * introAngle, goal, blend),
            Maths.Lerp(introRadius + introRoom, follow.Flat.Length(), blend), Maths.Lerp(IntroHeight, follow.Y, blend));
        chase.Shoot(chase.ClampToRoad(position, Car?.RoadDistance ?? 0f), Target.Position + Vector3.Up * IntroLookHeight,
            Maths.Lerp(IntroFov, ChaseCameraController.BaseFOV, blend));
        (cam.near, cam.drop) = (Maths.Lerp(near, cam.near, blend), followDrop * blend);
        chase.ShowOwnRush(blend);
        // The way to the bonnet leads past what was framed, whose middle would leap from side to side.
        if (!introBlending) introMiddle = MiddleOfFrame();
        Node.Rotation = Turn.Slerp(Node.Rotation, followRotation, blend);
        TurnFrame((1f - blend) * introMiddle, (1f - blend) * -IntroUprightTilt);
    }

    /// <summary>In an upright picture it turns on the car's free side, since a neighbour on the grid would fill it.</summary>
    void BeginOrbit()
    {
        introActive = true;
        introAngle = IsUpright ? IntroUprightAngle : IntroStartAngle;
        introRadius = IntroStartRadius;
        introSide = 1f;
        if (IsUpright && Car is { LateralOffset: < -BesideLateral }) introSide = -1f;
        introRoom = Car == null ? 0f : FrameStart(OrbitPosition, IntroFov);
    }

    Vector3 OrbitPosition(float room) =>
        chase.ClampToRoad(Around(Target, introSide * introAngle, introRadius + room, IntroHeight), Car!.RoadDistance);

    static Vector3 Around(Node centre, float degrees, float radius, float height) =>
        centre.Position + Turn.AboutUp(degrees) * ChaseCameraController.Facing(centre) * radius + Vector3.Up * height;
}
