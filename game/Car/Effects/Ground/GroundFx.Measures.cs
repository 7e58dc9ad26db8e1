namespace Vantor.Car.Effects;

public static partial class GroundFx
{
    const float LeastScale = 0.0001f;

    static readonly Bounds UsualBody = new(new Vector3(0f, 0.6f, 0f), new Vector3(2f, 1.1f, 4.2f));

    public static float MeasureWheelArtRadius(Node? anchor, Vector3 up, float heightScale)
    {
        float bottom = WheelController.MeasureArtBottom(anchor, up, visibleOnly: true);
        if (float.IsNegativeInfinity(bottom)) return 0f;
        return MathF.Max(0f, (Vector3.Dot(up, anchor!.Position) - bottom) / MathF.Max(heightScale, LeastScale));
    }

    /// <summary>The ground that the widest box collider covers, in the root's space.</summary>
    public static bool TryGetColliderFootprint(Node root, out Vector3 centerLocal, out float halfWidth, out float halfLength)
    {
        static Vector2 Covered(BoxCollider box) => Vector2.Abs((box.Size * box.Node.Scale).XZ);

        (centerLocal, halfWidth, halfLength) = (Vector3.Zero, 0f, 0f);
        if (root.FindAllInChildren<BoxCollider>().MaxBy(box => Covered(box).X * Covered(box).Y) is not { } widest) return false;
        Vector2 half = Covered(widest) / 2f / Vector2.Max(Vector2.Abs(root.Scale.XZ), new Vector2(LeastScale));
        (centerLocal, halfWidth, halfLength) = (root.PointToLocal(widest.Node.PointToWorld(widest.Center)).WithY(0f), half.X, half.Y);
        return true;
    }

    /// <summary>The box round all meshes below the root, in its space and whichever way it faces.</summary>
    public static Bounds MeasureLocalBody(Node root)
    {
        Vector3[] corners = [.. root.FindAllInChildren<MeshRenderer>()
            .Where(art => art.Mesh != null)
            .Select(art => art.Mesh!.Bounds.Transformed(art.Node.LocalToWorld * root.WorldToLocal))
            .SelectMany(box => new[] { box.Min, box.Max })];
        return corners.Length > 0 ? Bounds.Around(corners) : UsualBody;
    }

    /// <summary>The direction in which a node heads over level ground.</summary>
    public static Vector3 FlatForward(Node node) => Along(node.Forward.Flat, Vector3.Forward);

    /// <summary>A vector's direction, unless it is too short to be trusted with one.</summary>
    internal static Vector3 Along(Vector3 vector, Vector3 fallback) =>
        vector.LengthSquared() > 0.0001f ? Vector3.Normalize(vector) : fallback;
}
