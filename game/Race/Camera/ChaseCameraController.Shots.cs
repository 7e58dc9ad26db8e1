using Vantor.Story.Dialogue;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Race;

// The shots of start and finish, and what the follow shares with them.
public sealed partial class ChaseCameraController
{
    internal const float NarrowestShotLane = 0.5f;    // metres
    const float IntroEdgeMargin = 1f, ShotSearchRadius = 40f;
    const int SquaringSteps = 3;
    const float LongestSquaring = 2f;    // metres
    const float SpeakerRoom = 0.5f, SpeakerRoomSmoothTime = 0.25f;    // half widths of the picture, seconds

    StartShots start;
    FinishShots finish;

    /// <summary>Where the car moves for a speaker, in half widths of the picture, and how much of the dip is there.</summary>
    Damped speakerRoom, speakerDip;

    public bool FinishShotActive => finish.FinishShotActive;

    /// <summary>It follows the car, or lets it go behind the line.</summary>
    public bool IsBehindCar => ListenAtLens ? finish.LetsCarGo && !externalShotActive : !OnBonnet;

    internal CarController_V2? Car => car.OrNull();
    internal RaceTrack Road => road;
    internal GameManager Orchestrator => orchestrator;

    public void StageCountdownShot(StagedCountdownShot shot) => start.StageCountdownShot(shot);
    public bool LeavesOut(Node car) => start.LeavesOut(car);
    public void BeginFinishEaseOut(float chaser = 0f) => finish.BeginFinishEaseOut(chaser);
    public void BeginFinishLookBack() => finish.BeginFinishLookBack();
    public void BeginFinishStage(Vector3 focus, float distance, IEnumerable<StagePose> marks) => finish.BeginFinishStage(focus, distance, marks);

    public void BeginFinishStage(Vector3 focus, float distance, IEnumerable<Node> field) => finish.BeginFinishStage(
        focus, distance, from car in field where car.IsAlive() select new StagePose(car.Position, car.Rotation));

    /// <summary>Ends whichever finish shot runs, and goes back to following.</summary>
    public void EndFinishLookBack()
    {
        if (!FinishShotActive) return;
        finish.End();
        cam.fieldOfView = BaseFOV;
        SnapNow();
    }

    internal static Vector3 Facing(Node node) => node.Forward.Flat.NormalizedOr(Vector3.Forward);

    /// <summary>Keeps the lens inside the rails.</summary>
    internal Vector3 ClampToRoad(Vector3 position, float hintDistance)
    {
        if (!FindAcross(position, hintDistance, ShotSearchRadius, out Vector3 right, out float lateral, out float distance)) return position;
        float limit = MathF.Max(NarrowestShotLane, LaneOfLens(distance, lateral));
        return position + right * (Maths.ClampSigned(lateral, limit) - lateral);
    }

    /// <summary>How far from the road's middle a place is, to the right.</summary>
    bool FindAcross(Vector3 position, float hintDistance, float searched, out Vector3 right, out float lateral, out float distance)
    {
        (right, lateral, distance) = (Vector3.Zero, 0f, 0f);
        if (!road.IsAlive()) return false;
        if (!road.GetNearestSplinePointNear(position, hintDistance, out Vector3 centre, out Vector3 along, out right, out distance, searched))
            return false;
        // The road is a chain of short pieces. In a bend the nearest point halts and leaps where two meet; the one straight across does not.
        for (int i = 0; i < SquaringSteps; i++)
        {
            distance += Maths.ClampSigned(Vector3.Dot(position - centre, along), LongestSquaring);
            road.GetPointAtDistance(distance, out centre, out along, out right);
        }
        right = right.Flat.Normalized();
        lateral = Vector3.Dot(right, position - centre);
        return true;
    }

    float LaneOfLens(float distance, float side) => road.GetHalfWidthAtDistance(distance, side < 0f ? -1f : 1f) - IntroEdgeMargin;

    internal void Shoot(Vector3 position, Vector3 lookPoint, float fov)
    {
        (Node.Position, cam.fieldOfView, cam.drop) = (position, fov, 0f);
        if (Vector3.DistanceSquared(position, lookPoint) > 1e-4f) Node.Rotation = Turn.Look(lookPoint - position);
    }

    /// <summary>Whoever speaks takes one half of the picture; the car moves into the other, and up by the dip's degrees.</summary>
    /// <param name="carAt">Where the car is without this, in half widths of the picture from its middle.</param>
    /// <param name="driving">The player needs the road straight ahead, whoever speaks.</param>
    internal Quaternion RoomForSpeaker(float dip, float carAt = 0f, bool driving = false)
    {
        DialogueSide side = driving ? DialogueSide.Auto : DialoguePlayer.SpeakerSide;
        float wanted = side switch { DialogueSide.Left => -1f, DialogueSide.Right => 1f, _ => 0f };
        if (wanted == 0f && speakerDip.Value < 0.001f) return Quaternion.Identity;
        float speaks = MathF.Abs(wanted);
        float room = speakerRoom.Toward(SpeakerRoom * wanted + carAt * speaks, SpeakerRoomSmoothTime, Time.UnscaledFrame);
        float halfWidth = MathF.Tan(cam.fieldOfView / 2f * Maths.Deg2Rad) * cam.Aspect;
        float turn = MathF.Atan(halfWidth * room) * Maths.Rad2Deg;
        return Turn.AboutUp(turn) * Turn.AboutRight(dip * speakerDip.Toward(speaks, SpeakerRoomSmoothTime, Time.UnscaledFrame));
    }

    void OnCountdownTick(int remaining) => start.OnCountdownTick(remaining);
}
