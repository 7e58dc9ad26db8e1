namespace Vantor.Track;

// The stretch that is raced. It is kept in raw distances, so reversing the road mirrors it by itself.
public abstract partial class RaceTrack
{
    bool hasRuntimeRaceRegion, runtimeRaceIsFullLoop;
    float runtimeRaceStartRaw, runtimeRaceEndRaw;

    protected virtual float DefaultRaceStartRaw => 0f;
    protected virtual float DefaultRaceEndRaw => SplineLength;

    float RaceStartRaw => hasRuntimeRaceRegion ? runtimeRaceStartRaw : DefaultRaceStartRaw;
    float RaceEndRaw => hasRuntimeRaceRegion ? runtimeRaceEndRaw : DefaultRaceEndRaw;

    public bool RaceIsFullLoop => runtimeRaceIsFullLoop && ClosedLoop;
    public float RaceStartDistance => DriveReversed ? SplineLength - RaceEndRaw : RaceStartRaw;

    /// <summary>On a full loop this lies one lap after the start, beyond the road's length.</summary>
    public float RaceEndDistance =>
        RaceIsFullLoop ? RaceStartDistance + SplineLength : DriveReversed ? SplineLength - RaceStartRaw : RaceEndRaw;

    public float RaceLength
    {
        get
        {
            float length = RaceIsFullLoop ? SplineLength : RaceEndDistance - RaceStartDistance;
            if (ClosedLoop && length < 0f) length += SplineLength;
            return Math.Max(length, 0.0001f);
        }
    }

    public void ConfigureRaceStage(int startControlPointIndex, int endControlPointIndex, bool useFullLoop)
    {
        int last = ControlPointCount - 1;
        if (last < 1)
        {
            ClearRaceStage();
            return;
        }
        runtimeRaceStartRaw = DistanceAtControlPoint(Math.Clamp(startControlPointIndex, 0, last));
        runtimeRaceEndRaw = DistanceAtControlPoint(Math.Clamp(endControlPointIndex, 0, last));
        runtimeRaceIsFullLoop = useFullLoop && ClosedLoop;
        hasRuntimeRaceRegion = true;
    }

    public void ClearRaceStage()
    {
        hasRuntimeRaceRegion = runtimeRaceIsFullLoop = false;
        runtimeRaceStartRaw = runtimeRaceEndRaw = 0f;
    }

    /// <summary>Moves a distance along the road: round a loop, or up to the ends of an open road.</summary>
    public float AdvanceRaceDistance(float distance, float amount) =>
        ClosedLoop ? Maths.Repeat(distance + amount, SplineLength) : Math.Clamp(distance + amount, 0f, SplineLength);

    /// <summary>How far ahead one distance lies of another; on a loop the shorter way round.</summary>
    public float SignedDistanceDelta(float from, float to)
    {
        float delta = to - from;
        if (!ClosedLoop || Math.Abs(delta) <= SplineLength * 0.5f) return delta;
        return delta - MathF.CopySign(SplineLength, delta);
    }

    /// <summary>The distance covered since the start; negative before it.</summary>
    public float RaceDistanceFromStart(float distance)
    {
        float covered = distance - RaceStartDistance;
        if (!ClosedLoop) return covered;
        covered = Maths.Repeat(covered, SplineLength);
        if (runtimeRaceIsFullLoop) return covered;
        bool nearerTheStart = covered > RaceLength + (SplineLength - RaceLength) * 0.5f;
        return nearerTheStart ? covered - SplineLength : covered;
    }
}
