/*
 * Makes a starry sky as one mesh, repeatable from a seed. Rebuild finds or adds the mesh renderer,
 * drops the old mesh, and hands the settings to BuildMesh, which draws the stars one by one with
 * NextStar. MeshOf turns stars into vertices and indices, and can be called with a list of stars
 * from elsewhere. The component owns the mesh it generated, and releases it on disabling and
 * before each rebuild.
 */
namespace Vantor.Environment;

/// <summary>How many stars there are, how large and how bright. Angles are degrees.</summary>
public sealed class ProceduralStarfieldSettings : Asset
{
    public int seed = 1987, starCount = 700;
    public float radius = 2200f;
    public float minimumElevation = 3f, maximumElevation = 89f, horizonFade = 10f;
    public float minimumAngularSize = 0.035f, maximumAngularSize = 0.11f;
    public float brightStarFraction = 0.045f, brightStarMultiplier = 2.1f;
    public float minimumIntensity = 0.35f, maximumIntensity = 1.35f, brightnessDistribution = 2.4f;
    public Color warmColor = new(1.15f, 0.78f, 0.56f), neutralColor = new(0.92f, 0.96f, 1.05f), coolColor = new(0.55f, 0.76f, 1.25f);
    public Material starMaterial;
}

/// <summary>Fills the mesh renderer of its node with stars: quads that their shader opens towards the camera and lets twinkle.</summary>
public sealed class ProceduralStarfield : Component
{
    const string BuiltInSettings = "RoadGeneration/ProceduralStarfieldSettings";
    const int MostStars = 2000;

    /// <summary>
    /// Goes round the square, which the indices 0, 1, 2 and 0, 2, 3 in MeshOf rely on.
    /// </summary>
    static readonly Vector2[] Corners = [new(-1f, -1f), new(-1f, 1f), new(1f, 1f), new(1f, -1f)];
    /// <summary>
    /// Must match the fields of Star in order and size, since stars are handed over as raw
    /// vertices: 3 + 4 + 2 + 2 floats.
    /// </summary>
    static readonly VertexLayout Layout = new(
        new(VertexChannel.Position, VertexFormat.Float, 3), new(VertexChannel.Color, VertexFormat.Float, 4),
        new(VertexChannel.Uv0, VertexFormat.Float, 2), new(VertexChannel.Uv1, VertexFormat.Float, 2));

    /// <param name="Twinkle">Phase and frequency.</param>
    public readonly record struct Star(Vector3 Centre, Color Light, Vector2 HalfSize, Vector2 Twinkle);

    [Authored] public ProceduralStarfieldSettings generationSettings;

    Mesh? generatedMesh;
    MeshRenderer meshRenderer;

    public ProceduralStarfieldSettings GenerationSettings => generationSettings;

    public void Rebuild()
    {
        // Comes before Release, which reads the renderer when there is a mesh to drop.
        meshRenderer ??= Node.Get<MeshRenderer>() ?? Node.Add<MeshRenderer>();
        Release();
        var settings = generationSettings ?? Assets.Load<ProceduralStarfieldSettings>(BuiltInSettings);
        // Without settings, material or stars the renderer is switched off, so nothing is drawn
        // with an empty slot.
        meshRenderer.Enabled = settings is { starMaterial: not null, starCount: > 0 };
        if (settings == null) return;
        meshRenderer.Mesh = generatedMesh = BuildMesh(settings);
        meshRenderer.Material = settings.starMaterial;
    }

    public static Mesh BuildMesh(ProceduralStarfieldSettings settings)
    {
        var random = new Random(settings.seed);
        float radius = Math.Max(settings.radius, 100f);
        // The query is lazy and draws from the random source as it is read, so it must be read
        // just once, as the spread below does.
        var stars = Enumerable.Range(0, Math.Clamp(settings.starCount, 0, MostStars)).Select(_ => NextStar(settings, radius, random));
        return MeshOf("Procedural Starfield (Runtime)", [.. stars], radius);
    }

    /// <summary>Any points of light on a sphere, in the form that the star shader reads.</summary>
    public static Mesh MeshOf(string name, Star[] stars, float radius)
    {
        // Side by side, so that those out of view can be left out together.
        stars = [.. stars.OrderBy(static star => MathF.Atan2(star.Centre.X, star.Centre.Z))];
        // The box reaches 1.02 radii each way, leaving room for the width of stars at its edge.
        // The radius must therefore be the one on which the stars lie.
        var mesh = new Mesh { Name = name, Bounds = new Bounds(Vector3.Zero, new Vector3(2.04f * radius)) };
        // The four vertices of a star differ only in the signs of HalfSize: a half size of (2, 2)
        // becomes (-2, 2) at the second corner.
        mesh.SetVertices<Star>(Layout,
            [.. stars.SelectMany(star => Corners.Select(corner => star with { HalfSize = star.HalfSize * corner }))]);
        // Star 1 gives 4, 5, 6, 4, 6, 7. Indices of 16 bits hold 16384 stars at most; BuildMesh
        // stays far below with 2000.
        mesh.SetIndices([.. Enumerable.Range(0, stars.Length)
            .SelectMany(star => new[] { 0, 1, 2, 0, 2, 3 }.Select(i => (ushort)(4 * star + i)))]);
        return mesh;
    }

    protected override void OnEnable() => Rebuild();

    protected override void OnDisable() => Release();

    static Star NextStar(ProceduralStarfieldSettings settings, float radius, Random random)
    {
        // Each star takes seven numbers in a fixed order. One call more or less, or a call made
        // only in some cases, changes the stars after it for the same seed.
        float Next() => (float)random.NextDouble();

        // Even in the sine of the elevation is even over the sphere.
        float lowest = Math.Clamp(settings.minimumElevation, -10f, 89f);
        // Stays at least 0.01 above the lowest, even if the settings are the wrong way round, so
        // the band is never empty.
        float highest = Math.Clamp(settings.maximumElevation, lowest + 0.01f, 90f);
        float elevation = MathF.Asin(Maths.Lerp(MathF.Sin(lowest * Maths.Deg2Rad), MathF.Sin(highest * Maths.Deg2Rad), Next()));
        float azimuth = Next() * Maths.Tau;
        // A power above 1 makes faint stars the common ones: at 2.4 a draw of 0.5 becomes about
        // 0.19.
        float brightness = MathF.Pow(Next(), Math.Max(settings.brightnessDistribution, 0.01f));
        float boost = settings.brightStarFraction > Next() ? settings.brightStarMultiplier : 1f;
        float size = Maths.Lerp(settings.minimumAngularSize, settings.maximumAngularSize, brightness) * boost;
        // Stars fade out towards the lowest elevation: with a lowest of 3 and a fade of 10, light
        // is zero at 3 degrees and full from 13. The floor avoids a division by zero.
        float intensity = Maths.Lerp(settings.minimumIntensity, settings.maximumIntensity, brightness) * boost
            * Maths.SmoothStep((elevation * Maths.Rad2Deg - lowest) / Math.Max(settings.horizonFade, 0.001f));
        // Runs from 0 to 2 across two blends: 0.5 is half way from warm to neutral, 1.5 half way
        // from neutral to cool.
        float coolness = 2f * Next();
        var colour = coolness < 1f
            ? Color.Lerp(settings.warmColor, settings.neutralColor, coolness)
            : Color.Lerp(settings.neutralColor, settings.coolColor, coolness - 1f);
        var twinkle = new Vector2(Next() * Maths.Tau, 0.55f + 1.25f * Next());
        var direction = new Vector3(MathF.Cos(elevation) * MathF.Sin(azimuth), MathF.Sin(elevation),
            MathF.Cos(elevation) * MathF.Cos(azimuth));
        // Turns an angular size into metres at this radius: 0.11 degrees at 2200 gives a half size
        // of about 2.1.
        var halfSize = new Vector2(radius * MathF.Tan(size * Maths.Deg2Rad / 2f));
        return new Star(direction * radius, new Color(colour.Rgb * intensity, intensity), halfSize, twinkle);
    }

    void Release()
    {
        if (generatedMesh == null) return;
        // The renderer may have been given another mesh meanwhile, and that one is left in place.
        if (meshRenderer.Mesh == generatedMesh) meshRenderer.Mesh = null;
        generatedMesh.Destroy();
        generatedMesh = null;
    }
}
