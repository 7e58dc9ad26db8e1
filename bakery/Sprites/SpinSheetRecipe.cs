/*
 * Renders a turning coin by sampling a flat sprite, without any geometry. Build finds the frame
 * and angle for each texel of the sheet, Texel averages sample points inside it, and Look decides
 * what one point sees: the face, the edge behind it, or nothing.
 */
namespace Vantor.Bakery.Sprites;

/// <summary>Paints the sprite that a ".spin" text names as a thick coin that turns once, in frames that run from the top left.</summary>
public sealed class SpinSheetRecipe : ContentRecipe
{
    const int Columns = 8, Rows = 6, CellSize = 80, SamplesEachWay = 2, EdgeLayers = 8;
    const float CoinShare = 0.9f, Thickness = 0.14f, NarrowestFace = 0.06f, EdgeShade = 0.75f;

    public override string Ending => ".spin";
    public override string[] Code => ["bakery/Sprites"];
    public override int Stage => 1;

    public override void Build(ContentJob job)
    {
        // Only the first line counts. An empty text, or a first line that Read faults, writes no
        // asset.
        if (Statement.Split(job.File, job.Text).Select(line => SpriteTexels.Read(job, line)).FirstOrDefault() is not { } coin) return;

        var sheet = new Texture(Columns * CellSize, Rows * CellSize, mips: Mips.Authored) { Filter = TextureFilter.Trilinear };
        var texels = sheet.Edit<Color32>();
        for (int i = 0; i < texels.Length; i++)
        {
            var (y, x) = Math.DivRem(i, sheet.Width);
            // Texel rows count from the bottom, so y = 479 lies in the first row of frames. The 48
            // frames are 7.5 degrees apart and end at 352.5, so a loop does not show the first
            // twice.
            int frame = (Rows - 1 - y / CellSize) * Columns + x / CellSize;
            texels[i] = Texel(coin, new Vector2(x % CellSize, y % CellSize), Vector2.FromAngle(360f * frame / (Columns * Rows)));
        }

        sheet.FillLevels();
        job.Write(job.AssetPath, sheet);
    }

    static Color Texel(SpriteTexels coin, Vector2 corner, Vector2 facing)
    {
        var sum = Vector4.Zero;
        for (int i = 0; i < SamplesEachWay * SamplesEachWay; i++)
        {
            var within = (new Vector2(i % SamplesEachWay, i / SamplesEachWay) + new Vector2(0.5f)) / SamplesEachWay;
            var color = Look(coin, ((corner + within) / CellSize - new Vector2(0.5f)) / CoinShare, facing);
            sum += new Vector4(color.Rgb, 1f) * color.A;
        }

        // Colour is weighted by alpha, so clear samples thin the texel without tinting it; the
        // floor keeps an empty one from dividing by zero.
        return new Color(sum.AsVector3() / Math.Max(sum.W, 0.001f), sum.W / (SamplesEachWay * SamplesEachWay));
    }

    // The edge is a pile of darker copies behind the face.
    static Color Look(SpriteTexels coin, Vector2 point, Vector2 facing)
    {
        // The width is absolute, so the back shows the same picture unmirrored, and its floor
        // keeps the division below away from zero. The sign turns the pile round once the coin is
        // past edge-on.
        float width = Math.Max(Math.Abs(facing.X), NarrowestFace), depth = Thickness * facing.Y * Maths.Sign(facing.X);
        for (int layer = 0; layer <= EdgeLayers; layer++)
        {
            float shift = depth * (0.5f - layer / (float)EdgeLayers);
            var color = coin.At(point.WithX((point.X - shift) / width) + new Vector2(0.5f));
            if (color.A > 0.5f) return color.Brightened(layer > 0 ? EdgeShade : 0.8f + 0.2f * width).WithAlpha(1f);
        }

        return Color.Clear;
    }
}
