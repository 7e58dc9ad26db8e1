/*
 * Turns a JSON sheet of motifs into a texture and a list of cells that say where each picture
 * lies. Build checks the sheet, paints the variants in parallel and lets Pack set each picture's
 * Corner, which Paste and CellOf read later. Pack must run first, because its result is the
 * texture's height, and FillMips must follow the last Paste, because it derives the coarser levels
 * from level 0. CellOf also has Flank trim the empty sides into a four-cornered hull.
 */
namespace Vantor.Bakery.Painting;

/// <summary>Paints the motifs of an ".atlas" text, which is JSON, and packs them row by row into one texture of light data.</summary>
public sealed class AtlasRecipe : ContentRecipe
{
    public const string CodeFolder = "bakery/Painting";

    /// <summary>
    /// Eight texels between motifs still leave one at level 3, which keeps neighbours from blending
    /// there. Gap is also the smallest side a motif may have.
    /// </summary>
    const int Gap = 8, HeightStep = 64;

    sealed class Sheet
    {
        public int width = 2048;

        /// <summary>Every motif is a strip of the full width that repeats, with no gap to the next.</summary>
        public bool strips;
        public Motif[] motifs = [];
    }

    sealed record Picture(Motif Motif, Color32[] Texels)
    {
        public Int2 Corner { get; set; }
    }

    public override string Ending => ".atlas";
    public override string[] Code => [CodeFolder];

    public override void Build(ContentJob job)
    {
        var sheet = Definitions.Fill(new Sheet(), job.Text, job.File);
        if (sheet.motifs.Length == 0 || sheet.motifs.Any(motif => motif.width > sheet.width || Math.Min(motif.width, motif.height) < Gap))
        {
            job.Fault(1, $"expected motifs of at least {Gap} texels that are no wider than the atlas");
            return;
        }

        // AsOrdered keeps the order of the text although painting is parallel; packing and the
        // list of cells follow it. A count of 3 gives variants 0, 1 and 2.
        Picture[] pictures = [.. sheet.motifs.SelectMany(motif => Enumerable.Range(0, motif.count).Select(variant => (motif, variant)))
            .AsParallel().AsOrdered().Select(each => new Picture(each.motif, MotifPainter.Paint(each.motif, each.variant)))];
        var texture = new Texture(sheet.width, Pack(pictures, sheet), mips: Mips.Authored) { DrawnOnly = true };
        if (sheet.strips) texture.WrapU = TextureWrap.Repeat;
        foreach (var picture in pictures) Paste(picture, texture);
        FillMips(texture);
        job.Write(job.AssetPath, texture);
        job.Write(PaintedAtlas.PathBeside(job.AssetPath),
            new PaintedAtlas { cells = [.. pictures.Select(picture => CellOf(picture, texture))] });
    }

    /// <summary>Gives every picture its corner and returns the height that they need.</summary>
    static int Pack(Picture[] pictures, Sheet sheet)
    {
        int x = 0, y = 0, top = 0, gap = sheet.strips ? 0 : Gap;
        foreach (var picture in pictures)
        {
            // The gap after a picture isn't counted, so one of full width fits. Three of 1024 x
            // 256 on a 2048 sheet each take a row, as 1032 + 1024 is too wide: y is 0, 264 and
            // 528.
            if (x + picture.Motif.width > sheet.width) (x, y) = (0, top);
            picture.Corner = new Int2(x, y);
            x += picture.Motif.width + gap;
            top = Math.Max(top, y + picture.Motif.height + gap);
        }
        // Rounds up to a multiple of HeightStep: 792 becomes 832.
        return (top + HeightStep - 1) / HeightStep * HeightStep;
    }

    static void Paste(Picture picture, Texture texture)
    {
        var (width, corner) = (picture.Motif.width, picture.Corner);
        for (int row = 0; row < picture.Motif.height; row++)
            picture.Texels.AsSpan(row * width, width).CopyTo(texture.Edit<Color32>()[((corner.Y + row) * texture.Width + corner.X)..]);
    }

    /// <summary>
    /// Levels are averaged by coverage and empty texels take the next coarser level's data; otherwise edges would darken.
    /// </summary>
    static void FillMips(Texture texture)
    {
        for (int level = 1; level < texture.LevelCount; level++)
        {
            var fine = texture.Pixels<Color32>(level - 1);
            var coarse = texture.Edit<Color32>(level);
            var (width, height) = texture.SizeOf(level - 1);
            // Both steps are 0 where the finer level is one texel wide or high, so the same texel
            // is read again instead of one outside.
            int right = Math.Min(1, width - 1), up = Math.Min(1, height - 1) * width;
            for (int i = 0; i < coarse.Length; i++)
            {
                var (y, x) = Math.DivRem(i, texture.SizeOf(level).X);
                int first = 2 * (y * width + x);
                coarse[i] = LightCanvas.MeanByCoverage([fine[first], fine[first + right], fine[first + up], fine[first + up + right]]);
            }
        }
        // Runs from coarse to fine after all levels are averaged, so colour spreads down through
        // empty areas one level at a time.
        for (int level = texture.LevelCount - 2; level >= 0; level--)
        {
            var fine = texture.Edit<Color32>(level);
            var coarse = texture.Pixels<Color32>(level + 1);
            var (width, height) = texture.SizeOf(level + 1);
            for (int i = 0; i < fine.Length; i++)
            {
                var (y, x) = Math.DivRem(i, texture.SizeOf(level).X);
                // Alpha stays 0, so the shape is unchanged. The limits matter for odd sizes: in a
                // width of 5, x = 4 would ask for column 2 of 2.
                if (fine[i].A == 0) fine[i] = coarse[Math.Min(y / 2, height - 1) * width + Math.Min(x / 2, width - 1)].WithAlpha(0);
            }
        }
    }

    static PaintedAtlas.Cell CellOf(Picture picture, Texture texture)
    {
        // The uv rectangle runs between the centres of the outer texels, half a texel in from each
        // side, so that filtering at level 0 doesn't reach the neighbours.
        Vector2 size = new(picture.Motif.width, picture.Motif.height), texel = Vector2.One / texture.SizeOf(0);
        var (left, right) = (Flank(picture, fromLeft: true), Flank(picture, fromLeft: false));
        return new PaintedAtlas.Cell
        {
            name = picture.Motif.name,
            uv = new Rect((picture.Corner + new Vector2(0.5f)) * texel, (size - Vector2.One) * texel),
            aspect = size.X / size.Y,
            hull = [new(left.Foot, 0f), new(left.Top, 1f), new(1f - right.Top, 1f), new(1f - right.Foot, 0f)],
        };
    }

    /// <summary>The straight line that cuts the most empty room off one side, as shares of the width at the foot and the top.</summary>
    static (float Foot, float Top) Flank(Picture picture, bool fromLeft)
    {
        // Spare leaves a margin beside the paint. With MostCut below one half, the two flanks
        // can't cross.
        const float Spare = 0.02f, MostCut = 0.48f;
        var (width, height) = (picture.Motif.width, picture.Motif.height);
        float[] free = new float[height];
        for (int row = 0; row < height; row++)
        {
            var line = picture.Texels.AsSpan(row * width, width);
            int empty = fromLeft ? line.IndexOfAnyExcept(Color32.Clear) : width - 1 - line.LastIndexOfAnyExcept(Color32.Clear);
            free[row] = empty < 0 ? 1f : Math.Max(0f, (float)empty / width - Spare);
        }

        // The highest top that keeps the line within the free room of the rows above the foot.
        // With foot 0.1 and 0.2 free at half height, the top may be 0.1 + 0.1 * 2 = 0.3.
        float TopFor(float foot) => Math.Min(MostCut, Enumerable.Range(1, height - 1).Min(row => foot + (free[row] - foot) * height / row));
        // Tries feet in steps of 0.02. The area cut off grows with foot plus top, and a foot of 0
        // qualifies in any picture, so there is a line to choose.
        return Enumerable.Range(0, 25).Select(step => step * MostCut / 24f).Where(foot => foot <= free[0])
            .Select(foot => (Foot: foot, Top: TopFor(foot))).Where(line => line.Top >= 0f).MaxBy(line => line.Foot + line.Top);
    }
}
