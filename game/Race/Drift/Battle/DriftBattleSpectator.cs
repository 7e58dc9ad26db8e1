using Vantor.AI;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Race;

/// <summary>Films the rival's run like a broadcast: from the entry, then at the slide, over each transfer, and beyond the finish.</summary>
public sealed class DriftBattleSpectator
{
    public const float PictureDrop = 0.18f;

    public enum Shot { Chase, Initiation, Hold, Transfer, Finish }

    const float MinShotSeconds = 1f, TransferShotSeconds = 1.6f, HoldMinMetres = 35f;
    const float InitiationBefore = 50f, InitiationAfterStart = 26f, InitiationPassMargin = 4f;
    const float FinishPast = 24f, StopAhead = 16f, ProbeRadius = 0.35f, EdgeClearance = 0.6f;
    const float FarthestLeap = 2f, LeapSmoothing = 8f;    // metres, per second
    const float LookHeight = 0.6f, CarReach = 4f, NearestLook = 0.1f, SearchRadius = 12f, CornerLeadIn = 20f, PlacingLeadIn = 30f;

    /// <summary>A camera by the road keeps the car large: so many metres fill the picture's width, as far as the lens zooms.</summary>
    const float FrameWidth = 6f, NarrowestFov = 14f;
    const float FrameBehind = 4f, FrameAhead = 5f, ShortestFrame = 0.01f;

    /// <param name="Along">Metres from the car, or beyond the place that the shot watches.</param>
    readonly record struct Framing(float Along, float Side, float Height, float Fov);

    static readonly Framing Initiation = new(0f, 4.5f, 1.4f, 50f), Hold = new(11f, 3.2f, 1f, 68f), Transfer = new(-9f, 4f, 6f, 70f);
    static readonly Framing Finish = new(0f, 4.5f, 1.5f, 55f);

    CarController_V2 car;
    DriftBattleJudge judge;
    RaceTrack road;
    RaceTrackData trackData;
    DriftBattleSectionDefinition section;

    float shotStart, transferUntil;
    int seenTransfers, lastCornerDirection = 1, holdSide;
    bool initiationDone;
    float? renderDistance, stopDistance;
    Vector3 anchorPosition;

    public Shot Current { get; private set; }

    public void Begin(CarController_V2 rival, DriftBattleJudge rivalJudge, RaceTrack track, RaceTrackData data, DriftBattleSectionDefinition stretch)
    {
        car = rival;
        judge = rivalJudge;
        road = track;
        trackData = data;
        section = stretch;
        // He stood a moment ago and drives now, so the run opens with a cut.
        Current = Shot.Chase;
        shotStart = transferUntil = float.NegativeInfinity;
        seenTransfers = holdSide = 0;
        lastCornerDirection = 1;
        initiationDone = false;
        renderDistance = stopDistance = null;
    }

    /// <summary>Where the rival will stop after the stretch.</summary>
    public void SetFinishStop(float distance)
    {
        stopDistance = distance;
        if (Current == Shot.Finish) PlaceFinish();
    }

    /// <summary>False leaves the frame to the chase camera.</summary>
    public bool TryGetPose(out Vector3 position, out Quaternion rotation, out float fov)
    {
        position = Vector3.Zero;
        rotation = Quaternion.Identity;
        fov = 0f;
        if (!car.IsAlive() || judge == null || !road.IsAlive() || section == null) return false;
        float distance = FindCar();
        Follow(distance);
        Switch(Choose(distance), distance);
        if (!Film(distance, out position, out fov))
        {
            // What something hides has ended, or the picture would jump back as soon as it is clear again.
            if (Current != Shot.Chase) (Current, shotStart) = (Shot.Chase, Time.Now);
            return false;
        }
        Vector3 sight = car.Node.Position + Vector3.Up * LookHeight - position;
        if (sight.Length() < NearestLook) return false;
        rotation = Turn.Look(sight);
        return true;
    }

    // The nearest point leaps at each joint of the centre line, and a lens that rides along would jerk with it.
    float FindCar()
    {
        float expected = renderDistance + car.ActualSpeed * Time.Frame ?? car.RoadDistance;
        if (!road.GetNearestSplinePointNear(car.Node.Position, expected, out _, out _, out _, out float found, SearchRadius)) found = expected;
        bool isNew = renderDistance == null || MathF.Abs(found - expected) > FarthestLeap;
        renderDistance = isNew ? found : Smooth.Towards(expected, found, LeapSmoothing, Time.Frame);
        return renderDistance.Value;
    }

    void Follow(float distance)
    {
        if (judge.Transfers > seenTransfers) (seenTransfers, transferUntil) = (judge.Transfers, Time.Now + TransferShotSeconds);
        if (trackData.CornerIndexAt(distance, CornerLeadIn) is >= 0 and var corner)
            lastCornerDirection = Math.Sign(trackData.Corners[corner].direction);
        initiationDone |= distance > section.judgedStart + InitiationAfterStart + InitiationPassMargin;
    }

    Shot Choose(float distance)
    {
        bool over = stopDistance != null || judge.State == DriftBattleRunState.Finished;
        if (Current == Shot.Finish || (over && SeesHimFinish())) return Shot.Finish;
        if (Time.Now < transferUntil) return Shot.Transfer;
        if (judge.Link == DriftBattleLink.Held && judge.SequenceMetres >= HoldMinMetres) return Shot.Hold;
        return !initiationDone && distance >= section.judgedStart - InitiationBefore ? Shot.Initiation : Shot.Chase;
    }

    /// <summary>None begins too soon after another, or so late that the finish would cut it short.</summary>
    void Switch(Shot wanted, float distance)
    {
        bool brief = Time.Now - shotStart < MinShotSeconds || section.judgedEnd - distance < MinShotSeconds * car.ActualSpeed;
        if (wanted == Current || (wanted != Shot.Finish && brief)) return;
        Current = wanted;
        shotStart = Time.Now;
        holdSide = 0;
        if (wanted == Shot.Initiation) anchorPosition = PlaceStatic(section.judgedStart + InitiationAfterStart, Initiation);
    }

    /// <summary>Round a bend the camera beyond the finish would look at a wall until he comes, so the last shot goes on.</summary>
    bool SeesHimFinish()
    {
        PlaceFinish();
        Vector3 sight = car.Node.Position + Vector3.Up * LookHeight - anchorPosition;
        return !Physics.Raycast(anchorPosition, sight.Normalized(), out _, MathF.Max(0f, sight.Length() - CarReach), Layers.AllMask);
    }

    bool Film(float distance, out Vector3 position, out float fov)
    {
        (position, fov) = (anchorPosition, Current == Shot.Initiation ? Initiation.Fov : Finish.Fov);
        switch (Current)
        {
            case Shot.Hold:
                bool placed = TryPlaceHold(distance + Hold.Along, out position);
                fov = MathF.Min(Hold.Fov, ZoomFrom(position));
                return placed;
            case Shot.Transfer:
                fov = Transfer.Fov;
                return road.GetPointAtDistance(distance, out Vector3 middle, out _, out Vector3 right)
                    && TryPlace(distance + Transfer.Along, Vector3.Dot(car.Node.Position - middle, right) + Transfer.Side, Transfer.Height, out position)
                    && IsClear(position);
            default:
                fov = MathF.Min(fov, ZoomFrom(position));
                return Current != Shot.Chase;
        }
    }

    float ZoomFrom(Vector3 position)
    {
        float halfHeight = FrameWidth / 2f * Screen.Size.Y / MathF.Max(Screen.Size.X, 1f);
        return MathF.Max(2f * MathF.Atan2(halfHeight, Vector3.Distance(position, car.Node.Position)) * Maths.Rad2Deg, NarrowestFov);
    }

    /// <summary>On the outside of the corner, or on the other side when something stands there.</summary>
    bool TryPlaceHold(float distance, out Vector3 position)
    {
        if (holdSide == 0) holdSide = -lastCornerDirection;
        for (int tries = 0; tries < 2; tries++, holdSide = -holdSide)
            if (TryPlace(distance, holdSide * Hold.Side, Hold.Height, out position) && IsClear(position)) return true;
        position = default;
        return false;
    }

    void PlaceFinish()
    {
        if (stopDistance is not { } stop)
        {
            anchorPosition = PlaceStatic(section.judgedEnd + FinishPast, Finish);
            return;
        }
        float distance = road.AdvanceRaceDistance(stop, StopAhead);
        anchorPosition = PlaceClear(distance, Finish.Height, [Finish.Side, Finish.Side / 2f]);
    }

    Vector3 PlaceStatic(float distance, Framing framing)
    {
        int corner = trackData.CornerIndexAt(distance, PlacingLeadIn);
        float outside = -framing.Side * (corner >= 0 ? Math.Sign(trackData.Corners[corner].direction) : lastCornerDirection);
        return PlaceClear(distance, framing.Height, [outside, -outside, outside / 2f]);
    }

    /// <returns>The first of the places that is clear, else the middle of the road.</returns>
    Vector3 PlaceClear(float distance, float height, ReadOnlySpan<float> laterals)
    {
        foreach (float lateral in laterals)
            if (TryPlace(distance, lateral, height, out Vector3 place) && IsClear(place)) return place;
        return TryPlace(distance, 0f, height, out Vector3 middle) ? middle : anchorPosition;
    }

    bool TryPlace(float distance, float lateral, float height, out Vector3 position)
    {
        if (!road.GetPointAtDistance(distance, out position, out _, out Vector3 right)) return false;
        if (TryGetFrame(distance, out _, out Vector3 levelRight)) right = levelRight;
        // Signs and poles stand behind the road's edge, and nothing tells a lens that one is before it.
        float room = MathF.Max(0f, road.GetHalfWidthAtDistance(distance, lateral < 0f ? -1f : 1f) - EdgeClearance);
        position += right * Maths.ClampSigned(lateral, room);
        if (road.GetRenderSurfaceHeightUnder(distance, position, out float surface)) position.Y = surface;
        position.Y += height;
        return true;
    }

    bool TryGetFrame(float distance, out Vector3 forward, out Vector3 right)
    {
        (forward, right) = (Vector3.Forward, Vector3.Right);
        if (!road.GetPointAtDistance(distance - FrameBehind, out Vector3 behind, out _, out _)
            || !road.GetPointAtDistance(distance + FrameAhead, out Vector3 ahead, out _, out _)) return false;
        Vector3 along = (ahead - behind).Flat;
        if (along.Length() < ShortestFrame) return false;
        forward = along.Normalized();
        right = Vector3.Cross(Vector3.Up, forward);
        return true;
    }

    static bool IsClear(Vector3 position) => !Physics.OverlapsAny(position, ProbeRadius, Layers.AllMask);
}
