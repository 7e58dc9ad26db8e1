namespace Vantor.BodySculpt;

/// <summary>
/// Stands on a car's body and says how it can be reshaped. It costs nothing while it is cold; warmed, it draws the car in its
/// <see cref="State"/>. The rig is only loaded when it is first asked for.
/// </summary>
public sealed class Resident : Component
{
    const float PoseTolerance = .0001f, ScaleTolerance = .001f;

    [Authored] public string rigPath;
    [Authored(Optional = true)] public MeshRenderer[] parts = [];
    [Authored(Optional = true)] public Node[] attachments = [];

    RigAsset? rig;
    Vector4[] decodeScratch;

    public RigAsset Rig => rig ??= Assets.Load<RigAsset>(rigPath)!;
    public IReadOnlyList<MeshRenderer> PartRenderers => parts;
    public State State { get; private set; }
    public RenderBinding Binding { get; private set; }
    public bool IsWarm => State != null && Binding != null;

    /// <summary>A child's pose as seen from something above it.</summary>
    public static Matrix4x4 LocalMatrixToAncestor(Node child, Node ancestor)
    {
        var pose = Matrix4x4.Identity;
        for (Node? node = child; node != ancestor; node = node.Parent)
        {
            if (node == null) throw new InvalidOperationException("Body part must be the rig root or one of its descendants.");
            pose *= node.LocalToParent;
        }
        return pose;
    }

    /// <summary>Binds the car. A shape that it has already stays on it.</summary>
    /// <param name="materials">Those of each part, which no other car may use.</param>
    /// <exception cref="InvalidOperationException">The car is not the one that its rig was made for.</exception>
    public void Warm(Material[][] materials)
    {
        CheckWiring(materials);
        Binding?.Dispose();
        if (State?.Rig != Rig) State = new State(Rig);
        for (int i = 0; i < parts.Length; i++) parts[i].Materials = materials[i];
        Binding = new RenderBinding(State, materials);
        if (Rig.attachments.Length > 0 && attachments.Length == Rig.attachments.Length)
            Binding.SetFollowers(Node, attachments, Array.ConvertAll(Rig.attachments, static attachment => attachment.binding));
    }

    /// <summary>A record that cannot be read leaves the shape as it was.</summary>
    public DecodeResult LoadState(byte[] bytes, int offset, int length)
    {
        if (!IsWarm) throw new InvalidOperationException("Warm resident before spawning/loading a racer.");
        DecodeResult result = Codec.TryRead(bytes, offset, length, State, decodeScratch ??= new Vector4[RigAsset.Capacity]);
        if (result == DecodeResult.Ok) Binding.Flush();
        return result;
    }

    public DecodeResult LoadStateOrStock(byte[] bytes, int offset, int length)
    {
        DecodeResult result = LoadState(bytes, offset, length);
        if (result != DecodeResult.Ok) UseStock();
        return result;
    }

    public void UseStock()
    {
        if (!IsWarm) throw new InvalidOperationException("Warm resident first.");
        State.Reset();
        Binding.Flush();
    }

    public void ReleaseMaterials()
    {
        Binding?.Dispose();
        Binding = null!;
    }

    protected override void OnDestroy() => ReleaseMaterials();

    static bool IsSamePose(in Matrix4x4 a, in Matrix4x4 b)
    {
        for (int row = 0; row < 4; row++)
        {
            if (!Vector4.LessThanOrEqualAll(Vector4.Abs(a[row] - b[row]), new Vector4(PoseTolerance))) return false;
        }
        return true;
    }

    void CheckWiring(Material[][] materials)
    {
        if (Rig == null || materials == null || parts.Length != Rig.parts.Length || materials.Length != parts.Length)
            throw new InvalidOperationException("Wire runtime rig and MeshFilters in matching part order.");
        Vector3 scale = Node.Scale;
        if (!(scale.X > 0) || !(Math.Abs(scale.Y - scale.X) <= ScaleTolerance) || !(Math.Abs(scale.Z - scale.X) <= ScaleTolerance))
            throw new InvalidOperationException("Body Sculpt rig root requires positive uniform world scale.");
        for (int i = 0; i < parts.Length; i++)
        {
            if (!parts[i].IsAlive() || parts[i].Mesh == null) throw new InvalidOperationException("Missing body MeshFilter/Renderer " + i);
            if (materials[i]?.Length != parts[i].Mesh!.SubMeshes.Length)
                throw new InvalidOperationException("Material slot count must equal the baked submesh count: " + i);
            if (!IsSamePose(LocalMatrixToAncestor(parts[i].Node, Node), Rig.parts[i].meshToRig))
                throw new InvalidOperationException("Body part transform no longer matches its bake: " + i
                    + ". Re-bake; do not compensate with shader guesses.");
        }
    }
}
