using Vantor.Environment;
using Vantor.Rendering;
using Part = Vantor.Track.LevelGame.Part;

namespace Vantor.Track;

/// <summary>
/// Draws a baked level: its merged render groups, buildings, views, sky and effects, culled each frame to what the camera can see.
/// </summary>
public sealed partial class LevelRenderer : Component, IInstanceSectors
{
    public const int GroupParts = LevelGame.Parts;

    /// <summary>The glow materials that burn by day too; those of the street lamps follow them.</summary>
    public const int TunnelGlowSubs = 4;

    [Authored, AllowNull] public LevelGame game;
    [Authored] public bool cullingEnabled = true;

    /// <summary>The camera that culls; without one, the main camera.</summary>
    [Authored(Optional = true)] public Camera eyeCamera;

    /// <summary>The asset that is bound.</summary>
    [AllowNull] LevelGame level;

    [AllowNull] Node root, buildingsRoot, viewsRoot;
    MeshRenderer[] groupRenderers = [];

    [AllowNull] public LevelForest Forest { get; private set; }
    public int GroupCount => groupRenderers.Length / GroupParts;
    public int SectorsPerGroup => Math.Max(1, level?.sectorsPerGroup ?? 1);

    protected override int Order => HookOrder.AfterCameras;

    bool IsBound => level != null;

    /// <summary>Builds everything that is drawn anew. An asset that is missing or not ready draws nothing.</summary>
    public void Rebind()
    {
        ClearChildren();
        level = PreviewsBuild ? EditorBuild.Describe() : game is { Ready: true } ? game : null;
        if (level == null) return;
        root = new Node("Level (built, not saved)", Node);
        SpawnBuildings(buildingsRoot = new Node("Buildings", root));
        SpawnViews(viewsRoot = new Node("Views", root));
        SkyDrawer = LevelSkyDrawer.Create(new Node("Sky", root));
        Effects = new LevelLookEffects(new Node("Effects", root));
        Forest = new LevelForest(root, level, SectorSeen);
        ApplyLook();
        SpawnGroups(new Node("Render Groups", root));
        if (PreviewsBuild) BindPreview();
        ApplyMaterials();
        ResetCulling();
        Refresh();
    }

    public MeshRenderer GroupRenderer(int group, Part part) => groupRenderers[group * GroupParts + (int)part];

    /// <summary>The sub-meshes of the render groups that culling leaves to be drawn.</summary>
    public int DrawCalls() => groupRenderers.Concat(sectorViews?.Renderers ?? [])
        .Where(renderer => renderer.Enabled && !renderer.ForcedOff && renderer.Mesh != null)
        .Sum(renderer => renderer.Mesh!.SubMeshes.ToArray().Count(subMesh => subMesh.IndexCount > 0));

    public long GroupMeshBytes() => groupRenderers.Select(renderer => renderer.Mesh).OfType<Mesh>()
        .Sum(mesh => (long)mesh.VertexCount * (mesh.Layout.Stride(0) + mesh.Layout.Stride(1)) + mesh.IndexCount * (int)mesh.IndexFormat);

    protected override void OnEnable()
    {
        ApplyLook();
        Rebind();
    }

    protected override void OnDisable()
    {
        ReleaseLook();
        ClearChildren();
        FakeLightManager.ClearLevelLights(this);
    }

    // Whoever still knows the road must not keep its meshes.
    protected override void OnDestroy() => game = null;

    protected override void OnLateFrame()
    {
        ShowEffectsNow();
        Refresh();
    }

    void ClearChildren()
    {
        Forest?.Dispose();
        Forest = null;
        if (root.IsAlive())
        {
            root.Active = false;
            root.Destroy();
        }
        UnbindPreview();
        level = null;
        root = null;
        SkyDrawer = null;
        Effects = null;
        groupRenderers = [];
        ForgetBuildingsAndViews();
    }

    void SpawnGroups(Node parent)
    {
        groupRenderers = new MeshRenderer[level.GroupCount * GroupParts];
        for (int i = 0; i < groupRenderers.Length; i++)
            groupRenderers[i] = NewRenderer(parent, GroupPartName(i / GroupParts, (Part)(i % GroupParts)), level.groupMeshes[i]);
    }

    internal static string GroupPartName(int group, Part part) => $"G{group:000} {part}";

    internal static MeshRenderer NewRenderer(Node parent, string name, Mesh mesh, params Material[] materials) =>
        new Node(name, parent).Add(new MeshRenderer { Mesh = mesh, Materials = materials });
}
