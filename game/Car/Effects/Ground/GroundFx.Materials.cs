/*
 * Makes the textures and materials with which blobs of shadow and light are drawn on the ground.
 * The textures are painted in code on first use and then shared, the shadow atlas until its
 * settings change version. Each call for a material gives a new one, copied from a resource where
 * there is one, then set up with its blend, queue and texture.
 */
using Vantor.Rendering;

namespace Vantor.Car.Effects;

public static partial class GroundFx
{
    const int BlobSize = 128;

    /// <summary>
    /// Each keeps 0.02 clear of its half's borders, about 5 texels across and 2.5 up, so that
    /// filtering doesn't mix the two blobs.
    /// </summary>
    public static readonly Rect BodyBlobUV = new(0.02f, 0.02f, 0.46f, 0.96f), WheelBlobUV = new(0.52f, 0.02f, 0.46f, 0.96f);

    static readonly ShaderId BaseMapId = "_BaseMap", MainTextureId = "_MainTex", FogModeId = "_FogMode", LookShadowId = "_LookShadow", CornerId = "_Corner";
    static Texture shadowAtlas, glowTexture;
    static int shadowAtlasVersion = int.MinValue;

    /// <summary>The blob under a body on the left, that under a wheel on the right.</summary>
    public static Texture ShadowAtlas
    {
        get
        {
            var settings = CarShadowSettings.Instance;
            // A new settings version destroys the old atlas, so materials that already show it
            // need ApplyShadowTexture again.
            if (shadowAtlas.IsAlive() && shadowAtlasVersion == settings.Version) return shadowAtlas;
            shadowAtlas?.Destroy();
            shadowAtlasVersion = settings.Version;
            return shadowAtlas = PaintBlobs("GroundFx_ShadowAtlas", settings.BodyBlobAt, settings.WheelBlobAt);
        }
    }

    /// <summary>A soft disc with a bright core.</summary>
    public static Texture GlowTexture => glowTexture = glowTexture.OrNull() ?? PaintBlobs("GroundFx_Glow", GlowAt);

    public static Material CreateShadowMaterial()
    {
        var material = InstantiateFromResources("GroundFxShadow", "GroundFxShadow_Runtime");
        ConfigureBlend(material, additive: false);
        material.Queue = ShadowQueue;
        material.Properties.Set(LookShadowId, 1f);
        ApplyShadowTexture(material);
        return material;
    }

    public static Material CreateGlowMaterial()
    {
        var material = InstantiateFromResources("GroundFxGlow", "GroundFxGlow_Runtime");
        ConfigureBlend(material, additive: true);
        material.Queue = GlowQueue;
        SetTexture(material, GlowTexture);
        return material;
    }

    public static void ApplyShadowTexture(Material material)
    {
        SetTexture(material, ShadowAtlas);
        // The body's blob fills the left half of the atlas.
        Vector2 corner = CarShadowSettings.Instance.BodyBlobCorner / new Vector2(4f, 2f);
        // A blob runs from -1 to 1, which is half the atlas wide and all of it high. One unit is
        // thus 1/4 in U and 1/2 in V: a corner of (0.4, 0.4) becomes (0.1, 0.2).
        material.Properties.Set(CornerId, new Vector4(corner, 0f, 0f));
    }

    public static void SetTexture(Material material, Texture texture) =>
        material.Properties.Set(material.Has(BaseMapId) ? BaseMapId : MainTextureId, texture);

    public static void ConfigureBlend(Material material, bool additive)
    {
        material.State = material.State with { Blend = additive ? Blend.AddAlpha : Blend.Alpha };
        material.Properties.Set(FogModeId, additive ? 1f : 0f);
    }

    public static Material InstantiateFromResources(string resourceName, string runtimeName)
    {
        // Copied so that changes to blend, queue or texture don't reach the loaded asset. Without
        // the asset a bare material is made, whose shader may name its texture differently, hence
        // the choice in SetTexture.
        var material = Assets.Load<Material>(resourceName)?.Copy()
            ?? new Material(RuntimeShaderCatalog.Instance?.groundProjection ?? Shader.Find("Vantor/Sprite"));
        material.Name = runtimeName;
        return material;
    }

    /// <summary>A node at the origin, so that its mesh can be written in the world's space. The caller destroys both.</summary>
    public static Node CreateMeshHost(string name, Material? material, out Mesh mesh)
    {
        var host = new Node(name);
        mesh = new Mesh { Name = name + "_Mesh" };
        host.Add(new MeshRenderer { Mesh = mesh, Material = material });
        return host;
    }

    /// <summary>
    /// Adds a wide falloff that ends at the rim to a core that is gone by 0.35. Halfway out only
    /// the falloff is left: 0.5 to the power 2.2, about 0.22.
    /// </summary>
    static float GlowAt(Vector2 place) =>
        MathF.Pow(MathF.Max(0f, 1f - place.Length()), 2.2f) + 0.6f * (1f - Maths.SmoothRamp(0.05f, 0.35f, place.Length()));

    /// <summary>White squares side by side, each with an opacity that is given from -1 to 1 both ways.</summary>
    static Texture PaintBlobs(string name, params ReadOnlySpan<Func<Vector2, float>> blobs)
    {
        var texture = new Texture(BlobSize * blobs.Length, BlobSize) { Name = name, Wrap = TextureWrap.Clamp };
        var pixels = texture.Edit<Color32>();
        for (int i = 0; i < pixels.Length; i++)
        {
            var (y, x) = Math.DivRem(i, texture.Width);
            // The half texel samples at pixel centres. In an atlas of two blobs, x = 200 falls in
            // the second at column 72, so its place is 72.5 * 2 / 128 - 1, about 0.13.
            var place = new Vector2(x % BlobSize + 0.5f, y + 0.5f) * 2f / BlobSize - Vector2.One;
            pixels[i] = Color.White.WithAlpha(blobs[x / BlobSize](place));
        }
        return texture;
    }
}
