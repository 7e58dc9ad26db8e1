namespace Vantor.Bakery.Levels;

// Other stretches of the same road, such as the next leg of a hairpin: the ground stays under them and meets theirs.
public sealed partial class TerrainMesher
{
    const float OtherRoadSearch = 14f, SamePass = 40f;
    const float MidlineSnap = 3f;       // ground that ends this close to the line between two stretches reaches over to it
    const float JoinSnap = 9f;          // the same where slopes are joined
    const float JoinOverlap = 1f;       // legs are never quite parallel, so joined slopes reach a little past the line
    const float JoinFrom = 0.25f;       // the share of the way to the other road from which the ground gives up its own shape
    const float JoinedAt = 0.42f;       // short of half-way, because a tight bend ends the ground early
    const float FullyAbreast = 0.5f;    // the sine of the angle off the road's direction from which a stretch counts in full

    // Road and crow's flight between two points: a right angle makes 1.4 of one by the other, a hairpin 1.6 and more.
    const float LeastDetour = 1.3f, FullDetour = 1.6f;

    /// <summary>The road points that the ground of the row side in hand joins up with, and how strongly.</summary>
    readonly List<(Vector3 position, float weight)> neighbours = [];

    /// <summary>How far away, in widths of the ground, another stretch can still shape it.</summary>
    float NeighbourReach => look.joinSlopes ? 1 / JoinFrom : 2;

    float ReachedToMidline(in Station s, int side, float end)
    {
        float snap = look.joinSlopes ? JoinSnap : MidlineSnap;
        float midline = geo.MidlineToOtherStretch(s.sample, side, end + snap + 1) + (look.joinSlopes ? JoinOverlap : -0.05f);
        return midline > end && midline < end + snap ? midline : end;
    }

    void FindNeighbours(in Station s, int side, float end)
    {
        neighbours.Clear();
        if (!look.joinSlopes) return;

        nearby.Clear();
        geo.SamplesNear(s.center.XZ, end * NeighbourReach, nearby);
        foreach (int i in nearby)
        {
            var position = geo.Sample(i).position;
            float distance = MathF.Max(Vector2.Distance(position.XZ, s.center.XZ), 1);
            float abreast = Maths.SmoothRamp(0, FullyAbreast, s.Lateral(side, position) / distance);
            float weight = abreast * Maths.SmoothRamp(LeastDetour, FullDetour, geo.RouteGap(s.sample, i) / distance);
            if (weight > 0) neighbours.Add((position, weight));
        }
    }

    /// <summary>Leads the ground onto the straight slope between two roads. Half-way both come to the same height.</summary>
    float JoinNeighbours(in Station s, int side, in Profile p, float x, float height)
    {
        var plan = s.Plan(side, x);
        float pull = 0, nearestShare = 0, otherY = 0, votes = 0;
        foreach (var (position, weight) in neighbours)
        {
            float share = x / (x + Vector2.Distance(position.XZ, plan));
            if (share <= JoinFrom) continue;

            // The nearest road all but decides alone, yet the ground does not jump where another becomes the nearest.
            float vote = weight * Maths.Square(Maths.Square(Maths.Square(share / JoinFrom - 1)));
            (otherY, votes) = (otherY + vote * position.Y, votes + vote);
            pull = MathF.Max(pull, weight * Maths.SmoothRamp(JoinFrom, JoinedAt, share));
            nearestShare = MathF.Max(nearestShare, share);
        }
        if (votes < 1e-20f) return height;

        float pastRoadside = Maths.SmoothRamp(p.seatX + p.cutRun + Shoulder, p.end - JoinOverlap, x);
        return Maths.Lerp(height, Maths.Lerp(s.center.Y, otherY / votes, nearestShare), MathF.Min(pull, pastRoadside));
    }

    /// <summary>Keeps the ground below the asphalt of any other pass of the road.</summary>
    float UnderOtherRoads(Vector2 plan, float height, int ownSample)
    {
        const float BesideAsphalt = 1.5f;

        // Each sample answers for the road half-way to the next, and a little more.
        float sampleReach = 0.64f * geo.Settings.maxSampleStep;
        nearby.Clear();
        geo.SamplesNear(plan, OtherRoadSearch, nearby);
        foreach (int i in nearby)
        {
            if (geo.RouteDistance(ownSample, i) < SamePass) continue;

            var other = geo.Sample(i);
            float ahead = Vector2.Dot(other.forward.XZ, plan - other.Plan), lateral = Vector2.Dot(other.right.XZ, plan - other.Plan);
            if (MathF.Abs(ahead) > sampleReach || MathF.Abs(lateral) > other.Width(lateral < 0 ? -1 : 1) + BesideAsphalt) continue;
            height = MathF.Min(height, other.position.Y + lateral * RoadFrame.Slope(other.bank) - look.otherRoadClearance);
        }
        return height;
    }
}
