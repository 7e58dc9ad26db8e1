/*
 * Works out the height of the land and the distance to the shore, wholly within the constructor,
 * whose steps build on each other. The shore comes first, then the lowland measured from it, then
 * the upland mask and the rough shape. Height starts as a coarse copy of that shape and is eroded
 * and doubled in turn, after which volcanoes, roads, the garage's yard and the shore are worked
 * into the finished grid. The passes' lines are fixed throughout: the land is bent to the roads,
 * not the roads to the land.
 */
namespace Vantor.Bakery.CityMap;

/// <summary>A rough shape from the plan, worn by rain on ever finer grids and pulled to the roads after every few steps.</summary>
public sealed class MapLand
{
    /// <summary>
    /// Two calls of Refine must lead from Coarse to Fine, because CutBenches uses Height's node
    /// numbers in fields of Fine cells.
    /// </summary>
    const int Coarse = 256, Fine = 1024;
    const float PlainHeight = 2f, UpliftShare = 0.016f, SightSlope = 0.6f;

    readonly MapPlan plan;
    readonly MapPass[] passes;
    readonly Vector3[] roadPoints;
    /// <summary>
    /// What the land should broadly look like; Erode takes its uplift from it and measures against
    /// it what the rain has removed.
    /// </summary>
    readonly MapField shape;
    readonly MapField lowland;    // metres to the flat land of towns and banks, negative on it
    readonly MapField upland;     // 0 there, 1 in the hills

    public MapLand(MapPlan plan, MapPass[] passes, Vector3 garage)
    {
        (this.plan, this.passes) = (plan, passes);
        roadPoints = [.. passes.SelectMany(pass => pass.Line)];
        Shore = DrawShore();
        lowland = new MapField(plan.Area, Fine / 2).Fill((place, _) => LowlandDistance(place));
        upland = new MapField(plan.Area, Fine / 2).Fill((place, _) => Maths.SmoothRamp(0f, 130f, lowland.At(place)));
        shape = new MapField(plan.Area, Coarse).Fill((place, _) => RoughHeight(place));
        // The wide pull shifts whole hillsides, and each narrower one measures afresh what is
        // still missing close to the road.
        foreach (float reach in new[] { 420f, 200f, 120f }) PullToRoads(shape, reach);
        ClearSight(shape);

        Height = new MapField(plan.Area, Coarse).Fill((place, _) => shape.At(place) * (0.7f + 0.6f * Swell(place, 420f, 2)));
        Erode(rounds: 10, time: 1f);
        Refine(roughness: 50f);
        ClearSight(Height);
        Erode(rounds: 4, time: 0.5f);
        Refine(roughness: 16f);
        Erode(rounds: 2, time: 0.3f);
        // Where upland is 0 this leaves exactly PlainHeight, whatever erosion did there.
        Height.Fill((place, height) => PlainHeight + MathF.Max(height, 0f) * upland.At(place));
        foreach (Vector4 volcano in plan.volcanoes) RaiseVolcano(volcano);
        PullToRoads(Height, 40f);
        ClearSight(Height);
        CutBenches(garage);
        // Comes last so that nothing lifts the water again: the height is 0 up to 4 m inland and
        // untouched from 24 m.
        Height.Fill((place, height) => height * Maths.SmoothRamp(4f, 24f, Shore.At(place)));
    }

    public MapField Height { get; private set; }

    /// <summary>Metres to the water's edge, negative on the water.</summary>
    public MapField Shore { get; }

    public Vector3 Ground(Vector2 place, float lift = 0f) => place.AtHeight(Height.At(place) + lift);

    /// <summary>Noise in 0..1 with one swell in so many metres.</summary>
    public float Swell(Vector2 place, float metres, int octaves = 1) =>
        Noise.Fractal(place.X / metres + plan.seed * 7.3f, place.Y / metres + metres, octaves);

    MapField DrawShore()
    {
        const float Reach = 700f;
        // Nodes that no water reaches keep this value and so count as far inland.
        var plain = new MapField(plan.Area, Fine / 2).Fill((_, _) => Reach);
        foreach (Vector3[] chain in plan.waters)
        {
            Vector3[] curve = MapCurves.Through(chain, 110f);
            // Z holds half the water's width. At 100 m from the middle of a water with Z = 40 the
            // value is 60, and the smallest value wins where waters meet.
            foreach (var (a, b) in curve.Zip(curve.Skip(1)))
                plain.Stamp(a.XY, b.XY, MathF.Max(a.Z, b.Z) + Reach, (node, distance, along) =>
                    plain.Values[node] = MathF.Min(plain.Values[node], distance - Maths.Lerp(a.Z, b.Z, along)));
        }
        // Islands must follow the waters, since they take the larger value and so lift land out of
        // what was just flooded.
        foreach (Vector4 island in plan.islands)
            plain.Stamp(island.AsVector2(), island.AsVector2(), island.W + Reach, (node, distance, _) =>
                plain.Values[node] = MathF.Max(plain.Values[node], island.W - distance));
        // Noise pushes the shore about without changing the width of a river.
        return new MapField(plan.Area, Fine).Fill((place, _) => MathF.Abs(plain.At(place)) > 300f
            ? plain.At(place)
            : plain.At(place + new Vector2(Swell(place, 330f, 3) - 0.5f, Swell(place, 310f, 3) - 0.5f) * 260f));
    }

    float LowlandDistance(Vector2 place)
    {
        float town = plan.districts.Min(district => Vector2.Distance(place, district.at) - district.radius * 0.9f);
        bool onIsland = plan.islands.Any(island => Vector2.Distance(place, island.AsVector2()) < island.W + 150f);
        // Noise makes the flat strip along the water 12 to 122 m wide; islands have none, so they
        // rise straight from the shore.
        float bank = onIsland ? 0f : 12f + 110f * Maths.InverseLerp(0.4f, 0.6f, Swell(place, 700f));
        return MathF.Min(town + (Swell(place, 260f, 2) - 0.5f) * 220f, Shore.At(place) - bank);
    }

    float RoughHeight(Vector2 place)
    {
        float inland = MathF.Max(lowland.At(place), 0f);
        float valleys = MathF.Abs(Swell(place, 1900f, 2) - 0.5f) * 5f;
        // Starts at 0 on the edge of the lowland and nears its full height further in: 480 m
        // inland it has 63% of it. Valley floors lie where the noise crosses one half, and there
        // the full height is only 40.
        float height = (1f - MathF.Exp(-inland / 480f)) * (40f + 420f * (1f - MathF.Exp(-valleys * 1.6f)));
        foreach (Vector4 peak in plan.peaks.Concat(plan.islands))
        {
            float share = Maths.Clamp01(1f - Vector2.Distance(place, peak.AsVector2()) / peak.W);
            // A peak can raise the land but not lower it, and 100 m from the lowland it may reach
            // no more than 70 m, which avoids cliffs beside towns and shores.
            height = MathF.Max(height, MathF.Min(Maths.Lerp(height, peak.Z, share), inland * 0.7f));
        }
        return height;
    }

    void Refine(float roughness)
    {
        // Taken from the old field before Height is replaced, because the noise below changes
        // heights while it is being added. Flat ground gets no noise, and slopes above 0.6 get no
        // more than that.
        MapField slope = new MapField(plan.Area, Height.Side - 1).Fill((place, _) => MathF.Min(Height.Slope(place).Length(), 0.6f));
        Height = Height.Doubled();
        Height.Fill((place, height) => height + (Swell(place, Height.Cell * 4.3f) - 0.5f) * roughness * slope.At(place));
    }

    // After each round the broad height that the rain took is given back, so that only its valleys remain.
    void Erode(int rounds, float time)
    {
        const int StepsARound = 5;
        // Zero marks the lowland. The added 40 keeps the uplift above zero in the hills even where
        // the shape is flat.
        var uplift = new MapField(plan.Area, Height.Side - 1)
            .Fill((place, _) => lowland.At(place) > 0f ? (shape.At(place) + 40f) * UpliftShare : 0f);
        Height.Fill((place, height) => uplift.At(place) > 0f ? height : 0f);
        // Made anew in each call, as Refine has put another field into Height since the last one.
        var erosion = new MapErosion(Height, uplift);
        for (int round = 0; round < rounds; round++)
        {
            for (int step = 0; step < StepsARound; step++) erosion.Step(time);
            // The blur hides narrow valleys from this measure, so they are not filled up again.
            MapField lost = new MapField(plan.Area, Coarse).Fill((place, _) => shape.At(place) - Height.At(place)).Blurred(200f);
            // Low spots get back less: at height 60 under a shape of 100 the share is 60 / 120,
            // one half.
            Height.Fill((place, height) => height + lost.At(place) * Maths.Clamp01(height / (shape.At(place) + 20f)) * upland.At(place));
            PullToRoads(Height, 120f);
        }
    }

    // Spreads what the land misses the roads by over their surroundings.
    void PullToRoads(MapField land, float reach)
    {
        // A short reach needs smaller cells, or the blur would spread far wider than asked.
        int cells = reach < 100f ? Fine / 2 : Coarse;
        MapField misses = new(plan.Area, cells), weights = new(plan.Area, cells);
        foreach (Vector3 point in roadPoints)
        {
            misses.Values[misses.NodeAt(point.XZ)] += point.Y - land.At(point.XZ);
            weights.Values[weights.NodeAt(point.XZ)] += 1f;
        }
        (misses, weights) = (misses.Blurred(reach), weights.Blurred(reach));
        // Keeps the division below from meeting zero where no road is near, and lets the pull fade
        // out with distance.
        float slack = 0.02f * misses.Cell * misses.Cell / reach;
        // Dividing by the blurred count turns sums into a mean, so closely set points pull no
        // harder than sparse ones.
        misses.Fill((place, miss) => miss / (weights.At(place) + slack) * upland.At(place));
        land.Fill((place, height) => MathF.Max(height + misses.At(place), 0f));
    }

    void RaiseVolcano(Vector4 volcano) => Height.Stamp(volcano.AsVector2(), volcano.AsVector2(), volcano.W, (node, distance, _) =>
    {
        Vector2 place = Height.PlaceOf(node), outward = (place - volcano.AsVector2()).Normalized();
        float share = distance / volcano.W, ribs = MathF.Abs(Swell(outward * 520f + place * 0.7f, 300f, 3) - 0.5f);
        // The larger of the two terms is smallest at share 0.065, which makes a rim there at about
        // 89% of Z around a crater floor at 79%. The ribs vanish at the centre and at the foot.
        float cone = volcano.Z * MathF.Pow(1f - MathF.Max(share, 0.13f - share), 1.7f) - ribs * 330f * MathF.Sqrt(share) * (1f - share);
        float old = Height.Values[node] * Maths.SmoothRamp(0.3f, 1f, share);
        Height.Values[node] = MathF.Max(old, cone * Maths.SmoothRamp(0f, 300f, Shore.At(place)));
    });

    // Nothing may stand between a road and the camera.
    void ClearSight(MapField land)
    {
        const float Reach = 420f, Width = 160f;
        foreach (Vector3 point in roadPoints.Where((_, index) => index % 4 == 0))
            land.Stamp(point.XZ, point.XZ - new Vector2(0f, Reach), Width, (node, aside, along) =>
            {
                // The ceiling climbs from the road towards lower z and to both sides. At 100 m
                // along and 50 m aside it stands 60 + 50 = 110 m above the point.
                float highest = point.Y + along * Reach * SightSlope + aside * (0.7f + aside * 0.006f);
                land.Values[node] = MathF.Min(land.Values[node], highest);
            });
    }

    void CutBenches(Vector3 garage)
    {
        const float Level = 7f, Blend = 26f, Yard = 46f;
        // Nodes without a road keep Blend as their distance, so the ramp below leaves their height
        // alone and their level of 0 never shows.
        MapField nearest = new MapField(plan.Area, Fine).Fill((_, _) => Blend), level = new(plan.Area, Fine);
        // Points are paired within each pass, so that no bench joins the end of one road to the
        // start of the next.
        foreach (var (a, b) in passes.SelectMany(pass => pass.Line.Zip(pass.Line.Skip(1))))
            Height.Stamp(a.XZ, b.XZ, Blend, (node, distance, along) =>
            {
                if (distance < nearest.Values[node]) (nearest.Values[node], level.Values[node]) = (distance, Maths.Lerp(a.Y, b.Y, along));
            });
        // Runs after all segments are in, so each node is blended once, towards its nearest road:
        // level up to 7 m, natural again from 26 m.
        for (int node = 0; node < Height.Values.Length; node++)
            Height.Values[node] = Maths.Lerp(level.Values[node], Height.Values[node], Maths.SmoothRamp(Level, Blend, nearest.Values[node]));
        // Follows the roads so that the yard wins where they meet; it is flat to 46 m and blends
        // out by about 101 m.
        Height.Stamp(garage.XZ, garage.XZ, Yard * 2.2f, (node, distance, _) =>
            Height.Values[node] = Maths.Lerp(garage.Y, Height.Values[node], Maths.SmoothRamp(Yard, Yard * 2.2f, distance)));
    }
}
