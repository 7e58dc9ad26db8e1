/*
 * Draws drops on the camera's lens with two particle systems under one root, which follows the
 * camera late in each frame. Build makes them at the first enabling: with an atlas and a sprite
 * material there are painted beads and runners, otherwise only stretched plain beads, and
 * runnerSystem stays null. OnLateFrame places the root, fits boxes, sizes and speeds to the view
 * through FitToView, and sets the emission rates from its own intensity and that of the world's
 * rain.
 */
namespace Vantor.Environment;

/// <summary>
/// Water on the lens while it rains: beads that cling, and runners that slide down with a short trail. They hang just before the camera,
/// sized to fill its view, so they stay where they are on the screen.
/// </summary>
public sealed class LensRainController : Component
{
    const string Atlas = "LensDrops_Atlas";
    const int DropQueue = 3060, FirstRunner = 8, LastDropFrames = 4;
    const float LeastLifetime = 0.1f, LeastFraction = 0.005f, NearClipMargin = 0.03f, NoDepth = 0.0001f;

    /// <summary>
    /// Shares of the running speed over a drop's life, negative because they lead downwards. The
    /// loose curve holds the bead at first and lets it go after about a third of its life.
    /// </summary>
    static readonly Curve runCurveCling = new(new(0f, -0.03f), new(1f, -0.06f));
    static readonly Curve runCurveLoose = new(new(0f, -0.04f), new(0.3f, -0.1f), new(0.6f, -0.85f), new(1f, -1f));
    static readonly Curve driftCurve = new(new(0f, 0f), new(0.35f, 0f), new(0.55f, 0.9f), new(0.75f, -0.7f), new(1f, 0.5f));
    /// <summary>
    /// A bead swells to 1.1 of its size early on and has shrunk to nothing at its end.
    /// </summary>
    static readonly Curve beadSizes = new(new(0f, 0.35f), new(0.12f, 1.1f), new(0.4f, 1f), new(1f, 0f));

    [Authored] float intensity = 1f;
    [Authored] float lensDistance = 0.4f;

    /// <summary>How far the drops reach beyond the picture's edges.</summary>
    [Authored] float coverage = 1.12f;

    // Fractions are shares of the picture's height; ranges are given by their ends.
    [Authored] float beadsPerSecond = 8f;
    [Authored] Vector2 beadSizeFraction = new(0.007f, 0.017f), beadLifetime = new(0.7f, 1.6f), runSpeedFraction = new(0.03f, 0.45f);
    [Authored] float sidewaysDriftFraction = 0.05f, runStreak = 0.12f, maxScreenFraction = 0.05f;
    [Authored] Color beadColorA = new(0.92f, 0.94f, 0.97f, 0.9f), beadColorB = new(0.82f, 0.85f, 0.9f, 0.7f);

    [Authored] float runnersPerSecond = 2.5f;
    [Authored] Vector2 runnerSizeFraction = new(0.024f, 0.04f), runnerSpeedFraction = new(0.18f, 0.4f), runnerLifetime = new(0.9f, 1.6f);
    [Authored] float trailLifetime = 0.7f;

    /// <summary>The first draws plain beads where there is no atlas for the second to paint them from.</summary>
    [Authored(Optional = true)] Material beadMaterial, spriteMaterial, trailMaterial;

    Camera camera;
    Node lensRoot;
    WorldRainController? worldRain;
    ParticleSystem beadSystem, runnerSystem;
    /// <summary>
    /// True when both atlas and sprite material were found. Then the runners exist and both
    /// materials are copies that this component must destroy.
    /// </summary>
    bool painted;
    float activeLensDistance = 0.4f, lastScreenHeight = -1f;

    public float Intensity { get => intensity; set => intensity = Maths.Clamp01(value); }

    /// <summary>
    /// After the cameras, so that the root takes the pose they have in this frame and the drops do
    /// not trail behind the view.
    /// </summary>
    protected override int Order => HookOrder.AfterCameras + 1;

    protected override void OnEnable()
    {
        worldRain ??= Node.Get<WorldRainController>();
        // Built once; later enablings only wake the same root and play its systems again.
        if (lensRoot == null) Build();
        lensRoot!.Active = true;
        beadSystem.Play();
        runnerSystem?.Play();
    }

    protected override void OnDisable()
    {
        if (lensRoot.IsAlive()) lensRoot.Active = false;
    }

    protected override void OnDestroy()
    {
        // Only the copies from DropMaterial are destroyed. The plain bead material is an authored
        // one and must stay.
        if (painted)
        {
            beadSystem.Material!.Destroy();
            runnerSystem.Material!.Destroy();
        }
        lensRoot?.Destroy();
    }

    protected override void OnLateFrame()
    {
        if (EnvironmentCameraResolver.CachedMain(ref camera) == null) return;
        lensRoot.SetPose(camera.Node.Position, camera.Node.Rotation);
        // Drops nearer than the near plane would be cut away: with a near plane at 0.5 they hang
        // at 0.53 and not at 0.4.
        activeLensDistance = Math.Max(lensDistance, camera.near + NearClipMargin);
        FitToView();
        // Without a world rain on this node, its share counts as 1.
        float rain = intensity * (worldRain?.EffectiveIntensity ?? 1f);
        beadSystem.rate = beadsPerSecond * rain;
        if (runnerSystem != null) runnerSystem.rate = runnersPerSecond * rain;
    }

    void Build()
    {
        lensRoot = new Node("LensRain_Root") { Position = Node.Position };
        var atlas = WorldRainController.LoadSprite(Atlas);
        painted = atlas != null && spriteMaterial != null;
        if (painted) atlas!.Wrap = TextureWrap.Clamp;
        else if (beadMaterial == null) Log.Error("[LensRainController] No bead material assigned: lens beads are not drawn.");

        // The authored ends may stand in either order: 1.6 and 0.7 become 0.7 and 1.6. The lesser
        // end is at least 0.1, and the next line keeps the greater from falling below it.
        var lifetime = new Vector2(Math.Max(Math.Min(beadLifetime.X, beadLifetime.Y), LeastLifetime));
        lifetime.Y = Math.Max(lifetime.X, Math.Max(beadLifetime.X, beadLifetime.Y));
        // Room for the beads that can be alive together at the full rate, and 24 more: 1.6 s at 8
        // a second is 12.8, so 13 and 24 make 37.
        beadSystem = AddSystem("LensRain_Beads", painted ? DropMaterial("LensRain_Drops", atlas, 0) : beadMaterial, lifetime,
            Maths.CeilToInt(lifetime.Y * beadsPerSecond) + 24, solidUntil: 0.65f);
        (beadSystem.sizeOverLife, beadSystem.stretchBySpeed) = (beadSizes, Math.Max(runStreak, 0f));
        if (!painted)
        {
            // There are no runners without the atlas, which is why the other methods ask whether
            // runnerSystem is null.
            beadSystem.facing = ParticleFacing.Stretched;
            return;
        }
        runnerSystem = AddSystem("LensRain_Runners", DropMaterial("LensRain_Runners", atlas, FirstRunner), runnerLifetime,
            Maths.CeilToInt(runnersPerSecond * Math.Max(runnerLifetime.X, runnerLifetime.Y)) + 8, solidUntil: 0.75f);
        if (trailMaterial == null) return;
        runnerSystem.Materials = [runnerSystem.Material, trailMaterial];
        // The trail's seconds become a share of the longest runner's life: 0.7 of 1.6 is about
        // 0.44. Both have a least value, so there is no division by zero.
        runnerSystem.trails = new ParticleTrails
        {
            lifetimeShare = Math.Max(trailLifetime, 0.05f) / Math.Max(runnerLifetime.Y, 0.1f),
            widthAlong = Curve.Constant(0.25f),
            colorAlong = new Gradient { alphaKeys = [new(0.45f, 0f), new(0f, 1f)] },
        };
    }

    /// <summary>Drops or runners from the atlas, drawn over the whole scene.</summary>
    Material DropMaterial(string name, Texture? atlas, int firstFrame)
    {
        // A copy, since beads and runners need different frames and the authored material must not
        // change.
        var material = spriteMaterial.Copy();
        (material.Name, material.Queue) = (name, DropQueue);
        // Nothing in the scene may hide a drop, not even what is nearer to the camera than the
        // lens distance.
        material.State = material.State with { DepthTest = Compare.Always };
        material.Properties.Set("_BaseMap", atlas);
        // The sheet has 4 columns and 3 rows. Beads take the 8 frames from 0 to 7, runners the 4
        // from 8 to 11.
        material.Properties.Set("_Flipbook", new Vector4(4f, 3f, firstFrame, firstFrame < 1 ? FirstRunner : LastDropFrames));
        material.Properties.Set("_FrameByRandom", 1f);
        material.Properties.Set("_AlphaFromBrightness", 0f);
        material.Properties.Set("_LampScatter", 0f);
        material.Properties.Set("_OnLens", 1f);
        return material;
    }

    /// <summary>
    /// Local space ties the drops to the root, and so to the screen, while the camera moves. They
    /// fade in over the first tenth of their life, stay solid until the given share of it and are
    /// gone at its end.
    /// </summary>
    ParticleSystem AddSystem(string name, Material? material, Vector2 lifetime, int most, float solidUntil) =>
        new Node(name, lensRoot).Add(new ParticleSystem
        {
            Material = material,
            space = ParticleSpace.Local,
            startLifetime = lifetime,
            startSize = 0.02f,
            startColor = beadColorA,
            otherStartColor = beadColorB,
            maxParticles = most,
            maxScreenSize = Math.Max(maxScreenFraction, LeastFraction),
            colorOverLife = new Gradient { alphaKeys = [new(0f, 0f), new(1f, 0.1f), new(1f, solidUntil), new(0f, 1f)] },
        });

    void FitToView()
    {
        // The size of the view at the lens distance: 60 degrees at 0.4 give a height of about
        // 0.46.
        float height = 2f * activeLensDistance * MathF.Tan(camera.fieldOfView * Maths.Deg2Rad / 2f), width = height * camera.Aspect;
        var place = new Vector3(0f, camera.drop * height, activeLensDistance);
        beadSystem.Node.LocalPosition = place;
        // A nearly flat box. A coverage of 1.12 reaches past each edge by 6% of the view.
        beadSystem.shape = EmitterShape.Box(new Vector3(coverage * width, coverage * height, NoDepth));
        if (runnerSystem != null)
        {
            runnerSystem.Node.LocalPosition = place;
            // Lower than the view and moved up, so that runners have some of the picture left to
            // slide through.
            runnerSystem.shape = EmitterShape.Box(new Vector3(coverage * width, 0.6f * height, NoDepth), new Vector3(0f, 0.1f, 0f));
        }
        // Sizes and speeds hang on the height alone, so they are set again only when it changes;
        // the first time, the -1 makes sure of it. The boxes above also follow the aspect and are
        // set each frame.
        if (Maths.Approximately(height, lastScreenHeight)) return;

        lastScreenHeight = height;
        beadSystem.startSize = beadSizeFraction * height;
        float run = height * Math.Max(runSpeedFraction.X, runSpeedFraction.Y), drift = height * Math.Max(sidewaysDriftFraction, 0f);
        // Plain beads range from clinging to running loose. Painted ones only cling, because the
        // runners do the sliding.
        beadSystem.velocityOverLife = new ParticleVector
        {
            x = new ParticleCurve(-drift, drift, driftCurve),
            y = new ParticleCurve(run, run, runCurveCling, painted ? runCurveCling : runCurveLoose),
            space = ParticleSpace.Local,
        };
        if (runnerSystem == null) return;
        runnerSystem.startSize = runnerSizeFraction * height;
        // Downward speeds are negative, so the faster end comes first to keep the lesser value in
        // front.
        runnerSystem.velocityOverLife = new ParticleVector
        {
            x = new ParticleCurve(-0.3f * drift, 0.3f * drift),
            y = new ParticleCurve(-height * runnerSpeedFraction.Y, -height * runnerSpeedFraction.X),
            space = ParticleSpace.Local,
        };
    }
}
