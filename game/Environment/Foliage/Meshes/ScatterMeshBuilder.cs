namespace Vantor.Environment;

/// <summary>The buffers that plants are meshed into, the chance that scatters them, and the cards that far ones are drawn as.</summary>
public static partial class ScatterMeshBuilder
{
    /// <summary>Arrays that grow by powers of two and are used again and again.</summary>
    public sealed class Buffers
    {
        public Vector3[] positions = new Vector3[1024], normals = new Vector3[1024];
        public Color32[] colors = new Color32[1024];
        public Vector2[] uvs = new Vector2[1024];
        public int[] indices = new int[2048];
        public int vertexCount, indexCount;

        /// <summary>The index count at which a second sub-mesh starts; 0 for none.</summary>
        public int submeshSplit;
        public bool usesUv;

        public void EnsureCapacity(int extraVertices, int extraIndices) => Reserve(vertexCount + extraVertices, indexCount + extraIndices);

        public void Reserve(int vertices, int indexEntries)
        {
            if (indexEntries > indices.Length) Array.Resize(ref indices, Maths.NextPowerOfTwo(indexEntries));
            if (vertices <= positions.Length) return;
            int length = Maths.NextPowerOfTwo(vertices);
            Array.Resize(ref positions, length);
            Array.Resize(ref normals, length);
            Array.Resize(ref colors, length);
            Array.Resize(ref uvs, length);
        }

        public void Clear()
        {
            vertexCount = 0;
            indexCount = 0;
            submeshSplit = 0;
            usesUv = false;
        }

        public void AddVertex(Vector3 position, Vector3 normal, Vector2 uv, Color32 color)
        {
            positions[vertexCount] = position;
            normals[vertexCount] = normal;
            uvs[vertexCount] = uv;
            colors[vertexCount] = color;
            vertexCount++;
        }

        public void AddIndices(int firstVertex, params ReadOnlySpan<int> offsets)
        {
            foreach (int offset in offsets) indices[indexCount++] = firstVertex + offset;
        }

        /// <summary>Makes room for a shape with texture coordinates and adds its indices; its vertices are to follow.</summary>
        public void BeginTextured(int vertices, params ReadOnlySpan<int> offsets)
        {
            EnsureCapacity(vertices, offsets.Length);
            AddIndices(vertexCount, offsets);
            usesUv = true;
        }
    }

    static readonly Vector2[] QuadCorners = [new(0f, 0f), new(1f, 0f), new(0f, 1f), new(1f, 1f)];
    static readonly int[] QuadIndices = [0, 2, 1, 1, 2, 3];

    public static uint Hash(uint x)
    {
        x = (x ^ x >> 16) * 0x7FEB352D;
        x = (x ^ x >> 15) * 0x846CA68B;
        return x ^ x >> 16;
    }

    public static uint Hash(uint a, uint b) => Hash(a ^ Hash(b) * 0x9E3779B9);

    public static float Rand01(ref uint state) => ((state = Hash(state)) & 0xFFFFFF) / 16777216f;

    public static void AppendBillboardQuad(
        Buffers buffers, Vector3 centre, float halfWidth, float halfHeight, Rect atlas, Color32? colour, bool rootFade, float normalZ)
    {
        buffers.BeginTextured(QuadCorners.Length, QuadIndices);
        AppendCorners(buffers, centre, new Vector2(halfWidth, halfHeight), atlas, QuadCorners, colour ?? Color32.White, rootFade, normalZ);
    }

    /// <param name="hull">A convex outline in the card's unit square.</param>
    public static void AppendBillboardPolygon(
        Buffers buffers, Vector3 centre, float halfWidth, float halfHeight, Rect atlas, Vector2[] hull, Color32 colour, bool rootFade,
            float normalZ)
    {
        buffers.EnsureCapacity(hull.Length, 3 * hull.Length - 6);
        buffers.usesUv = true;
        for (int corner = 1; corner + 1 < hull.Length; corner++) buffers.AddIndices(buffers.vertexCount, 0, corner, corner + 1);
        AppendCorners(buffers, centre, new Vector2(halfWidth, halfHeight), atlas, hull, colour, rootFade, normalZ);
    }

    /// <summary>Every corner stands at the card's centre; the shader opens the card by the offset in the normal.</summary>
    public static void AppendBillboardCorner(Buffers buffers, Vector3 centre, Vector2 offset, Vector2 uv, Color32 colour, float normalZ) =>
        buffers.AddVertex(centre, new Vector3(offset, normalZ), uv, colour);

    public static Color32 RootFadeColour(Color32 colour, float heightShare) =>
        colour.WithAlpha((byte)Maths.RoundToInt(Maths.Clamp01(heightShare) * 250f));

    /// <summary>Red, green and blue multiplied and cut down to whole bytes.</summary>
    public static Color32 Tinted(Color32 colour, Vector3 tint) =>
        new((byte)(colour.R * tint.X), (byte)(colour.G * tint.Y), (byte)(colour.B * tint.Z), colour.A);

    static void AppendCorners(
        Buffers buffers, Vector3 centre, Vector2 half, Rect atlas, Vector2[] corners, Color32 colour, bool rootFade, float normalZ)
    {
        foreach (var corner in corners)
        {
            var uv = atlas.PointAt(Vector2.Clamp(corner, Vector2.Zero, Vector2.One));
            AppendBillboardCorner(buffers, centre, (2f * corner - Vector2.One) * half, uv,
                rootFade ? RootFadeColour(colour, corner.Y) : colour, normalZ);
        }
    }
}
