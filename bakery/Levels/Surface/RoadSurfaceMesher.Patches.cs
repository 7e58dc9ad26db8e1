/*
 * Scatters patches over the asphalt as thin quads in a sub-mesh of their own. BuildPatches visits
 * the cells near the sector, PlacePatch hashes each cell into a position, size, shade and atlas
 * tile or rejects it, and Patch meshes the result row by row. The draws depend only on the seed,
 * the cell and a salt, so the sector that holds a patch's middle can paint it whole.
 */
namespace Vantor.Bakery.Levels;

// Repairs in the asphalt. Each cell of a grid along the road draws its own chance, so every sector agrees on them.
public sealed partial class RoadSurfaceMesher
{
    const int PatchSubMesh = 1, PatchAtlasTiles = 2;
    /// <summary>
    /// The mesh is 1 / 0.8 = 1.25 times as large as the patch, which therefore fills 0.1 to 0.9 of
    /// its atlas tile.
    /// </summary>
    const float PatchBoxInset = 0.1f, PatchSpread = 1f / (1f - 2f * PatchBoxInset), MostPatchFactor = 4f;

    static float Frac(float v) => v - MathF.Floor(v);

    public static float Hash21(float x, float y)
    {
        float px = Frac(x * 123.34f), py = Frac(y * 345.45f), s = px * (px + 34.345f) + py * (py + 34.345f);
        return Frac((px + s) * (py + s));
    }

    void BuildPatches()
    {
        if (style.patchDensity <= 0f) return;
        float cell = MathF.Max(style.patchCellLength, 2f);
        int firstColumn = Maths.FloorToInt(2f * Stations.Min(s => style.U(-s.left)));
        int endColumn = Maths.CeilToInt(2f * Stations.Max(s => style.U(s.right)));
        for (int k = Maths.FloorToInt(sectorStart / cell) - 1; k <= Maths.CeilToInt(sectorEnd / cell); k++)
        {
            for (int column = firstColumn; column < endColumn; column++) PlacePatch(k, column, cell);
        }
    }

    void PlacePatch(int k, int column, float cell)
    {
        // On a loop the cell index wraps, so both sides of the seam draw alike: 1000 m in cells of
        // 30 m make 33, and k = -1 draws as 32.
        int wrapped = ctx.loop && ctx.total > 0f ? Maths.Wrap(k, Math.Max(1, (int)MathF.Round(ctx.total / cell))) : k;
        float Chance(float salt) => Hash21(style.patchSeed * 101 + wrapped + salt, style.patchSeed * 37 + column + salt);

        float draw = Chance(61.7f);
        // Rejects most cells before a station has to be interpolated. It also caps the effect of a
        // station's patch factor at 4.
        if (draw > style.patchDensity * MostPatchFactor) return;
        var inCell = new Vector2(0.5f + (Chance(17.17f) - 0.5f) * 0.25f, 0.5f + (Chance(43.71f) - 0.5f) * 0.25f);
        float dc = cell * (k + inCell.X), uc = 0.5f * (column + inCell.Y);
        if (!Owns(dc) || draw > style.patchDensity * At(dc).patches) return;

        // The room to the nearest cell border, reduced by the spread, keeps patches of
        // neighbouring cells apart: a middle at 0.4 leaves 0.32, and 0.32 * 1.25 ends exactly at
        // the border.
        Vector2 room = Vector2.Min(inCell, Vector2.One - inCell) / PatchSpread;
        float dHalf = cell * MathF.Min(room.X, 0.18f + 0.28f * Chance(7.77f));
        float uHalf = 0.5f * MathF.Min(room.Y, 0.2f + 0.18f * Chance(29.31f));
        if (dHalf < 0.05f || uHalf < 0.01f) return;
        Patch(dc, dHalf, uc, uHalf, 0.65f + 0.75f * Chance(71.31f), Math.Min((int)(4f * Chance(97.3f)), 3));
    }

    void Patch(float dc, float dHalf, float uc, float uHalf, float shade, int tile)
    {
        var corner = new Vector2(tile % PatchAtlasTiles, tile / PatchAtlasTiles);
        bool joined = false;
        CutRows(dc - PatchSpread * dHalf, dc + PatchSpread * dHalf, dense: true);
        foreach (float d in Cuts)
        {
            Station s = At(d);
            float uLeft = style.U(-s.left), uRight = style.U(s.right);
            float lo = MathF.Max(uc - PatchSpread * uHalf, uLeft), hi = MathF.Min(uc + PatchSpread * uHalf, uRight);
            if (hi - lo < 0.001f)
            {
                // No asphalt lies under this row, so the next row must start a new strip instead
                // of joining across the hole.
                joined = false;
                continue;
            }
            foreach (float u in (ReadOnlySpan<float>)[lo, hi])
            {
                Vector2 inTile = new Vector2((d - dc) / dHalf, (u - uc) / uHalf) * (0.5f - PatchBoxInset) + new Vector2(0.5f);
                Vector2 atlas = (corner + Vector2.Clamp(inTile, Vector2.Zero, Vector2.One)) / PatchAtlasTiles;
                // Half the paint's lift puts the patch above the asphalt but below the lines.
                Vector3 point = Surface(s, (u - 0.5f) * 2f * MathF.Max(style.baseHalfWidth, 0.1f)) + s.normal * (Lift / 2f);
                AddVertex(point, s.normal, atlas, new Vector2(shade, 0f), new Vector4(u - uLeft, uRight - u, u, d), Vector4.Zero);
            }
            int row = builder.VertexCount - 2;
            if (joined) Quad(builder.Indices(PatchSubMesh), row - 2, row - 1, row, row + 1);
            joined = true;
        }
    }
}
