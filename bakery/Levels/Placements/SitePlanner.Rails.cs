/*
 * Turns the railway lines and their crossings into candidates for Follow. Posts carry a finished
 * pose, so Resolve skips the road's edge rules and Settle has no fallbacks for them; AlongRails
 * therefore checks the distance to the asphalt and does its own shifting. Signs at crossings have
 * no pose and go through the usual road tests.
 */
namespace Vantor.Bakery.Levels;

// What stands along a railway, and where one crosses the road.
public sealed partial class SitePlanner
{
    const float LeastFromAsphalt = 1.2f;

    /// <summary>Posts stand on the side away from the road, or else they would hide the train.</summary>
    List<Candidate> AlongRails(PlacementRule rule)
    {
        List<Candidate> posts = [];
        float spacing = MathF.Max(rule.spacing, LeastPitch);
        foreach (RailSpans.Line line in RailSpans.Lines)
        {
            // A line of 100 m with phase 10 and spacing 40 gives floor(2.25) = 2, so posts at 10,
            // 50 and 90 m. A phase beyond the line's length makes this negative and the line gets
            // none.
            int steps = Maths.FloorToInt((line.length - rule.phase) / spacing);
            for (int step = 0; step <= steps; step++)
            {
                // Where a line crosses the road, a post gives way along the line.
                foreach (float shift in (ReadOnlySpan<float>)[0f, 5f, -5f, 10f, -10f])
                {
                    Vector3 foot = RailSpans.PointAt(line, rule.phase + step * spacing + shift, out Vector3 along, out int found);
                    RailSpans.Sample sample = RailSpans.Samples[found];
                    if (sample.state is not (RailState.Track or RailState.Crossing) || sample.sector < 0) continue;
                    Vector3 away = new Vector3(along.Z, 0f, -along.X).Normalized() * -RailSpans.RoadSide(sample);
                    foot += away * SetBackOf(rule.kind, rule) + Vector3.Down * RailSpans.Style.Kind(line.kind).bedDrop;
                    if (FromAsphalt(sample, foot) < LeastFromAsphalt) continue;
                    posts.Add(new Candidate(rule.kind, sample.road.along, sample.road.side, Pose: (foot, -away)));
                    break;
                }
            }
        }
        return posts;
    }

    static float FromAsphalt(in RailSpans.Sample near, Vector3 point)
    {
        Vector3 right = new Vector3(near.road.forward.Z, 0f, -near.road.forward.X).Normalized();
        // Signed offset from the road's middle, less half its width: side 1, lateral 6, a point 1
        // m further right and a half width of 4 leave 3 m.
        return MathF.Abs(near.road.side * near.road.lateral + Vector3.Dot(point - near.position, right)) - near.road.roadHalf;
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
