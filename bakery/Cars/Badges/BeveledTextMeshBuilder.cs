using Vantor.Rendering;

namespace Vantor.Bakery.Cars;

/// <summary>
/// Turns a line of text into raised letters: a grid of triangles is clipped at their outline, domed towards their middle, walled, and
/// thinned out. They read from the side that z points to, and stand on z 0 round the middle of the text.
/// </summary>
public static class BeveledTextMeshBuilder
{
    /// <param name="CapHeight">Metres for each font size.</param>
    /// <param name="BevelWidth">Metres from the outline to the full height.</param>
    /// <param name="BaseThickness">The height of the upright wall under the bevel.</param>
    /// <param name="Roundness">0 for a soft slope, 1 for a quarter circle.</param>
    /// <param name="Resolution">Pixels of the font size that the letters are measured at.</param>
    /// <param name="Density">Cells of the grid for each font size.</param>
    /// <param name="TrianglesPerCharacter">0 keeps them all.</param>
    public readonly record struct Settings(
        string Text, Typeface Font = null, float CapHeight = 0.08f, float BevelWidth = 0.012f, float BevelDepth = 0.006f,
        float BaseThickness = 0.002f, float Roundness = 1f, float SlantDegrees = -12f, float LetterSpacing = -1f, int Resolution = 160,
        float Density = 36f, int TrianglesPerCharacter = 90, bool BackCap = false, bool HardRimEdge = false);

    const float RimBand = 0.15f, LeastBevelPixels = 0.5f;

    /// <param name="report">Its figures, for the author.</param>
    public static Mesh Build(in Settings settings, out string report)
    {
        if (string.IsNullOrWhiteSpace(settings.Text)) throw new InvalidOperationException("Nothing to build: the text is empty.");
        var style = new ArcadeTextStyle
        {
            Text = settings.Text,
            FontPixelSize = Math.Clamp(settings.Resolution, 24, 400),
            SlantDegrees = settings.SlantDegrees,
            LetterSpacing = settings.LetterSpacing,
        };
        var field = ArcadeTextRenderer.BuildField(style, ArcadeTextRenderer.RasterizeGlyphs(style, settings.Font));
        var letters = new BeveledTextSurface(settings, field, Math.Max(settings.BevelWidth * field.FontSize / settings.CapHeight, LeastBevelPixels));
        letters.Fill();
        if (letters.Triangles.Count == 0)
            throw new InvalidOperationException("The build produced no geometry. Raise Density, or check that the font has these glyphs.");

        int polygonized = letters.Triangles.Count / 3;
        if (settings.TrianglesPerCharacter > 0)
        {
            int characters = Math.Max(settings.Text.Count(letter => !char.IsWhiteSpace(letter)), 1);
            QuadricMeshSimplifier.Simplify(
                letters.Vertices, letters.Triangles, characters * settings.TrianglesPerCharacter, settings.BaseThickness,
                settings.BaseThickness + RimBand * settings.BevelDepth + 1e-6f);
        }
        Mesh mesh = ToMesh(letters.Vertices, letters.Triangles);
        Vector3 size = mesh.Bounds.Size;
        report = $"{letters.Triangles.Count / 3:N0} tris, {letters.Vertices.Count:N0} verts (polygonized {polygonized:N0})\n"
            + $"size {size.X:0.###} x {size.Y:0.###} x {size.Z:0.###} m\n"
            + $"raster {field.Width}x{field.Height} px, bevel {letters.BevelPixels:0.#} px";
        return mesh;
    }

    static Mesh ToMesh(List<Vector3> vertices, List<int> triangles)
    {
        Vector3 low = vertices.Aggregate(Vector3.Min), size = Vector3.Max(vertices.Aggregate(Vector3.Max) - low, new Vector3(1e-6f));
        Vector3 middle = (low + size / 2).WithZ(0);
        var mesh = new MeshBuilder();
        foreach (Vector3 vertex in vertices) mesh.AddVertex(vertex - middle, uv: ((vertex - low) / size).XY);
        mesh.Indices().AddRange(triangles);
        mesh.ComputeNormals();
        return mesh.ToMesh("BeveledText");
    }
}
