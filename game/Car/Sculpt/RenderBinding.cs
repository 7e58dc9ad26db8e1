/*
 * Copies the rig's control offsets into the material properties of each part and shifts the
 * follower nodes by the same shape. The constructor checks and prepares all the materials before
 * the first upload. After that Flush does the work, and does nothing while the state's version is
 * the one last sent. Changes that the version does not show, such as the stock preview or new
 * followers, therefore force it. Dispose puts the followers back and switches the shader's part
 * off.
 */
namespace Vantor.BodySculpt;

/// <summary>
/// Sends a shape to the shaders that draw a body and what lies on it, whenever the shape has changed, and moves what is fixed to it.
/// The other end is "Shaders/Vehicle/Sculpt.glsl".
/// </summary>
public sealed class RenderBinding : IDisposable
{
    const float SamePoseSquared = 1e-10f;

    public static readonly ShaderId ControlsId = "_BSControls", EnabledId = "_BSEnabled", FourKeyword = "_BS_FOUR";

    readonly State state;
    readonly Material[][] materials;
    readonly Vector4[][] upload;

    uint uploadedVersion = uint.MaxValue;
    bool stock;
    Node rigRoot;
    Node[] followers = [];
    Vector3[] followerRest = [];
    Influence[] followerBindings = [];

    /// <param name="materials">Those of each of the rig's parts; no other body may use them.</param>
    public RenderBinding(State state, Material[][] materials)
    {
        ArgumentNullException.ThrowIfNull(state);
        PartRig[] parts = state.Rig.parts;
        if (materials == null || materials.Length != parts.Length)
            throw new ArgumentException("Supply one material array per baked part, in rig order.");
        (this.state, this.materials) = (state, materials);
        // One buffer for each part, since parts may differ in rigToMesh and so need the same
        // offsets in different spaces.
        upload = [.. parts.Select(static _ => new Vector4[RigAsset.Capacity])];
        for (int part = 0; part < parts.Length; part++) Prepare(part);
        Flush(force: true);
    }

    public void Flush(bool force = false)
    {
        if (!force && uploadedVersion == state.ChangeVersion) return;
        // The preview is a flag of this class alone: it sends zeros and leaves the state's values
        // and version as they are.
        float enabled = stock || state.IsStock ? 0 : 1;
        for (int part = 0; part < upload.Length; part++)
        {
            Matrix4x4 toMesh = state.Rig.parts[part].rigToMesh;
            // Controls hold displacements and not places, so they are turned and scaled into the
            // mesh's space but not shifted by its origin.
            for (int i = 0; i < RigAsset.Capacity; i++)
                upload[part][i] = stock ? default : new Vector4(Vector3.TransformNormal(state.Get(i), toMesh), 0);
            var pull = new VertexPull(Array.ConvertAll(upload[part], static control => control.AsVector3()));
            foreach (Material material in materials[part])
            {
                material.Pull = pull;
                material.Properties.Set(EnabledId, enabled);
                material.Properties.Set(ControlsId, upload[part]);
            }
        }
        PlaceFollowers();
        // Stored last, so a flush that throws on the way is tried again at the next call.
        uploadedVersion = state.ChangeVersion;
    }

    /// <summary>Has nodes move with the surface on which they stand now.</summary>
    public void SetFollowers(Node root, Node[]? nodes, Influence[]? bindings)
    {
        // The shorter list decides: 5 nodes with 3 bindings give 3 followers. Without bindings the
        // count is 0, so the null kept in followerBindings is never indexed.
        int count = Math.Min(nodes?.Length ?? 0, bindings?.Length ?? 0);
        (rigRoot, followers, followerBindings) = (root, [.. (nodes ?? []).Take(count)], bindings!);
        // These places count as the stock ones, because PlaceFollowers adds the whole offset to
        // them. Nodes must therefore not be displaced already when they are handed over. A node
        // that is gone gets a zero entry, which keeps the indices in step.
        followerRest = Array.ConvertAll(followers, static node => node.OrNull()?.LocalPosition ?? default);
        Flush(force: true);
    }

    /// <summary>Draws the stock shell without touching the shape.</summary>
    public void SetStockPreview(bool value)
    {
        if (value == stock) return;
        stock = value;
        Flush(force: true);
    }

    /// <summary>Puts these nodes, or a copy's, where they belong on the stock shell.</summary>
    public void RestFollowers(Node[] nodes)
    {
        // Matched by index, so a copy's nodes must come in the order given to SetFollowers.
        for (int i = 0; i < Math.Min(nodes.Length, followerRest.Length); i++) nodes[i].OrNull()?.LocalPosition = followerRest[i];
    }

    public void Dispose()
    {
        // Must come before the list is emptied, or there would be no nodes left to put back.
        RestFollowers(followers);
        followers = [];
        foreach (Material material in materials.SelectMany(static part => part))
        {
            material.Properties.Set(EnabledId, 0);
            material.SetKeyword(FourKeyword, false);
        }
    }

    /// <summary>
    /// Compares row by row with a little slack, so rounding in baked matrices does not count as a
    /// difference: each row may be up to about .00001 off.
    /// </summary>
    static bool IsSamePose(in Matrix4x4 a, in Matrix4x4 b)
    {
        for (int row = 0; row < 4; row++)
        {
            if (Vector4.DistanceSquared(a[row], b[row]) >= SamePoseSquared) return false;
        }
        return true;
    }

    void Prepare(int part)
    {
        PartRig[] parts = state.Rig.parts;
        if (materials[part] == null) throw new ArgumentException("Null part materials.");
        foreach (Material material in materials[part])
        {
            // A material holds one set of controls, so of two parts that share it the later upload
            // wins. That is only right if both have the same rigToMesh. Part 2, for instance, is
            // checked against parts 0 and 1.
            for (int earlier = 0; earlier < part; earlier++)
            {
                if (materials[earlier].Contains(material) && !IsSamePose(parts[earlier].rigToMesh, parts[part].rigToMesh))
                    throw new ArgumentException("Do not share one material across differently transformed body parts.");
            }
            // Catches an empty slot as well as a shader without the property, since null?.Has
            // gives null, which is not true.
            if (material?.Has(EnabledId) != true) throw new ArgumentException("Every material slot needs the Body Sculpt shader hooks.");
            material.SetKeyword(FourKeyword, state.Rig.influences == InfluenceCount.Four);
        }
    }

    void PlaceFollowers()
    {
        // Until SetFollowers is called there is no root and nothing to place, as in the
        // constructor's own flush.
        if (!rigRoot.IsAlive()) return;
        for (int i = 0; i < followers.Length; i++)
        {
            if (followers[i].OrNull() is not { } node) continue;
            Vector3 offset = stock ? Vector3.Zero : rigRoot.VectorToWorld(followerBindings[i].Offset(state.Values));
            // Reckoned from the rest place each time and not from where the node is, so repeated
            // flushes do not add up. The offset goes from the rig through the world into the
            // parent's space; without a parent, local and world are the same.
            node.LocalPosition = followerRest[i] + (node.Parent?.VectorToLocal(offset) ?? offset);
        }
    }
}
