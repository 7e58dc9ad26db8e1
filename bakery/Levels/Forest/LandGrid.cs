namespace Vantor.Bakery.Levels;

/// <summary>A square of points over the land round a level, each with its height and the road that is nearest to it.</summary>
public sealed class LandGrid
{
    public readonly float[] heights, roadDistance;
    public readonly int[] nearestSample;

    /// <summary>The cells along a side are a power of two, as many as keep a cell near the wanted size.</summary>
    public LandGrid(Vector2 centre, float width, float wantedCell)
    {
        const int MostCells = 512;
        Cells = Math.Min(MostCells, Maths.NextPowerOfTwo((int)(width / wantedCell)));
        (Corner, Spacing) = (centre - new Vector2(width / 2f), width / Cells);
        (heights, roadDistance, nearestSample) = (new float[Side * Side], new float[Side * Side], new int[Side * Side]);
    }

    public int Cells { get; }
    public int Side => Cells + 1;
    public Vector2 Corner { get; }
    public float Spacing { get; }
    public Rect Area => new(Corner, new Vector2(Cells * Spacing));

    public int Index(Int2 point) => Math.Clamp(point.Y, 0, Cells) * Side + Math.Clamp(point.X, 0, Cells);

    public Vector2 Plan(int index) => Corner + new Vector2(index % Side, index / Side) * Spacing;

    public int IndexNear(Vector2 plan) => Index(Int2.Floor((plan - Corner) / Spacing + new Vector2(0.5f)));

    public float HeightAt(Vector2 plan) => Sample(heights, plan);

    /// <summary>The height of the land's mesh, which splits neighbouring cells along different diagonals.</summary>
    public float FootAt(Vector2 plan)
    {
        var weights = Weights(plan, out int first);
        float twist = heights[first] + heights[first + Side + 1] - heights[first + 1] - heights[first + Side];
        return HeightAt(plan) + (first % 2 == 0 ? twist * Math.Min(weights.Y, weights.Z) : -twist * Math.Min(weights.X, weights.W));
    }

    public float Sample(float[] values, Vector2 plan)
    {
        var weights = Weights(plan, out int first);
        return Vector4.Dot(weights, new Vector4(values[first], values[first + 1], values[first + Side], values[first + Side + 1]));
    }

    /// <summary>Lowers the cell round a point just so far that the land passes under the point.</summary>
    public void PressUnder(Vector3 point)
    {
        float excess = HeightAt(point.XZ) - point.Y;
        if (excess <= 0f) return;
        var weights = Weights(point.XZ, out int first);
        for (int corner = 0; corner < 4; corner++)
            heights[first + corner % 2 + corner / 2 * Side] -= excess * weights[corner] / weights.LengthSquared();
    }

    public Vector3 NormalAt(int index)
    {
        var (row, column) = Math.DivRem(index, Side);
        float Rise(int x, int y) => heights[Index(new(column + x, row + y))] - heights[Index(new(column - x, row - y))];
        return new Vector3(-Rise(1, 0), 2f * Spacing, -Rise(0, 1)).Normalized();
    }

    Vector4 Weights(Vector2 plan, out int first)
    {
        var place = Vector2.Clamp((plan - Corner) / Spacing, Vector2.Zero, new Vector2(Cells - 0.001f));
        first = (int)place.Y * Side + (int)place.X;
        float right = place.X - (int)place.X, up = place.Y - (int)place.Y;
        return new Vector4((1f - right) * (1f - up), right * (1f - up), (1f - right) * up, right * up);
    }
}
