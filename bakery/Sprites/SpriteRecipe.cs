namespace Vantor.Bakery.Sprites;

/// <summary>
/// Paints a ".sprites" text into one atlas. The sheet lies at the text's path, and each sprite below that path under its name.
/// The format is described in docs/ui.md.
/// </summary>
public sealed class SpriteRecipe : ContentRecipe
{
    // Room for the smaller mip levels, in which neighbours would otherwise run into each other.
    const int Margin = 16;
    const int AtlasWidth = 1024;

    public override string Ending => ".sprites";
    public override string[] Code => ["bakery/Sprites", "engine/UI/Shapes"];

    public override void Build(ContentJob job)
    {
        var drawings = SpriteDrawing.Read(Statement.Split(job.File, job.Text));
        var cells = Arrange(drawings, out var size);
        var atlas = new Texture(size.X, size.Y, mips: Mips.Authored) { Filter = TextureFilter.Trilinear };
        Parallel.For(0, drawings.Count, i => Paint(drawings[i], cells[i], atlas));
        atlas.FillLevels();
        job.Write(job.AssetPath + " Atlas", atlas);

        var sheet = new SpriteSheet();
        for (int i = 0; i < drawings.Count; i++)
        {
            var texels = new Rect(cells[i] + Int2.One * Margin, drawings[i].Texels);
            sheet.sprites.Add(new Sprite(atlas, texels, drawings[i].Border * drawings[i].Density));
            job.Write($"{job.AssetPath}/{drawings[i].Name}", sheet.sprites[^1]);
        }
        job.Write(job.AssetPath, sheet);
    }

    static Int2 CellSize(SpriteDrawing drawing) => drawing.Texels + Int2.One * (2 * Margin);

    static List<Int2> Arrange(List<SpriteDrawing> drawings, out Int2 size)
    {
        var cells = new List<Int2>();
        var pen = Int2.Zero;
        size = Int2.One;
        foreach (var cell in drawings.Select(CellSize))
        {
            if (pen.X > 0 && pen.X + cell.X > AtlasWidth) pen = new Int2(0, size.Y);
            cells.Add(pen);
            pen.X += cell.X;
            size = new Int2(Math.Max(size.X, pen.X), Math.Max(size.Y, pen.Y + cell.Y));
        }
        return cells;
    }

    static void Paint(SpriteDrawing drawing, Int2 corner, Texture atlas)
    {
        var (width, height) = CellSize(drawing);
        var toCell = Matrix3x2.CreateScale(drawing.Density, -drawing.Density) * Matrix3x2.CreateTranslation(width / 2f, height / 2f);
        var premultiplied = new Vector4[width * height];
        foreach (var layer in drawing.Layers)
        {
            float[] coverage = new Outline([.. layer.Contours]).Transformed(toCell).Coverage(width, height);
            var paint = layer.Color is { } color ? new Vector4(color.Rgb, 1f) : Vector4.Zero;
            for (int i = 0; i < coverage.Length; i++)
                premultiplied[i] = Vector4.Lerp(premultiplied[i], paint, coverage[i] * (layer.Color?.A ?? 1f));
        }

        // Filtering mixes clear texels into the edge, so they take the colour that lies outermost: the first one painted.
        var fringe = (drawing.Layers.FirstOrDefault()?.Color ?? Color.White).WithAlpha(0f);
        var texels = atlas.Edit<Color32>();
        for (int i = 0; i < premultiplied.Length; i++)
        {
            var texel = premultiplied[i];
            texels[(corner.Y + i / width) * atlas.Width + corner.X + i % width] =
                texel.W > 0.002f ? new Color(texel.AsVector3() / texel.W, texel.W) : fringe;
        }
    }
}
