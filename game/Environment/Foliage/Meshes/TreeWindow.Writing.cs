namespace Vantor.Environment;

// The vertices that a window of tree meshes holds, and how a tree is written as them.
public sealed partial class TreeWindow
{
    public const int VertexBytes = 40;

    public struct Vertex
    {
        public Vector3 position;

        /// <summary>Its length carries the shade.</summary>
        public uint normal;
        public Color32 color;
        public Vector2 uv;

        /// <summary>The set's colour, then its occlusion; below -1 that also says that the part blends into the ground.</summary>
        public Half tintR, tintG, tintB, tintW;

        /// <summary>The card normal, and the tree's <see cref="LodKey"/> in the last byte.</summary>
        public uint card;
    }

    /// <summary>How the trees of one material set are written.</summary>
    public struct SetStyle
    {
        public int group;

        /// <summary>The set's colours go to the shader beside the vertex colours, not into them.</summary>
        public bool setTint;
        public Vector3 trunkTint, canopyTint;
        public float trunkAo, canopyAo;
        public bool trunkRootBlend, canopyRootBlend, canopyRemap;
        public Rect canopyRect;
    }

    readonly record struct PartLook(Vector3 Colour, float Occlusion, bool BlendsRoot, bool SetTint, Rect? Remap);

    public static readonly VertexLayout Layout = new(
        new(VertexChannel.Position, VertexFormat.Float, 3), new(VertexChannel.Normal, VertexFormat.SNorm8, 4),
        new(VertexChannel.Color, VertexFormat.UNorm8, 4), new(VertexChannel.Uv0, VertexFormat.Float, 2),
        new(VertexChannel.Uv1, VertexFormat.Half, 4), new(VertexChannel.Uv2, VertexFormat.SNorm8, 4));

    /// <summary>Writes the trunk, then the canopy, and returns the place after them.</summary>
    public static int WriteTree(Span<Vertex> into, int first, in TreeField.Placement tree, TreeField.Variant variant, in SetStyle style)
    {
        TreeMeshBuilder.Tint.Pack(tree.position, tree.yawDegrees, out byte brightness, out byte cool);
        var tint = variant.tinted ? TreeMeshBuilder.Tint.Multiplier(brightness, cool) : Vector3.One;
        var trunk = new PartLook(style.trunkTint, style.trunkAo, style.trunkRootBlend, style.setTint, null);
        var canopy = new PartLook(style.canopyTint, style.canopyAo, style.canopyRootBlend, style.setTint,
            style.canopyRemap ? style.canopyRect : null);
        return WritePart(into, variant.canopy, WritePart(into, variant.trunk, first, tree, tint, trunk), tree, tint, canopy);
    }

    /// <summary>A signed byte by which each tree gives way to its card at a distance of its own.</summary>
    public static byte LodKey(Vector3 position)
    {
        uint hash = TreeMeshBuilder.PlaceHash(position, 4f);
        hash = (hash ^ hash >> 13) * 0x5BD1E995;
        return (byte)((hash ^ hash >> 15) % 255 - 127);
    }

    public static uint PackSNorm8(Vector3 vector)
    {
        static uint Byte(float value) => (byte)Maths.RoundToInt(Maths.ClampSigned(value) * 127f);
        return Byte(vector.X) | Byte(vector.Y) << 8 | Byte(vector.Z) << 16;
    }

    static int WritePart(Span<Vertex> into, TreeField.Part part, int first, in TreeField.Placement tree, Vector3 tint, in PartLook look)
    {
        var (beside, multiplier) = look.SetTint ? (look.Colour, tint) : (Vector3.One, look.Colour * tint);
        var (rotation, key) = (tree.Rotation, (uint)LodKey(tree.position) << 24);
        var cardNormals = part.cardNormals.Length == part.positions.Length ? part.cardNormals : part.normals;
        for (int i = 0; i < part.positions.Length; i++)
        {
            into[first + i] = new Vertex
            {
                position = tree.position + rotation * (part.positions[i] * tree.scale),
                normal = PackSNorm8(rotation * part.normals[i] * (1f - tree.shade / 2f)),
                color = ScatterMeshBuilder.Tinted(part.ColorAt(i), multiplier),
                uv = look.Remap?.PointAt(Vector2.Clamp(part.uvs[i], Vector2.Zero, Vector2.One)) ?? part.uvs[i],
                tintR = (Half)beside.X,
                tintG = (Half)beside.Y,
                tintB = (Half)beside.Z,
                tintW = (Half)(look.BlendsRoot ? -1f - look.Occlusion : look.Occlusion),
                card = PackSNorm8(rotation * cardNormals[i]) | key,
            };
        }
        return first + part.positions.Length;
    }
}
