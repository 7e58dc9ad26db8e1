namespace Vantor.Environment;

// Fallen leaves: as single curled leaves, or as a flat pile from an atlas. Size classes 0 to 3 are ever larger clusters.
public static partial class ScatterMeshBuilder
{
    public const int SingleLeafClass = 4, LeafAtlasCells = 4, LeafPileVerts = 4, LeafOutlinePoints = 14;

    const int LargestClass = 3, VertsALeaf = LeafOutlinePoints + 1;

    /// <summary>The shortest and longest, the narrowest and widest leaf in metres. A white tint means the colours of autumn.</summary>
    public readonly record struct LeafStyle(Vector2 Length, Vector2 Width, Color Tint)
    {
        public LeafStyle(Vector2 length, Vector2 width) : this(length, width, Color.White) { }

        public bool Autumn => Tint is { R: >= 0.999f, G: >= 0.999f, B: >= 0.999f };
    }

    public static readonly int[] LeafClusterCounts = [3, 6, 10, 16];
    public static readonly float[] LeafClusterRadii = [0.19f, 0.36f, 0.56f, 0.82f];

    public static readonly Vector2[] LeafOutline =
    [
        new(0f, 0.5f), new(0.23f, 0.37f), new(0.42f, 0.3f), new(0.36f, 0.18f), new(0.5f, 0.06f), new(0.4f, -0.12f), new(0.24f, -0.34f),
        new(0f, -0.5f), new(-0.24f, -0.34f), new(-0.4f, -0.12f), new(-0.5f, 0.06f), new(-0.36f, 0.18f), new(-0.42f, 0.3f),
            new(-0.23f, 0.37f),
    ];

    public static readonly Color[] AutumnPalette =
        [new(0.72f, 0.31f, 0.055f), new(0.52f, 0.18f, 0.035f), new(0.64f, 0.47f, 0.075f), new(0.35f, 0.29f, 0.065f),
            new(0.4f, 0.12f, 0.025f)];

    public static int LeafAtlasVariants(int sizeClass) => sizeClass < LargestClass ? 4 : 2;

    /// <summary>The small classes have a row each from the top; the largest shares the bottom row with single leaves.</summary>
    public static Rect LeafAtlasCell(int sizeClass, int variant)
    {
        const float Cell = 1f / LeafAtlasCells;
        return sizeClass < LargestClass
            ? new Rect(Cell * (variant & 3), 1f - Cell * (sizeClass + 1), Cell, Cell)
            : new Rect(Cell * ((sizeClass == LargestClass ? 0 : 2) | (variant & 1)), 0f, Cell, Cell);
    }

    public static float LeafCellExtent(int sizeClass, in LeafStyle style) =>
        style.Length.Y * 1.16f * 0.5f + 0.02f + (sizeClass <= LargestClass ? LeafClusterRadii[Math.Max(sizeClass, 0)] : 0f);

    public static int LeafVertsForCluster(int sizeClass, float detail) =>
        VertsALeaf * Math.Max(1, Maths.RoundToInt(LeafClusterCounts[Math.Clamp(sizeClass, 0, LargestClass)] * detail));

    public static void AppendLeafCluster(Buffers buffers, Vector3 foot, float scale, int sizeClass, float detail, in LeafStyle style,
        uint seed)
    {
        int leaves = LeafVertsForCluster(sizeClass, detail) / VertsALeaf;
        float radius = LeafClusterRadii[Math.Clamp(sizeClass, 0, LargestClass)] * scale;
        buffers.EnsureCapacity(VertsALeaf * leaves, 3 * LeafOutlinePoints * leaves);
        for (int leaf = 0; leaf < leaves; leaf++)
        {
            // Each lies a hair above the last, so that they do not flicker through one another.
            var offset = radius * MathF.Sqrt(Rand01(ref seed)) * RandomDirection(ref seed);
            AppendLeaf(buffers, foot + offset.AtHeight(0.0012f + 0.00018f * leaf), scale, style, ref seed);
        }
    }

    public static void AppendLeafPile(Buffers buffers, Vector3 foot, float scale, int sizeClass, in LeafStyle style, uint seed)
    {
        var cell = LeafAtlasCell(sizeClass, (int)(Rand01(ref seed) * LeafAtlasVariants(sizeClass)));
        var turn = RandomDirection(ref seed) * LeafCellExtent(sizeClass, style) * scale;
        foot.Y += 0.0015f + 0.0008f * Rand01(ref seed);
        buffers.BeginTextured(LeafPileVerts, QuadIndices);
        foreach (var corner in QuadCorners)
        {
            var offset = (2f * corner.X - 1f) * new Vector3(turn.X, 0f, -turn.Y) + (2f * corner.Y - 1f) * new Vector3(turn.Y, 0f, turn.X);
            AddPileCorner(buffers, foot + offset, cell.PointAt(corner), Color32.White);
        }
    }

    public static void AddPileCorner(Buffers buffers, Vector3 position, Vector2 uv, Color32 colour) =>
        buffers.AddVertex(position, Vector3.Up, uv, colour);

    static Vector2 RandomDirection(ref uint state) => Vector2.FromAngle(360f * Rand01(ref state));

    static void AppendLeaf(Buffers buffers, Vector3 centre, float scale, in LeafStyle style, ref uint state)
    {
        var heading = RandomDirection(ref state);
        float length = Maths.Lerp(style.Length.X, style.Length.Y, Rand01(ref state)) * scale;
        float width = Maths.Lerp(style.Width.X, style.Width.Y, Rand01(ref state)) * scale, lopsided = 0.84f + 0.32f * Rand01(ref state);
        centre.Y += 0.0005f * Rand01(ref state);
        float cup = 0.006f + 0.012f * Rand01(ref state), tip = 0.004f + 0.022f * Rand01(ref state);
        var normal = (RandomDirection(ref state) * (0.04f + 0.16f * Rand01(ref state))).AtHeight(1f).Normalized();
        int pick = (int)(Rand01(ref state) * AutumnPalette.Length);
        var colour = (style.Autumn ? AutumnPalette[pick] : style.Tint).Rgb * (0.82f + 0.3f * Rand01(ref state));

        for (int i = 0; i < LeafOutlinePoints; i++)
            buffers.AddIndices(buffers.vertexCount, LeafOutlinePoints, i, (i + 1) % LeafOutlinePoints);
        foreach (var point in LeafOutline)
        {
            float across = width * point.X * (point.X >= 0f ? lopsided : 1f / lopsided), along = length * point.Y;
            float curl = cup * MathF.Pow(2f * Math.Abs(point.X), 1.35f) + tip * MathF.Pow(2f * Math.Abs(point.Y), 3f);
            var offset = new Vector3(heading.Y * along + heading.X * across, curl, heading.X * along - heading.Y * across);
            buffers.AddVertex(centre + offset, normal, default, new Color(colour * 0.88f));
        }
        buffers.AddVertex(centre + Vector3.Up * 0.12f * cup, normal, default, new Color(colour * 1.06f));
    }
}
