/*
 * Keeps a bumper's surface as a height map seen along Z, and answers questions about its shape.
 * Build lays an empty grid over the box, Sample scatters points over each triangle that reaches
 * into it, and Deposit keeps the outermost point of each cell with its normal. The queries read
 * only that grid, so they are meaningful once Build has returned. Depth is stored as sign times Z,
 * so that greater means farther out at either end of the car; multiplying by sign again gives back
 * Z.
 */
namespace Vantor.Car.Look;

/// <summary>How far a bumper stands out at each place, on a grid over its box. Rows run upwards and columns to the right.</summary>
public sealed class BumperFace
{
    public const float Cell = 0.03f, SlopeReach = 0.09f, SlopeBand = 0.09f;    // metres
    public const float MaxYaw = 40;
    public const int MaxCells = 128, MaxSubdivisions = 48;

    /// <summary>Outwards; minus infinity in an empty cell.</summary>
    readonly float[] depth;
    readonly Vector3[] normals;
    readonly Vector2 origin;
    readonly float sign;

    BumperFace(Bounds box, float sign, float unitsPerMetre)
    {
        float nominal = Cell * unitsPerMetre;
        Cols = Math.Clamp(Maths.CeilToInt(box.Size.X / nominal), 1, MaxCells);
        Rows = Math.Clamp(Maths.CeilToInt(box.Size.Y / nominal), 1, MaxCells);
        // Cells are square and grow when the cap on cells is reached, so that the grid still spans
        // the box. With one unit to the metre, a box 6 wide would need 200 columns; it gets 128,
        // and each cell becomes 6 / 128, about 0.047.
        CellSize = Math.Max(nominal, Math.Max(box.Size.X / Cols, box.Size.Y / Rows));
        depth = new float[Cols * Rows];
        normals = new Vector3[Cols * Rows];
        origin = box.Min.XY;
        this.sign = sign;
        // Any real depth beats minus infinity, and IsFinite later tells a hole from a surface at
        // depth 0.
        Array.Fill(depth, float.NegativeInfinity);
    }

    public int Cols { get; }
    public int Rows { get; }
    public float CellSize { get; }

    /// <param name="corners">Triangles, three corners each.</param>
    public static BumperFace Build(ReadOnlySpan<Vector3> corners, Bounds box, float sign, float ceiling, float unitsPerMetre)
    {
        var face = new BumperFace(box, sign, unitsPerMetre);
        // Whatever lies above the ceiling is not sampled, though the grid keeps rows for the whole
        // box.
        Bounds reach = Bounds.FromMinMax(box.Min, box.Max.WithY(Math.Min(box.Max.Y, ceiling)));
        for (int i = 0; i + 2 < corners.Length; i += 3)
        {
            if (reach.Intersects(Bounds.Around(corners.Slice(i, 3)))) face.Sample(corners[i], corners[i + 1], corners[i + 2], reach);
        }
        return face;
    }

    public void Deposit(float x, float y, float along, Vector3 normal)
    {
        int column = Maths.FloorToInt((x - origin.X) / CellSize), row = Maths.FloorToInt((y - origin.Y) / CellSize);
        // The outermost point wins, so inner layers of the skin vanish behind the outer one. At
        // equal depth the first stays.
        if (!Holds(column, row) || along <= depth[column + row * Cols]) return;
        (depth[column + row * Cols], normals[column + row * Cols]) = (along, normal);
    }

    public bool TryCell(int column, int row, out Vector3 point, out Vector3 normal)
    {
        (point, normal) = (Vector3.Zero, Vector3.Zero);
        float along = DepthAt(column, row);
        if (!float.IsFinite(along)) return false;
        (point, normal) =
            (new Vector3(origin + new Vector2(column + 0.5f, row + 0.5f) * CellSize, along * sign), normals[column + row * Cols]);
        return true;
    }

    /// <summary>
    /// A place beside the box counts as its edge column, so the result is a valid index.
    /// </summary>
    public int Col(float x) => Math.Clamp(Maths.FloorToInt((x - origin.X) / CellSize), 0, Cols - 1);

    public int Row(float y) => Math.Clamp(Maths.FloorToInt((y - origin.Y) / CellSize), 0, Rows - 1);

    /// <summary>How far one column stands out at most, over some rows.</summary>
    public bool Front(int column, int firstRow, int lastRow, out float along)
    {
        along = float.NegativeInfinity;
        // Rows or columns off the grid read as empty, so callers may ask past the edges without
        // clamping first.
        for (int row = firstRow; row <= lastRow; row++) along = Math.Max(along, DepthAt(column, row));
        return float.IsFinite(along);
    }

    /// <summary>The degrees by which the surface is turned there, from a straight line through its neighbourhood.</summary>
    public float YawAt(Vector3 point, float unitsPerMetre)
    {
        int column = Col(point.X), row = Row(point.Y);
        int reach = Math.Max(1, Maths.RoundToInt(SlopeReach * unitsPerMetre / CellSize));
        int band = Math.Max(1, Maths.RoundToInt(SlopeBand * unitsPerMetre / CellSize));
        // These are the sums of a least-squares line of depth over x. With cells of 0.03 and one
        // unit to the metre, reach is 3, so up to seven columns take part; empty ones are left
        // out.
        float count = 0, sumX = 0, sumY = 0, sumXX = 0, sumXY = 0;
        for (int step = -reach; step <= reach; step++)
        {
            if (!Front(column + step, row - band, row + band, out float y)) continue;
            float x = CellSize * step;
            count += 1;
            sumX += x;
            sumY += y;
            sumXX += x * x;
            sumXY += x * y;
        }
        float spread = count * sumXX - sumX * sumX;
        // One column alone has no slope, and its spread of 0 would be divided by below.
        if (count <= 1 || spread < 1e-8f) return 0;
        // The slope becomes an angle, negated at the front. There, a surface falling back by one
        // unit per unit to the right has slope -1, which gives 45 degrees and is cut to 40.
        return Maths.ClampSigned(-sign * MathF.Atan((count * sumXY - sumX * sumY) / spread) * Maths.Rad2Deg, MaxYaw);
    }

    /// <summary>Over a hole, such as a grille, the surface is taken from up to two cells away.</summary>
    public bool TrySurfaceZ(Vector3 point, out float z)
    {
        int column = Col(point.X), row = Row(point.Y);
        float outermost = float.NegativeInfinity;
        // Ring 0 is the cell itself, ring 1 the 3 by 3 block around it and ring 2 the 5 by 5
        // block. The search stops at the first ring that holds any surface, and takes the
        // outermost depth in it.
        for (int ring = 0; ring <= 2 && !float.IsFinite(outermost); ring++)
        {
            for (int step = -ring; step <= ring; step++)
            {
                if (Front(column + step, row - ring, row + ring, out float along)) outermost = Math.Max(outermost, along);
            }
        }
        z = float.IsFinite(outermost) ? outermost * sign : 0;
        return float.IsFinite(outermost);
    }

    /// <summary>Whether the bumper just below a point stands out so far that what hangs there would be inside it.</summary>
    public bool IsBuried(Vector3 point, float drop, float slack)
    {
        for (int column = Col(point.X) - 1; column <= Col(point.X) + 1; column++)
        {
            // Only rows below the point's own are looked at. In the bottom row that range is
            // empty, so nothing there counts as buried.
            if (Front(column, Row(point.Y - drop), Row(point.Y) - 1, out float along) && point.Z * sign + slack < along) return true;
        }
        return false;
    }

    /// <summary>
    /// A negative index turns into a huge unsigned number, so one comparison checks both ends.
    /// </summary>
    bool Holds(int column, int row) => (uint)column < Cols && (uint)row < Rows;

    float DepthAt(int column, int row) => Holds(column, row) ? depth[column + row * Cols] : float.NegativeInfinity;

    void Sample(Vector3 a, Vector3 b, Vector3 c, Bounds reach)
    {
        Vector3 normal = Vector3.Cross(b - a, c - a).Normalized();
        float longest = new Vector3((b - a).Length(), (c - a).Length(), (c - b).Length()).Largest;
        // Points lie at most half a cell apart along an edge, so that a triangle leaves no gaps.
        // Past 24 cells in length the cap applies and they spread out.
        int steps = Math.Clamp(Maths.CeilToInt(longest / (CellSize / 2)), 1, MaxSubdivisions);
        for (int i = 0; i <= steps; i++)
        {
            // Keeping i + j within steps stays inside the triangle, edges included: 2 steps give 6
            // points.
            for (int j = 0; j <= steps - i; j++)
            {
                Vector3 point = a + ((b - a) * i + (c - a) * j) / steps;
                if (reach.Contains(point)) Deposit(point.X, point.Y, sign * point.Z, normal);
            }
        }
    }
}
