/*
 * Resolves the railways of a layout in a scope of its own and reports where they break the rail
 * style's limits. Run walks the samples of a line, keeps the worst grade, radius and gap to the
 * road with their places, and then raises at most one fault for each limit. MetresOf turns a
 * sample into metres along the course, so that a fault can name the place.
 */
namespace Vantor.Bakery.Levels;

/// <summary>Finds where a railway is too steep, too tight or too near the road for a train.</summary>
public static class RailChecks
{
    /// <summary>Short kinks come from the road's own nodes and do not show.</summary>
    const float Base = 24f;

    public static void Run(LevelSource source, LevelLayout layout)
    {
        using LevelScope scope = LevelScope.Open();
        RailSpans.Resolve(layout.Data, new RailRoad(layout));
        if (RailSpans.Style is not { } style) return;
        foreach (RailSpans.Line line in RailSpans.Lines)
        {
            var (number, name, _) = source.Rails[line.record];
            var samples = RailSpans.SamplesOf(line);
            float steepest = 0f, tightest = float.PositiveInfinity, nearest = float.PositiveInfinity;
            string steepAt = "", tightAt = "", nearAt = "";
            for (int i = 0; i < samples.Length; i++)
            {
                RailSpans.Sample sample = samples[i];
                string place = sample.sector < 0 ? $"{sample.distance:0} m" : source.Course.NameOf(MetresOf(source, layout, sample));
                Vector3 run = RailSpans.PointAt(line, sample.distance + Base, out _, out _) - sample.position;
                // A rise of 0.6 m over 24 m gives 0.025, or 2.5 %. The floor of 1 m prevents a
                // division by zero when both points coincide on the map. RadiusAt takes an index
                // among the samples of all lines, hence line.first.
                float grade = MathF.Abs(run.Y) / MathF.Max(run.XZ.Length(), 1f), radius = RailSpans.RadiusAt(line, line.first + i);
                if (grade > steepest) (steepest, steepAt) = (grade, place);
                if (radius < tightest) (tightest, tightAt) = (radius, place);
                // Near a crossing the rails have to meet the road, so samples within 40 m of one
                // are left out.
                bool beside = sample.state is RailState.Track or RailState.Bridge
                    && !RailSpans.Crossings.Exists(crossing => MathF.Abs(crossing.Along - sample.road.along) < 40f);
                if (beside && sample.road.lateral - sample.road.roadHalf is var gap && gap < nearest) (nearest, nearAt) = (gap, place);
            }
            if (steepest > style.maxGrade)
                source.Fault(number, $"\"{name}\" climbs {steepest * 100f:0.#} % at {steepAt}", $"keep it below {style.maxGrade * 100f:0.#} %");
            if (tightest < style.minRadius)
                source.Fault(number, $"\"{name}\" bends with a radius of {tightest:0} m at {tightAt}", $"spread its points to reach {style.minRadius:0} m");
            if (nearest < style.roadClearance)
                source.Fault(number, $"\"{name}\" runs {nearest:0.#} m beside the asphalt at {nearAt}", $"keep {style.roadClearance} m");
        }
    }

    static float MetresOf(LevelSource source, LevelLayout layout, in RailSpans.Sample sample)
    {
        int segment = layout.Geometry.SegmentOf(sample.road.sample);
        // A node at 120 m and a sample 15 m past it give 135 m.
        return source.Course.NodeMetres[segment] + layout.Context.Delta(layout.Context.along[layout.Geometry.SegmentStart(segment)], sample.road.along);
    }
}
