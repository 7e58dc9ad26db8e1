/*
 * Watches the parked cars from a chosen spot and swings slowly about the focus. BeginFinishStage
 * fills fieldCorners, sets the focus, then lets ChooseStageOffset search angles and distances;
 * ShowFinishStage works out the pose from that offset and the unscaled clock. Corners and focus
 * have to be in place before the search, because FieldFits and IsOverRoad read them.
 */
using Vantor.Car;

namespace Vantor.Race;

// The parked field, framed in the upper half of the picture: the results take the lower.
public sealed partial class ChaseCameraController
{
    const float FinishStageFov = 46f, FinishStageMinReach = 9f, FinishStageMaxReach = 42f, FinishStageHeight = 2.4f;
    const float FinishStageCorridorMargin = 2.5f, FinishStageOrbitDegrees = 6f, FinishStageOrbitPeriod = 22f;
    const float StageStep = 1.5f, StageRisePerMetre = 0.08f, StageDefaultReach = 21f, StageLineRadius = 0.2f, StageLineSlack = 1.5f;

    // In halves of the picture, from its centre.
    const float FinishStageEdgeX = 0.82f, FinishStageBandTop = 0.6f, FinishStageBandBottom = -0.02f, FinishStageFieldCentre = 0.2f;

    static readonly float[] StageAngles = [16f, -16f, 8f, -8f, 26f, -26f, 0f];
    static readonly float StageTangent = MathF.Tan(FinishStageFov / 2f * Maths.Deg2Rad);

    /// <summary>
    /// Points about the car's origin: four at the ground, two at roof height. The front pair stands
    /// first because ShowFinishStage takes the first two entries of fieldCorners as the nose.
    /// </summary>
    static readonly Vector3[] CarBox =
        [new(1.1f, 0f, 2.3f), new(-1.1f, 0f, 2.3f), new(1.1f, 0f, -2.3f), new(-1.1f, 0f, -2.3f), new(1.1f, 1.5f, 0f), new(-1.1f, 1.5f, 0f)];

    readonly List<Vector3> fieldCorners = [];

    Vector3 finishStageFocus, finishStageOffset;
    float finishStageStart;

    public void BeginFinishStage(Vector3 focus, float focusDistance, IEnumerable<Node> field) => BeginFinishStage(
        focus, focusDistance, from car in field where car.IsAlive() select new StagePose(car.Position, car.Rotation));

    public void BeginFinishStage(Vector3 focus, float focusDistance, IEnumerable<StagePose> marks)
    {
        fieldCorners.Clear();
        fieldCorners.AddRange(from mark in marks from corner in CarBox select mark.Position + mark.Rotation * corner);
        BeginFinishStage(focus, focusDistance);
    }

    public void BeginFinishStage(Vector3 focus, float focusDistance)
    {
        // With no marks the focus stands in, so ShowFinishStage has an entry 0 to read.
        if (fieldCorners.Count == 0) fieldCorners.Add(focus);
        (finishShot, finishStageFocus, finishStageStart) = (FinishShot.Stage, focus, Time.UnscaledNow);
        finishStageOffset = ChooseStageOffset(focusDistance);
        ScriptedDriveKinematics.MarkCameraCut();
        ShowFinishStage();
    }

    void ShowFinishStage()
    {
        // Starts at zero on the chosen offset and reaches its full 6 degrees after 5.5 s, a
        // quarter of the period.
        float swing = MathF.Sin(Maths.Tau * (Time.UnscaledNow - finishStageStart) / FinishStageOrbitPeriod);
        Vector3 position = finishStageFocus + Turn.AboutUp(FinishStageOrbitDegrees * swing) * finishStageOffset;
        Quaternion rotation = StageRotation(position);
        Vector3 nose = Quaternion.Inverse(rotation) * ((fieldCorners[0] + fieldCorners[Math.Min(1, fieldCorners.Count - 1)]) / 2f - position);
        // Dividing by the picture's half width at the nose's depth gives half widths from the
        // centre. The floor of 1 keeps a nose close to or behind the lens from blowing this up.
        Node.SetPose(position, rotation * RoomForSpeaker(dip: 0f, carAt: nose.X / (StageTangent * cam.Aspect * MathF.Max(nose.Z, 1f))));
        cam.fieldOfView = FinishStageFov;
    }

    Vector3 ChooseStageOffset(float focusDistance)
    {
        Vector3 along = Vector3.Forward;
        if (road.IsAlive() && road.GetPointAtDistance(focusDistance, out _, out Vector3 tangent, out _))
            along = tangent.Flat.NormalizedOr(along);
        Vector3? obstructed = null, besideRoad = null;
        foreach (float angle in StageAngles)
        {
            if (NearestFit(Turn.AboutUp(angle) * along) is not { } offset) continue;
            Vector3 point = finishStageFocus + offset;
            if (!IsOverRoad(point, focusDistance, FinishStageCorridorMargin) || !IsVolumeClear(point)) continue;
            if (!IsLineClear(point, finishStageFocus + Vector3.Up * 0.8f, StageLineRadius, StageLineSlack, IsCar)) obstructed ??= offset;
            else if (SwingsOverAsphalt(offset, focusDistance)) return offset;
            else besideRoad ??= offset;
        }
        // A spot with a clear line that swings off the asphalt beats one with a blocked line. If
        // neither turned up, the default 21 m out and 2.4 m up is taken untested.
        return besideRoad ?? obstructed ?? along * StageDefaultReach + Vector3.Up * FinishStageHeight;
    }

    // Poles and lamps have no colliders, so only a camera that stays over the asphalt is sure not to swing behind one.
    bool SwingsOverAsphalt(Vector3 offset, float focusDistance) =>
        IsOverRoad(finishStageFocus + Turn.AboutUp(FinishStageOrbitDegrees) * offset, focusDistance, margin: 0f)
        && IsOverRoad(finishStageFocus + Turn.AboutUp(-FinishStageOrbitDegrees) * offset, focusDistance, margin: 0f);

    Vector3? NearestFit(Vector3 direction)
    {
        for (float reach = FinishStageMinReach; reach <= FinishStageMaxReach; reach += StageStep)
        {
            // The camera rises with distance, from 3.12 m at a reach of 9 m to 5.76 m at 42 m. The
            // first fit is the nearest, which shows the cars largest.
            Vector3 offset = direction * reach + Vector3.Up * (FinishStageHeight + StageRisePerMetre * reach);
            if (FieldFits(finishStageFocus + offset)) return offset;
        }
        return null;
    }

    bool FieldFits(Vector3 position)
    {
        Quaternion toCamera = Quaternion.Inverse(StageRotation(position));
        float aspect = MathF.Max(0.2f, cam.Aspect);
        foreach (Vector3 corner in fieldCorners)
        {
            Vector3 local = toCamera * (corner - position);
            if (local.Z <= 0.5f) return false;
            // At a depth of 20 m the half height is about 8.5 m, so a corner may lie from 0.17 m
            // below the axis to 5.1 m above it.
            Vector2 seen = local.XY / (StageTangent * local.Z);
            if (MathF.Abs(seen.X / aspect) > FinishStageEdgeX || seen.Y is < FinishStageBandBottom or > FinishStageBandTop) return false;
        }
        return true;
    }

    Quaternion StageRotation(Vector3 position)
    {
        Vector3 sight = finishStageFocus + Vector3.Up * FinishLookHeight - position;
        // About 4.9 degrees, which puts the look point 0.2 half heights above the centre.
        // FieldFits uses this same rotation, so its test matches the shot before any turn for a
        // speaker.
        float dip = MathF.Atan(FinishStageFieldCentre * StageTangent) * Maths.Rad2Deg;
        return sight.LengthSquared() > 1e-4f ? Turn.Look(sight) * Turn.AboutRight(dip) : Node.Rotation;
    }

    bool IsOverRoad(Vector3 point, float fromDistance, float margin)
    {
        if (!road.IsAlive()) return true;
        float searchLength = 2f * (point - finishStageFocus).Flat.Length();
        // Samples the centre line from 6 m behind to twice the flat distance ahead: for a camera
        // 10 m out, from -6 to 19.5.
        for (float ahead = -6f; ahead <= searchLength; ahead += StageStep)
        {
            if (!road.GetPointAtDistance(fromDistance + ahead, out Vector3 centre, out _, out _)) continue;
            road.GetHalfWidthsAtDistance(fromDistance + ahead, out float left, out float right);
            if ((point - centre).Flat.Length() <= MathF.Max(left, right) + margin) return true;
        }
        return false;
    }
}
