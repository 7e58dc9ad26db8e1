namespace Vantor.Bakery.Levels;

// What stands along a railway, and where one crosses the road.
public sealed partial class SitePlanner
{
    /// <summary>Posts stand on the side away from the road, or else they would hide the train.</summary>
    IEnumerable<Candidate> AlongRails(PlacementRule rule)
    {
        float spacing = MathF.Max(rule.spacing, LeastPitch);
        foreach (RailSpans.Line line in RailSpans.Lines)
        {
            int steps = Maths.FloorToInt((line.length - rule.phase) / spacing);
            for (int step = 0; step <= steps; step++)
            {
                Vector3 foot = RailSpans.PointAt(line, rule.phase + step * spacing, out Vector3 along, out int found);
                RailSpans.Sample sample = RailSpans.Samples[found];
                if (sample.state is not (RailState.Track or RailState.Crossing) || sample.sector < 0) continue;
                Vector3 away = new Vector3(along.Z, 0f, -along.X).Normalized() * -RailSpans.RoadSide(sample);
                foot += away * SetBackOf(rule.kind, rule) + Vector3.Down * RailSpans.Style.Kind(line.kind).bedDrop;
                yield return new Candidate(rule.kind, sample.road.along, sample.road.side, Pose: (foot, -away));
            }
        }
    }

    static IEnumerable<Candidate> AtRailCrossings(PlacementRule rule)
    {
        foreach (RailSpans.Crossing crossing in RailSpans.Crossings)
        {
            yield return new(rule.kind, crossing.Along - rule.before, Sides.Left);
            yield return new(rule.kind, crossing.Along + rule.before, Sides.Right);
        }
    }
}
