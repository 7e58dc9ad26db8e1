using static Vantor.AI.RivalPilotRanges;
using static Vantor.Engine.Maths;

namespace Vantor.AI;

/// <summary>A drift-battle rival's route over one stretch: line, angle, commitment and speed for every metre.</summary>
public sealed partial class DriftBattleRivalPlan
{
    public readonly record struct CarLimits(float MaximumDriftAngle, float TopSpeed, float HalfWidth, float HalfLength);

    public const int MaxSamples = 4096;

    const float RunOut = 40f, LaneLookBehind = 4f, LaneLookAhead = 8f, LaneStep = 2f;

    readonly float[] lateral = new float[MaxSamples], angle = new float[MaxSamples], commit = new float[MaxSamples];

    /// <summary>The lateral offsets between which the turned body fits the road.</summary>
    readonly float[] lo = new float[MaxSamples], hi = new float[MaxSamples];

    /// <summary>The road is too narrow here for the angle that the driver would like.</summary>
    readonly bool[] narrow = new bool[MaxSamples];

    RaceTrackData track;
    RivalPilotRanges ranges;
    CarLimits car;
    int seed;
    float zoneAccuracy, driftQuality;

    /// <summary>The road distance of the first sample.</summary>
    public float Start { get; private set; }
    public int Count { get; private set; }

    public float BaseAngle { get; private set; }
    public float CommitCeiling { get; private set; } = 1f;
    public float WallMargin { get; private set; }
    public int NarrowSamples { get; private set; }

    public float TransferQuality { get; private set; }
    public float NeutralSeconds { get; private set; }
    public float YawRateCap { get; private set; }
    public float NewSideAngle { get; private set; }

    public static int StableHash(string key) => BotNoise.StringHash(key);

    /// <param name="dials">Zone accuracy, drift quality and transfer quality.</param>
    public void Build(RaceTrackData trackData, RivalPilotRanges pilot, int runSeed, Vector3 dials, CarLimits limits, DriftStretch stretch)
    {
        track = trackData;
        ranges = pilot;
        seed = runSeed;
        car = limits;
        ReadDials(dials);
        LinkedGaps = WideZones = NarrowSamples = 0;
        Start = stretch.ApproachStart;
        Count = Math.Min(CeilToInt(stretch.JudgedEnd + RunOut - Start) + 1, MaxSamples);
        if (track == null || Count <= 1)
        {
            Count = 0;
            return;
        }

        for (int k = 0; k < Count; k++)
        {
            lateral[k] = track.RacingLineOffsetAt(Start + k);
            angle[k] = BaseAngle + Wobble(Start + k);
            commit[k] = 0f;
            FitToLane(k);
        }
        PlanCorners(stretch.JudgedStart, stretch.JudgedEnd);
        for (int zone = 0; zone < stretch.Zones.Count; zone++) PlanZone(stretch, zone);
        for (int k = 0; k < Count; k++) lateral[k] = Clamp(lateral[k], lo[k], hi[k]);
        BuildSpeed();
    }

    /// <returns>The gate is the share of commitment that is allowed.</returns>
    public (float Lateral, float Angle, float Gate) Sample(float distance) =>
        Count < 2 ? default : (Between(lateral, distance), Between(angle, distance), Between(commit, distance));

    public (float Lo, float Hi) SampleBox(float distance) => Count < 2 ? default : (lo[Nearest(distance)], hi[Nearest(distance)]);

    float Between(float[] values, float distance)
    {
        float position = Clamp(distance - Start, 0f, Count - 1.001f);
        return Lerp(values[(int)position], values[(int)position + 1], position % 1f);
    }

    int Nearest(float distance) => Clamp(RoundToInt(distance - Start), 0, Count - 1);

    (int First, int Last) Covering(float from, float to) =>
        (Math.Max(0, FloorToInt(from - Start)), Math.Min(Count - 1, CeilToInt(to - Start)));

    void ReadDials(Vector3 dials)
    {
        zoneAccuracy = Clamp01(dials.X);
        driftQuality = Clamp01(dials.Y);
        TransferQuality = Clamp01(dials.Z);
        NeutralSeconds = At(ranges.neutralSeconds, TransferQuality);
        YawRateCap = At(ranges.yawRateCap, TransferQuality);
        NewSideAngle = At(ranges.newSideAngle, TransferQuality);
        CommitCeiling = At(ranges.commitCeiling, driftQuality);
        WallMargin = At(ranges.wallMargin, driftQuality);
        (EntryLead, ExitTail) = (At(ranges.entryLead, driftQuality), At(ranges.exitTail, driftQuality));
        BaseAngle = MathF.Max(car.MaximumDriftAngle, 20f) * At(ranges.angleShare, driftQuality);
    }

    float Wobble(float distance)
    {
        return At(ranges.angleWobble, driftQuality) * (0.6f * Wave(503, 47f) + 0.4f * Wave(509, 23f));

        float Wave(int salt, float length) => MathF.Sin(Tau * (BotNoise.Hash01(seed + salt, 0) + distance / length));
    }

    void FitToLane(int k)
    {
        (float left, float right) = (float.MaxValue, float.MaxValue);
        for (float at = -LaneLookBehind; at <= LaneLookAhead; at += LaneStep)
        {
            left = MathF.Min(left, track.LaneHalfWidthAt(Start + k + at, -1f) - WallMargin);
            right = MathF.Min(right, track.LaneHalfWidthAt(Start + k + at, 1f) - WallMargin);
        }

        var body = new Vector2(MathF.Max(car.HalfWidth, 0.5f), MathF.Max(car.HalfLength, 1f));
        float diagonal = body.Length(), cornerAngle = MathF.Atan2(body.X, body.Y) * Rad2Deg;
        float allowance = At(ranges.sweepAllowance, driftQuality), room = MathF.Min(left, right) - ranges.minLateralRoom;
        float fitting = diagonal <= room ? 90f : body.X >= room ? 0f : MathF.Asin(room / diagonal) * Rad2Deg - cornerAngle;
        float largest = MathF.Max(ranges.minPlannedAngle, fitting - allowance);
        narrow[k] = angle[k] > largest;
        if (narrow[k]) (angle[k], NarrowSamples) = (largest, NarrowSamples + 1);

        float swept = diagonal * MathF.Sin(MathF.Min(cornerAngle + allowance + angle[k], 90f) * Deg2Rad);
        (lo[k], hi[k]) = (swept - left, right - swept);
        if (lo[k] > hi[k]) lo[k] = hi[k] = (lo[k] + hi[k]) / 2f;
    }
}
