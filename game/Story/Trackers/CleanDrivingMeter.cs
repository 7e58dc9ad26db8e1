using Vantor.Race;
using Vantor.Vehicle;

namespace Vantor.Story;

/// <summary>Counts wall contact against an allowance that grows with the race's length. What is left of it is paid.</summary>
public sealed class CleanDrivingMeter : CarTracker
{
    public const float PointsPerReferenceCycle = 1;

    float allowance = 1;

    public float Contact { get; set; }
    public float Clean01 => 1 - Maths.Clamp01(Contact / allowance);

    bool Counting => Running && FinishLineTrigger.IsRunUnderWay;

    public void Configure(CarController_V2 car, float cycleMinutes)
    {
        Bind(car);
        Contact = 0;
        allowance = PointsPerReferenceCycle * Math.Max(cycleMinutes, 0.1f) / RaceCycle.ReferenceMinutes;
    }

    protected override void OnWallHit(float side, float severity)
    {
        if (Counting) Contact += WallDamage.HitPoints(severity);
    }

    protected override void OnFrame()
    {
        if (Counting && WallDamage.IsGrinding(Car)) Contact += Time.Frame * WallDamage.ScrapeDamagePerSecond;
    }
}
