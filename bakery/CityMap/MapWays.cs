/*
 * Lays the city map's highways, railways and country roads, and hands their lines, piers, lamps
 * and light pools to the shared MapParts. Build runs the steps in a needed order. Viaducts come
 * first and enter their decks in parts.Taken, which the route search of the country roads then
 * reads as a toll. Each country road adds its points to lanes, so that a later one can end on it.
 * The lamps along the passes come last, since they look for places that none of these have taken.
 * The random draws share one generator seeded from the plan, so changing their number or order
 * changes what follows.
 */
namespace Vantor.Bakery.CityMap;

/// <summary>Highways and railways on piers, and country roads that find their own way up the land.</summary>
public sealed class MapWays(MapPlan plan, MapLand land, MapPass[] passes, MapParts parts, MapTowns towns)
{
    public const float DeckHeight = 24f;

    /// <summary>
    /// A grade equal to EasyGrade doubles the price of a metre: at 0.15 the climb adds 1, at 0.30
    /// it adds 4.
    /// </summary>
    const float PassReach = 240f, LaneReach = 80f, EasyGrade = 0.15f;

    static readonly Color Rails = Color.FromRgb(0x5CA8F0);

    /// <summary>
    /// These are 16 steps: the eight neighbours and the eight knight's moves, which allow finer
    /// headings. Offsets with both parts even are left out, as they only double a shorter step or
    /// stand still, and standing still would make the run in FindWay zero.
    /// </summary>
    static readonly Int2[] Moves =
    [
        .. from x in Enumerable.Range(-2, 5) from z in Enumerable.Range(-2, 5) where x % 2 != 0 || z % 2 != 0 select new Int2(x, z),
    ];

    readonly MapField coarse = land.Height.Resampled(512);
    readonly List<Vector2> lanes = [];
    Xorshift chance = new(Noise.Hash(plan.seed, 3));

    public void Build()
    {
        foreach (Vector2[] highway in plan.highways) Viaduct(highway, MapParts.LineKind.Highway, DeckHeight, 6f);
        foreach (Vector2[] railway in plan.railways) Viaduct(railway, MapParts.LineKind.Railway, 13f, 3.6f);
        foreach (Vector2[] road in plan.roads) CountryRoad(road);
        foreach (MapPass pass in passes) Roadside(pass.Line);
    }

    // The deck keeps its height, so where the land rises above it there is a tunnel.
    void Viaduct(Vector2[] through, MapParts.LineKind kind, float height, float halfWidth)
    {
        Vector3[] deck = MapCurves.Through([.. through.Select(place => place.AtHeight(height))], 24f);
        bool lit = kind == MapParts.LineKind.Highway;
        parts.Line([.. MapCurves.Thinned(deck, 1f, 150f).Select(index => deck[index])], kind, halfWidth, lit ? MapParts.Sodium : Rails);
        for (int i = 1; i < deck.Length; i++)
        {
            // Inside a tunnel the stretch gets no pier, lamp or pool, and claims no ground in
            // Taken. The line itself was already drawn whole.
            if (land.Height.At(deck[i].XZ) > height) continue;
            parts.Taken.Approach([deck[i - 1], deck[i]], 50f, halfWidth);
            if (lit) parts.Pool(deck[i - 1].XZ, deck[i].XZ, 36f, 0.7f);
            if (i % 2 == 1) continue;
            Vector3 foot = deck[i].WithY(0f), side = new(2f, 0f, 0f), top = deck[i] - new Vector3(0f, 2f, 0f);
            parts.Face([foot - side, top - side, top + side, foot + side], MapParts.Concrete.WithAlpha(0f), lit ? 0f : MapParts.Unlit);
            if (lit) parts.Light(deck[i] + new Vector3(0f, 8f, 0f), MapParts.Sodium.WithAlpha(0f), 8f);
        }
    }

    void CountryRoad(Vector2[] through)
    {
        // The ends are joined before this road enters lanes, so it cannot join itself. At least
        // two places are needed, or the inner range fails.
        Vector2[] stops = [Joined(through[0]), .. through[1..^1], Joined(through[^1])];
        // FindWay leaves out both ends of a leg, so the stops in between only steer the road and
        // are not points of it.
        Vector2[] way = [stops[0], .. stops.Zip(stops.Skip(1), FindWay).SelectMany(leg => leg), stops[^1]];
        way = CornersCut(CornersCut(way));
        // Each round works in place, so a point already feels its moved predecessor. The two ends
        // stay fixed, which keeps the junctions closed.
        for (int round = 0; round < 5; round++)
            for (int i = 1; i < way.Length - 1; i++) way[i] = (way[i - 1] + way[i] + way[i + 1]) / 3f;
        lanes.AddRange(way);
        Vector3[] road = [.. way.Select(place => land.Ground(place, 1f))];
        Vector3[] drawn = [.. MapCurves.Thinned(road, 0.8f, 90f).Select(index => road[index])];
        parts.Line(drawn, MapParts.LineKind.Lane, 2.4f, MapParts.Sodium.WithAlpha(0.7f));
        parts.Taken.Approach(road, 40f, 2f);
        for (int i = 3; i < road.Length; i += 6)
        {
            parts.Light(road[i] + new Vector3(0f, 6f, 0f), MapParts.Sodium.WithAlpha(0f), 6.5f);
            parts.Pool(way[i], way[i], 22f, 0.75f);
            Vector2 axis = MapCurves.Tangent(road, i).XZ.Normalized();
            Vector2 plot = way[i] + axis.Perpendicular * 19f * Maths.Sign(chance.NextSigned());
            bool level = MathF.Abs(land.Height.At(plot) - road[i].Y) < 4f && land.Shore.At(plot) > 12f && parts.Taken.At(plot) > 10f;
            // The last draw happens only on a level, free plot, so the land also decides how far
            // the generator advances.
            if (level && road[i].Y < 90f && chance.Next01() < 0.6f) towns.House(plot, axis);
        }
    }

    /// <summary>
    /// Each pair gives the points at a quarter and three quarters of its length: 0 and 8 become 2
    /// and 6. With the ends kept, n points become 2n.
    /// </summary>
    static Vector2[] CornersCut(Vector2[] way) =>
        [way[0], .. way.Zip(way.Skip(1), (a, b) => new[] { (3f * a + b) / 4f, (a + 3f * b) / 4f }).SelectMany(pair => pair), way[^1]];

    // Lamps that wake with their stage, on alternate sides.
    void Roadside(Vector3[] line)
    {
        for (int i = 0, side = 1; i < line.Length; i += chance.Range(9, 22), side = -side)
        {
            Vector2 place = line[i].XZ + MapCurves.Tangent(line, i).XZ.Perpendicular * side * chance.Range(16f, 34f);
            if (parts.Taken.At(place) > 9f) parts.Light(land.Ground(place, 12f), MapParts.Sodium.WithAlpha(1f), chance.Range(6f, 9f));
        }
    }

    /// <summary>
    /// A pass wins over a lane whatever their distances: a pass point 200 away is taken before a
    /// lane point 10 away. With neither in reach, the end stays where it was planned.
    /// </summary>
    Vector2 Joined(Vector2 end) =>
        Nearest(passes.SelectMany(pass => pass.Line, (_, point) => point.XZ), end, PassReach) ?? Nearest(lanes, end, LaneReach) ?? end;

    static Vector2? Nearest(IEnumerable<Vector2> points, Vector2 end, float reach) => points
        .Where(point => Vector2.Distance(point, end) < reach)
        .Select(point => (Vector2?)point)
        .MinBy(point => Vector2.Distance(point!.Value, end));

    // The cheapest way, where a metre costs more by the square of its grade: on a steep face that makes hairpins.
    List<Vector2> FindWay(Vector2 from, Vector2 to)
    {
        int start = coarse.NodeAt(from), goal = coarse.NodeAt(to);
        Dictionary<int, (float Cost, int From)> best = new() { [start] = (0f, start) };
        HashSet<int> done = [];
        PriorityQueue<int, float> open = new([(start, 0f)]);
        while (open.TryDequeue(out int node, out _) && node != goal)
        {
            // A node is queued again whenever a cheaper way to it turns up, so its older entries
            // are dropped here.
            if (!done.Add(node)) continue;
            foreach (Int2 move in Moves)
            {
                Vector2 place = coarse.PlaceOf(node) + (Vector2)move * coarse.Cell;
                int next = coarse.NodeAt(place);
                float run = ((Vector2)move).Length() * coarse.Cell, grade = (coarse.Values[next] - coarse.Values[node]) / run;
                float toll = (land.Shore.At(place) < 14f ? 6f : 0f) + (parts.Taken.At(place) < 30f ? 5f : 0f);
                toll += Maths.Square(land.Swell(place, 130f) * 2.6f);
                // A run of 100 at a grade of 0.3 near a taken place costs 100 * (1 + 4 + 5) =
                // 1000, before any toll for shore or swell. No step is forbidden, only made dear.
                float cost = best[node].Cost + run * (1f + Maths.Square(grade / EasyGrade) + toll);
                if (best.TryGetValue(next, out var known) && known.Cost <= cost) continue;
                best[next] = (cost, node);
                // A metre costs at least 1, so the straight distance to the end does not
                // overestimate what is left, apart from the rounding to nodes.
                open.Enqueue(next, cost + Vector2.Distance(place, to));
            }
        }
        List<Vector2> way = [];
        // Walks back from the goal, putting each node in front. If start and goal share a node,
        // the way is empty.
        for (int node = best[goal].From; node != start; node = best[node].From) way.Insert(0, coarse.PlaceOf(node));
        return way;
    }
}
