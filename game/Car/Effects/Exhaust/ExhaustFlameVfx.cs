using static Vantor.Engine.Maths;

namespace Vantor.Car.Effects;

/// <summary>
/// The fire at one tailpipe: nested shells of flame, a cloud of burning gas, sparks and embers. A burst is over in a fraction of a
/// second; a sustained flame burns for as long as it is told to. Its forward is the way the gas leaves.
/// </summary>
public sealed partial class ExhaustFlameVfx : Component
{
    const float LongSinceBurst = 99f, LongestFlame = 0.68f;

    BackfireFlameSettings tuning;
    float baseRadius, baseLength, lightPeak;
    float sustained, burstAge = LongSinceBurst, burstStrength, burstDuration = 0.22f, lengthVariation = 1f, flutterPhase;
    Vector3 volumeScale = Vector3.One;
    Light flashLight;
    bool initialized;

    /// <summary>Only while this is on do new flames light what is near them.</summary>
    public static bool FlashLightsEnabled { get; set; }

    /// <summary>From 0 while nothing burns to 1.</summary>
    public float Energy { get; private set; }

    /// <summary>The colour of the light that it throws.</summary>
    public Color Hue => Normalised(bodyColor);

    BackfireFlameSettings Tuning => tuning ?? BackfireFlameSettings.Shared;
    bool IsBursting => burstAge <= burstDuration;

    /// <param name="radius">In metres, as is the length.</param>
    public void Initialize(float radius, float length, Color body, Color core, Color sheath, float emissiveBrightness,
        bool useLight, float lightIntensity, BackfireFlameSettings settings)
    {
        tuning = BackfireFlameSettings.Resolve(settings);
        baseRadius = MathF.Max(0.01f, radius) * tuning.radiusScale;
        baseLength = Clamp(length * tuning.lengthScale, 0.05f, LongestFlame * MathF.Max(1f, tuning.lengthScale));
        lightPeak = MathF.Max(0f, lightIntensity);
        flutterPhase = Chance.Range(0f, 100f);
        CompensateScale();
        EnsureSharedAssets();
        BuildLayers();
        BuildParticles();
        if (FlashLightsEnabled && useLight && lightPeak > 0f) BuildLight();
        SetPalette(body, core, sheath, emissiveBrightness);
        PickFlipbooks();
        initialized = true;
    }

    public void SetPalette(Color body, Color core, Color sheath, float emissiveBrightness)
    {
        bodyColor = body;
        coreColor = core;
        sheathColor = sheath;
        brightness = MathF.Max(0f, emissiveBrightness);
        sparks?.otherStartColor = Normalised(body);
        fireball?.startColor = Normalised(core);
        fireball?.otherStartColor = Normalised(body);
        flashLight?.color = Normalised(Color.Lerp(body, sheath, Tuning.flashColorBlend));
    }

    public void SetSustained(float amount) => sustained = Clamp01(amount);

    /// <summary>At once, in the middle of a burst too.</summary>
    public void PutOut()
    {
        (sustained, burstAge) = (0f, LongSinceBurst);
        Tick(0f, Time.Now);
    }

    /// <summary>The wind of the drive, in metres a second of the world, which bends the burning gas.</summary>
    public void SetAirflow(Vector3 worldWind)
    {
        if (fireball == null) return;
        Vector3 force = worldWind * Tuning.fireballAirflow;
        fireball.forceOverLife = force.LengthSquared() > 0.0001f ? ParticleVector.Between(force, force) : default;
    }

    /// <summary>One backfire, as strong as so many particles.</summary>
    public void Burst(int particleEquivalent)
    {
        (burstAge, burstStrength) = (0f, StrengthOf(particleEquivalent));
        burstDuration = Lerp(Tuning.burstDuration.X, Tuning.burstDuration.Y, burstStrength);
        lengthVariation = Chance.Range(Tuning.lengthVariation.X, Tuning.lengthVariation.Y);
        PickFlipbooks();
        Throw(sparks, particleEquivalent, Tuning.sparkCountPerBurst, Tuning.sparkCountClamp);
        Throw(embers, particleEquivalent, Tuning.emberCountPerBurst, Tuning.emberCountClamp);
        Throw(fireball, particleEquivalent, Tuning.fireballCountPerBurst, Tuning.fireballCountClamp);
    }

    /// <summary>The size that the flame keeps in the world, however its tailpipe is scaled.</summary>
    public void SetVolumeScale(Vector3 scale)
    {
        volumeScale = scale;
        CompensateScale();
    }

    public void SetOpacityScale(float scale) => opacityScale = MathF.Max(0f, scale);

    /// <summary>The radius and length of the outermost layer of a flame that burns at its fullest.</summary>
    public Vector2 GetSustainedOuterExtent() => Tuning.outerScale * new Vector2(
        baseRadius * Lerp(Tuning.sustainRadiusRange.X, Tuning.sustainRadiusRange.Y, Tuning.sustainedEnergy),
        baseLength * Lerp(Tuning.sustainLengthRange.X, Tuning.sustainLengthRange.Y, Tuning.sustainedEnergy));

    public float GetCoreVisibleDuration(int particleEquivalent) =>
        Tuning.releaseEnd * Lerp(Tuning.burstDuration.X, Tuning.burstDuration.Y, StrengthOf(particleEquivalent));

    /// <summary>Moves it on outside the game's own frames.</summary>
    public void PreviewTick(float deltaTime, float clock)
    {
        if (initialized) Tick(MathF.Max(0f, deltaTime), clock);
    }

    protected override void OnFrame()
    {
        if (initialized) Tick(Time.Frame, Time.Now);
    }

    static Color Normalised(Color color) => (color / MathF.Max(color.MaxChannel, 1f)).WithAlpha(1f);

    void Tick(float seconds, float clock)
    {
        burstAge += seconds;
        Energy = 0f;
        if (sustained <= LeastSustained && burstAge > MathF.Max(burstDuration, SmokeDelay + SmokeSeconds))
        {
            HideLayers();
            return;
        }

        CompensateScale();
        float attack = SmoothStep(burstAge / MathF.Max(0.0001f, Tuning.attackTime));
        float fade = SmoothRamp(burstDuration * Tuning.releaseStart, burstDuration * Tuning.releaseEnd, burstAge);
        Energy = Clamp01(MathF.Max(burstStrength * attack * (1f - fade), sustained * Tuning.sustainedEnergy));
        float progress = Clamp01(burstAge / MathF.Max(0.001f, burstDuration));
        ShowLayers(Energy, SmoothStep(progress / MathF.Max(0.001f, Tuning.growthFraction)), progress, clock);
        if (flashLight == null) return;
        flashLight.intensity = lightPeak * Square(Clamp01(1f - burstAge / MathF.Max(0.001f, Tuning.flashDecay)) * burstStrength);
        flashLight.Enabled = flashLight.intensity > 0.01f;
    }

    float StrengthOf(int particleEquivalent) =>
        Clamp01(Tuning.burstStrengthBase + particleEquivalent / MathF.Max(0.001f, Tuning.burstStrengthDivisor));

    void CompensateScale()
    {
        static float Share(float wanted, float parent) => MathF.Abs(parent) <= 0.0001f ? wanted : wanted / MathF.Abs(parent);

        Vector3 parent = Node.Parent?.Scale ?? Vector3.One;
        var scale = new Vector3(Share(volumeScale.X, parent.X), Share(volumeScale.Y, parent.Y), Share(volumeScale.Z, parent.Z));
        if (Node.LocalScale != scale) Node.LocalScale = scale;
    }

    void BuildLight()
    {
        flashLight = new Node("Backfire Light", Node) { Layer = Node.Layer, LocalPosition = new(0f, 0f, baseRadius * tuning.flashForwardOffset) }
            .Add(new Light { range = Clamp(baseLength * tuning.flashRangePerLength, tuning.flashRangeClamp.X, tuning.flashRangeClamp.Y) });
        flashLight.Enabled = false;
    }
}
