/*
 * Runs stretched particles in a box round the car's body and in four bands along the edges of the
 * chase camera's view. Each late frame makes one intensity from speed and nitro and hands it to
 * Drive, which sets and starts or stops a system. The body's system is made on the first frame;
 * the camera's come later, once EnsureCameraStreaks finds the chase camera following this car.
 * Those bands hang below the camera's node and not the car's, so this component has to stop and
 * destroy them itself.
 */
using Vantor.App;
using Vantor.Environment;
using Vantor.Race;
using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.Car.Effects;

/// <summary>Streaks of air that rush past a fast car and, while the chase camera follows it, past the edges of the view.</summary>
public sealed class CarWindLinesController : Component
{
    /// <summary>
    /// DebugSpeed is 150 km/h in metres per second, about 41.7.
    /// </summary>
    const float minSpeedKmh = 80f, fullSpeedKmh = 150f, intensityExponent = 1.6f, DebugSpeed = fullSpeedKmh / 3.6f;
    const float maxAlpha = 0.25f, maxEmissionRate = 55f, backwardSpeedFactor = 0.35f, velocityStretch = 0.1f;
    const int maxParticles = 90, BandCount = 4, cameraMaxParticlesPerBand = 18;
    const float cameraEmissionRate = 16f, cameraSpeedFactor = 0.55f, cameraSpawnDepth = 4f, cameraBandThickness = 0.65f;
    const float cameraAlpha = 0.175f, LeastSpeed = 0.01f, LeastIntensity = 0.01f;
    const float nitroIntensityFloor = 0.85f, nitroAlphaMultiplier = 2.4f, nitroEmissionMultiplier = 1.8f, nitroSizeMultiplier = 1.6f;
    const float nitroCameraEmissionMultiplier = 3f, nitroBlendRate = 8f;

    /// <summary>Of the view's height: a line stays a line where it passes the lens.</summary>
    const float ThinnestShare = 0.0035f;

    /// <summary>Cars farther off shed none, as nobody would see them.</summary>
    const float SightMetres = 20f;

    /// <summary>
    /// Each pair is the least and the greatest value a particle can get.
    /// </summary>
    static readonly Vector2 lifetime = new(0.28f, 0.5f), cameraLifetime = new(0.25f, 0.42f), startSize = new(0.014f, 0.035f);
    static readonly Vector3 boxPadding = new(0.15f, 0.05f, 0f);
    /// <summary>
    /// Stands in where no baked body can be measured.
    /// </summary>
    static readonly Bounds UsualBody = new(new(0f, 0.6f, 0f), new(2f, 1.1f, 4.2f));
    static readonly Color tint = new(0.58f, 0.76f, 1f);
    static readonly Gradient BodyFade = Fade(0.25f, 0.6f), CameraFade = Fade(0.2f, 0.65f);

    [Authored] public Material? windMaterial;

    /// <summary>Above 0, it stands for the intensity that the speed would give.</summary>
    [Authored] public float debugForceIntensity;

    /// <summary>
    /// The bands are made together, so an empty first slot means that none exist yet.
    /// </summary>
    readonly ParticleSystem[] cameraStreaks = new ParticleSystem[BandCount];
    IVehiclePresentationSource? source;
    ParticleSystem streaks;
    /// <summary>
    /// chaseCameraOwner is the camera on which chaseCamera was last looked up, even if nothing was
    /// found there.
    /// </summary>
    Camera viewCamera, chaseCameraOwner;
    ChaseCameraController? chaseCamera;
    float nitroWeight, graphicsDensity = 1f;

    protected override int Order => HookOrder.AfterCameras;

    public void SetSource(IVehiclePresentationSource value) => source = value;

    /// <summary>Something was fitted to the car or taken off.</summary>
    public void MarkSourcesDirty()
    {
        // Before the first frame there is nothing to reshape, and OnFirstFrame takes its own
        // measure.
        if (streaks == null) return;
        Bounds body = MeasureBody();
        (streaks.Node.LocalPosition, streaks.shape) = (body.Center, EmitterShape.Box(body.Size));
    }

    protected override void OnCreate() => source ??= Node.Get<CarController_V2>();

    protected override void OnFirstFrame()
    {
        windMaterial ??= Assets.Load<Material>("Effects/WindStreak");
        Bounds body = MeasureBody();
        streaks = AddStreaks("WindLines", Node, body.Center, body.Size, lifetime, BodyFade, maxParticles, stretchBySize: 0.2f);
    }

    protected override void OnEnable()
    {
        GraphicsProfileController.Changed += OnGraphicsChanged;
        // Asking for the current profile as well catches changes made while this was disabled.
        OnGraphicsChanged(GraphicsProfileController.Current);
    }

    protected override void OnDisable()
    {
        // Has to come before the early return: the event is static and would go on calling a
        // disabled component.
        GraphicsProfileController.Changed -= OnGraphicsChanged;
        if (ReplayPause.Halts(this, source)) return;
        streaks?.StopAndClear();
        // A band may not have been made yet, or may have gone with its camera.
        foreach (ParticleSystem band in cameraStreaks) band.OrNull()?.StopAndClear();
    }

    protected override void OnDestroy()
    {
        foreach (ParticleSystem band in cameraStreaks) band.OrNull()?.Node.Destroy();
    }

    protected override void OnLateFrame()
    {
        if (!source.IsAlive()) return;
        // The exponent holds the streaks back at middling speed: a ramp of 0.5 becomes about 0.33,
        // while 0 and 1 stay as they are.
        float speed = source.Speed, intensity = MathF.Pow(SmoothRamp(minSpeedKmh, fullSpeedKmh, source.SpeedKmh), intensityExponent);
        nitroWeight = Smooth.Towards(nitroWeight, NitroColours.IsNitroBurning(source) ? 1f : 0f, nitroBlendRate, Time.Frame);
        // A forced intensity brings its own speed, so 0.5 acts like about 20.8 m/s even on a
        // parked car, and nitro does not raise it. Otherwise nitro lifts an intensity below 0.85
        // towards that value.
        if (debugForceIntensity > 0f) (intensity, speed) = (debugForceIntensity, debugForceIntensity * DebugSpeed);
        else intensity += (MathF.Max(intensity, nitroIntensityFloor) - intensity) * nitroWeight;

        Color colour = NitroColours.ResolveWindTint(source, tint);
        // Distance silences only the streaks round the body; the camera's bands go by the
        // unreduced intensity.
        float near = GroundFx.ViewMetres(Node.Position) < SightMetres ? intensity : 0f;
        Drive(streaks, near, backwardSpeedFactor * speed, colour, maxAlpha, maxEmissionRate * Lerp(1f, nitroEmissionMultiplier, nitroWeight));
        // May well make nothing, for example while the camera follows another car, hence the test
        // that follows.
        EnsureCameraStreaks();
        if (cameraStreaks[0] == null || !chaseCamera.IsAlive()) return;

        // The front view looks against the car's travel, so no streaks rush at the lens there.
        float rush = chaseCamera.CurrentView == CameraView.Front ? 0f : intensity;
        // The rate is shared out: 4 a second for each band, 12 with full nitro, before density and
        // intensity.
        float rate = cameraEmissionRate / BandCount * Lerp(1f, nitroCameraEmissionMultiplier, nitroWeight);
        foreach (ParticleSystem band in cameraStreaks)
        {
            Drive(band, rush, cameraSpeedFactor * speed, colour, cameraAlpha, rate);
            // Drive only stops the emission. Clearing also takes away living streaks, so none hang
            // in view after a switch to the front camera.
            if (rush <= LeastIntensity) band.Clear();
        }
    }

    /// <summary>
    /// Alpha rises from 0 to 1 at the first share of a particle's life, holds until the second and
    /// is back at 0 at the end. For the body that is full between 25 and 60 percent.
    /// </summary>
    static Gradient Fade(float full, float falling) =>
        new([new(Color.White, 0f)], [new(0f, 0f), new(1f, full), new(1f, falling), new(0f, 1f)]);

    void OnGraphicsChanged(EffectiveGraphicsProfile profile) => graphicsDensity = profile.EffectDensity;

    /// <summary>
    /// Puts the frame's values on a system and plays it, or stops it when the intensity is hardly
    /// above zero. Nitro's growth in size and alpha is applied here for body and camera alike; its
    /// effect on the rate is already in the argument.
    /// </summary>
    void Drive(ParticleSystem system, float intensity, float speed, Color colour, float alpha, float rate)
    {
        if (intensity <= LeastIntensity)
        {
            system.Stop();
            return;
        }
        system.startSpeed = MathF.Max(speed, LeastSpeed);
        system.startSize = startSize * Lerp(1f, nitroSizeMultiplier, nitroWeight);
        // Full nitro gives the body 0.25 * 2.4 = 0.6. The clamp is for forced intensities, which
        // may exceed 1.
        system.startColor = colour.WithAlpha(Clamp01(alpha * intensity * Lerp(1f, nitroAlphaMultiplier, nitroWeight)));
        // The graphics setting thins out the streaks without making them fainter.
        system.rate = graphicsDensity * rate * intensity;
        system.Play();
    }

    Bounds MeasureBody()
    {
        if (!WindLineBakeData.CollectBody(Node, out Bounds body)) return UsualBody;
        // Extents are half sizes, so the box grows by 0.3 in width and 0.1 in height.
        body.Extents += boxPadding;
        return body;
    }

    /// <summary>
    /// The half turn about the up axis makes streaks run towards the car's tail, or from a camera
    /// band towards the viewer. No side of the box gets thinner than 0.05.
    /// </summary>
    ParticleSystem AddStreaks(string name, Node parent, Vector3 position, Vector3 box, Vector2 life, Gradient fade, int most, float stretchBySize) =>
        new Node(name, parent) { Layer = Node.Layer, LocalPosition = position, LocalRotation = Turn.AboutUp(180f) }.Add(new ParticleSystem
        {
            Material = windMaterial,
            startLifetime = life,
            startSize = startSize,
            maxParticles = most,
            shape = EmitterShape.Box(Vector3.Max(box, new Vector3(0.05f))),
            colorOverLife = fade,
            facing = ParticleFacing.Stretched,
            stretchBySpeed = velocityStretch,
            stretchBySize = stretchBySize,
            maxScreenSize = ThinnestShare,
        });

    /// <summary>One band along each edge of the view, once the chase camera follows this car.</summary>
    void EnsureCameraStreaks()
    {
        if (cameraStreaks[0] != null || EnvironmentCameraResolver.CachedMain(ref viewCamera) is not { } camera) return;
        // The component is looked up once per camera, not each frame; a null result is remembered
        // too.
        if (camera != chaseCameraOwner) (chaseCameraOwner, chaseCamera) = (camera, camera.Node.Get<ChaseCameraController>());
        if (chaseCamera?.Target != Node) return;

        // Half the view's size at the spawn depth. A 60 degree field at 4 m gives 2.31 high and,
        // at 16:9, 4.11 wide.
        float halfHeight = MathF.Tan(camera.fieldOfView / 2f * Deg2Rad) * cameraSpawnDepth, halfWidth = halfHeight * camera.Aspect;
        // Bands are 0.65 thick, or less in a low view, where 45 percent of the half height keeps
        // the upper and lower ones apart.
        float thick = MathF.Min(0.45f * halfHeight, cameraBandThickness), inset = thick / 2f;
        Vector3 middle = Vector3.Up * (2f * ChaseCameraController.PictureDrop * halfHeight);
        var upright = new Vector3(thick, 2f * halfHeight, 0.5f);
        // The level bands fit between the upright ones, so corners are not filled twice; in the
        // example above they are 6.91 wide. The floor of 0.1 serves very narrow views.
        var level = new Vector3(MathF.Max(2f * (halfWidth - thick), 0.1f), thick, 0.5f);
        // Left, right, top and bottom. The inset of half a thickness puts each band's outer side
        // on the edge of the view.
        ReadOnlySpan<(Vector3 Place, Vector3 Size)> bands =
        [
            (new(inset - halfWidth, 0f, cameraSpawnDepth), upright), (new(halfWidth - inset, 0f, cameraSpawnDepth), upright),
            (new(0f, halfHeight - inset, cameraSpawnDepth), level), (new(0f, inset - halfHeight, cameraSpawnDepth), level),
        ];
        for (int i = 0; i < BandCount; i++)
        {
            cameraStreaks[i] = AddStreaks(
                $"CameraWindLines_{i}", camera.Node, middle + bands[i].Place, bands[i].Size, cameraLifetime, CameraFade, cameraMaxParticlesPerBand, 0.15f);
        }
    }
}
