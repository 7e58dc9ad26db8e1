/*
 * Draws the texture of a patterned finish over the base that BuildMesh has laid. AddPattern
 * chooses by layer number, and NoPattern matches no case and adds nothing. Carbon, forged and
 * brushed pieces take their colour from the ramp through Lit, over a ramp that AddRampBands has
 * toned down, so that they stand out. Plastic lays its own flat base instead.
 */
namespace Vantor.UI.Widgets;

public sealed partial class PaintSampleGraphic
{
    const int CarbonLayer = 0, ForgedLayer = 1, BrushedLayer = 2, PlasticLayer = 4;
    const int PatternTows = 16, BrushedStrips = 28, ForgedChipsPerSquare = 70, PlasticFlecks = 90;
    const float PatternShade = 0.35f, PatternDim = 0.62f, CarbonDim = 0.8f;

    void AddPattern(PaintSampleMesh sample)
    {
        switch (pattern)
        {
            case CarbonLayer: AddCarbon(sample); break;
            case ForgedLayer: AddForged(sample, new Random(seed ^ 0x5F0E)); break;
            case BrushedLayer: AddBrushed(sample, new Random(seed ^ 0x3B1D)); break;
            case PlasticLayer: AddPlastic(sample, new Random(seed)); break;
        }
    }

    /// <summary>
    /// The ramp is read at each corner's height, so the gloss runs on through the separate pieces.
    /// </summary>
    Func<Vector2, Color> Lit(float tone) => at => RampAt(at.Y).Brightened(tone);

    // A twill: each tow runs over two and under two.
    void AddCarbon(PaintSampleMesh sample)
    {
        // At a height of 160 a cell is 10 and the gap 1, so a tow measures 18 by 8.
        float cell = sample.Bounds.Height / PatternTows, gap = Math.Max(0.08f * cell, 1f);
        float along = 2f * cell - 2f * gap, across = cell - 2f * gap;
        // Starts outside the bounds, so that tows cut by the left and lower edges are drawn too;
        // the mesh clamps them.
        for (int row = -1; row <= PatternTows; row++)
        {
            for (int column = -2; column <= Maths.CeilToInt(sample.Bounds.Width / cell) + 1; column++)
            {
                var corner = sample.Bounds.Min + new Vector2(column, row) * cell + new Vector2(gap);
                // Phase 0 starts a tow across the cells of phases 0 and 1, and phase 3 one up
                // through the phase 2 cell above it. Each cell is thus covered once, and the weave
                // steps sideways by one per row.
                int phase = Maths.Wrap(column - row, 4);
                if (phase == 0) sample.AddRect(new Rect(corner, new Vector2(along, across)), Lit(1f));
                if (phase == 3) sample.AddRect(new Rect(corner, new Vector2(across, along)), Lit(CarbonDim));
            }
        }
    }

    void AddForged(PaintSampleMesh sample, Random random)
    {
        // The count follows the shape: 70 chips for a square, 140 for a sample twice as wide as
        // high.
        for (int i = Maths.RoundToInt(sample.Bounds.Width * ForgedChipsPerSquare / Math.Max(sample.Bounds.Height, 1f)); i > 0; i--)
        {
            var centre = sample.At(random.NextSingle(), random.NextSingle());
            var along = Vector2.FromAngle(random.Range(0f, 180f)) * sample.Bounds.Height * random.Range(0.07f, 0.13f);
            var across = along.Perpendicular * random.Range(0.4f, 0.65f);
            var color = Lit(random.NextSingle() < 0.5f ? 1f : 0.82f);
            sample.AddQuad(centre - along - across, centre - along + across, centre + along + across, centre + along - across, color);
        }
    }

    void AddBrushed(PaintSampleMesh sample, Random random)
    {
        // Strips are at least 1 high, so a sample 14 high gets 14 of them, not 28.
        float height = Math.Max(sample.Bounds.Height / BrushedStrips, 1f);
        for (float y = sample.Bounds.YMin; y < sample.Bounds.YMax; y += height)
            sample.AddRect(sample.Bounds with { Y = y, Height = height }, Lit(random.Range(0.77f, 1f)));
    }

    void AddPlastic(PaintSampleMesh sample, Random random)
    {
        // Mixes in 22% of a grey of the same luminance, which dulls the colour but hardly its
        // brightness.
        var dull = Color.Lerp(paint, new Color(new Vector3(paint.Luminance)), 0.22f);
        AddFlatBand(sample, dull);
        for (int i = 0; i < PlasticFlecks; i++)
            sample.AddDiamond(sample.At(random.NextSingle(), random.NextSingle()), new Vector2(random.Range(2f, 3.5f)),
                dull.Brightened(0.55f));
        sample.AddBand(0.8f, 1f, Light(0f), Light(0.14f));
    }
}
