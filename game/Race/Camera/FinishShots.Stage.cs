using Vantor.Car;

namespace Vantor.Race;

// The parked field, framed in the upper half of the picture: the results take the lower.
sealed partial class FinishShots
{
    /// <summary>Places for the camera that are alike: on the road ahead of the field or behind it, or over it.</summary>
    sealed record StageView(IEnumerable<Vector3> Offsets, bool IsAhead = true, bool IsCrane = false);

    const float FinishStageFov = 46f, FinishStageMinReach = 9f, FinishStageMaxReach = 42f, FinishStageHeight = 2.4f;
    const float FinishStageOrbitDegrees = 6f, FinishStageOrbitPeriod = 22f;
    const float FinishStageEdgeRoom = 1.2f, FinishStageNarrowOrbitDegrees = 2f;
    const float StageStep = 1.5f, StageRisePerMetre = 0.08f, StageDefaultReach = 21f, StageLineRadius = 0.2f, StageLineSlack = 1.5f;
    const float MeasuredFrom = -6f;    // metres along the road

    // In halves of the picture, from its centre.
    const float FinishStageEdgeX = 0.82f, FinishStageBandTop = 0.6f, FinishStageBandBottom = -0.02f, FinishStageFieldCentre = 0.2f;
    const float CraneEdgeX = 0.95f, CraneBandBottom = -0.34f, CraneRoom = 2.5f;    // right down to the winnings
    const float UnderFigures = 0.4f;    // the time and its chip, which would lie on the second of two cars
    const float UnderNames = 0.34f;     // of three, those of the second and third, which stand under the chip
    const float PackBandBottom = -0.26f, PackCentre = 0.165f;    // between the last one's roof and the chip stands his name
    const float MostHidden = 0.4f;    // of a car's width

    /// <summary>From farther along the road the field is a few dots.</summary>
    const float LongestReach = 28f;

    /// <summary>Metres over the road at which a sight passes under every gallery, tunnel, gate and string of lanterns.</summary>
    const float MostUnderRoof = 4f;

    // A lamp's head that is nearer than its room lies across the picture, also when the lens turns aside for whoever speaks. One farther
    // away may still hang over the cars.
    const float LampRoom = 12f, LampSwing = 0.45f, LampHead = 0.05f, LampBandTop = 0.5f;

    /// <summary>A tree is a painted card that stands across the view. One that is nearer than this may hide the whole field.</summary>
    const float CrownRoom = 8f;

    static readonly float[] StageAngles = [16f, -16f, 8f, -8f, 26f, -26f, 0f], StageSightShares = [0.25f, 0.35f, 0.45f, 0.55f, 0.65f, 0.75f, 0.85f, 0.95f];

    // In a hairpin the road bends away before the field fits into the picture, unless the camera looks down on it.
    static readonly float[] CraneLifts = [5f, 9f, 13f, 17f], LowCraneLifts = [3f, .. CraneLifts], CraneSides = [0f, -2.5f, 2.5f];
    static readonly float StageTangent = MathF.Tan(FinishStageFov / 2f * Maths.Deg2Rad);

    static readonly Vector3[] CarBox =
        [new(1.1f, 0f, 2.3f), new(-1.1f, 0f, 2.3f), new(1.1f, 0f, -2.3f), new(-1.1f, 0f, -2.3f), new(1.1f, 1.5f, 0f), new(-1.1f, 1.5f, 0f)];

    readonly List<Vector3> fieldCorners = [];

    // The road from the field on, each way. All places that are tried for the camera are held against it.
    readonly List<(Vector3 Centre, float HalfWidth)> roadAhead = [], roadBehind = [];

    /// <summary>Places on the road near the field over which something stands.</summary>
    readonly List<Vector3> roofedPlaces = [];

    /// <summary>Lamps and trees have no colliders.</summary>
    readonly List<Vector3> lampsNearField = [];
    readonly List<(Vector3 Middle, Vector2 Reach)> crownsNearField = [];

    Vector3 finishStageFocus, finishStageOffset;
    float finishStageDistance, finishStageStart, finishStageSwing;

    public void BeginFinishStage(Vector3 focus, float focusDistance, IEnumerable<StagePose> marks)
    {
        fieldCorners.Clear();
        fieldCorners.AddRange(from mark in marks from corner in CarBox select mark.Position + mark.Rotation * corner);
        if (fieldCorners.Count == 0) fieldCorners.Add(focus);
        (finishShot, finishStageFocus, finishStageDistance, finishStageStart) = (FinishShot.Stage, focus, focusDistance, Time.UnscaledNow);
        finishStageOffset = ChooseStageOffset();
        ScriptedDriveKinematics.MarkCameraCut();
        ShowFinishStage();
    }

    void ShowFinishStage()
    {
        float swing = MathF.Sin(Maths.Tau * (Time.UnscaledNow - finishStageStart) / FinishStageOrbitPeriod);
        Vector3 position = finishStageFocus + Turn.AboutUp(finishStageSwing * swing) * finishStageOffset;
        Quaternion rotation = StageRotation(position);
        Vector3 nose = Quaternion.Inverse(rotation) * ((fieldCorners[0] + fieldCorners[Math.Min(1, fieldCorners.Count - 1)]) / 2f - position);
        Node.SetPose(position, rotation * chase.RoomForSpeaker(dip: 0f, carAt: nose.X / (StageTangent * cam.Aspect * MathF.Max(nose.Z, 1f))));
        (cam.fieldOfView, cam.drop) = (FinishStageFov, 0f);
    }

    Vector3 ChooseStageOffset()
    {
        Vector3 along = Vector3.Forward;
        if (road.IsAlive() && road.GetPointAtDistance(finishStageDistance, out _, out Vector3 tangent, out _))
            along = tangent.Flat.NormalizedOr(along);
        roadAhead.Clear();
        roadBehind.Clear();
        FindRoofedPlaces();
        FindLampsAndCrowns();
        Vector3? obstructed = null, nearestToRoad = null;
        float mostRoom = float.NegativeInfinity, mostBehindRails = float.NegativeInfinity;
        // Where a bend follows the line, a crane over it shows the field, or else the road that leads there, from behind.
        StageView ahead = new(FitsOnSide(along, way: 1)), behind = new(FitsOnSide(along, way: -1), IsAhead: false);
        StageView crane = new(FitsFromCrane(FinishStageBandTop), IsCrane: true);
        StageView[] views = IsFullPack ? [crane, ahead, behind, new(FitsFromCrane(FinishStageBandTop, CraneEdgeX), IsCrane: true)]
            : [ahead, new(FitsFromCrane(CarsInField > 2 ? UnderNames : UnderFigures), IsCrane: true), crane, behind];
        foreach (StageView view in views)
        {
            if (mostRoom >= 0f) break;
            foreach (Vector3 offset in view.Offsets)
            {
                Vector3 point = finishStageFocus + offset;
                if (!IsVolumeClear(point) || (!view.IsCrane && FirstHidesAnother(point)) || IsBehindCrown(point)) continue;
                float between = SightRoom(finishStageFocus, point, view.IsAhead);
                // Inside a bend a wall hides one car and not the other. A crane looks over it, but not over the posts and trees beside the road.
                // It avoids those for three cars only: two would then lie under the figures, and four are seen whole from nowhere else.
                for (int car = 0; car + CarBox.Length <= fieldCorners.Count; car += CarBox.Length)
                {
                    float own = SightRoom((fieldCorners[car] + fieldCorners[car + 3]) / 2f, point, view.IsAhead);
                    if (!view.IsCrane || (CarsInField == 3 && own < 0f)) between = MathF.Min(between, own);
                }
                if (IsBehindLamp(point) || !IsLineClear(point, finishStageFocus + Vector3.Up * 0.8f, StageLineRadius, StageLineSlack, IsCar))
                {
                    if (between > mostBehindRails) (obstructed, mostBehindRails) = (offset, between);
                    continue;
                }
                finishStageSwing = FinishStageOrbitDegrees;
                if (!view.IsCrane && between >= 0f && RoomToSwing(offset, view.IsAhead) >= FinishStageEdgeRoom) return offset;
                finishStageSwing = FinishStageNarrowOrbitDegrees;
                float room = MathF.Min(between, RoomToSwing(offset, view.IsAhead));
                if (room > mostRoom) (nearestToRoad, mostRoom) = (offset, room);
                if (view.IsCrane && room >= CraneRoom) break;
            }
        }
        finishStageSwing = FinishStageNarrowOrbitDegrees;
        return nearestToRoad ?? obstructed ?? along * StageDefaultReach + Vector3.Up * FinishStageHeight;
    }

    float SightRoom(Vector3 target, Vector3 point, bool ahead) =>
        StageSightShares.Min(share => RoomOnRoad(Vector3.Lerp(target, point, share), ahead));

    int CarsInField => fieldCorners.Count / CarBox.Length;

    /// <summary>The last of four stands right behind the first, and is seen only from above.</summary>
    bool IsFullPack => CarsInField > 3;

    bool FirstHidesAnother(Vector3 point)
    {
        if (CarsInField < 2 || IsFullPack) return false;
        Quaternion toCamera = Quaternion.Inverse(StageRotation(point));
        (float left, float right) = Across(0);
        for (int car = 1; car < CarsInField; car++)
        {
            (float from, float to) = Across(car);
            if (MathF.Min(right, to) - MathF.Max(left, from) > MostHidden * (to - from)) return true;
        }
        return false;

        (float Left, float Right) Across(int car)
        {
            (float least, float most) = (float.PositiveInfinity, float.NegativeInfinity);
            for (int corner = car * CarBox.Length; corner < (car + 1) * CarBox.Length; corner++)
            {
                Vector3 seen = toCamera * (fieldCorners[corner] - point);
                (least, most) = (MathF.Min(least, seen.X / seen.Z), MathF.Max(most, seen.X / seen.Z));
            }
            return (least, most);
        }
    }

    void FindLampsAndCrowns()
    {
        lampsNearField.Clear();
        crownsNearField.Clear();
        if (!road.IsAlive()) return;
        lampsNearField.AddRange(road.Lamps.Where(lamp => Vector3.Distance(lamp, finishStageFocus) < FinishStageMaxReach));
        crownsNearField.AddRange(road.Crowns.Where(crown => Vector3.Distance(crown.Middle, finishStageFocus) < FinishStageMaxReach));
    }

    bool IsBehindCrown(Vector3 point)
    {
        Vector3 ahead = (finishStageFocus - point).Flat.Normalized();
        return crownsNearField.Exists(crown => Vector3.Dot(crown.Middle - point, ahead) is > 0f and < CrownRoom and var depth && fieldCorners.Exists(corner =>
        {
            Vector3 apart = Vector3.Lerp(point, corner, depth / Vector3.Dot(corner - point, ahead)) - crown.Middle;
            return apart.Flat.Length() < crown.Reach.X && MathF.Abs(apart.Y) < crown.Reach.Y;
        }));
    }

    bool IsBehindLamp(Vector3 point)
    {
        Quaternion toCamera = Quaternion.Inverse(StageRotation(point));
        float reach = Vector3.Distance(point, finishStageFocus);
        return lampsNearField.Exists(lamp =>
        {
            Vector3 local = toCamera * (lamp - point);
            if (local.Z <= 0f || local.Z > reach) return false;
            Vector2 seen = local.XY / (StageTangent * local.Z);
            float outside = MathF.Abs(seen.X) - cam.Aspect;
            return (local.Z < LampRoom && outside < LampSwing && MathF.Abs(seen.Y) < 1f) || (outside < LampHead && seen.Y < LampBandTop);
        });
    }

    void FindRoofedPlaces()
    {
        roofedPlaces.Clear();
        ReadRoofs();
        for (float away = -FinishStageMaxReach; road.IsAlive() && away <= FinishStageMaxReach; away += StageStep)
        {
            float there = road.AdvanceRaceDistance(finishStageDistance, away);
            if ((IsRoofed(there) || road.IsSpannedAt(there)) && road.GetPointAtDistance(there, out Vector3 point, out _, out _)) roofedPlaces.Add(point);
        }
    }

    /// <summary>Lowers a place for the camera until it sees the field under whatever stands over the road in between.</summary>
    Vector3 UnderRoofs(Vector3 offset)
    {
        float reach = offset.Flat.Length();
        foreach (Vector3 place in roofedPlaces)
        {
            Vector3 roofed = place - finishStageFocus;
            float along = Vector3.Dot(roofed.Flat, offset.Flat) / reach;
            if (along > 0f && along < reach + StageStep) offset.Y = MathF.Min(offset.Y, (roofed.Y + MostUnderRoof) * reach / along);
        }
        return offset;
    }

    IEnumerable<Vector3> FitsOnSide(Vector3 along, int way)
    {
        foreach (float angle in StageAngles)
        {
            if (NearestFit(Turn.AboutUp(angle) * (way * along)) is { } offset) yield return offset;
        }
        foreach (Vector3 offset in OverRoad(way))
            if (FieldFits(finishStageFocus + offset, FinishStageEdgeX, FinishStageBandBottom)) yield return offset;
    }

    /// <param name="packEdge">How near three or four cars may come to the picture's sides.</param>
    IEnumerable<Vector3> FitsFromCrane(float top, float packEdge = FinishStageEdgeX)
    {
        (float[] lifts, float edge, float bottom) =
            CarsInField > 2 ? (LowCraneLifts, packEdge, PackBandBottom) : (CraneLifts, CraneEdgeX, CraneBandBottom);
        foreach (float lift in lifts)
        {
            foreach (float aside in CraneSides)
            {
                foreach (Vector3 offset in OverRoad(1, lift, aside))
                    if (FieldFits(finishStageFocus + offset, edge, bottom, top)) yield return offset;
            }
        }
    }

    IEnumerable<Vector3> OverRoad(int way, float lift = 0f, float aside = 0f)
    {
        for (float away = FinishStageMinReach; away <= FinishStageMaxReach; away += StageStep)
        {
            if (!road.IsAlive() || !road.GetPointAtDistance(finishStageDistance + way * away, out Vector3 point, out _, out Vector3 right)) continue;
            Vector3 there = point + aside * right - finishStageFocus;
            if (there.Flat.Length() >= LongestReach) continue;
            float rise = MathF.Max(FinishStageHeight + StageRisePerMetre * there.Flat.Length(), there.Y + FinishHeroHeight);
            yield return UnderRoofs(there.Flat + Vector3.Up * (rise + lift));
        }
    }

    // Poles, lamps and mirrors have no colliders, so only a camera that stays well over the asphalt is sure not to swing behind one.
    float RoomToSwing(Vector3 offset, bool ahead) => MathF.Min(
        RoomOnRoad(finishStageFocus + Turn.AboutUp(finishStageSwing) * offset, ahead),
        RoomOnRoad(finishStageFocus + Turn.AboutUp(-finishStageSwing) * offset, ahead));

    Vector3? NearestFit(Vector3 direction)
    {
        for (float reach = FinishStageMinReach; reach <= LongestReach; reach += StageStep)
        {
            Vector3 offset = UnderRoofs(direction * reach + Vector3.Up * (FinishStageHeight + StageRisePerMetre * reach));
            if (FieldFits(finishStageFocus + offset, FinishStageEdgeX, FinishStageBandBottom)) return offset;
        }
        return null;
    }

    bool FieldFits(Vector3 position, float edge, float bottom, float top = FinishStageBandTop)
    {
        Quaternion toCamera = Quaternion.Inverse(StageRotation(position));
        float aspect = MathF.Max(0.2f, cam.Aspect);
        foreach (Vector3 corner in fieldCorners)
        {
            Vector3 local = toCamera * (corner - position);
            if (local.Z <= 0.5f) return false;
            Vector2 seen = local.XY / (StageTangent * local.Z);
            if (MathF.Abs(seen.X / aspect) > edge || seen.Y < bottom || seen.Y > top) return false;
        }
        return true;
    }

    Quaternion StageRotation(Vector3 position)
    {
        Vector3 sight = finishStageFocus + Vector3.Up * FinishLookHeight - position;
        float dip = MathF.Atan((IsFullPack ? PackCentre : FinishStageFieldCentre) * StageTangent) * Maths.Rad2Deg;
        return sight.LengthSquared() > 1e-4f ? Turn.Look(sight) * Turn.AboutRight(dip) : Node.Rotation;
    }

    /// <summary>The metres from a point to the road's edge; negative beside the road.</summary>
    float RoomOnRoad(Vector3 point, bool ahead)
    {
        if (!road.IsAlive()) return float.PositiveInfinity;
        float searchLength = 2f * (point - finishStageFocus).Flat.Length(), room = float.NegativeInfinity;
        List<(Vector3 Centre, float HalfWidth)> measured = ahead ? roadAhead : roadBehind;
        for (int i = 0; MeasuredFrom + i * StageStep <= searchLength; i++)
        {
            float away = MeasuredFrom + i * StageStep;
            if (i == measured.Count) measured.Add(MeasureRoad(finishStageDistance + (ahead ? away : -away)));
            room = MathF.Max(room, measured[i].HalfWidth - (point - measured[i].Centre).Flat.Length());
        }
        return room;
    }

    (Vector3 Centre, float HalfWidth) MeasureRoad(float distance)
    {
        if (!road.GetPointAtDistance(distance, out Vector3 centre, out _, out _)) return (centre, float.NegativeInfinity);
        road.GetHalfWidthsAtDistance(distance, out float left, out float right);
        return (centre, MathF.Max(left, right));
    }
}
