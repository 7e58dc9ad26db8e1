namespace Vantor.Bakery.Textures;

/// <summary>Sets words in a typeface and paints how far each pixel is from the letters' edge, so that a shader can cut them sharp at any size.</summary>
static class DistanceWords
{
    /// <summary>Pixels from the letters' edge to black, and to white.</summary>
    const float Spread = 10f;

    /// <summary>The words in the middle of a cell, narrowed where they would not fit.</summary>
    /// <param name="capHeight">In pixels, as is <paramref name="widest"/>.</param>
    /// <param name="tracking">In ems.</param>
    /// <param name="slant">Sideways for each unit of height.</param>
    public static Outline Set(string words, Typeface face, Vector2 cell, float capHeight, float widest, float tracking, float slant = 0f)
    {
        List<Vector2[]> contours = [];
        float pen = 0f;
        for (int i = 0; i < words.Length; i++)
        {
            if (i > 0) pen += face.Kerning(words[i - 1], words[i]) + tracking;
            contours.AddRange(face.OutlineOf(words[i]).Transformed(new Matrix3x2(1f, 0f, slant, 1f, pen, 0f)).Contours);
            pen += face.AdvanceOf(words[i]);
        }
        var line = new Outline([.. contours]);
        float scale = capHeight / face.CapHeight;
        return line.Transformed(
            Matrix3x2.CreateTranslation(-(line.Min.X + line.Max.X) / 2f, -face.CapHeight / 2f)
            * Matrix3x2.CreateScale(MathF.Min(scale, widest / (line.Max.X - line.Min.X)), scale)
            * Matrix3x2.CreateTranslation(cell.X / 2f, cell.Y / 2f));
    }

    /// <param name="corner">The index of the cell's first pixel in the picture.</param>
    public static void Paint(Texture atlas, int corner, int width, int height, Outline words)
    {
        Span<byte> pixels = atlas.Edit<byte>();
        float[] distances = words.SignedDistances(width, height);
        for (int i = 0; i < distances.Length; i++)
            pixels[corner + i / width * atlas.Width + i % width] = (byte)(255f * Maths.InverseLerp(-Spread, Spread, distances[i]));
    }
}
