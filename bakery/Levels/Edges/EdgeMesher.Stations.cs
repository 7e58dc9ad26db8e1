namespace Vantor.Bakery.Levels;

// The road as the edges see it, and the shapes that all of them are made of.
public sealed partial class EdgeMesher
{
    /// <summary>One cross-section of the road. Heights of 0 stand for the style's own.</summary>
    public struct Station(in RoadSample sample, float distance)
    {
        public Vector3 center = sample.position, across = RoadFrame.Across(sample), normal = RoadFrame.Normal(sample);
        public Vector3 forward = sample.forward, right = sample.right;
        public float left = sample.widthLeft, right_ = sample.widthRight;
        public float along = distance;
        public int kindL = sample.edgeLeft, kindR = sample.edgeRight;
        public int styleL = sample.wallStyleLeft, styleR = sample.wallStyleRight;
        public int delineators = sample.delineators;
        public float wallL = sample.wallLeft, wallR = sample.wallRight;
        public float dropL = sample.dropLeft, dropR = sample.dropRight;
        public float apronL = sample.apronLeft, apronR = sample.apronRight;

        public readonly float Width(int side) => side < 0 ? left : right_;
        public readonly int Kind(int side) => side < 0 ? kindL : kindR;
        public readonly int WallStyle(int side) => side < 0 ? styleL : styleR;
        public readonly float Wall(int side) => side < 0 ? wallL : wallR;
        public readonly float Drop(int side) => side < 0 ? dropL : dropR;
        public readonly float Apron(int side) => side < 0 ? apronL : apronR;

        public readonly Vector3 Edge(int side) => center + across * (side * Width(side));

        /// <summary>The level direction away from the road.</summary>
        public readonly Vector3 Out(int side) => across.Flat.NormalizedOr(Vector3.Right) * side;

        /// <summary>The station at any distance of the whole road.</summary>
        public static Station On(LevelGeometry g, RoadSurfaceContext ctx, float along)
        {
            var (from, to, share) = StationRun.Locate(g, ctx, along);
            return Between(new(g.Sample(from), along), new(g.Sample(to), along), share, along);
        }

        /// <summary>Kinds and styles hold from one station to the next; all else blends.</summary>
        public static Station Between(in Station a, in Station b, float t, float along) => a with
        {
            along = along,
            center = Vector3.Lerp(a.center, b.center, t),
            across = RoadFrame.LerpAcross(a.across, b.across, t),
            normal = Vector3.Lerp(a.normal, b.normal, t).Normalized(),
            forward = Vector3.Lerp(a.forward, b.forward, t).Normalized(),
            right = Vector3.Lerp(a.right, b.right, t).Normalized(),
            left = Maths.Lerp(a.left, b.left, t),
            right_ = Maths.Lerp(a.right_, b.right_, t),
            wallL = Maths.Lerp(a.wallL, b.wallL, t),
            wallR = Maths.Lerp(a.wallR, b.wallR, t),
            dropL = Maths.Lerp(a.dropL, b.dropL, t),
            dropR = Maths.Lerp(a.dropR, b.dropR, t),
            apronL = Maths.Lerp(a.apronL, b.apronL, t),
            apronR = Maths.Lerp(a.apronR, b.apronR, t),
        };
    }

    Station At(float along)
    {
        var (index, share) = run.Locate(along);
        return share == 0 ? stations[index] : Station.Between(stations[index], stations[index + 1], share, along);
    }

    int Vert(Vector3 position, Vector3 normal, Vector2 uv0, Vector2 uv1 = default, Vector4 uv2 = default, Vector4 uv3 = default)
    {
        int vertex = builder.AddVertex(position, normal, uv0, Color32.White);
        builder.SetUv(1, vertex, uv1);
        builder.SetUv(2, vertex, uv2);
        builder.SetUv(3, vertex, uv3);
        return vertex;
    }

    /// <summary>The same point with another normal, for a hard edge.</summary>
    int Copy(int vertex, Vector3 normal) => Vert(builder.Positions[vertex], normal, builder.Uvs()[vertex].AsVector2());

    void Tri(Sub sub, int a, int b, int c, Vector3 facing) => builder.AddTriangleFacing(a, b, c, facing, (int)sub);

    /// <summary>a and b are one edge, c and d the opposite one, with c beside a.</summary>
    void Quad(Sub sub, int a, int b, int c, int d, Vector3 facing)
    {
        Tri(sub, a, b, d, facing);
        Tri(sub, a, d, c, facing);
    }

    /// <summary>Joins the edge between two neighbouring vertices of a row to the same edge of another row.</summary>
    void Join(Sub sub, int previous, int current, Vector3 facing) => Quad(sub, previous, previous + 1, current, current + 1, facing);

    /// <summary>The corners of a level rectangle around the origin, in order around it.</summary>
    static Vector3[] BoxCorners(Vector3 across, Vector3 along, float width, float depth)
    {
        Vector3 x = across * (width / 2), z = along * (depth / 2);
        return [-x - z, x - z, x + z, -x + z];
    }

    /// <summary>An upright box open at the bottom and on the side that <paramref name="across"/> points to, which no driver sees.</summary>
    /// <param name="size">Across, high, along.</param>
    /// <param name="v">Texture v at the base and at the top.</param>
    void Box(Vector3 foot, Vector3 across, Vector3 along, Vector3 size, (float low, float high) v, bool lid)
    {
        var corners = BoxCorners(across, along, size.X, size.Z);
        var rise = Vector3.Up * size.Y;
        foreach (int face in (ReadOnlySpan<int>)[0, 2, 3])
        {
            Vector3 from = corners[face], to = corners[(face + 1) % 4], normal = (from + to).Normalized();
            float length = face == 3 ? size.Z : size.X;
            int first = Vert(foot + from, normal, new(0, v.low));
            Vert(foot + to, normal, new(length, v.low));
            Vert(foot + from + rise, normal, new(0, v.high));
            Vert(foot + to + rise, normal, new(length, v.high));
            Join(Sub.Rail, first, first + 2, normal);
        }
        if (!lid) return;

        int top = builder.VertexCount;
        for (int i = 0; i < 4; i++) Vert(foot + corners[i] + rise, Vector3.Up, new(i is 1 or 2 ? size.X : 0, v.high));
        Quad(Sub.Rail, top, top + 1, top + 3, top + 2, Vector3.Up);
    }
}
