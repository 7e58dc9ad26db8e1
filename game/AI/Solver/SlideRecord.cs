namespace Vantor.AI;

/// <summary>What came of a driver's slides and plans, for whoever tunes them.</summary>
public sealed class SlideRecord
{
    public DriftCoverage Coverage;
    public SolverCounts Counts;
}

public struct SolverCounts
{
    public long Solves, Validations, Repairs, Rollouts, PredictorSteps, Footprints;

    public override readonly string ToString() =>
        $"solves={Solves} (validate {Validations} / repair {Repairs}) rollouts={Rollouts} predictorSteps={PredictorSteps} footprints={Footprints}";
}
