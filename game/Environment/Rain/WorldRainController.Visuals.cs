/*
 * Draws the rain with two meshes that are built once and then steered through global shader
 * values. OnEnable calls BuildVisuals while there is no visuals node, and the result is kept
 * through later disabling until OnDestroy. In a rainy frame OnLateFrame runs UpdateCameraVelocity,
 * then UpdateStreaks, then UpdateVeil, which needs the velocity found first. The wind, fall and
 * veil offsets carry over from frame to frame and are wrapped, so they stay small however long it
 * rains.
 */
namespace Vantor.Environment;

// The falling rain: a box of streaks round the camera and a veil behind it. Both meshes stand still; their shaders move them.
public sealed partial class WorldRainController
{
    const int MostDrops = 16000;        // four vertices each still fit 16-bit indices
    const int DropSeed = 7919;

    static readonly ShaderId BoxSizeId = "_VantorRainBoxSize", WindId = "_VantorRainWind";
    static readonly ShaderId FallId = "_VantorRainFall", FallSpeedId = "_VantorRainFallSpeed";
    static readonly ShaderId VeilId = "_VantorRainVeil", VeilScrollId = "_VantorRainVeilScroll";

    [Authored] int dropCount = 2000;
    [Authored] float boxSide = 34f, boxHeight = 18f, boxBehindCamera = 4f;

    /// <summary>Metres a second, for each of the four groups of drops.</summary>
    [Authored] Vector4 fallSpeeds = new(13f, 15f, 17f, 19f);

    /// <summary>Metres a second along x and z.</summary>
    [Authored] Vector2 wind = new(2.5f, 1f);

    [Authored] Material streakMaterial, veilMaterial;
    [Authored] Vector3 veilDepths = new(4f, 10f, 22f), veilLayerOpacity = new(0.9f, 0.8f, 0.7f);
    [Authored] float veilFallSpeed = 16f;

    Node visuals;
    MeshRenderer streaks, veil;
    Vector2 windOffset, veilScroll, veilScale = new(0.7f, 0.05f);
    Vector4 fallOffset;

    public static Texture? LoadSprite(string name) => Assets.Load<Texture>($"Weather/Sprites/{name}");

    /// <summary>
    /// A controller that was never enabled has built nothing, and veil stays null without its
    /// material, so each step allows for null. The meshes go first, while their renderers can still
    /// be reached.
    /// </summary>
    protected override void OnDestroy()
    {
        streaks?.Mesh!.Destroy();
        veil?.Mesh!.Destroy();
        visuals?.Destroy();
    }

    void BuildVisuals()
    {
        visuals = new Node("Rain_World") { Position = Node.Position };
        if (streakMaterial == null) Log.Error("[WorldRainController] No streak material assigned: the drops are not drawn.");
        // The renderer is made even when the material is missing, because FollowLook switches
        // streaks without a null check. The veil may be null there.
        streaks = AddVisual("Rain_Streaks", BuildStreakMesh(dropCount), streakMaterial);
        BuildSplashes();
        BuildVeil();
    }

    /// <summary>
    /// The material is copied so that BuildVeil can set a texture and a keyword without changing
    /// the shared asset. Culling is off because the shaders move the vertices away from where the
    /// mesh has them.
    /// </summary>
    MeshRenderer AddVisual(string name, Mesh mesh, Material? material) =>
        new Node(name, visuals).Add(new MeshRenderer { Mesh = mesh, Material = material?.Copy(), IsNeverCulled = true });

    /// <summary>Each drop is a quad whose corners share one point of the unit cube; its colour picks its fall speed.</summary>
    static Mesh BuildStreakMesh(int dropCount)
    {
        // At the upper limit 16000 drops make 64000 vertices, below the 65536 that 16-bit indices
        // can reach.
        int drops = Math.Clamp(dropCount, 1, MostDrops);
        // The fixed seed gives the same drops at each build. Adding or reordering random calls in
        // the loop changes the whole pattern.
        var random = new Random(DropSeed);
        var mesh = new MeshBuilder();
        for (int drop = 0; drop < drops; drop++)
        {
            var point = new Vector3(random.NextSingle(), random.NextSingle(), random.NextSingle());
            Color group = Vector4.Zero.WithElement(random.Next(4), 1f);
            // The order is spread evenly and stays strictly between 0 and 1: with 2000 drops it
            // runs from 0.00025 to 0.99975.
            float length = random.Range(0.7f, 1.3f), order = (drop + 0.5f) / drops;
            foreach (var corner in (ReadOnlySpan<Vector2>)[new(-1f, 0f), new(1f, 0f), new(1f, 1f), new(-1f, 1f)])
            {
                mesh.AddVertex(point, color: group);
                mesh.Uvs().Add(new Vector4(corner, length, order));
            }
            // Counts on exactly four vertices for each drop, so drop 3 uses 12 to 15.
            mesh.AddQuad(4 * drop, 4 * drop + 1, 4 * drop + 2, 4 * drop + 3);
        }
        return mesh.ToMesh("Rain_StreakMesh");
    }

    void BuildVeil()
    {
        if (veilMaterial == null)
        {
            Log.Error("[WorldRainController] No veil material assigned: the rain veil is not drawn.");
            return;
        }
        veil = AddVisual("Rain_Veil", BuildVeilMesh(), veilMaterial);
        var sheet = LoadSprite("RainSheet");
        if (sheet != null)
        {
            sheet.Wrap = TextureWrap.Repeat;
            veil.Material!.Properties.Set("_RainSheet", sheet);
            veil.Material.SetKeyword("_RAINSHEET", true);
        }
        // The scale must belong to the picture in use, the loaded sheet or the material's own
        // streaks. If the material lacks that property, the default veilScale stays.
        ShaderId scale = sheet != null ? "_SheetScale" : "_StreakScale";
        if (veil.Material!.Has(scale)) veilScale = veil.Material.Properties.GetVector(scale).AsVector2();
    }

    /// <summary>
    /// A sheet for each layer that shows at all, the farthest first. Each costs a whole screen of pixels. Its cells are small, since the
    /// rain on it ends at a tunnel's mouth.
    /// </summary>
    Mesh BuildVeilMesh()
    {
        const int Columns = 16, Rows = 32;
        var mesh = new MeshBuilder();
        for (int layer = 2; layer >= 0; layer--)
        {
            // Opacity is read only while the mesh is built, so a later change shows only in a new
            // mesh.
            if (veilLayerOpacity[layer] <= 0f) continue;
            for (int row = 0; row <= Rows; row++)
            {
                for (int column = 0; column <= Columns; column++)
                {
                    // Both axes run from -1 to 1: column 0 gives -1, column 8 gives 0 and column
                    // 16 gives 1.
                    int corner = mesh.AddVertex(new Vector3(2f * column / Columns - 1f, 2f * row / Rows - 1f, 0f));
                    mesh.Uvs().Add(new Vector4(Math.Max(veilDepths[layer], 0.5f), 0.37f * layer, Maths.Clamp01(veilLayerOpacity[layer]), 0f));
                    // Closes the cell below and to the left, once its four corners exist. A row
                    // holds 17 vertices, so corner 18, at row 1 and column 1, joins 0, 1, 18 and
                    // 17.
                    if (row > 0 && column > 0) mesh.AddQuad(corner - Columns - 2, corner - Columns - 1, corner, corner - 1);
                }
            }
        }
        return mesh.ToMesh("Rain_VeilMesh");
    }

    void UpdateStreaks(Vector3 eye, Vector3 ahead, float dt)
    {
        // With a side of 34 and 4 behind the camera, the centre lies 13 metres ahead, so most of
        // the drops fall in view.
        var centre = eye + ahead * (boxSide / 2f - boxBehindCamera);
        visuals.SetPose(centre, Turn.Look(ahead));
        // Wrapped at the size of the box, the same size that is sent to the shaders below: 33.98
        // plus a step of 0.05 becomes 0.03.
        for (int axis = 0; axis < 2; axis++) windOffset[axis] = Maths.Repeat(windOffset[axis] + wind[axis] * dt, boxSide);
        for (int group = 0; group < 4; group++) fallOffset[group] = Maths.Repeat(fallOffset[group] + fallSpeeds[group] * dt, boxHeight);

        // The fourth element is the strength of the streaks. OnDisable and FollowLook set the
        // whole vector to zero to stop them.
        Shader.Globals.Set(BoxCenterId, new Vector4(centre + Vector3.Up, EffectiveIntensity));
        Shader.Globals.Set(BoxSizeId, new Vector3(boxSide, boxHeight, boxSide));
        Shader.Globals.Set(WindId, new Vector4(windOffset, wind.X, wind.Y));
        Shader.Globals.Set(FallId, fallOffset);
        Shader.Globals.Set(FallSpeedId, fallSpeeds);
    }

    void UpdateVeil(Vector3 ahead, float dt)
    {
        // The floor of 1 keeps the division below away from zero.
        float speed = Math.Max(veilFallSpeed, 1f);
        // The wind as felt from the moving camera. A velocity that is still unknown counts as
        // standing still.
        var air = new Vector3(wind.X, 0f, wind.Y) - (cameraVelocity ?? Vector3.Zero);
        // Metres sideways for each metre of fall: a still camera whose right is +x, in a wind of
        // 2.5 along x, gets 2.5 / 16, about 0.16. The limit keeps a fast camera from laying the
        // rain flat.
        float drift = Math.Clamp(Vector3.Dot(camera.Node.Right, air) / speed, -1.2f, 1.2f);
        // Counted in repeats of the picture, which is why wrapping at 1 loses nothing. At a scale
        // of 0.05 and a speed of 16 it falls 0.8 repeats a second.
        veilScroll += new Vector2(-drift, 1f) * veilScale * speed * dt;
        veilScroll = new Vector2(Maths.Repeat(veilScroll.X, 1f), Maths.Repeat(veilScroll.Y, 1f));

        // Rounding can push the component just past 1, where Asin would give NaN.
        float pitch = MathF.Asin(Math.Clamp(camera.Node.Forward.Y, -1f, 1f));
        // Cover overhead is left out of this strength, unlike the one that UpdateStreaks sends, so
        // the veil does not fade as the camera goes under a roof.
        Shader.Globals.Set(VeilId, new Vector4(MathF.Atan2(ahead.X, ahead.Z), intensity * LookAmount, drift, pitch));
        Shader.Globals.Set(VeilScrollId, veilScroll);
    }
}
