namespace Vantor.Engine.UI;

/// <summary>
/// Shows the label on its node in the 3D world, as on a number plate. One canvas unit is one unit of the node's space, and
/// the words are seen from the side that the node's forward axis points away from, and from there only.
/// </summary>
public sealed class WorldText : Component
{
    // In steps of the depth buffer, so that words do not sink into what they are printed on when they are seen from afar.
    const float Lift = 64f;

    readonly Mesh mesh = new();
    readonly Dictionary<(Material?, Texture?), Material> materials = [];

    Text? label;
    MeshRenderer renderer = null!;
    int shownVersion = -1;

    protected internal override int Order => HookOrder.Last;

    protected override void OnCreate()
    {
        label = Node.Get<Text>();
        renderer = Node.GetOrAdd<MeshRenderer>();
        renderer.Mesh = mesh;
    }

    protected override void OnEnable() => renderer.Enabled = true;

    protected override void OnDisable() => renderer.Enabled = false;

    protected override void OnDestroy() => mesh.DestroyNow();

    protected override void OnLateFrame() => Rebuild();

    /// <summary>Brings the mesh up to date now, and not at the end of the frame.</summary>
    public void Rebuild()
    {
        // A pixel's size is not known in the world, so the quads get all the room that the font has.
        if (label?.RefreshMesh(pixelSize: label.FontSize) is not { } source || source.Version == shownVersion) return;
        shownVersion = source.Version;
        var sections = source.Sections.ToArray();
        mesh.SetVertices<SlimVertex>(SlimVertex.Layout, source.Vertices);
        mesh.SetIndices(source.Indices);
        mesh.SetSubMeshes([.. sections.Select(section => new SubMesh(section.FirstIndex, section.IndexCount))]);
        mesh.RecalculateBounds();
        renderer.Materials = [.. sections.Select(MaterialFor)];
    }

    Material MaterialFor(UiSection section)
    {
        if (materials.TryGetValue((section.Material, section.Texture), out var material)) return material;
        material = (section.Material ?? UiMaterials.For(section.Texture)).Copy();
        material.State = material.State with { DepthTest = Compare.LessEqual, Cull = CullMode.Back, DepthOffset = new Vector2(0f, -Lift) };
        material.Properties.Set(Font.MainTextureId, section.Texture);
        return materials[(section.Material, section.Texture)] = material;
    }
}
