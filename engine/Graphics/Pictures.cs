namespace Vantor.Engine;

/// <summary>Frames drawn without a display, at <see cref="Screen.Size"/>, for tools and tests.</summary>
public static class Pictures
{
    static readonly Action draw = Draw;
    static RenderTexture? output;

    /// <summary>Runs one frame, draws it and waits until it is finished. It allocates nothing, so it serves for timing.</summary>
    public static void DrawFrame(float seconds = Time.Step)
    {
        using Display.Hold hold = Display.Take();
        GameLoop.RunFrame(seconds, draw);
    }

    /// <summary>Runs one frame and returns what it shows.</summary>
    public static Texture Capture(float seconds = Time.Step)
    {
        DrawFrame(seconds);
        return Read(output!);
    }

    public static Texture Read(RenderTexture target)
    {
        using Display.Hold hold = Display.Take();
        GpuTexture.DrawInto(target);
        return Gpu.ReadPixels(new Int2(target.Width, target.Height));
    }

    /// <summary>Pictures of one size side by side, in rows from the top.</summary>
    public static Texture Sheet(IReadOnlyList<Texture> pictures, int columns)
    {
        (int width, int height, int rows) = (pictures[0].Width, pictures[0].Height, (pictures.Count + columns - 1) / columns);
        var sheet = new Texture(width * columns, height * rows);
        Span<Color32> pixels = sheet.Edit<Color32>();
        pixels.Fill(Color32.Black);
        for (int i = 0; i < pictures.Count; i++)
        {
            int corner = (rows - 1 - i / columns) * height * sheet.Width + i % columns * width;
            for (int y = 0; y < height; y++)
                pictures[i].Pixels<Color32>().Slice(y * width, width).CopyTo(pixels[(corner + y * sheet.Width)..]);
        }
        return sheet;
    }

    /// <summary>The pixel at shares of the width and height, from the lower left.</summary>
    public static Color32 At(this Texture picture, float x, float y) => picture.Pixels<Color32>()[
        Math.Min((int)(y * picture.Height), picture.Height - 1) * picture.Width + Math.Min((int)(x * picture.Width), picture.Width - 1)];

    static void Draw()
    {
        Graphics.DrawFrame(Graphics.Fit(ref output, Screen.Size));
        Gpu.Gl.Finish();
    }
}
