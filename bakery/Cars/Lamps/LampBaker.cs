/*
 * Paints the masks of one lamp and gathers them with its zones and glow shapes into a
 * CarLightIsland. The constructor fixes the mask size, reads the inner statements into shapes and
 * lists their colours; Bake then only reads that state. The order of the lists matters throughout:
 * a later shape lies over an earlier one, a colour's index in zones is its channel in the zone
 * mask, and a glow's index is its channel in the emission mask. Places are metres from the chart's
 * corner while painting, and shares of the lens's size in what is handed out.
 */
using Vantor.Car.Effects;

namespace Vantor.Bakery.Cars;

/// <summary>
/// Makes the light island of a pair of lamps. What a lens shows is painted into its masks and costs no triangles, so the faces and
/// tails of distant cars are as rich as those of near ones.
/// </summary>
public sealed class LampBaker
{
    const float TexelMetres = .0022f;
    /// <summary>
    /// ZoneSlots is what Store can hold: four channels in each of two tiles.
    /// </summary>
    const int MostTexels = 320, ZoneSlots = 8;

    /// <param name="Hole">The inside of a ring, or null.</param>
    sealed record Shape(LensColour Colour, Outline Outline, Outline Hole, bool IsBowl, bool IsLit)
    {
        /// <summary>
        /// Distances are negative inside an outline. Negating the hole's makes its inside count as
        /// outside, so the larger of the two is negative only within the band of the ring.
        /// </summary>
        public float Distance(Vector2 place) =>
            Hole == null ? Outline.Distance(place) : Math.Max(Outline.Distance(place), -Hole.Distance(place));
    }

    readonly CarStatement lamp;
    readonly Outline lens;
    readonly Vector2 size;
    readonly Int2 tile;
    readonly List<Shape> shapes = [];
    /// <summary>
    /// The lens's own colour stands first, whether or not a shape uses it too.
    /// </summary>
    readonly List<LensColour> zones;

    /// <param name="lens">The lens's outline, in metres from the corner of its chart.</param>
    public LampBaker(CarStatement lamp, Outline lens, Vector2 size)
    {
        (this.lamp, this.lens, this.size) = (lamp, lens, size);
        // Rounds to a multiple of 16 texels: .3 m is 136 texels, or 8.5 blocks, and becomes 144. A
        // lens longer than about .7 m hits the upper limit and gets coarser texels instead of
        // more.
        int Texels(float metres) => Math.Clamp((int)(metres / TexelMetres / 16 + .5f) * 16, 32, MostTexels);
        tile = new Int2(Texels(size.X), Texels(size.Y));
        foreach (var inner in lamp.Inner) ReadShapes(inner);
        zones = [.. shapes.Select(shape => shape.Colour).Prepend(LensColour.Of(lamp)).Distinct()];
        if (zones.Count > ZoneSlots || shapes.Count(shape => shape.IsLit) > CarLightGlowShapeUtility.MaxPackedShapes)
            throw lamp.Error("a lamp has at most eight colours and eight lit shapes");
    }

    public CarLightIsland Bake(string id, CarLightLocation location)
    {
        // This one list goes both into the island and into BakeGlows, which keeps shapes and
        // channels in step.
        List<CarLightGlowShape> glows = [.. shapes.Where(shape => shape.IsLit).Select(GlowOf)];
        return new CarLightIsland
        {
            id = id,
            displayName = id,
            location = location,
            side = CarLightSide.Center,
            baseSignal = CarLightSignal.Custom,
            baseColor = Color.FromRgb(zones[0].Unlit),
            lens = LensSettings(),
            zones = [.. zones.Skip(1).Select(ZoneOf)],
            glowShapes = glows,
            projectionSize = size,
            outline = InChart(lens),
            zoneMask = BakeZones(),
            emissionMask = BakeGlows(glows),
        };
    }

    public LightWeaveSurface BakeLattice(Func<Vector2, Vector3> onLens, int rank) => LensLattice.Bake(lens, size, onLens, rank);

    void ReadShapes(CarStatement inner)
    {
        // One statement may hold several outlines, and each becomes a shape of its own; if lit,
        // each takes one of the eight slots. Outlines are written as shares of the lens and scaled
        // to metres here, whereas the ring's width is in metres already.
        var colour = LensColour.Of(inner);
        float ring = (float)inner.Number("ring", 0);
        bool isBowl = inner.Has("bowl"), isLit = colour.HasBulb & !inner.Has("unlit");
        foreach (var outline in Outline.Read(inner, (x, y) => size * new Vector2((float)x, (float)y), size.Y))
            shapes.Add(new Shape(colour, outline, ring > 0 ? outline.Grown(-ring) : null, isBowl, isLit));
    }

    CarLightLensSettings LensSettings()
    {
        string name = lamp.Word("pattern", nameof(CarLightLensPattern.Smooth));
        if (!Enum.TryParse(name, out CarLightLensPattern pattern)) throw lamp.Error($"'{name}' is no lens pattern");
        return new CarLightLensSettings { pattern = pattern, patternScale = 1 / (float)lamp.Number("pitch", .02), unlitTint = Color.White };
    }

    // Zones keep their own colour whatever the bulb: the glow shapes carry the light.
    CarLightZone ZoneOf(LensColour colour) => new()
    {
        signal = colour.Signal == CarLightSignal.LowBeam ? CarLightSignal.DaytimeRunning : colour.Signal,
        color = Color.FromRgb(colour.Unlit),
        polygon = InChart(shapes.First(shape => shape.Colour == colour).Outline),
    };

    CarLightGlowShape GlowOf(Shape shape)
    {
        // Later shapes without a hole hide the light of this one, so those that touch its box are
        // cut out of it. Rings are passed over, because their outline alone would also cut away
        // what shows through the middle.
        var covers = shapes.Skip(shapes.IndexOf(shape) + 1)
            .Where(later => later.Hole == null && later.Outline.Overlaps(shape.Outline.Min, shape.Outline.Max))
            .Select(later => later.Outline);
        // The count includes the shape itself, so it is at least one. Four alike get a flare of .5
        // each, which keeps a row of small lamps from flaring four times as strongly as one.
        int alike = shapes.Count(other => other.IsLit && other.Colour == shape.Colour);
        return new CarLightGlowShape
        {
            signal = shape.Colour.Signal,
            color = Color.FromRgb(shape.Colour.Lit),
            standbyEmission = shape.Colour.Standby,
            emission = shape.Colour.Emission,
            shape = CarLightGlowShapeType.Polygon,
            polygon = InChart(shape.Outline),
            center = shape.Outline.Centre / size,
            size = shape.Outline.Size / size,
            cutouts = [.. covers.Append(shape.Hole).OfType<Outline>()
                .Select(cover => new CarLightGlowCutout { shape = CarLightGlowShapeType.Polygon, polygon = InChart(cover) })],
            fillMode = CarLightGlowFillMode.HotCenter,
            edgeBrightness = .5f,
            coreFalloff = .8f,
            outerGlow = .09f,
            spread = .03f,
            flareIntensity = 1 / MathF.Sqrt(alike),
        };
    }

    List<Vector2> InChart(Outline outline) => [.. outline.Points.Select(point => point / size)];

    Texture BakeZones()
    {
        // Two tiles hold the eight shares and the third holds relief and the distance from the
        // lens's edge.
        var mask = NewMask(tiles: 3);
        var pixels = mask.Edit<Color32>();
        Span<float> shares = stackalloc float[ZoneSlots];
        float texel = Math.Max(size.X / tile.X, size.Y / tile.Y);
        for (int i = 0; i < tile.X * tile.Y; i++)
        {
            var place = ChartPoint(i) * size;
            shares.Clear();
            shares[0] = 1;
            float relief = 1;
            foreach (var shape in shapes)
            {
                if (!shape.Outline.Overlaps(place - new Vector2(texel), place + new Vector2(texel))) continue;
                // Cover is .5 on the outline itself, and reaches 1 half a texel inside it and 0
                // half a texel outside, which smooths the edges.
                float distance = shape.Distance(place), cover = Maths.Clamp01(.5f - distance / texel);
                // Scaling what lies beneath before adding the cover keeps the sum of the shares at
                // 1: a cover of .25 over the bare lens leaves .75 and .25.
                foreach (ref float share in shares) share *= 1 - cover;
                shares[zones.IndexOf(shape.Colour)] += cover;
                relief = Maths.Lerp(relief, Relief(shape, place, -distance), cover);
            }
            Store(pixels, i, shares);
            float fromEdge = -lens.Distance(place) / CarLightSurfaceSettings.EdgeDistanceEncodingRange;
            // Relief goes above 1, up to 1.3 at a bulb, so it is stored halved; the untouched lens
            // is .5.
            pixels[i + 2 * tile.X * tile.Y] = new Color(relief / 2, fromEdge, 0);
        }
        return mask;
    }

    /// <summary>How much lighter or darker a shape is drawn at a place, which gives a flat lens its depth.</summary>
    static float Relief(Shape shape, Vector2 place, float depth)
    {
        // Runs from -1 to 1 across the shape's box, with up positive. Depth is in metres inwards
        // from the shape's edge, so rims keep their width on shapes of any size.
        var local = (place - shape.Outline.Centre) / shape.Outline.Size * 2;
        float rim = Maths.Lerp(.72f, 1, Maths.SmoothRamp(.001f, .004f, depth));
        // A flat shape gets a darker band along its bottom, below about a third of the way from
        // its middle to its lower edge.
        if (!shape.IsBowl) return rim * Maths.Lerp(.8f, 1.04f, Maths.SmoothRamp(-.42f, -.32f, local.Y));

        // A reflector mirrors the world upside down: dark above, bright below, and the bulb in the middle.
        float bulb = ((place - shape.Outline.Centre) / Math.Min(shape.Outline.Size.X, shape.Outline.Size.Y) * 2).Length();
        // The layers are laid from the outside in, each over the one before: the mirrored bowl, a
        // bright lip along the edge, a dark ring round the bulb, and last the bulb. Another order
        // would let the bowl or the lip paint over the bulb.
        float bowl = Maths.Lerp(1.1f, .52f, Maths.SmoothRamp(.05f, .15f, local.Y + .35f * local.X * local.X - .15f * local.X));
        bowl = Maths.Lerp(1.05f, bowl, Maths.SmoothRamp(.007f, .009f, depth));
        bowl = Maths.Lerp(.42f, bowl, Maths.SmoothRamp(.36f, .42f, bulb));
        return rim * Maths.Lerp(1.3f, bowl, Maths.SmoothRamp(.24f, .3f, bulb));
    }

    Texture BakeGlows(List<CarLightGlowShape> glows)
    {
        const float plainLens = .58f;    // the pattern value that leaves a weight as it is
        var mask = NewMask(tiles: 2);
        var pixels = mask.Edit<Color32>();
        Span<float> weights = stackalloc float[CarLightGlowShapeUtility.MaxPackedShapes];
        for (int i = 0; i < tile.X * tile.Y; i++)
        {
            var point = ChartPoint(i);
            for (int k = 0; k < glows.Count; k++)
            {
                // The box test spares the costlier weight for texels beyond the glow's spread;
                // those stay at 0.
                bool isNear = CarLightGlowShapeUtility.BoxDistance(point - glows[k].center, glows[k].size / 2) < glows[k].spread;
                weights[k] = isNear ? CarLightGlowShapeUtility.BakedWeight(glows[k], point, plainLens) : 0;
            }
            Store(pixels, i, weights);
        }
        return mask;
    }

    Texture NewMask(int tiles) => new(tile.X, tile.Y * tiles, TextureFormat.Rgba8, Mips.Automatic) { Filter = TextureFilter.Bilinear };

    /// <summary>
    /// Takes the middle of a texel, counted row by row: in a tile 64 wide, texel 65 lies at 1.5 /
    /// 64 across and in the second row.
    /// </summary>
    Vector2 ChartPoint(int texel) => new((texel % tile.X + .5f) / tile.X, (texel / tile.X + .5f) / tile.Y);

    void Store(Span<Color32> pixels, int texel, ReadOnlySpan<float> eight)
    {
        // Each Vector4 takes the first four values of its span, so the span must hold at least
        // eight. The second four go to the same place one tile further on.
        pixels[texel] = (Color)new Vector4(eight);
        pixels[texel + tile.X * tile.Y] = (Color)new Vector4(eight[4..]);
    }
}
