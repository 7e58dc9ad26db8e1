namespace Vantor.Bakery.CityMap;

/// <summary>Paints the two maps that the land's shader reads. They hold light data, not colour.</summary>
public sealed class MapPainter
{
    const float ShoreRange = 64f, VergeReach = 60f;

    // From the left and a little behind.
    static readonly Vector3 ToMoon = Vector3.Normalize(new Vector3(-1f, 0.62f, 0.2f));

    readonly MapPlan plan;
    readonly MapLand land;
    readonly MapParts parts;
    readonly MapField light, steepness, near, around, glow, verge;

    public MapPainter(MapPlan plan, MapLand land, MapPass[] passes, MapParts parts)
    {
        (this.plan, this.land, this.parts) = (plan, land, parts);
        MapField spill = parts.Glow.Resampled(512).Blurred(110f);
        glow = new MapField(plan.Area, 1024).Fill((place, _) => parts.Glow.At(place) * 0.66f + spill.At(place) * 0.85f);
        MapField fine = land.Height.Doubled(), smooth = land.Height.Blurred(10f), shadow = CastShadows();
        around = land.Height.Resampled(256).Blurred(160f);
        near = land.Height.Resampled(512).Blurred(40f);
        steepness = new MapField(plan.Area, 1024).Fill((place, _) => smooth.Slope(place).Length());
        light = new MapField(plan.Area, 2048).Fill((place, _) =>
        {
            Vector2 slope = fine.Slope(place) * 1.6f;
            float height = fine.At(place), facing = Vector3.Dot(Vector3.Normalize((-slope).AtHeight(1f)), ToMoon);
            float crest = Maths.ClampSigned((height - near.At(place)) / 22f), lit = Maths.SmoothRamp(-16f, 2f, height - shadow.At(place));
            float exposed = Maths.ClampSigned((height - around.At(place)) / 90f);
            float moon = 0.24f + facing * 0.17f + MathF.Max(facing, 0f) * 0.4f * lit + crest * 0.13f + exposed * 0.08f;
            return moon + Paddy(place, height);
        });
        verge = new MapField(plan.Area, 1024).Fill((_, _) => VergeReach);
        foreach (MapPass pass in passes) verge.Approach(pass.Line, VergeReach);
        verge.Fill((_, distance) => 1f - distance / VergeReach);
    }

    public float LamplightAt(Vector2 place) => glow.At(place);

    /// <summary>Red: moonlight. Green: verge below 0.25, rock and snow above. Blue: mist. Alpha: lamplight.</summary>
    public Texture Ground() => Paint(2048, place =>
        new Color(light.At(place), 0.25f + 0.75f * Bareness(place) - 0.25f * verge.At(place), Hollow(place), glow.At(place)));

    /// <summary>Red: moonlight. Green: how thick the woods stand. Blue: the way to the shore. Alpha: lamplight mirrored in water.</summary>
    public Texture Woods()
    {
        MapField mirrored = Mirrored();
        return Paint(1024, place =>
            new Color(light.At(place), Thickness(place), 0.5f + land.Shore.At(place) / (2f * ShoreRange), mirrored.At(place)));
    }

    // Flat land outside the towns is a patchwork of flooded fields, each mirroring more or less of the sky.
    float Paddy(Vector2 place, float height)
    {
        float flat = 1f - Maths.InverseLerp(8f, 14f, height);
        if (flat == 0f || land.Shore.At(place) < 0f) return 0f;
        Vector2 plot = new(place.X * 0.019f + place.Y * 0.009f, place.Y * 0.03f - place.X * 0.014f);
        plot.X += Noise.Hash(Maths.FloorToInt(plot.Y), 7) % 8 / 8f;
        var cell = Int2.Floor(plot);
        bool dyke = plot.X - cell.X < 0.12f || plot.Y - cell.Y < 0.18f;
        float shine = dyke ? -0.22f : Noise.Hash(cell.X, cell.Y) % 3 * 0.19f - 0.2f;
        return shine * flat * (1f - Maths.InverseLerp(0.1f, 0.25f, glow.At(place)));
    }

    // The height below which a place lies in shadow, swept across the land from the moon's side.
    MapField CastShadows()
    {
        MapField height = land.Height, shadow = new(plan.Area, height.Side - 1);
        float drift = ToMoon.Z / -ToMoon.X, fall = height.Cell * ToMoon.Y / -ToMoon.X * 0.7f;
        float Top(int x, int z) => MathF.Max(height[x, z], shadow[x, z]);
        for (int x = 1; x < height.Side; x++)
            for (int z = 0; z < height.Side; z++)
                shadow.Values[z * height.Side + x] = Maths.Lerp(Top(x - 1, z), Top(x - 1, z + 1), drift) - fall;
        return shadow;
    }

    // 0.3 and more is rock, 0.7 and more snow.
    float Bareness(Vector2 place)
    {
        float height = land.Height.At(place), crest = (height - around.At(place)) / 100f;
        float rock = Maths.SmoothRamp(0.8f, 1.15f, steepness.At(place) + crest * 0.25f) * 0.5f;
        foreach (Vector4 volcano in plan.volcanoes)
            if (Vector2.Distance(place, volcano.AsVector2()) < volcano.W * 0.6f)
                return Maths.InverseLerp(0.25f, 0.62f, (height + (near.At(place) - height) * 9f) / volcano.Z);
        return rock;
    }

    float Hollow(Vector2 place)
    {
        float height = land.Height.At(place);
        float wisps = land.Swell(place * new Vector2(0.45f, 1f), 150f, 2) * 2.4f - 0.35f;
        float layer = Maths.Clamp01(1.15f - height / 210f) * Maths.Clamp01(0.4f + height / 40f);
        return Maths.Clamp01((around.At(place) - height) / 42f * wisps) * layer * Maths.Clamp01(1f - glow.At(place) * 4f);
    }

    float Thickness(Vector2 place)
    {
        float wild = Maths.Lerp(0.2f, 0.66f, Maths.SmoothRamp(6f, 18f, land.Height.At(place)));
        float woods = Maths.Clamp01(0.5f + (land.Swell(place, 240f, 2) + wild - 0.96f) * 7f) * 0.97f + 0.03f;
        float room = Maths.InverseLerp(5f, 16f, MathF.Min(parts.Taken.At(place), land.Shore.At(place)));
        return woods * room * (1f - Maths.InverseLerp(0.2f, 0.36f, Bareness(place)));
    }

    // Lamplight runs from its source towards the camera, further in some columns than in others.
    MapField Mirrored()
    {
        var mirrored = new MapField(plan.Area, 1024);
        for (int x = 0; x < mirrored.Side; x++)
        {
            float carried = 0f, keep = 0.86f + 0.11f * (Noise.Hash(x, 6) % 100) / 100f;
            for (int z = mirrored.Side - 1; z >= 0; z--)
                mirrored.Values[z * mirrored.Side + x] = carried = MathF.Max(carried * keep, parts.Glow[x, z]);
        }
        return mirrored;
    }

    // Without mips: a texel is about a pixel at the far end of the zoom, and plain reads are much cheaper in software.
    Texture Paint(int size, Func<Vector2, Color> paint)
    {
        var texture = new Texture(size, size) { DrawnOnly = true };
        Span<Color32> texels = texture.Edit<Color32>();
        for (int y = 0; y < size; y++)
            for (int x = 0; x < size; x++) texels[y * size + x] = paint(plan.Area.PointAt(new Vector2(x + 0.5f, y + 0.5f) / size));
        return texture;
    }
}
