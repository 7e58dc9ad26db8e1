using Vantor.Vehicle;

namespace Vantor.Race;

/// <summary>One car's judged run through a stretch: its referee, its points and its pass through the zones.</summary>
public sealed class DriftBattleRun(DriftBattleZoneLayout layout)
{
    /// <summary>A car that rubs along a wall loses touch with it for a step or a few.</summary>
    const float ScrapeHoldSeconds = 0.1f;

    float scrapeLeft;

    public DriftBattleJudge Judge { get; } = new();
    public DriftBattlePoints Points { get; } = new();
    public DriftBattleZones Zones { get; } = new(layout);

    /// <summary>The car drove to the end, and its run counts.</summary>
    public bool Valid => Judge.State == DriftBattleRunState.Finished;

    public void Reset(CarController_V2 car)
    {
        Judge.Reset();
        Points.Reset();
        Zones.Reset();
        Zones.ConfigureCar(car);
        scrapeLeft = 0f;
    }

    public void StepJudge(CarController_V2 car)
    {
        scrapeLeft = car.IsWallScraping ? ScrapeHoldSeconds : scrapeLeft - Time.Step;
        Judge.Tick(new DriftBattleFrame(
            car.RoadDistance, car.LateralOffset, car.BodyDriftAngle, car.ActualSpeed, scrapeLeft > 0f, Time.Step));
    }

    public void StepScore(CarController_V2 car, DriftCompetitionScorer scorer, DriftBattleZoneMesh? paint)
    {
        int left = Zones.Tick(Judge.State, !Judge.OffRoad, car.RoadDistance, car.LateralOffset, car.RoadRelativeBodyYaw, car.BodyDriftAngle,
            Time.Step, Points);
        if (left >= 0) paint?.Flash(left, Zones.GradeOf(left));
        paint?.SetLive(Zones.LiveZone, Zones.LiveGrade);
        Points.Tick(scorer, Judge, Time.Step);
    }

    public void OnWall(float severity)
    {
        Judge.OnWall(severity);
        if (Judge.Active) Points.AddPenalty(DriftBattlePoints.WallPenalty(severity));
    }
}
