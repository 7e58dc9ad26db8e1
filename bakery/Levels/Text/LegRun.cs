namespace Vantor.Bakery.Levels;

/// <summary>
/// The legs from one anchor to the next, traced on the map. Bends ease in and out and changes of grade are rounded, as on a
/// real road; what the legs miss the next anchor by is spread over their length.
/// </summary>
sealed class LegRun
{
    /// <summary>The metres over which a bend builds up, half of them before its leg.</summary>
    public const float BendEase = 24f;

    const float TraceStep = 0.5f;
    const float GradeEase = 50f;    // metres
    const float MostMissShare = 0.03f, MostMissDegrees = 3f;

    readonly Vector3[] trace;

    /// <param name="to">None when the road ends freely.</param>
    public LegRun(RoadCourse course, RoadCourse.Anchor from, RoadCourse.Anchor to)
    {
        (Start, Length) = (from.Start, (to?.Start ?? course.Length) - from.Start);
        int steps = Math.Max(1, Maths.CeilToInt(Length / TraceStep));
        RoadCourse.Leg[] legs = [.. course.Legs.Where(leg => leg.Start >= Start && leg.Start < Start + Length)];
        float[] turned = Eased(Gathered(legs, steps, leg => leg.Turn), BendEase);
        float[] climbed = Eased(Gathered(legs, steps, leg => leg.Length * leg.Grade / 100f), GradeEase);
        float turnMiss = to == null ? 0f : Maths.DeltaAngle(from.Heading + turned[^1], to.Heading);

        trace = new Vector3[steps + 1];
        trace[0] = from.Position;
        for (int k = 1; k <= steps; k++)
        {
            float heading = from.Heading + (turned[k - 1] + turned[k]) / 2f + turnMiss * (k - 0.5f) / steps;
            trace[k] = (trace[k - 1] + Turn.AboutUp(heading).Forward * (Length / steps)).WithY(from.Position.Y + climbed[k]);
        }
        if (to == null) return;

        Vector3 miss = to.Position - trace[^1];
        for (int k = 1; k <= steps; k++) trace[k] += miss * ((float)k / steps);
        if (miss.Length() > MostMissShare * Length || MathF.Abs(turnMiss) > MostMissDegrees) Miss = Describe(to, miss, turnMiss);
    }

    public float Start { get; }
    public float Length { get; }

    /// <summary>Set when the legs end too far from their anchor to be bent onto it.</summary>
    public LevelFault? Miss { get; }

    public Vector3 PositionAt(float metres)
    {
        float steps = Maths.Clamp01((metres - Start) / Length) * (trace.Length - 1);
        int before = Math.Min((int)steps, trace.Length - 2);
        return Vector3.Lerp(trace[before], trace[before + 1], steps - before);
    }

    static LevelFault Describe(RoadCourse.Anchor to, Vector3 miss, float turnMiss) => new(
        to.Line,
        $"the legs miss this anchor by {miss.Length():0} m and {MathF.Abs(turnMiss):0.#} degrees",
        $"turn {MathF.Abs(turnMiss):0.#} degrees more to the {(turnMiss < 0f ? "left" : "right")}, go {miss.XZ.Length():0} m further "
        + $"on heading {Maths.Repeat(Turn.Heading(miss), 360f):0} and {MathF.Abs(miss.Y):0} m {(miss.Y < 0f ? "down" : "up")}");

    /// <summary>At each step, the running sum of something that every leg adds evenly over its length.</summary>
    float[] Gathered(RoadCourse.Leg[] legs, int steps, Func<RoadCourse.Leg, float> amount)
    {
        var sums = new float[steps + 1];
        float before = 0f;
        for (int k = 0, n = 0; k <= steps && legs.Length > 0; k++)
        {
            float metres = Start + Length * k / steps;
            for (; n < legs.Length - 1 && metres > legs[n].End; n++) before += amount(legs[n]);
            sums[k] = before + amount(legs[n]) * Maths.InverseLerp(legs[n].Start, legs[n].End, metres);
        }
        return sums;
    }

    /// <summary>A moving mean whose window shrinks towards the ends, so that both ends stay as they are.</summary>
    static float[] Eased(float[] values, float metres) => [.. values.Select((_, k) =>
    {
        int reach = Math.Min((int)(metres / 2f / TraceStep), Math.Min(k, values.Length - 1 - k));
        double sum = 0;
        foreach (float value in values.AsSpan(k - reach, 2 * reach + 1)) sum += value;
        return (float)(sum / (2 * reach + 1));
    })];
}
