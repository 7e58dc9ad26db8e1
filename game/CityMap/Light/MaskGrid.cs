/*
 * Maps texels to places on the ground and works on distance fields that the caller owns, stored
 * row by row with at least Count entries. Splat writes true distances near a line, Spread carries
 * them on from texel to texel, and FillEnclosed floods inwards from the border to find what the
 * lines shut in. For an area they have to run in that order, as the flood compares the spread
 * distances with the wall.
 */
namespace Vantor.CityMap;

/// <summary>The texels of the light mask on the ground, and the arithmetic on a field of distances over them.</summary>
readonly record struct MaskGrid(Vector2 Origin, float Cell, int Width, int Height)
{
    public int Count => Width * Height;

    public Vector2 CentreOf(int column, int row) => Origin + new Vector2(column + 0.5f, row + 0.5f) * Cell;

    /// <summary>Lowers the distances within reach of a line; the outermost texels stay as they are.</summary>
    public void Splat(float[] distance, ReadOnlySpan<Vector3> polyline, Vector3 offset, float reach)
    {
        // Starting at 1 means that a line of fewer than two points changes nothing.
        for (int i = 1; i < polyline.Length; i++)
        {
            Vector2 a = (polyline[i - 1] + offset).XZ, b = (polyline[i] + offset).XZ, along = b - a;
            Vector2 low = (Vector2.Min(a, b) - new Vector2(reach) - Origin) / Cell;
            Vector2 high = (Vector2.Max(a, b) + new Vector2(reach) - Origin) / Cell;
            // A dot product with this gives the share of the segment passed: for a segment of (10,
            // 0) and a texel at (4, 3) from its start, the share is 0.4 and the distance 3.
            // Segments under 1 cm count as a point, which avoids dividing by zero.
            Vector2 toShare = along.Length() < 0.01f ? Vector2.Zero : along / along.LengthSquared();
            int firstColumn = Math.Max(1, Maths.FloorToInt(low.X)), lastColumn = Math.Min(Width - 2, Maths.CeilToInt(high.X));
            int firstRow = Math.Max(1, Maths.FloorToInt(low.Y)), lastRow = Math.Min(Height - 2, Maths.CeilToInt(high.Y));
            for (int row = firstRow; row <= lastRow; row++)
            {
                for (int column = firstColumn; column <= lastColumn; column++)
                {
                    Vector2 fromStart = CentreOf(column, row) - a;
                    float away = (fromStart - along * Maths.Clamp01(Vector2.Dot(fromStart, toShare))).Length();
                    // Keeping the smaller value lets lines be added in any order.
                    if (away < distance[row * Width + column]) distance[row * Width + column] = away;
                }
            }
        }
    }

    /// <summary>Spreads the distances that are there over the whole field.</summary>
    public void Spread(float[] distance)
    {
        // The first sweep carries distances from lower rows and columns to higher ones, the second
        // carries them back; either alone would leave one side of a line untouched.
        Sweep(distance, first: 0, step: 1);
        Sweep(distance, first: Count - 1, step: -1);
    }

    /// <summary>Sets every texel to 0 that cannot be reached from the border without coming within the wall of a line.</summary>
    public void FillEnclosed(float[] distance, float wall, int[] stack, bool[] outside)
    {
        Array.Clear(outside);
        int waiting = 0;
        void Enter(int texel)
        {
            // Marking a texel as it is pushed means it enters the stack once at most, so Count
            // entries are enough.
            if (!outside[texel] && distance[texel] > wall) (outside[texel], stack[waiting++]) = (true, texel);
        }
        for (int column = 0; column < Width; column++)
        {
            Enter(column);
            Enter(Count - 1 - column);
        }
        for (int row = 0; row < Height; row++)
        {
            Enter(row * Width);
            Enter(row * Width + Width - 1);
        }
        while (waiting > 0)
        {
            int texel = stack[--waiting], column = texel % Width;
            // Only the four direct neighbours are tried, and the column checks stop a step from
            // wrapping into the next row.
            if (column > 0) Enter(texel - 1);
            if (column < Width - 1) Enter(texel + 1);
            if (texel >= Width) Enter(texel - Width);
            if (texel < Count - Width) Enter(texel + Width);
        }
        // This takes in the band along the line itself: with a wall of 30, a texel 20 m outside
        // the line becomes 0 as well.
        for (int texel = 0; texel < Count; texel++)
            if (!outside[texel]) distance[texel] = 0f;
    }

    void Sweep(float[] distance, int first, int step)
    {
        float diagonal = Cell * MathF.Sqrt(2f);
        for (int row = 0, texel = first; row < Height; row++)
        {
            for (int column = 0; column < Width; column++, texel += step)
            {
                // With a step of -1 the row visited before is the one with the higher index, so
                // the same four neighbours serve both directions.
                int rowBefore = texel - step * Width;
                float best = distance[texel];
                if (column > 0) best = float.MinNative(best, distance[texel - step] + Cell);
                if (row > 0) best = float.MinNative(best, distance[rowBefore] + Cell);
                if (row > 0 && column > 0) best = float.MinNative(best, distance[rowBefore - step] + diagonal);
                if (row > 0 && column < Width - 1) best = float.MinNative(best, distance[rowBefore + step] + diagonal);
                distance[texel] = best;
            }
        }
    }
}
