/*
 * Rasterises a mesh's triangles on the processor into a grid of opacities from which a glow makes
 * its picture. Take fills a grid three times finer each way, then averages it down to the one it
 * returns; Blur may then soften that in place before the cells are read. The values lie row by row
 * in a pooled array that copies of the struct share, so dispose of it once and read nothing from
 * it afterwards.
 */
using System.Buffers;
using System.Runtime.InteropServices;

namespace Vantor.Engine.UI;

/// <summary>
/// How opaque a graphic's mesh is on a coarse grid, worked out without the graphics card. Dispose it to give its memory
/// back.
/// </summary>
readonly struct MeshSilhouette(float[] values, Int2 grid) : IDisposable
{
    // Each cell is sampled on a finer grid, so that thin strokes neither vanish nor flicker.
    const int Fineness = 3;

    /// <summary>
    /// The index is y * grid.X + x. A pooled array may be longer than the grid, and what lies
    /// beyond grid.X * grid.Y has no meaning.
    /// </summary>
    public float this[int cell] => values[cell];

    public static MeshSilhouette Take(UiMesh mesh, Rect area, Int2 grid)
    {
        using var fine = Rent(grid * Fineness);
        // Moves the area's corner to 0 first, then scales: for an area 100 wide and a grid of 20
        // cells, the 60 fine cells give a scale of 0.6.
        var toGrid = Matrix3x2.CreateTranslation(-area.Min) * Matrix3x2.CreateScale((Vector2)(grid * Fineness) / area.Size);
        foreach (var section in mesh.Sections)
        {
            // Of a font's page only the letters are read, and not all of it brought into memory.
            using var letters = section.Texture is { LevelCount: > 0, Format: TextureFormat.R8 or TextureFormat.R16 } font ? font.Lend(0) : default;
            var indices = mesh.Indices.Slice(section.FirstIndex, section.IndexCount);
            for (int i = 0; i < indices.Length; i += 3)
                fine.Fill(mesh.Vertices[indices[i]], mesh.Vertices[indices[i + 1]], mesh.Vertices[indices[i + 2]], toGrid, section.Texture,
                    letters.Span);
        }
        return fine.Averaged();
    }

    /// <summary>
    /// Each pass blurs the rows into the scratch array and the columns back, so the result ends in
    /// values. Repeated box blurs come close to a Gaussian one. A radius of 0 changes nothing.
    /// </summary>
    public void Blur(int radius, int passes)
    {
        float[] scratch = ArrayPool<float>.Shared.Rent(values.Length);
        for (int pass = 0; pass < passes && radius > 0; pass++)
        {
            for (int y = 0; y < grid.Y; y++)
                BoxBlur.Line(values.AsSpan(y * grid.X), scratch.AsSpan(y * grid.X), grid.X, 1, radius);
            for (int x = 0; x < grid.X; x++)
                BoxBlur.Line(scratch.AsSpan(x), values.AsSpan(x), grid.Y, grid.X, radius);
        }
        ArrayPool<float>.Shared.Return(scratch);
    }

    public void Dispose()
    {
        // A default silhouette, such as a glow that is not inset holds for its sharp copy, has no
        // array.
        if (values != null) ArrayPool<float>.Shared.Return(values);
    }

    static MeshSilhouette Rent(Int2 grid)
    {
        float[] values = ArrayPool<float>.Shared.Rent(grid.X * grid.Y);
        // A rented array keeps its former contents, while Fill and Add build on what is already in
        // a cell.
        Array.Clear(values, 0, grid.X * grid.Y);
        return new MeshSilhouette(values, grid);
    }

    MeshSilhouette Averaged()
    {
        var coarse = Rent(grid / Fineness);
        for (int y = 0; y < grid.Y; y++)
        {
            for (int x = 0; x < grid.X; x++)
                coarse.Add(x / Fineness, y / Fineness, values[y * grid.X + x] / (Fineness * Fineness));
        }
        return coarse;
    }

    void Add(int x, int y, float value) => values[y * grid.X + x] += value;

    void Fill(
        in SlimVertex first, in SlimVertex second, in SlimVertex third, in Matrix3x2 toGrid, Texture? texture, ReadOnlySpan<byte> letters)
    {
        var a = Vector2.Transform(first.Position.XY, toGrid);
        Vector2 b = Vector2.Transform(second.Position.XY, toGrid) - a, c = Vector2.Transform(third.Position.XY, toGrid) - a;
        float area = b.PerpDot(c);
        // The area is doubled and signed, so the divisions below work for either winding. A
        // triangle with next to none would divide by almost zero and covers nothing worth drawing.
        if (Math.Abs(area) < 1e-6f) return;

        // Rounding finds the cells whose centres lie within the bounds: from 2.3 to 5.4 it gives
        // cells 2 to 4, with centres 2.5 to 4.5. A triangle outside the grid leaves an empty
        // range.
        var low = Int2.Round(Vector2.Max(a + Vector2.Min(Vector2.Min(b, c), Vector2.Zero), Vector2.Zero));
        var high = Int2.Round(Vector2.Min(a + Vector2.Max(Vector2.Max(b, c), Vector2.Zero), grid));
        for (int y = low.Y; y < high.Y; y++)
        {
            for (int x = low.X; x < high.X; x++)
            {
                var point = new Vector2(x + 0.5f, y + 0.5f) - a;
                float v = point.PerpDot(c) / area, w = b.PerpDot(point) / area, u = 1f - v - w;
                // The small tolerance keeps a centre on the edge between two triangles from being
                // missed by both.
                if (u < -1e-5f || v < -1e-5f || w < -1e-5f) continue;
                float alpha = (first.Color.A * u + second.Color.A * v + third.Color.A * w) / 255f;
                if (texture != null) alpha *= Opacity(texture, letters, first.Uv * u + second.Uv * v + third.Uv * w);
                // Keeps the strongest opacity instead of a sum, so a cell that two triangles share
                // is not counted twice.
                values[y * grid.X + x] = Math.Max(values[y * grid.X + x], alpha);
            }
        }
    }

    /// <summary>A texture of one channel is a font's distance field; one that is only drawn counts as solid.</summary>
    static float Opacity(Texture texture, ReadOnlySpan<byte> letters, Vector4 uv)
    {
        if (texture.LevelCount == 0) return 1f;
        // A coordinate of exactly 1 would fall one texel past the end, so it is clamped to the
        // last.
        int x = Math.Clamp((int)(uv.X * texture.Width), 0, texture.Width - 1);
        int y = Math.Clamp((int)(uv.Y * texture.Height), 0, texture.Height - 1), texel = y * texture.Width + x;
        // The case for empty letters must come before those that index them. With uv.Z at 0, a
        // byte of 128 counts as inside the letter and 127 as outside; a larger uv.Z moves the edge
        // outwards.
        return texture.Format switch
        {
            TextureFormat.Rgba8 => texture.OpacityAt(x, y),
            TextureFormat.R8 or TextureFormat.R16 when letters.IsEmpty => 1f,
            TextureFormat.R8 => letters[texel] / 255f + uv.Z >= 0.5f ? 1f : 0f,
            TextureFormat.R16 => MemoryMarshal.Cast<byte, ushort>(letters)[texel] / 65535f + uv.Z >= 0.5f ? 1f : 0f,
            _ => 1f,
        };
    }
}
