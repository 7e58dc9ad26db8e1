/*
 * Fills a square texture with four independent channels of layered noise. Build checks the
 * settings and calls Sample for each byte; Sample adds up octaves, and Octave blends values drawn
 * by hashing the corners of a grid. The tile has no seam because corners are wrapped before
 * hashing, which needs a whole number of cells across it.
 */
namespace Vantor.Bakery.Textures;

/// <summary>
/// Builds a ".noise" text into a square tile that repeats without a seam. The text is JSON: the size, and what each of the four
/// channels holds.
/// </summary>
public sealed class NoiseTileRecipe : ContentRecipe
{
    enum Kind { Gradient, Value }

    sealed class Tile
    {
        public int size = 256, seed;
        public Channel[] channels = [];
    }

    sealed class Channel
    {
        public Kind kind;

        /// <summary>Swells across the tile; each further octave is twice as fine and half as strong.</summary>
        public int cells = 8, octaves = 1;

        public float middle = 0.5f, contrast = 1f;
    }

    public override string Ending => ".noise";
    public override string[] Code => ["bakery/Textures/NoiseTileRecipe.cs"];

    public override void Build(ContentJob job)
    {
        var tile = Definitions.Fill(new Tile(), job.Text, job.File);
        // The wrapping in Corner divides by the cell count, so zero cells must be turned away
        // here.
        if (tile.size is < 1 or > 2048 || tile.channels.Length != 4 || tile.channels.Any(channel => channel.cells < 1))
        {
            job.Fault(1, "expected a size of 1 to 2048 and four channels of at least one cell");
            return;
        }
        var texture =
            new Texture(tile.size, tile.size, mips: Mips.Authored) { Wrap = TextureWrap.Repeat, Filter = TextureFilter.Bilinear };
        var bytes = texture.Edit<byte>();
        for (int i = 0; i < bytes.Length; i++)
        {
            var (row, column) = Math.DivRem(i / 4, tile.size);
            // Four bytes make a texel, so i / 4 is the texel and i % 4 the channel; the channel
            // also enters the seed, so equal settings still give different noise.
            bytes[i] = Color32.ToByte(Sample(tile.channels[i % 4], new Vector2(column, row) / tile.size, 4 * tile.seed + i % 4));
        }
        texture.FillLevels();
        job.Write(job.AssetPath, texture);
    }

    static float Sample(Channel channel, Vector2 place, int seed)
    {
        float sum = 0f, weights = 0f;
        for (int octave = 0; octave < channel.octaves; octave++)
        {
            float weight = 1f / (1 << octave);
            // Three octaves weigh 1, 0.5 and 0.25, and the sum is divided by 1.75 below.
            sum += weight * Octave(channel.kind, place, channel.cells << octave, 16 * seed + octave);
            weights += weight;
        }
        // With no octaves both sums are 0; the floor of 1 avoids 0 / 0 and leaves the plain
        // middle.
        return channel.middle + channel.contrast * sum / Math.Max(weights, 1f);
    }

    /// <summary>About -0.5 to 0.5.</summary>
    static float Octave(Kind kind, Vector2 place, int cells, int seed)
    {
        var point = place * cells;
        var (x, y) = ((int)point.X, (int)point.Y);
        float Row(int row) => Maths.SmootherStep(Corner(x, row), Corner(x + 1, row), point.X - x);
        return Maths.SmootherStep(Row(y), Row(y + 1), point.Y - y);

        float Corner(int column, int row)
        {
            // Only the hash sees the wrapped corner: with 8 cells, corner 8 draws the same as
            // corner 0. The offset below keeps the unwrapped one, or the last cell would measure
            // from the far side of the tile.
            float draw = Noise.Hash(column % cells + 4099 * seed, row % cells) / (float)uint.MaxValue;
            return kind == Kind.Value ? draw - 0.5f : Vector2.Dot(Vector2.FromAngle(360f * draw), point - new Vector2(column, row));
        }
    }
}
