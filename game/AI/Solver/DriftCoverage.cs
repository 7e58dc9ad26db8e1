namespace Vantor.AI;

/// <summary>An account of how much of the slide that was wanted was really driven, in metres.</summary>
public struct DriftCoverage
{
    /// <summary>A longer step is a teleport.</summary>
    public const float LongestStep = 20f;

    float requested, satisfied, building, underDrift, transition, recovery;
    float? last;

    public readonly float Share => satisfied / MathF.Max(requested, 0.001f);

    /// <summary>The way to the next place does not count.</summary>
    public void Interrupt() => last = null;

    public void DriveTo(float distance, BotRoadGeometry road, DriftStatus status, in DriftIntent intent)
    {
        float metres = last is { } from ? MathF.Abs(road.Ahead(from, distance)) : 0f;
        last = distance;
        if (metres > LongestStep) return;
        if (status == DriftStatus.Recovery) recovery += metres;
        else if (intent.Phase == DriftPhase.Transition) transition += metres;
        else if (intent.DemandsSlip)
        {
            requested += metres;
            if (status == DriftStatus.Satisfied) satisfied += metres;
            else if (intent.Phase == DriftPhase.Entry) building += metres;
            else underDrift += metres;
        }
    }

    public override readonly string ToString() =>
        $"coverage {100f * Share:0.0}% of {requested:0} m required "
        + $"| building {building:0} m | under-drift {underDrift:0} m "
        + $"| excluded: transition {transition:0} m, recovery {recovery:0} m";
}
