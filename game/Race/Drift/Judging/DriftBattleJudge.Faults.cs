/*
 * Charges a running run for its faults. Wall contact comes in from outside through OnWall, while
 * WatchFaults sees each credited step after StepLink has judged it, and WatchStraightening is
 * called from StepNeutral, so only in the gap after a slide. The losses add up to the penalties in
 * RatingAt, and hardHits shrinks the flow part there as well. The graver faults call Sever, which
 * also ends the linked sequence.
 */
namespace Vantor.Race;

// What costs points of the 100: spins, the verge, walls, and straightening in the middle of a corner.
public sealed partial class DriftBattleJudge
{
    const float ScrapeSeverity = 0.25f, HardSeverity = 0.7f, ScrapePenalty = 2f, HitPenalty = 5f, HardPenalty = 9f;
    const float WallRideAfterSeconds = 0.35f, WallRidePerSecond = 6f;
    const float SpinAngle = 100f, SpinReset = 70f, SpinSeconds = 0.25f, SpinPenalty = 15f;
    const float OffRoadMargin = 1.2f, OffRoadSeconds = 0.5f, OffRoadPenalty = 12f, OffRoadPerSecond = 4f;
    const float StraightenSeconds = 0.35f, StraightenPenalty = 4f;

    float straightenTime, spinTime, offRoadTime, wallRideTime;
    bool straightened, spinning;
    int hardHits;

    public int Straightens { get; private set; }
    public float WallLoss { get; private set; }
    public float SpinLoss { get; private set; }
    public float OffRoadLoss { get; private set; }
    public float StraightenLoss { get; private set; }
    public bool OffRoad { get; private set; }
    public bool WallRiding => Active && wallRideTime > WallRideAfterSeconds;

    /// <summary>
    /// A severity of 0.1 costs 2 points and leaves the sequence alone, 0.5 costs 5 and severs it,
    /// 0.8 costs 9, severs it and counts as a hard hit.
    /// </summary>
    public void OnWall(float severity)
    {
        if (!Active) return;
        WallLoss += severity >= HardSeverity ? HardPenalty : severity >= ScrapeSeverity ? HitPenalty : ScrapePenalty;
        if (severity >= HardSeverity) hardHits++;
        if (severity >= ScrapeSeverity) Sever();
    }

    void ResetFaults()
    {
        straightenTime = spinTime = offRoadTime = wallRideTime = 0f;
        WallLoss = SpinLoss = OffRoadLoss = StraightenLoss = 0f;
        straightened = spinning = OffRoad = false;
        hardHits = Straightens = 0;
    }

    void WatchStraightening(in Step step)
    {
        bool straight = !step.Holding && step.Usable && step.Angle < HoldAngle && step.Core != 0;
        straightenTime = straight ? straightenTime + step.Dt : 0f;
        // One charge per gap: StepLink clears the flag and the timer when a slide is left.
        if (straightened || straightenTime < StraightenSeconds) return;
        straightened = true;
        Straightens++;
        StraightenLoss += StraightenPenalty;
        Call("STRAIGHTENED");
    }

    void WatchFaults(in Step step, in DriftBattleFrame frame)
    {
        spinTime = step is { Angle: > SpinAngle, Speed: >= MinSlideSpeed } ? spinTime + step.Dt : 0f;
        if (spinTime > SpinSeconds && !spinning)
        {
            spinning = true;
            SpinLoss += SpinPenalty;
            Sever();
            Call("SPIN");
        }
        // The charge is rearmed only below 70 degrees, so an angle wavering about 100 stays one
        // spin.
        spinning &= step.Angle >= SpinReset;

        bool outside = MathF.Abs(frame.Lateral) > halfWidth + OffRoadMargin;
        offRoadTime = outside ? offRoadTime + step.Dt : 0f;
        // The flat 12 falls due on the step that passes half a second, while OffRoad is still
        // false; 2 seconds outside cost about 12 + 1.5 * 4 = 18.
        if (OffRoad && outside) OffRoadLoss += OffRoadPerSecond * step.Dt;
        else if (offRoadTime > OffRoadSeconds)
        {
            OffRoadLoss += OffRoadPenalty;
            Sever();
            Call("OFF ROAD");
        }
        OffRoad = offRoadTime > OffRoadSeconds;

        wallRideTime = frame.WallScraping ? wallRideTime + step.Dt : 0f;
        if (wallRideTime > WallRideAfterSeconds) WallLoss += WallRidePerSecond * step.Dt;
    }
}
