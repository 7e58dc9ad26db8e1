/*
 * Turns written knots into dense points with widths. Runs cuts the knots at corners and hands each
 * piece to Smooth, which first settles the tangent angles of the whole piece, then samples one
 * cubic Bézier a span. Through joins the runs of an open line into one curve.
 */
namespace Vantor.Bakery.People;

// Curves through written points.
sealed partial class PenCurve
{
    /// <summary>One open curve through all knots, corners included.</summary>
    public static PenCurve Through(IReadOnlyList<Knot> knots)
    {
        var whole = new PenCurve();
        foreach (PenCurve run in Runs(knots, false))
        {
            // Each run begins on the point where the last one ended, so a corner stands twice,
            // with no length between.
            whole.Points.AddRange(run.Points);
            whole.Widths.AddRange(run.Widths);
        }
        return whole;
    }

    public static List<PenCurve> Runs(IReadOnlyList<Knot> knots, bool closed)
    {
        var list = knots.ToList();
        if (closed)
        {
            int first = list.FindIndex(k => k.Corner);
            if (first < 0) return [Smooth(list, true)];
            // The list now starts and ends at a corner: with corners B and D, A B C D becomes B C
            // D A B, cut into B C D and D A B.
            list = [.. list[first..], .. list[..(first + 1)]];
        }
        var runs = new List<PenCurve>();
        for (int start = 0, i = 1; i < list.Count; i++)
            if (list[i].Corner || i == list.Count - 1)
            {
                runs.Add(Smooth(list[start..(i + 1)], false));
                start = i;
            }
        return runs;
    }

    /// <summary>Hobby's spline: the tangents are chosen so that curvature is nearly equal on both sides of every knot.</summary>
    static PenCurve Smooth(List<Knot> knots, bool loop)
    {
        int count = knots.Count, spans = loop ? count : count - 1;
        Vector2 Chord(int i) => knots[(i + 1) % count].At - knots[i % count].At;
        float[] turn = new float[count], leave = new float[count];
        for (int i = loop ? 0 : 1; i < spans; i++)
        {
            Vector2 a = Chord(i + count - 1), b = Chord(i);
            turn[i] = MathF.Atan2(a.X * b.Y - a.Y * b.X, Vector2.Dot(a, b));
        }
        // At a knot, turn, leave and arrive add up to zero, which keeps the tangent unbroken
        // there.
        float Arrive(int i) => -turn[i % count] - leave[i % count];
        const float EndCurl = .6f; // 1 ends on a circle, 0 ends straight
        // Each round uses the newest angles of the neighbours. Two knots keep zero angles: a
        // straight line.
        for (int round = 0; round < 24 && count > 2; round++)
            for (int i = 0; i < count; i++)
                if (!loop && i == 0) leave[0] = Arrive(1) * (2 * EndCurl + 1) / (EndCurl + 2);
                else if (!loop && i == spans) leave[i] = -leave[i - 1] * (2 * EndCurl + 1) / (EndCurl + 2);
                else
                {
                    float before = Chord(i + count - 1).Length() + 1e-4f, after = Chord(i).Length() + 1e-4f;
                    // Three knots with equal chords and a 90 degree turn settle at -45 degrees for
                    // both leave and arrive.
                    leave[i] = (before * Arrive(i + 1) - after * (leave[(i + count - 1) % count] + 2 * turn[i])) / (2 * (before + after));
                }

        var curve = new PenCurve { PenUp = knots[0].PenUp, Loop = loop };
        for (int i = 0; i < spans; i++)
        {
            Knot from = knots[i], to = knots[(i + 1) % count];
            float a = leave[i], b = Arrive(i + 1);
            Vector2 p1 = from.At + Turned(Chord(i), a) * Handle(a, b), p2 = to.At - Turned(Chord(i), -b) * Handle(b, a);
            int steps = Math.Clamp((int)(Chord(i).Length() / 2.5f), 6, 40);
            // Later spans skip k = 0, the end of the span before.
            for (int k = i == 0 ? 0 : 1; k <= steps; k++)
            {
                float t = (float)k / steps, u = 1 - t;
                curve.Points.Add(u * u * u * from.At + 3 * u * u * t * p1 + 3 * u * t * t * p2 + t * t * t * to.At);
                curve.Widths.Add(float.Lerp(from.Width, to.Width, t));
            }
        }
        return curve;
    }

    /// <summary>
    /// The length of a Bézier handle as a share of the chord; zero angles give 2 / 6, a third.
    /// </summary>
    static float Handle(float a, float b) =>
        (2 + 1.4142f * (MathF.Sin(a) - MathF.Sin(b) / 16) * (MathF.Sin(b) - MathF.Sin(a) / 16) * (MathF.Cos(a) - MathF.Cos(b)))
        / (3 + 1.854f * MathF.Cos(a) + 1.146f * MathF.Cos(b));

    static Vector2 Turned(Vector2 v, float angle) => Vector2.Transform(v, Matrix3x2.CreateRotation(angle));
}
