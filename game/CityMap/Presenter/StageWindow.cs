namespace Vantor.CityMap;

/// <summary>A stretch of one stage, between two shares of its length. Without a stage it is no stretch at all.</summary>
readonly record struct StageWindow(MapStage Stage, float From = 0f, float To = 1f)
{
    public float Share => To - From;
    public bool IsWhole => From <= 0f && To >= 1f;
    public bool ReachesEnd => To >= 0.999f;
    public ReadOnlySpan<Vector3> Samples => Stage.Samples(From, To);

    /// <summary>Between two metres of the real road.</summary>
    public static StageWindow Between(MapStage? stage, float start, float end) =>
        stage == null ? default : new StageWindow(stage, stage.ShareAt(start), stage.ShareAt(end));

    /// <summary>From a control point to the end that the race runs towards; the whole stage if the point is not on it.</summary>
    public static StageWindow FromControlPoint(MapStage? stage, int controlPoint, bool reverse)
    {
        if (stage?.Definition is not { StartControlPointIndex: var first, EndControlPointIndex: var last }) return new StageWindow(stage!);
        if (controlPoint <= first || controlPoint >= last) return new StageWindow(stage);
        float share = Maths.InverseLerp(first, last, controlPoint);
        return reverse ? new StageWindow(stage, 0f, share) : new StageWindow(stage, share, 1f);
    }
}
