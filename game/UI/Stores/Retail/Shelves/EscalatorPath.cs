namespace Vantor.UI.Stores;

/// <summary>
/// The way of an escalator's steps, in a plane seen from the side: up behind the lower comb, over the lower landing, up the incline,
/// over the upper landing and down behind its comb. It is as long as the chain of steps, so that the last step meets the first.
/// </summary>
public sealed class EscalatorPath
{
    const float LeastStep = 1e-6f, RightAngle = 90f;
    const int TurnSegments = 12, KneeSegments = 8;

    readonly List<Vector2> points = [];
    readonly float[] lengths;

    public EscalatorPath(EscalatorShape shape, float chainLength)
    {
        Draw(shape);
        DrawnLength = points.Zip(points.Skip(1), Vector2.Distance).Sum() + shape.topHiddenRun;

        // What the chain is longer hangs down behind the lower comb.
        points.Insert(0, points[0] - Vector2.Up * MathF.Max(chainLength - DrawnLength, 0f));
        points.Add(points[^1] - Vector2.Up * shape.topHiddenRun);
        lengths = new float[points.Count];
        for (int i = 1; i < points.Count; i++) lengths[i] = lengths[i - 1] + Vector2.Distance(points[i - 1], points[i]);
    }

    /// <summary>What a chain must at least measure.</summary>
    public float DrawnLength { get; }
    public IReadOnlyList<Vector2> Points => points;
    public float Length => lengths[^1];

    public Vector2 PointAt(float length)
    {
        int segment = 0;
        return PointAt(length, ref segment);
    }

    /// <summary>Looks on from the segment of a point before it.</summary>
    public Vector2 PointAt(float length, ref int segment)
    {
        while (segment < points.Count - 2 && lengths[segment + 1] < length) segment++;
        float share = Maths.InverseLerp(lengths[segment], lengths[segment + 1], length);
        return Vector2.Lerp(points[segment], points[segment + 1], share);
    }

    void Draw(EscalatorShape shape)
    {
        float angle = shape.inclineAngle, knee = shape.kneeRadius, top = shape.deckHeight, bottom = shape.runHeight;
        Vector2 lean = new(MathF.Sin(angle * Maths.Deg2Rad), MathF.Cos(angle * Maths.Deg2Rad));
        float upperKnee = shape.topCombX + shape.topFlatLength;
        float rise = top - bottom - 2f * knee * (1f - lean.Y);
        float lowerKnee = upperKnee + 2f * knee * lean.X + rise * lean.Y / lean.X;
        float bottomTurn = lowerKnee + shape.bottomFlatLength;

        AddArc(new(bottomTurn, bottom - shape.bottomTurnRadius), shape.bottomTurnRadius, 0f, RightAngle, TurnSegments);
        AddArc(new(lowerKnee, bottom + knee), knee, -RightAngle, -RightAngle - angle, KneeSegments);
        AddArc(new(upperKnee, top - knee), knee, RightAngle - angle, RightAngle, KneeSegments);
        AddArc(new(shape.topCombX, top - shape.topTurnRadius), shape.topTurnRadius, RightAngle, 2f * RightAngle, TurnSegments);
    }

    void AddArc(Vector2 centre, float radius, float from, float to, int segments)
    {
        for (int i = 0; i <= segments; i++)
        {
            Vector2 point = centre + radius * Vector2.FromAngle(float.Lerp(from, to, i / (float)segments));
            if (points.Count == 0 || Vector2.Distance(points[^1], point) >= LeastStep) points.Add(point);
        }
    }
}

/// <summary>The measures of an escalator seen from the side, in metres and degrees. Its x runs from the upper comb to the lower one.</summary>
public sealed record EscalatorShape
{
    public float deckHeight = 4.125f, runHeight = 0.008f, inclineAngle = 30.654053f, kneeRadius = 1.2f;
    public float topTurnRadius = 0.45f, bottomTurnRadius = 0.3f, topCombX = -0.7f, topFlatLength = 0.8f, bottomFlatLength = 0.8f;

    /// <summary>Goes on straight down below the upper turn.</summary>
    public float topHiddenRun = 0.24f;
}
