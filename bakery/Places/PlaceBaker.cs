/*
 * Turns the solids under a root into lit patches, a light map, a reflection and cards, and hangs
 * the finished Place on the root. Bake runs the steps in a fixed order over two shared fields: it
 * fills patches, builds the tracer from what casts shadow, lays out the charts, and then lights
 * each patch through LightChart or LightCorners. Both give the patch its MeanLight, which the
 * reflection reads. The meshes come after that, when patches and map are complete.
 */
namespace Vantor.Bakery.Places;

/// <summary>Bakes the light of a place: large patches get charts in a light map, small ones are lit at their corners.</summary>
sealed partial class PlaceBaker(Node root, PlaceWords words)
{
    const int MapWidth = 512, LongestChart = 240, TexelRays = 4, CornerRays = 8, MiddleTurn = 4;
    const float TexelsPerMetre = 9f, FloorTexelsPerMetre = 13f, FullDetailWithin = 11f, Inset = 0.02f;
    const float SmallPatch = 0.55f, SmallCurve = 1.5f, LeastTree = 3.5f;
    const int LeafClumps = 36;

    readonly Material surface = Assets.Load<Material>("Materials/Places/Surface");
    List<Patch> patches;
    LightTracer tracer;

    public void Bake()
    {
        Material plain = Assets.Load<Material>("Materials/Basic/Plain");
        List<MeshRenderer> solids = root.FindAllInChildren<MeshRenderer>();
        patches = [.. solids.SelectMany(solid => Patch.Of(solid, material => material == plain ? surface : material))];
        solids.ForEach(solid => solid.DestroyNow());
        patches.RemoveAll(patch => patch.Kind == BakeKind.Lit && patch.Normal.Y < -0.99f && patch.Centre.Y < 0.03f);

        // This query is lazy: TreeOf runs it on the next line, while the shade patches are still
        // in the list. They cast their shadow and are then removed.
        var blockers = patches.Where(patch => patch.Kind is BakeKind.Lit or BakeKind.Shade).SelectMany(PositionsOf);
        tracer = new LightTracer(TreeOf(blockers.Concat(words.Cards.SelectMany(CrownOf)).Concat(Ground())), [.. words.Lamps]);
        patches.RemoveAll(patch => patch.Kind == BakeKind.Shade);

        Texture map = words.Place.lightMap = LayOutCharts();
        foreach (Patch patch in patches.Where(patch => patch.TakesLight))
            patch.MeanLight = patch.HasChart ? LightChart(patch, map) : LightCorners(patch);
        words.Place.reflection = BakeReflection();
        WriteMeshes(map);
        WriteCards();
        root.Add(words.Place);
    }

    static IEnumerable<Vector3> PositionsOf(Patch patch) => patch.Corners.Select(corner => corner.Position);

    /// <summary>
    /// The indices just count up, so triangle n is corners 3n to 3n + 2; BakeReflection relies on
    /// that.
    /// </summary>
    static TriangleTree TreeOf(IEnumerable<Vector3> corners)
    {
        Vector3[] positions = [.. corners];
        return new TriangleTree(positions, [.. Enumerable.Range(0, positions.Length)]);
    }

    // One triangle stands for the floor and all the paint on it.
    static Vector3[] Ground() => [new(-200f, 0f, -100f), new(0f, 0f, 200f), new(200f, 0f, -100f)];

    // A tree's card casts nothing, so loose triangles in its crown dapple the ground.
    static IEnumerable<Vector3> CrownOf(Card card)
    {
        // The place seeds the chance, so a tree gets the same crown in every bake. The lowest bit
        // is set because a xorshift that starts at 0 stays at 0.
        var chance = new Xorshift(Noise.Hash((int)(card.Centre.X * 9f), (int)(card.Centre.Z * 9f)) | 1u);
        var crown = new Vector3(card.Size.X, card.Size.Y * 0.8f, card.Size.X) * 0.4f;
        for (int i = 0; i < LeafClumps && card.Size.Y > LeastTree && IsPlant(card); i++)
        {
            Vector3 clump = card.Centre + Vector3.Up * card.Size.Y * 0.1f + chance.InsideSphere() * crown;
            for (int corner = 0; corner < 3; corner++) yield return clump + chance.OnSphere() * card.Size.X * 0.2f;
        }
    }

    static bool IsPlant(Card card) => Patch.KindOf(card.Material) == BakeKind.Lit;

    // Charts lie in rows, the tallest first. A patch's corners lie on texel centres, so they need no margin. Texel 0 stays black.
    Texture LayOutCharts()
    {
        List<Patch> large = patches.FindAll(patch => patch.TakesLight && patch.Length > (patch.IsFlat ? SmallPatch : SmallCurve));
        foreach (Patch patch in large)
        {
            // Detail thins out with distance from the origin: a wall 22 away gets 9 * 11 / 22 =
            // 4.5 texels a metre.
            float density = patch.Kind == BakeKind.Floor ? FloorTexelsPerMetre
                : TexelsPerMetre * MathF.Min(1f, FullDetailWithin / patch.Centre.Length());
            if (MathF.Min(patch.Size.X, patch.Size.Y) < 1f / TexelsPerMetre) density /= 3f;
            // The extra texel is there because both ends lie on texel centres: 2 metres at 9 a
            // metre make 18 steps and so 19 texels.
            int Texels(float metres) => Math.Min(Maths.CeilToInt(metres * density) + 1, LongestChart);
            patch.ChartSize = new Int2(Texels(patch.Size.X), Texels(patch.Size.Y));
        }
        (int x, int y, int nextRow) = (2, 0, 2);
        foreach (Patch patch in large.OrderByDescending(patch => patch.ChartSize.Y))
        {
            if (x + patch.ChartSize.X > MapWidth) (x, y) = (0, nextRow);
            patch.ChartAt = new Int2(x, y);
            (x, nextRow) = (x + patch.ChartSize.X, Math.Max(nextRow, y + patch.ChartSize.Y));
        }
        return new Texture(MapWidth, nextRow, TextureFormat.RgbaHalf);
    }

    Vector4 LightChart(Patch patch, Texture map)
    {
        (int width, int height) = patch.ChartSize;
        bool takesTurns = width > 3 && height > 3;
        // The margin is a share of the patch, 0.005 for 4 metres, and stops at a half so that
        // Clamp's lower bound can't pass its upper one.
        Vector2 margin = Vector2.Min(new Vector2(Inset) / patch.Size, new Vector2(0.5f));
        var light = new Vector4[width * height];
        for (int i = 0; i < light.Length; i++)
        {
            (int y, int x) = Math.DivRem(i, width);
            Vector2 share = Vector2.Clamp(new Vector2(x / (width - 1f), y / (height - 1f)), margin, Vector2.One - margin);
            // The texels of a 3 by 3 block take turns 0 to 8, and the averaging below blends them;
            // x 4, y 5 takes 1 + 2 * 3 = 7. A chart too narrow for that uses the middle turn and
            // more rays.
            light[i] = takesTurns
                ? tracer.LightAt(patch.PointAt(share), patch.NormalAt(share), x % 3 + y % 3 * 3, TexelRays)
                : tracer.LightAt(patch.PointAt(share), patch.NormalAt(share), MiddleTurn, CornerRays);
        }
        for (int pass = 0; pass < 2 && takesTurns; pass++) light = Averaged(Averaged(light, 1, width), width, height);

        Span<Half> texels = map.Edit<Half>();
        for (int i = 0; i < light.Length; i++)
        {
            int texel = (patch.ChartAt.Y + i / width) * MapWidth + patch.ChartAt.X + i % width;
            // The map holds the square root of the light, but the mean returned is of the light
            // itself; ToneOf takes its own root.
            for (int channel = 0; channel < 4; channel++) texels[4 * texel + channel] = (Half)MathF.Sqrt(light[i][channel]);
        }
        return light.Aggregate(Vector4.Add) / light.Length;
    }

    // The mean of three in a row; at the rim the three move inwards, so that every turn still counts once.
    static Vector4[] Averaged(Vector4[] light, int stride, int count)
    {
        var mean = new Vector4[light.Length];
        for (int i = 0; i < light.Length; i++)
        {
            // In a row of 5, places 0 and 4 move to 1 and 3 and so average 0 to 2 and 2 to 4. A
            // count under 3 would break the Clamp; takesTurns rules it out.
            int place = i / stride % count, middle = i + (Math.Clamp(place, 1, count - 2) - place) * stride;
            mean[i] = (light[middle - stride] + light[middle] + light[middle + stride]) / 3f;
        }
        return mean;
    }

    // A flat patch is lit once, in its middle: it is one tone, as a painter would have it.
    Vector4 LightCorners(Patch patch)
    {
        Vector3 centre = PositionsOf(patch).Aggregate(Vector3.Add) / patch.Corners.Length;
        Vector4? all = patch.IsFlat ? tracer.LightAt(centre, patch.Normal, MiddleTurn, CornerRays) : null;
        // Light already on a corner is kept. A curved patch is sampled three tenths of the way to
        // its centre, off the edge.
        foreach (Corner corner in patch.Corners)
            corner.Light ??= all ?? tracer.LightAt(Vector3.Lerp(corner.Position, centre, 0.3f), corner.Normal, MiddleTurn, CornerRays);
        return patch.Corners[0].Light.Value;
    }
}
