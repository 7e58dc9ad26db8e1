using Vantor.Track;
using static Vantor.AI.RivalPilotRanges;
using static Vantor.Engine.Maths;

namespace Vantor.AI;

// How fast the rival takes its line: the road's speed, more where the line is straighter than the road, and never a crawl.
public sealed partial class DriftBattleRivalPlan
{
    const float FloorAtZero = 12f, FloorAtOne = 18f, FloorMin = 10f, ShareAtZero = 1f, ShareAtOne = 1.3f, PlanDecel = 6f;
    const int CurveSpan = 6;

    readonly float[] speed = new float[MaxSamples];
    readonly Vector3[] centrePoints = new Vector3[MaxSamples], linePoints = new Vector3[MaxSamples];

    public float SpeedFloor { get; private set; }

    public float SpeedAt(float distance) => Count < 2 ? float.MaxValue : Between(speed, distance);

    public float FloorAt(float distance) => Count >= 2 && narrow[Nearest(distance)] ? MathF.Min(SpeedFloor, FloorMin) : SpeedFloor;

    float AllowedSpeed(float distance) => track.AllowedSpeedAt(distance) is > 0f and < float.MaxValue and var known ? known : car.TopSpeed;

    void BuildSpeed()
    {
        SpeedFloor = MathF.Min(car.TopSpeed, Lerp(FloorAtZero, FloorAtOne, driftQuality));
        for (int k = 0; k < Count; k++)
        {
            track.TryGetFrame(Start + k, out centrePoints[k], out Vector3 tangent, out _);
            linePoints[k] = centrePoints[k] + Vector3.Cross(Vector3.Up, tangent.Flat).Normalized() * lateral[k];
        }

        float share = Lerp(ShareAtZero, ShareAtOne, driftQuality) * At(ranges.pace, driftQuality);
        for (int k = 0; k < Count; k++)
        {
            float gain = Clamp(MathF.Sqrt(Curvature(centrePoints, k) / Curvature(linePoints, k)), 0.6f, 1.3f);
            speed[k] = MathF.Max(FloorAt(Start + k), MathF.Min(car.TopSpeed, share * gain * AllowedSpeed(Start + k)));
        }
        for (int k = Count - 2; k >= 0; k--) speed[k] = MathF.Min(speed[k], MathF.Sqrt(Square(speed[k + 1]) + 2f * PlanDecel));
    }

    float Curvature(Vector3[] points, int k)
    {
        (Vector3 before, Vector3 after) = (points[Math.Max(k - CurveSpan, 0)], points[Math.Min(k + CurveSpan, Count - 1)]);
        return MathF.Max(MathF.Abs(TrackSpeedBaker.HorizontalCurvature(before, points[k], after)), 0.0001f);
    }
}
