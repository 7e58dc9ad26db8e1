namespace Vantor.Bakery.Levels;

/// <summary>Finds the faults of a level that show only once its road is laid: where it crosses or crowds itself, or is too steep.</summary>
public static class RoadChecks
{
    /// <summary>Between the asphalt of two stretches: room for a rail, a wall and a row of trees.</summary>
    const float LeastGap = 8f;

    /// <summary>A little more than a leg may climb, since fitting the legs to their anchors adds some.</summary>
    const float SteepestGrade = 0.105f;

    public static void Run(LevelSource source, LevelLayout layout)
    {
        LevelGeometry g = layout.Geometry;
        HashSet<(string, string)> reported = [];
        List<int> near = [];
        for (int i = 0; i < g.SampleCount && g.Next(i) >= 0; i++)
        {
            float grade = MathF.Abs(g.Sample(g.Next(i)).position.Y - g.Sample(i).position.Y) / g.Step(i, g.Next(i));
            if (grade > SteepestGrade && LegOf(source, g, i) is var steep && reported.Add((steep.Name, null)))
                source.Fault(steep.Line, $"fitted to its anchor, this leg has a grade of {grade * 100f:0.#} %",
                    "lower g, or mend the anchor's height");

            near.Clear();
            g.SamplesNear(g.Sample(i).Plan, 2f * Widest(g, i) + LeastGap, near);
            foreach (int j in near.Where(j => j < i && g.RouteGap(i, j) > 2f * LevelGeometry.OtherStretchRoute(g.Step(i, j))))
            {
                RoadCourse.Leg leg = LegOf(source, g, i), other = LegOf(source, g, j);
                if (!reported.Add((leg.Name, other.Name))) continue;
                source.Fault(leg.Line, $"this leg crosses or crowds \"{other.Name}\" (line {other.Line})",
                    $"keep {LeastGap} m between their edges");
            }
        }
    }

    /// <summary>The leg that a sample lies on.</summary>
    public static RoadCourse.Leg LegOf(LevelSource source, LevelGeometry g, int sample) =>
        source.Course.LegAt(source.Course.NodeMetres[g.SegmentOf(sample)]);

    static float Widest(LevelGeometry g, int i) => MathF.Max(g.Sample(i).widthLeft, g.Sample(i).widthRight);
}
