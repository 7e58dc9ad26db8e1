namespace Vantor.Tools;

/// <summary>The program's icon in the containers that Windows and macOS want; both hold PNG files.</summary>
public static class AppIcon
{
    const string Picture = "App/Icon.jpg";
    const int Edge = 256;

    public static byte[] Png()
    {
        Texture large = Engine.Png.Read(Path.Combine(Folders.Content, Picture)), icon = new(Edge, Edge);
        int step = large.Width / Edge;
        Span<Color32> pixels = icon.Edit<Color32>();
        for (int i = 0; i < pixels.Length; i++) pixels[i] = Average(large, i % Edge * step, i / Edge * step, step);
        string file = Path.Combine(Folders.Persistent, "icon.png");
        Engine.Png.Write(file, icon);
        return File.ReadAllBytes(file);
    }

    /// <summary>One picture: width and height 0 stand for 256, then 1 plane of 32 bits, its length and its place.</summary>
    public static byte[] Ico(byte[] png) =>
        [0, 0, 1, 0, 1, 0, 0, 0, 0, 0, 1, 0, 32, 0, .. BitConverter.GetBytes(png.Length), 22, 0, 0, 0, .. png];

    public static byte[] Icns(byte[] png) =>
        [.. "icns"u8, .. BigEndian(png.Length + 16), .. "ic08"u8, .. BigEndian(png.Length + 8), .. png];

    static byte[] BigEndian(int number) => [.. BitConverter.GetBytes(number).Reverse()];

    static Color32 Average(Texture picture, int x, int y, int edge)
    {
        (int red, int green, int blue, int count) = (0, 0, 0, edge * edge);
        for (int i = 0; i < count; i++)
        {
            Color32 pixel = picture.Pixels<Color32>()[(y + i / edge) * picture.Width + x + i % edge];
            (red, green, blue) = (red + pixel.R, green + pixel.G, blue + pixel.B);
        }
        return new Color32((byte)(red / count), (byte)(green / count), (byte)(blue / count), 255);
    }
}
