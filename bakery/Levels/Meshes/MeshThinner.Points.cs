namespace Vantor.Bakery.Levels;

// How a point of the full mesh is compared with the triangles that remain.
public sealed partial class MeshThinner
{
    /// <summary>What a shader is given at one point of a mesh.</summary>
    readonly record struct SurfacePoint(Vector3 Position, Vector3 Normal, Vector3 Colour, Vector2 Uv, Vector2 Uv1)
    {
        public static SurfacePoint[] Of(Mesh mesh)
        {
            Vector4[] normals = mesh.Read(VertexChannel.Normal), colours = mesh.Read(VertexChannel.Color);
            Vector4[] uvs = mesh.Read(VertexChannel.Uv0), uvs1 = mesh.Read(VertexChannel.Uv1);
            return [.. mesh.ReadPositions().Select((position, i) =>
                new SurfacePoint(position, At(normals, i).AsVector3(), At(colours, i).AsVector3(), At(uvs, i).AsVector2(), At(uvs1, i).AsVector2()))];

            static Vector4 At(Vector4[] channel, int vertex) => vertex < channel.Length ? channel[vertex] : default;
        }

        public static SurfacePoint Blend(in SurfacePoint a, in SurfacePoint b, in SurfacePoint c, Vector3 shares) => new(
            a.Position + (b.Position - a.Position) * shares.Y + (c.Position - a.Position) * shares.Z,
            a.Normal * shares.X + b.Normal * shares.Y + c.Normal * shares.Z,
            a.Colour * shares.X + b.Colour * shares.Y + c.Colour * shares.Z,
            a.Uv * shares.X + b.Uv * shares.Y + c.Uv * shares.Z,
            a.Uv1 * shares.X + b.Uv1 * shares.Y + c.Uv1 * shares.Z);

        public bool LooksLike(in SurfacePoint other, in Tolerance tolerance) =>
            Vector3.Distance(Normal, other.Normal) <= tolerance.Normal
            && Vector3.Distance(Colour, other.Colour) <= tolerance.Colour
            && Vector2.Distance(Uv, other.Uv) <= tolerance.Uv
            && Vector2.Distance(Uv1, other.Uv1) <= tolerance.Uv1;
    }

    /// <summary>A triangle made ready for many questions.</summary>
    readonly struct Patch
    {
        public readonly int A, B, C;

        /// <summary>Zero when it has no area.</summary>
        public readonly Vector3 Facing;

        readonly Vector3 origin, toB, toC, shareOfB, shareOfC;

        public Patch(SurfacePoint[] points, int a, int b, int c)
        {
            A = a;
            B = b;
            C = c;
            origin = points[a].Position;
            (toB, toC) = (points[b].Position - origin, points[c].Position - origin);
            var cross = Vector3.Cross(toB, toC);
            Facing = cross.Normalized();
            (shareOfB, shareOfC) = (Vector3.Cross(toC, Facing) / cross.Length(), Vector3.Cross(Facing, toB) / cross.Length());
        }

        /// <summary>Whether it comes within a distance of a point, and the shares of its corners where it comes nearest.</summary>
        public bool Reaches(Vector3 point, float distance, out Vector3 shares)
        {
            var offset = point - origin;
            shares = SharesAt(offset);
            if (MathF.Abs(Vector3.Dot(offset, Facing)) > distance) return false;
            if (shares is { X: >= 0, Y: >= 0, Z: >= 0 }) return true;

            // Beside a corner this may take the farther of two edges, which only errs on the safe side.
            var (from, to) = shares.X < 0 ? (toB, toC) : (Vector3.Zero, shares.Y < 0 ? toC : toB);
            var nearest = Spheres.ClosestOnSegment(offset, from, to);
            shares = SharesAt(nearest);
            return Vector3.Distance(offset, nearest) <= distance;
        }

        Vector3 SharesAt(Vector3 offset)
        {
            float b = Vector3.Dot(offset, shareOfB), c = Vector3.Dot(offset, shareOfC);
            return new Vector3(1 - b - c, b, c);
        }
    }
}
