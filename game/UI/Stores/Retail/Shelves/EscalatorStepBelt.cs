/*
 * Moves an escalator by rewriting the vertices of one mesh that holds a copy of the step for each
 * child. OnCreate has Build lay out an EscalatorPath as long as the chain, compare it with the
 * steps at rest, make the mesh and hide the children. From then on OnFrame advances a shared phase
 * and Place sets each copy at its distance along the path. If Build refuses, the component turns
 * itself off, so Place has a belt and a path to work with.
 */
namespace Vantor.UI.Stores;

/// <summary>
/// Runs an escalator. Its children are the steps at rest, with z upwards and y across; one mesh with all of them takes their place.
/// </summary>
public sealed class EscalatorStepBelt : Component
{
    const float AuthoredWithin = 0.01f, BoundsMargin = 0.05f;

    [Authored] float speed = 0.48f, pitch = 0.4f;    // metres a second, and from step to step
    [Authored] EscalatorShape shape = new();
    [Authored] float lateralOffset = -4.55f;

    EscalatorPath path;
    Mesh belt;
    /// <summary>
    /// The step's vertices at rest. Each frame starts from these and not from the last positions,
    /// so no error adds up.
    /// </summary>
    Vector3[] baseVertices;
    int stepCount;
    float phase;

    protected override void OnCreate()
    {
        // A pitch of zero or less would keep the loop in OnFrame from ever ending.
        if (pitch <= 0f) Log.Error($"EscalatorStepBelt: pitch {pitch} must be above zero; the belt is disabled.");
        if (pitch <= 0f || !Build()) Enabled = false;
    }

    protected override void OnFrame()
    {
        // The phase needs to cover just one pitch, because the copies are alike: after 0.4 m each
        // stands where the next one stood. A phase of 0.39 plus 0.024 gives 0.414, which wraps to
        // 0.014.
        for (phase += speed * Time.Frame; phase >= pitch;) phase -= pitch;
        Place();
    }

    protected override void OnDestroy() => belt?.Destroy();

    bool Build()
    {
        Node[] steps = Node.Children.ToArray();
        if (steps.Length == 0) return Refuse("no step children found");
        // The first mesh found serves for the whole belt, so the steps are taken to look the same.
        if (Node.FindInChildren<MeshRenderer>() is not { Mesh: { } step } source) return Refuse("step children have no mesh");
        if (step.VertexCount == 0) return Refuse("step mesh has no vertices");

        stepCount = steps.Length;
        path = new EscalatorPath(shape, pitch * stepCount);
        // A chain that is too short is only reported; the belt still runs, with a gap.
        if (path.DrawnLength > pitch * stepCount)
            Log.Warning($"EscalatorStepBelt: {stepCount} steps at {pitch:0.###} m is shorter than the {path.DrawnLength:0.###} m profile; "
                + "the chain cannot close.");
        VerifyAgainstAuthoredSteps(steps);
        BuildBeltMesh(step);
        Node.Add(new MeshRenderer { Mesh = belt, Materials = source.Materials });
        // The children would otherwise stand still among the moving copies.
        Array.ForEach(steps, child => child.Active = false);
        Place();
        return true;
    }

    static bool Refuse(string reason)
    {
        Log.Warning($"EscalatorStepBelt: {reason}.");
        return false;
    }

    /// <summary>
    /// Turns the side view into the node's space: x is mirrored and the profile's height becomes z.
    /// The point (3, 2) lands at (-3, -4.55, 2) with the default offset.
    /// </summary>
    Vector3 LocalPoint(Vector2 profile) => new(-profile.X, lateralOffset, profile.Y);

    void VerifyAgainstAuthoredSteps(Node[] steps)
    {
        Vector3[] places = [.. Enumerable.Range(0, stepCount).Select(i => LocalPoint(path.PointAt(pitch * i)))];
        // Takes each step's distance to its nearest place on the path, then the worst of these, so
        // the order of the children doesn't matter.
        float farthest = steps.Max(step => places.Min(place => Vector3.Distance(place, step.LocalPosition)));
        if (farthest > AuthoredWithin)
            Log.Warning($"EscalatorStepBelt: the profile is {farthest:0.###} m off the steps at rest; check them or the profile's measures.");
    }

    void BuildBeltMesh(Mesh step)
    {
        baseVertices = step.ReadPositions();
        Vector3[] normals = step.ReadNormals();
        Vector4[] colors = step.Read(VertexChannel.Color), uvs = step.Read(VertexChannel.Uv0);
        int[][] parts = [.. Enumerable.Range(0, step.SubMeshes.Length).Select(step.ReadIndices)];
        var mesh = new MeshBuilder();
        for (int i = 0; i < stepCount; i++)
        {
            mesh.Positions.AddRange(baseVertices);
            mesh.Normals.AddRange(normals);
            mesh.Colors.AddRange(colors.Select(color => (Color32)(Color)color));
            mesh.Uvs().AddRange(uvs);
            // Each copy's indices are moved past the vertices before it: with 100 vertices a step,
            // index 5 of copy 2 becomes 205.
            foreach (var (part, indices) in parts.Index()) mesh.Indices(part).AddRange(indices.Select(index => index + i * baseVertices.Length));
        }
        belt = mesh.ToMesh(nameof(EscalatorStepBelt));
        belt.Bounds = ProfileBounds(step.Bounds);
    }

    // Holds the steps wherever they are, so that it never changes.
    Bounds ProfileBounds(Bounds step)
    {
        Bounds box = Bounds.Around([.. path.Points.Select(LocalPoint)]);
        // The box around the path holds only the places, so it grows by the step's half size and
        // by how far its middle lies from its origin.
        return box with { Extents = box.Extents + step.Extents + Vector3.Abs(step.Center) + new Vector3(BoundsMargin / 2f) };
    }

    void Place()
    {
        // The segment carries over from step to step, because the distances rise with i and
        // PointAt searches only forwards.
        int segment = 0, stride = belt.Layout.Stride();
        Span<byte> vertices = belt.EditVertices<byte>(0, belt.VertexCount);
        for (int i = 0; i < stepCount; i++)
        {
            Vector3 place = LocalPoint(path.PointAt(pitch * i + phase, ref segment));
            foreach (Vector3 vertex in baseVertices)
            {
                // Writes the position at the start of a vertex and leaves the rest of its stride
                // alone. This relies on the position coming first in the layout, and on the copies
                // following one another as BuildBeltMesh laid them down.
                System.Runtime.InteropServices.MemoryMarshal.Write(vertices, vertex + place);
                vertices = vertices[stride..];
            }
        }
    }
}
