namespace Vantor.Environment;

/// <summary>A rectangle on the ground, by its centre, its two axes and its half extents along them.</summary>
public struct VillageFootprint
{
    public Vector2 centre, u, v;
    public float halfU, halfV;

    /// <summary>Footprints of one number belong to one house.</summary>
    public int group;
}

/// <summary>Measures where the houses of a village stand.</summary>
public static class VillageGroundGeometry
{
    /// <summary>Metres between a house and its street, and beyond which something is no house.</summary>
    public const float Frontage = 3f, MaxFootprint = 120f;

    /// <summary>Finds what stands below the nodes of these names; what is too large is put aside.</summary>
    public static void Collect(Node root, IReadOnlyCollection<string> names, List<VillageFootprint> into, List<Renderer>? ignored = null)
    {
        into.Clear();
        if (root == null || names is not { Count: > 0 }) return;
        int groups = 0;
        foreach (var named in SelfAndBelow(root).Where(node => names.Contains(node.Name)))
        {
            Dictionary<Node, int> numbers = [];
            foreach (var renderer in named.FindAllInChildren<Renderer>())
            {
                var part = renderer.Node;
                while (part != named && part.Parent != named) part = part.Parent!;
                if (!numbers.TryGetValue(part, out int group)) numbers[part] = group = groups++;
                if (TryFootprint(renderer, group, out var footprint)) into.Add(footprint);
                else ignored?.Add(renderer);
            }
        }
    }

    /// <summary>Along whichever of its axes lies flattest. The footprint is given even when it is too large.</summary>
    public static bool TryFootprint(Renderer renderer, int group, out VillageFootprint footprint)
    {
        Vector2 v = Vector2.UnitY, u = Vector2.UnitX;
        List<Vector3> corners = [renderer.WorldBounds.Min, renderer.WorldBounds.Max];
        if (renderer is MeshRenderer { Mesh: not null } art)
        {
            var turn = renderer.Node.Rotation;
            v = new[] { turn.Forward.XZ, turn.Up.XZ, turn.Right.XZ }.MaxBy(axis => axis.LengthSquared());
            v = v.LengthSquared() > 1e-6f ? Vector2.Normalize(v) : Vector2.UnitY;
            u = new Vector2(v.Y, -v.X);
            corners = [.. art.Corners];
        }
        (float Middle, float Half) Span(Vector2 axis)
        {
            float low = corners.Min(corner => Vector2.Dot(corner.XZ, axis)), high = corners.Max(corner => Vector2.Dot(corner.XZ, axis));
            return ((low + high) / 2f, (high - low) / 2f);
        }

        var (alongU, alongV) = (Span(u), Span(v));
        footprint = new VillageFootprint
        {
            centre = u * alongU.Middle + v * alongV.Middle, u = u, v = v, halfU = alongU.Half, halfV = alongV.Half, group = group,
        };
        return 2f * Math.Max(alongU.Half, alongV.Half) <= MaxFootprint;
    }

    public static bool Inside(in VillageFootprint footprint, Vector2 point, float margin)
    {
        var offset = point - footprint.centre;
        return Math.Abs(Vector2.Dot(offset, footprint.u)) < footprint.halfU + margin
            && Math.Abs(Vector2.Dot(offset, footprint.v)) < footprint.halfV + margin;
    }

    public static bool InsideAny(IEnumerable<VillageFootprint> footprints, Vector2 point, float margin) =>
        footprints.Any(footprint => Inside(footprint, point, margin));

    static IEnumerable<Node> SelfAndBelow(Node node) => node.Children.ToArray().SelectMany(SelfAndBelow).Prepend(node);
}
