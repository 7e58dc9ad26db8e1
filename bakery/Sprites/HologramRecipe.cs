/*
 * Turns built sprites into textures and materials for the hologram shader. Build gathers the
 * plain, dull and blank lines into one asset in the order of the text, while PreparePerson writes
 * a separate asset for each person. Both go through Prepare, which resamples the picture onto a
 * padded grid, blurs its alpha with two radii and packs the results into the four channels.
 */
using Vantor.Rendering;

namespace Vantor.Bakery.Sprites;

/// <summary>
/// Prepares the pictures that a ".hologram" text lists, a line "sprite PATH" each, or "dull sprite PATH" for one that lies on another and
/// has no glow ("blank" is for graphics without a picture). A prepared texel holds the picture's tone, its edge, its glow and its cover.
/// People are large, so that a line "figure TEXT NAME" or "portrait TEXT NAME" makes an asset of its own at half the size, to be loaded
/// when it is shown.
/// </summary>
public sealed class HologramRecipe : ContentRecipe
{
    const float PaddingShare = 0.12f;
    const int BlurPasses = 3, EdgeRadius = 1;
    const float PersonScale = 0.5f, FullGlow = 1.6f;
    static readonly Vector2 BlankSize = new(64f);

    public override string Ending => ".hologram";
    public override string[] Code => ["bakery/Sprites", "bakery/People", "engine/UI/Shapes"];
    public override int Stage => 1;

    public override void Build(ContentJob job)
    {
        List<Y2KHologramSource.Entry> together = [];
        foreach (Statement line in Statement.Split(job.File, job.Text))
        {
            // Read accepts only the keyword "sprite", so "dull" is taken off first. Where Read
            // faults it returns null, and Prepare makes a blank entry.
            if (line.Keyword is "figure" or "portrait") PreparePerson(job, line);
            else if (line.Keyword == "dull") together.Add(Prepare(SpriteTexels.Read(job, line with { Words = line.Arguments }), glow: 0f));
            else together.Add(Prepare(line.Keyword == "blank" ? null : SpriteTexels.Read(job, line)));
        }
        if (together.Count > 0) job.Write(job.AssetPath, new Y2KHologramSource { entries = [.. together] });
    }

    static void PreparePerson(ContentJob job, Statement line)
    {
        string folder = line.Keyword == "figure" ? "People/Figures/" : "People/Portraits/";
        if (line.Arguments is not [var text, var name] || Assets.Load<Sprite>(folder + name) is not { } picture)
        {
            line.Fault($"expected \"{line.Keyword} TEXT NAME\" with the text that draws the person");
            return;
        }
        job.DependOn(text);
        job.Write($"{job.AssetPath}/{name}", new Y2KHologramSource { entries = [Prepare(new SpriteTexels(picture), PersonScale)] });
    }

    static Y2KHologramSource.Entry Prepare(SpriteTexels picture, float scale = 1f, float glow = FullGlow)
    {
        var size = (picture?.Sprite.Size ?? BlankSize) * scale;
        // A blank is 64 by 64: 0.12 of that is 7.68, so the padding is 8 and the grid 80 by 80.
        int padding = Maths.CeilToInt(Math.Min(size.X, size.Y) * PaddingShare);
        var grid = Int2.Round(size + new Vector2(2 * padding));
        var colors = new Color[grid.X * grid.Y];
        for (int i = 0; i < colors.Length; i++)
        {
            // Counted from the picture's corner, so that texels in the padding fall outside the
            // picture and come out clear.
            var corner = new Vector2(i % grid.X, i / grid.X) - new Vector2(padding);
            colors[i] = picture == null
                ? new Rect(0f, 0f, 1f, 1f).Contains((corner + new Vector2(0.5f)) / size) ? Color.White : Color.Clear
                : Average(picture, corner, size);
        }

        float[] cover = Array.ConvertAll(colors, color => color.A);
        // With a padding of 8 the wide radius is 8 / 3 = 2, and three passes carry it 6 texels,
        // which still fits in the padding.
        float[] near = Blurred(cover, grid, EdgeRadius), around = Blurred(cover, grid, Math.Max(1, padding / BlurPasses));
        var data = new Texture(grid.X, grid.Y, mips: Mips.Authored) { Filter = TextureFilter.Trilinear, Wrap = TextureWrap.Clamp };
        var texels = data.Edit<Color32>();
        // The near blur is about one half at a straight edge, so the second channel is about 1
        // there and 0 deep inside.
        for (int i = 0; i < texels.Length; i++)
            texels[i] = new Color((colors[i].Luminance + colors[i].MaxChannel) / 2f, 2f * (1f - near[i]), glow * around[i], cover[i]);

        data.FillLevels();
        var material = new Material(Assets.Load<Shader>("Shaders/UI/HologramImage"));
        material.Properties.Set(Y2KHologramSource.DataId, data);
        return new()
        {
            source = picture?.Sprite,
            material = material,
            innerUV = new Rect(new Vector2(padding) / (Vector2)grid, size / (Vector2)grid),
            pixelSize = size,
            padding = new Vector2(padding),
        };
    }

    static Color Average(SpriteTexels picture, Vector2 corner, Vector2 size)
    {
        // At half size a texel spans two by two pixels of the sprite, and one of these points
        // falls in each.
        Color At(float x, float y) => picture.At((corner + new Vector2(x, y)) / size);
        return (At(0.25f, 0.25f) + At(0.75f, 0.25f) + At(0.25f, 0.75f) + At(0.75f, 0.75f)) * 0.25f;
    }

    static float[] Blurred(float[] sharp, Int2 grid, int radius)
    {
        // Copied, because the caller blurs the same cover twice and stores it sharp as well. Each
        // pass goes by rows into between and by columns back into values, where the next pass
        // starts.
        float[] values = [.. sharp], between = new float[sharp.Length];
        for (int pass = 0; pass < BlurPasses; pass++)
        {
            for (int y = 0; y < grid.Y; y++)
                BoxBlur.Line(values.AsSpan(y * grid.X), between.AsSpan(y * grid.X), grid.X, 1, radius);
            for (int x = 0; x < grid.X; x++)
                BoxBlur.Line(between.AsSpan(x), values.AsSpan(x), grid.Y, grid.X, radius);
        }

        return values;
    }
}
