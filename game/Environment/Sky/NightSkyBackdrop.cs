/*
 * Builds a night sky from a settings asset as child nodes of one runtime container, which a
 * BackdropFollower accompanies. Enabling the component calls Build, which first releases the
 * earlier sky and then adds dome, skyline and moon, each only if its material is set. SkyShapes
 * makes the meshes, which this component owns and destroys in Release, while the materials are the
 * asset's own and are left alone there.
 */
namespace Vantor.Environment;

/// <summary>The three layers of a night sky. Radii are metres, the rest degrees.</summary>
public sealed class NightSkyBackdropSettings : Asset
{
    public Material gradientMaterial;
    public float gradientRadius = 2400f;

    public Material skylineMaterial;
    public float skylineRadius = 1650f, skylineBottomElevation = -18f, skylineTopElevation = 12f, skylineRotation = -24f;
    public int skylineSegments = 128;

    public Material moonMaterial;
    public float moonRadius = 1950f, moonAzimuth = 38f, moonElevation = 34f, moonAngularDiameter = 7f;
}

/// <summary>A night sky for scenes without a level: a dome, a far skyline and the moon, kept round the camera.</summary>
public sealed class NightSkyBackdrop : Component
{
    public const string RuntimeContainerName = "_NightSkyLayersRuntime";

    const string BuiltInSettings = "RoadGeneration/NightSkyBackdropSettings";
    const int GradientQueue = 1000;

    /// <summary>
    /// When none is set, Build falls back on the built-in asset.
    /// </summary>
    [Authored] public NightSkyBackdropSettings settings;

    Node? runtimeContainer;
    [AllowNull] Mesh gradientMesh, skylineMesh, moonMesh;

    /// <summary>
    /// May be called again at will, for instance after the settings change, since it starts from
    /// nothing each time.
    /// </summary>
    public void Build()
    {
        Release();
        if ((settings ?? Assets.Load<NightSkyBackdropSettings>(BuiltInSettings)) is not { } sky)
        {
            Log.Warning("NightSkyBackdrop: no settings asset assigned.");
            return;
        }

        runtimeContainer = new Node(RuntimeContainerName, Node).Add<BackdropFollower>().Node;
        if (sky.gradientMaterial == null) Log.Warning("NightSkyBackdrop: gradient material is missing.");
        else AddGradient(sky);
        if (sky.skylineMaterial == null) Log.Warning("NightSkyBackdrop: skyline material is missing.");
        else AddSkyline(sky);
        if (sky.moonMaterial == null) Log.Warning("NightSkyBackdrop: moon material is missing.");
        else AddMoon(sky);
    }

    protected override void OnEnable() => Build();

    protected override void OnDisable() => Release();

    void AddGradient(NightSkyBackdropSettings sky)
    {
        // Written to the shared asset itself, and before the search below, so that a dome already
        // in the scene gets this queue too.
        sky.gradientMaterial.Queue = GradientQueue;
        // A dome that is already shown with this material under the node is enough. The container
        // of an earlier Build does not count, because Release has switched it off.
        if (Node.FindAllInChildren<MeshRenderer>(Search.ActiveOnly).Any(other => other.Enabled && other.Material == sky.gradientMaterial))
            return;
        gradientMesh = SkyShapes.Dome("Night Gradient Dome (Runtime)", sky.gradientRadius);
        AddLayer("Night Gradient", gradientMesh, sky.gradientMaterial);
    }

    void AddSkyline(NightSkyBackdropSettings sky)
    {
        skylineMesh = SkyShapes.Band("Night City Skyline (Runtime)",
            sky.skylineRadius, sky.skylineBottomElevation, sky.skylineTopElevation, sky.skylineRotation, sky.skylineSegments);
        AddLayer("Original City Valley", skylineMesh, sky.skylineMaterial);
    }

    void AddMoon(NightSkyBackdropSettings sky)
    {
        moonMesh = SkyShapes.Billboard("Moon Billboard (Runtime)", sky.moonRadius, sky.moonAzimuth, sky.moonElevation,
            sky.moonAngularDiameter);
        AddLayer("Moon", moonMesh, sky.moonMaterial);
    }

    /// <summary>
    /// The material is passed on without a copy, so a change to the asset's material shows in the
    /// layer.
    /// </summary>
    void AddLayer(string name, Mesh mesh, Material material) =>
        new Node(name, runtimeContainer).Add(new MeshRenderer { Mesh = mesh, Material = material, IsNeverCulled = true });

    void Release()
    {
        if (runtimeContainer.IsAlive())
        {
            // Switched off before it is destroyed, so that the search for active renderers in
            // AddGradient passes over the old dome.
            runtimeContainer.Active = false;
            runtimeContainer.Destroy();
        }
        // A layer that was skipped has no mesh, hence the null check. Clearing the fields
        // afterwards makes a second Release harmless.
        foreach (var mesh in (Mesh[])[gradientMesh, skylineMesh, moonMesh]) mesh?.Destroy();
        runtimeContainer = null;
        gradientMesh = null;
        skylineMesh = null;
        moonMesh = null;
    }
}
