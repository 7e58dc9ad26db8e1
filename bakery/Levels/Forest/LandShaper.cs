using Vantor.Environment;

namespace Vantor.Bakery.Levels;

/// <summary>
/// Raises the mountain that a road belongs to. Every piece of the roadside's rim says how the land goes on behind it, up behind
/// a bank and down behind a drop; a point listens to those that are near and face it. Spurs and far ranges are laid on top.
/// </summary>
public sealed class LandShaper
{
    /// <summary>Metres of land round the road, and of a cell.</summary>
    const float Margin = 1350f, Cell = 10f;

    /// <summary>How far the land stays under the roadside's own ground. It must exceed the error of the land's mesh there.</summary>
    public const float Sink = 2.6f;

    const float RimGap = 20f, ExactReach = 110f;

    /// <summary>Further than the exact reach from the road, only every so many points ask the rims.</summary>
    const int Coarseness = 4;

    /// <param name="Climb">From -1 behind a drop to 1 behind a bank.</param>
    readonly record struct Rim(Vector2 Place, Vector2 Outward, float Height, float Climb, int Sample);

    readonly record struct Opinion(float Height, float Distance, int Sample);

    readonly Roadside roadside;
    readonly MountainRule rule;
    readonly Rim[] rims;
    readonly LandGrid land, coarse;
    readonly float offset, valleyFloor;

    LandShaper(Roadside roadside, FoliageMix mix)
    {
        (this.roadside, rule, offset) = (roadside, mix.mountain, mix.seed * 37.7f);
        var g = roadside.Layout.Geometry;
        var samples = Enumerable.Range(0, g.SampleCount).DistinctBy(i => (int)(g.Distance(i) / RimGap));
        rims = [.. samples.SelectMany(i => Sides.Both.ToArray().Select(side => RimAt(g.Sample(i), i, side)))];
        var box = Bounds.Around([.. rims.Select(rim => rim.Place.AtHeight(rim.Height))]);
        float width = Math.Max(box.Size.X, box.Size.Z) + 2f * Margin;
        land = new LandGrid(box.Center.XZ, width, Cell);
        coarse = new LandGrid(box.Center.XZ, width, land.Spacing * Coarseness);
        valleyFloor = box.Min.Y - rule.fall;
    }

    public static LandGrid Shape(Roadside roadside, FoliageMix mix, ParallelOptions threads)
    {
        var shaper = new LandShaper(roadside, mix);
        Parallel.For(0, shaper.coarse.heights.Length, threads, index => Store(shaper.coarse, index, shaper.Ask(shaper.coarse.Plan(index))));
        Parallel.For(0, shaper.land.heights.Length, threads, shaper.Raise);
        foreach (var point in roadside.Points) shaper.land.PressUnder(point - Vector3.Up * Sink);
        return shaper.land;
    }

    static void Store(LandGrid grid, int index, Opinion opinion) =>
        (grid.heights[index], grid.roadDistance[index], grid.nearestSample[index]) = opinion;

    Rim RimAt(in RoadSample road, int sample, int side)
    {
        var rim = roadside.Rims[Sides.Index(side)][sample];
        return new Rim(rim.XZ, road.right.XZ * side, rim.Y, Maths.ClampSigned((rim.Y - road.position.Y + 1.5f) / 8f), sample);
    }

    Opinion Ask(Vector2 point)
    {
        const float Steepness = 0.62f;
        float sum = 0f, weights = 0f, least = float.MaxValue;
        int nearest = 0;
        foreach (ref readonly var rim in rims.AsSpan())
        {
            var away = point - rim.Place;
            float squared = away.LengthSquared() + 1f, distance = MathF.Sqrt(squared);
            if (distance < least) (least, nearest) = (distance, rim.Sample);

            float facing = Math.Max(0f, Vector2.Dot(away, rim.Outward) / distance), reach = rim.Climb > 0f ? rule.rise : rule.fall;
            float weight = (0.02f + facing * facing) / Maths.Square(squared + 30f), run = distance * Steepness;
            sum += weight * (rim.Height + rim.Climb * run * reach / MathF.Sqrt(run * run + reach * reach));
            weights += weight;
        }
        return new Opinion(sum / weights, least, nearest);
    }

    void Raise(int index)
    {
        var point = land.Plan(index);
        var opinion = new Opinion(coarse.HeightAt(point), coarse.Sample(coarse.roadDistance, point),
            coarse.nearestSample[coarse.IndexNear(point)]);
        if (opinion.Distance >= ExactReach)
        {
            Store(land, index, opinion with { Height = WithShores(point, WithRelief(point, opinion)) });
            return;
        }
        var exact = Ask(point);
        exact = exact with { Height = Maths.SmoothStep(exact.Height, opinion.Height, 2f * opinion.Distance / ExactReach - 1f) };
        Store(land, index, roadside.Under(point, out float ground) == Roadside.Surface.None
            ? exact with { Height = WithShores(point, WithRelief(point, exact) - Sink / 2f) }
            : exact with { Height = ground - Sink, Distance = 0f });
    }

    /// <summary>A lake lies in a hollow of its own, whatever the mountain would do there.</summary>
    static float WithShores(Vector2 point, float height)
    {
        const float Bank = 2f, Bed = 5f, Slope = 0.4f, Firm = 20f, Reach = 80f;
        if (!WaterSpans.At(point, out int body, out float inside)) return height;
        float reach = WaterSpans.All[body].distant ? WaterSpans.DistantReach : Reach;
        if (inside < -reach) return height;
        float shore = WaterSpans.All[body].level + Math.Clamp(Bank - inside * Slope, -Bed, 2f * Bank);
        return Maths.Lerp(shore, height, Maths.SmoothRamp(Firm, reach, -inside));
    }

    float WithRelief(Vector2 point, Opinion opinion)
    {
        float spurs = (Ridged(point / 420f) - 0.6f) * 2f * Math.Min(rule.spurs, 0.4f * opinion.Distance);
        float ranges = Maths.Square(Ridged(point / 1500f + Vector2.One * 9f)) * rule.ranges
            * Maths.SmoothRamp(480f, 1150f, opinion.Distance);

        // At its border the land runs out into the mist of the plain.
        var fromMiddle = Vector2.Abs(point - land.Area.Center);
        float inside = Maths.SmoothRamp(0f, 380f, land.Area.Width / 2f - Math.Max(fromMiddle.X, fromMiddle.Y));
        return Maths.Lerp(valleyFloor, opinion.Height + spurs + ranges, inside);
    }

    /// <summary>From 0 in the gullies to 1 on sharp crests.</summary>
    float Ridged(Vector2 place)
    {
        float Crest(float scale) =>
            1f - Math.Min(1f, 3.2f * Math.Abs(Noise.Perlin(place.X * scale + offset, place.Y * scale + scale) - 0.5f));
        return 0.68f * Crest(1f) + 0.23f * Crest(2.3f) + 0.09f * Crest(5.1f);
    }
}
