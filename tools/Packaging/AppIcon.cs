namespace Vantor.Tools;

/// <summary>The program's icon in the containers that Windows and macOS want; both hold PNG files.</summary>
public static class AppIcon
{
    const string Picture = "App/Icon.jpg";
    const int UsualEdge = 256, Samples = 8;

    // In title bars, lists, the task bar and large lists; Windows shrinks a larger one to a few stray dots.
    static readonly int[] windowsEdges = [16, 20, 24, 32, 48, 64, UsualEdge];

    // macOS draws icons as they come, and all others stand in this shape: a share of the square, and of that the corners' radius.
    const float MacShare = 824f / 1024f, MacRounding = 0.225f;

    public static byte[] Png() => Draw(UsualEdge, share: 1f, rounding: 0f);

    public static byte[] Ico()
    {
        byte[][] pictures = [.. windowsEdges.Select(edge => Draw(edge, share: 1f, rounding: 0f))];
        int place = 6 + 16 * pictures.Length;
        List<byte> file = [0, 0, 1, 0, (byte)pictures.Length, 0];
        // Width and height, where 0 stands for 256, then 1 plane of 32 bits, the picture's length and its place.
        foreach ((int edge, byte[] picture) in windowsEdges.Zip(pictures))
        {
            file.AddRange([(byte)edge, (byte)edge, 0, 0, 1, 0, 32, 0, .. BitConverter.GetBytes(picture.Length), .. BitConverter.GetBytes(place)]);
            place += picture.Length;
        }
        return [.. file, .. pictures.SelectMany(picture => picture)];
    }

    public static byte[] Icns()
    {
        byte[] pictures = [.. Entry("ic07"u8, 128), .. Entry("ic08"u8, 256), .. Entry("ic09"u8, 512)];
        return [.. "icns"u8, .. BigEndian(pictures.Length + 8), .. pictures];
    }

    static byte[] Entry(ReadOnlySpan<byte> kind, int edge)
    {
        byte[] png = Draw(edge, MacShare, MacRounding);
        return [.. kind, .. BigEndian(png.Length + 8), .. png];
    }

    static byte[] BigEndian(int number) => [.. BitConverter.GetBytes(number).Reverse()];

    static byte[] Draw(int edge, float share, float rounding)
    {
        Texture large = Engine.Png.Read(Path.Combine(Folders.Content, Picture)), icon = new(edge, edge);
        Span<Color32> pixels = icon.Edit<Color32>();
        for (int i = 0; i < pixels.Length; i++) pixels[i] = PixelAt(large, new Vector2(i % edge, i / edge), edge, share, rounding);
        string file = Path.Combine(Folders.Persistent, "icon.png");
        Engine.Png.Write(file, icon);
        return File.ReadAllBytes(file);
    }

    static Color32 PixelAt(Texture picture, Vector2 pixel, int edge, float share, float rounding)
    {
        var (sum, hits) = (Vector3.Zero, 0);
        for (int i = 0; i < Samples * Samples; i++)
        {
            Vector2 place = (pixel + new Vector2(i % Samples + 0.5f, i / Samples + 0.5f) / Samples) / edge - new Vector2(0.5f);
            place /= share;
            Vector2 pastCorner = Vector2.Max(Vector2.Abs(place) - new Vector2(0.5f - rounding), Vector2.Zero);
            if (rounding > 0f && pastCorner.Length() > rounding) continue;
            Vector2 source = Vector2.Clamp((place + new Vector2(0.5f)) * picture.Width, Vector2.Zero, new Vector2(picture.Width - 1));
            Color32 found = picture.Pixels<Color32>()[(int)source.Y * picture.Width + (int)source.X];
            (sum, hits) = (sum + new Vector3(found.R, found.G, found.B), hits + 1);
        }
        if (hits == 0) return Color32.Clear;
        sum /= hits;
        return new Color32((byte)sum.X, (byte)sum.Y, (byte)sum.Z, (byte)(255 * hits / (Samples * Samples)));
    }
}
