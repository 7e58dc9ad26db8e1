namespace Vantor.Car.Effects;

/// <summary>
/// Points on the outside of a body and the box round it, worked out when a car is built. Air effects begin at the points, and all that
/// needs a car's size asks for the box.
/// </summary>
public sealed class WindLineBakeData : Component
{
    /// <summary>In the car's space.</summary>
    /// <param name="FromAttachment">It lies on a part that was fitted to the car.</param>
    public readonly record struct Sample(Vector3 LocalPosition, Vector3 LocalNormal, bool FromAttachment);

    const string SpoilerMount = "SpoilerPoint", FittedSpoiler = "SpoilerVisual", Wheels = "Wheels";
    const float LeastSizeSquared = 1e-8f, RaySlack = 1f, RayReach = 2.2f;

    static readonly string[] NotBody = ["cone", "glow", "shadow", "halo", "beam", "plate", "flare", "light"];

    [Authored] public Vector3[] pointPositions = [], pointNormals = [];
    [Authored] public Vector3 bodyCenter, bodySize;

    public int PointCount => Math.Min(pointPositions?.Length ?? 0, pointNormals?.Length ?? 0);
    public bool HasPoints => PointCount > 0;
    public bool HasBody => bodySize.LengthSquared() > LeastSizeSquared;
    public Bounds LocalBody => new(bodyCenter, bodySize);

    /// <summary>Shoots rays at a part from all round, and keeps some of the places that they hit.</summary>
    public static WindLineBakeData Bake(Node part, int rays, int points)
    {
        List<Vector3> positions = [];
        List<int> indices = [];
        foreach (MeshRenderer art in part.FindAllInChildren<MeshRenderer>().Where(art => art.Mesh != null && IsBodyArt(art.Node, part)))
        {
            Matrix4x4 toPart = art.Node.LocalToWorld * part.WorldToLocal;
            indices.AddRange(art.Mesh!.ReadTriangles().Select(corner => corner + positions.Count));
            positions.AddRange(art.Mesh.ReadPositions().Select(corner => Vector3.Transform(corner, toPart)));
        }
        if (indices.Count == 0) return new WindLineBakeData();

        var surface = new TriangleTree([.. positions], [.. indices]);
        Bounds body = surface.Bounds;
        List<Sample> found = [];
        var random = new Xorshift(1);
        float radius = body.Extents.Length() + RaySlack;
        for (int i = 0; i < rays; i++)
        {
            Vector3 target = body.Center + body.Extents * random.InsideSphere(), direction = random.OnSphere();
            if (surface.Raycast(target - direction * radius, direction, RayReach * radius, out TriangleHit hit))
                found.Add(new(target + direction * (hit.Distance - radius), hit.Normal, false));
        }
        List<Sample> kept = [];
        FarthestPointSample(found, kept, points, seed: 0);
        return new WindLineBakeData
        {
            pointPositions = [.. kept.Select(sample => sample.LocalPosition)],
            pointNormals = [.. kept.Select(sample => sample.LocalNormal)],
            bodyCenter = body.Center,
            bodySize = body.Size,
        };
    }

    /// <summary>The box round a car's body in the car's space; false, and all zero, if nobody worked it out.</summary>
    public static bool CollectBody(Node carRoot, out Bounds body) => Collect(carRoot, null, out body) && body.Extents.LengthSquared() > LeastSizeSquared;

    /// <param name="samples">Cleared first; null if only the box is wanted.</param>
    public static bool Collect(Node carRoot, List<Sample>? samples, out Bounds body)
    {
        samples?.Clear();
        body = default;
        bool found = false, hasBody = false;
        foreach (WindLineBakeData part in carRoot?.FindAllInChildren<WindLineBakeData>() ?? [])
        {
            if (!IsLiveSource(part.Node, carRoot)) continue;
            Matrix4x4 toCar = part.Node.LocalToWorld * carRoot!.WorldToLocal;
            found |= part.HasPoints || part.HasBody;
            for (int i = 0; samples != null && i < part.PointCount; i++)
            {
                Vector3 normal = Vector3.TransformNormal(part.pointNormals[i], toCar).NormalizedOr(Vector3.Up);
                samples.Add(new(Vector3.Transform(part.pointPositions[i], toCar), normal, part.Node != carRoot));
            }
            if (!part.HasBody) continue;
            Bounds box = part.LocalBody.Transformed(toCar);
            if (hasBody) body.Encapsulate(box);
            else (body, hasBody) = (box, true);
        }
        return found;
    }

    /// <summary>False for what is switched off, and for the wings that a car could wear but does not.</summary>
    public static bool IsLiveSource(Node? node, Node? root)
    {
        for (Node? child = null; node != null; (child, node) = (node, node.Parent))
        {
            if (!node.Active || (child != null && node.Name == SpoilerMount && child.Name != FittedSpoiler)) return false;
            if (node == root) return true;
        }
        return true;
    }

    /// <summary>Chooses points that lie as far from each other as they can.</summary>
    internal static void FarthestPointSample(List<Sample> points, List<Sample> kept, int count, int seed)
    {
        kept.Clear();
        if (points.Count == 0) return;
        kept.Add(points[(uint)seed < points.Count ? seed : Chance.Range(0, points.Count)]);
        while (kept.Count < Math.Min(count, points.Count))
            kept.Add(points.MaxBy(point => kept.Min(other => Vector3.DistanceSquared(point.LocalPosition, other.LocalPosition))));
    }

    static bool IsBodyArt(Node art, Node root)
    {
        if (Array.Exists(NotBody, word => art.Name.Contains(word, StringComparison.OrdinalIgnoreCase))) return false;
        for (Node? node = art; node != null && node != root; node = node.Parent)
        {
            if (node.Name.Equals(Wheels, StringComparison.OrdinalIgnoreCase) || node.Name == SpoilerMount) return false;
        }
        return true;
    }
}
