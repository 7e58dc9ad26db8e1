namespace Vantor.Race;

/// <summary>
/// The player's car at one moment of a run. Points and directions are in the road's own frame; speeds are metres a second.
/// </summary>
/// <param name="Lateral01">-1 at the road's left edge, 1 at its right.</param>
/// <param name="IdealSpeed">Of the fastest line here; 0 where that is not known.</param>
public readonly record struct RunAnalysisSample(float Time, float Distance, float Speed, float DriftAngle = 0f,
    Vector3 RoadLocal = default, Vector3 RightLocal = default, float Lateral01 = 0f, float IdealSpeed = 0f)
{
    public bool HasIdeal => IdealSpeed > 0.5f;

    public float Pace => HasIdeal ? Speed / IdealSpeed : 1f;
}

public enum RunEventKind { WallContact, OverRotation, Damage, Overtake, Overtaken, RivalCaught }

/// <param name="CornerIndex">-1 outside all corners.</param>
public readonly record struct RunEvent(RunEventKind Kind, float Time, float Distance, float Severity01, int CornerIndex, int SampleIndex)
{
    public float Severity01 { get; } = Maths.Clamp01(Severity01);

    public bool IsGood => Kind is RunEventKind.Overtake or RunEventKind.RivalCaught;

    public bool LiesIn(int firstSample, int lastSample) => SampleIndex >= firstSample && SampleIndex <= lastSample;
}

public enum CornerGrade { None, OK, Good, Perfect }

public enum CornerAdvice { OnTheLimit, SlowEntry, SlowMiddle, SlowExit, Wall, Spin }

/// <summary>One passage through one corner, judged.</summary>
/// <param name="ApexSample">The slowest.</param>
public readonly record struct RunCornerRecord(
    int CornerIndex, float EntryDistance, float ExitDistance, int Direction, CornerGrade Grade, float Pace01, float TimeLost,
    CornerAdvice Advice, int FirstSample, int LastSample, int EntrySample, int ApexSample, int ExitSample, Vector3 ApexLocal);
