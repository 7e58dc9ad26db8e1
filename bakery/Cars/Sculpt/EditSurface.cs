/*
 * Builds the EditAsset by which a car is picked and pulled in the garage. Build copies one version
 * of each part into shared vertex and triangle lists, then Grow sorts those triangles into a box
 * tree, and only then does AddLine lay the pull lines on the finished skin. The order matters, as
 * the lines look up their normals and any trim in what AddPart stored. Line points join the vertex
 * list but add no triangles, so the tree holds skin alone.
 */
using Vantor.BodySculpt;

namespace Vantor.Bakery.Cars;

/// <summary>What the garage needs to take hold of a body: its surface in a tree, and its lines.</summary>
public sealed class EditSurface(SculptField field, List<Feature> features, PullLine[] lines)
{
    const int MostInLeaf = 6, RaceVersion = 1;
    const float LineLift = .006f, LineHalfWidth = .0065f, TrimReach = .035f;

    /// <summary>
    /// Triangles and features refer to this list by index, so entries are only appended: the skin's
    /// corners first, then the line points.
    /// </summary>
    readonly List<SurfaceVertex> vertices = [];
    readonly List<ProxyTriangle> triangles = [];
    readonly List<BvhNode> tree = [];
    readonly List<int> leaves = [];

    /// <param name="meshes">By part and version.</param>
    public EditAsset Build(RigAsset rig, Mesh[][] meshes)
    {
        for (int part = 0; part < meshes.Length; part++)
        {
            if (meshes[part][RaceVersion] is { } mesh) AddPart(part, mesh);
        }
        // The margin is the longest reach of a control, so a box still holds its triangles when
        // the skin is pulled.
        Grow([.. Enumerable.Range(0, triangles.Count)], rig.parts.Max(part => part.reach));
        var line = new MeshBuilder();
        int feature = 0;
        foreach (var pull in lines)
        {
            // The counter must meet the features in the order in which SculptRig added them: for
            // each line the right side, then its twin.
            AddLine(pull, feature++, side: 1, line);
            if (pull.HasTwin) AddLine(pull, feature++, side: -1, line);
        }
        return new EditAsset
        {
            rig = rig,
            features = [.. features],
            vertices = [.. vertices],
            triangles = [.. triangles],
            bvh = [.. tree],
            bvhTriangles = [.. leaves],
            lineMesh = line.ToMesh("Lines"),
        };
    }

    void AddPart(int part, Mesh mesh)
    {
        int first = vertices.Count;
        foreach (var (place, normal) in mesh.ReadPositions().Zip(mesh.ReadNormals()))
            vertices.Add(new SurfaceVertex { position = place, normal = normal, influence = field.At(place) });
        foreach (var (number, corners) in mesh.ReadTriangles().Chunk(3).Index())
        {
            Vector3 a = vertices[first + corners[0]].position, b = vertices[first + corners[1]].position, c = vertices[first + corners[2]].position;
            // Triangles without area are flagged but kept, so sourceTriangle still counts as the
            // mesh does.
            triangles.Add(new ProxyTriangle
            {
                a = first + corners[0],
                b = first + corners[1],
                c = first + corners[2],
                part = part,
                sourceTriangle = number,
                excludeFromPicking = Vector3.Cross(b - a, c - a).LengthSquared() < 1e-14f,    // the gaps' ribbons have no width
            });
        }
    }

    int Grow(int[] members, float margin)
    {
        Bounds box = Bounds.Around([.. members.SelectMany(CornersOf)]).Grown(margin);
        int at = tree.Count;
        // The place is taken before the children are added, so a parent always precedes them and
        // the root is node 0.
        tree.Add(default);
        if (members.Length <= MostInLeaf)
        {
            tree[at] = new BvhNode { bounds = box, first = leaves.Count, count = members.Length };
            leaves.AddRange(members);
            return at;
        }
        Vector3 size = box.Size;
        int axis = size.X >= size.Largest ? 0 : size.Y >= size.Largest ? 1 : 2;
        // The sum of the corners sorts as the centroid would. Halving by count leaves no side
        // empty, even if all lie together: 7 triangles become 3 and 4.
        int[] sorted = [.. members.OrderBy(triangle => CornersOf(triangle).Sum(corner => corner[axis]))];
        int left = Grow(sorted[..(sorted.Length / 2)], margin), right = Grow(sorted[(sorted.Length / 2)..], margin);
        tree[at] = new BvhNode { bounds = box, left = left, right = right };
        return at;
    }

    IEnumerable<Vector3> CornersOf(int triangle)
    {
        yield return vertices[triangles[triangle].a].position;
        yield return vertices[triangles[triangle].b].position;
        yield return vertices[triangles[triangle].c].position;
    }

    void AddLine(PullLine pull, int index, int side, MeshBuilder mesh)
    {
        var feature = features[index];
        var flip = new Vector3(side, 1, 1);
        int count = feature.vertices.Length;
        Vector3[] path = [.. Enumerable.Range(0, count).Select(i => pull.At((float)i / (count - 1)) * flip)];
        // The new array is complete before path is replaced, so normals are looked up at the
        // points as they were before lifting.
        path = [.. path.Select((place, i) => OnTrim(place, OutwardAt(path, i)))];
        feature.cumulativeLength = new float[count];
        for (int i = 0; i < count; i++)
        {
            if (i > 0) feature.cumulativeLength[i] = feature.cumulativeLength[i - 1] + Vector3.Distance(path[i - 1], path[i]);
            feature.vertices[i] = vertices.Count;
            vertices.Add(new SurfaceVertex { position = path[i], normal = OutwardAt(path, i), influence = field.At(path[i]) });
        }
        // A line shorter than a radius lowers that radius to its own length.
        feature.minimumRadius = Math.Min(feature.minimumRadius, feature.Length);
        feature.suggestedRadius = Math.Min(feature.suggestedRadius, feature.Length);
        Draw(path, feature, index, mesh);
    }

    /// <summary>A ribbon along the line: uv0 is the way across it, uv1 names the line and counts its length.</summary>
    void Draw(Vector3[] path, Feature feature, int index, MeshBuilder mesh)
    {
        for (int i = 0; i < path.Length; i++)
        {
            Vector3 along = path[Math.Min(i + 1, path.Length - 1)] - path[Math.Max(i - 1, 0)], outward = OutwardAt(path, i);
            Vector3 across = Vector3.Cross(along, outward).Normalized();
            var influence = field.At(path[i]);
            foreach (float edge in (float[])[-1, 1])
            {
                // Both vertices of a pair share one position; the width lies only in uv0, as a
                // direction and a half-width.
                int vertex = mesh.AddVertex(path[i] + outward * LineLift, outward);
                mesh.Uvs(0).Add(new Vector4(across * edge, LineHalfWidth));
                mesh.Uvs(1).Add(new Vector4(index, feature.cumulativeLength[i], path[path.Length / 2].X, edge));
                mesh.Uvs(4).Add(influence.ids / 255);
                mesh.Uvs(5).Add(influence.weights);
                // The second vertex of a pair closes a quad with the pair before: 0, 1, 3, 2 for
                // the first. A line's first point closes none, so lines in the shared mesh stay
                // apart.
                if (edge > 0 && i > 0) mesh.AddQuad(vertex - 3, vertex - 2, vertex, vertex - 1);
            }
        }
    }

    /// <summary>A line runs over whatever is bolted to the body there, and not under it.</summary>
    Vector3 OnTrim(Vector3 place, Vector3 outward)
    {
        var inwards = new Ray(place + outward * TrimReach, -outward);
        // Starting from TrimReach returns the point unmoved when nothing is hit; a hit at .02 m
        // puts it .015 m further out.
        float nearest = TrimReach;
        foreach (var triangle in triangles)
        {
            if (!triangle.excludeFromPicking && SurfaceQuery.Intersect(inwards, vertices[triangle.a].position, vertices[triangle.b].position,
                vertices[triangle.c].position, out float distance, out _)) nearest = Math.Min(nearest, distance);
        }
        return inwards.PointAt(nearest);
    }

    /// <summary>The normal of the skin's nearest painted corner.</summary>
    Vector3 OutwardAt(Vector3[] path, int index)
    {
        Vector3 place = path[index];
        var (nearest, normal) = (float.MaxValue, Vector3.Up);
        foreach (var vertex in vertices)
        {
            // A normal counts only if it faces away from a point inside the body, at height .35
            // and .8 of the place's Z, which passes over corners facing inwards. If none is left,
            // Up is returned.
            float distance = Vector3.DistanceSquared(vertex.position, place);
            if (distance < nearest && Vector3.Dot(vertex.normal, place - new Vector3(0, .35f, place.Z * .8f)) > 0)
                (nearest, normal) = (distance, vertex.normal);
        }
        return normal;
    }
}
