namespace Vantor.Car.Effects;

/// <summary>How every backfire flame looks and how long it lasts. Ranges run from the weakest to the strongest.</summary>
public sealed class BackfireFlameSettings : Asset
{
    public const string ResourcePath = "ExhaustVFX/BackfireFlameSettings";

    static readonly KeptAsset<BackfireFlameSettings> Kept = new(ResourcePath);
    static readonly BackfireFlameSettings BuiltIn = new() { Name = "Backfire Flame Settings (Built-in Defaults)" };

    // A burst. Seconds, then shares of the burst's length.
    public Vector2 burstDuration = new(0.17f, 0.27f);
    public float attackTime = 0.018f;
    public float releaseStart = 0.1f, releaseEnd = 0.35f, growthFraction = 0.24f;

    /// <summary>The energy of a flame that burns on.</summary>
    public float sustainedEnergy = 0.62f;

    /// <summary>A random factor of each burst's length.</summary>
    public Vector2 lengthVariation = new(0.86f, 1.04f);

    /// <summary>A burst's strength is the base plus its particles / the divisor.</summary>
    public float burstStrengthBase = 0.5f, burstStrengthDivisor = 24f;

    // Multiples of the flame's own radius and length.
    public float radiusScale = 1f, lengthScale = 1f;
    public Vector2 burstRadiusRange = new(0.54f, 1.22f), burstLengthRange = new(0.3f, 1.12f);
    public Vector2 sustainRadiusRange = new(0.82f, 1.28f), sustainLengthRange = new(0.56f, 1.08f);
    public float plumeTravel = 0.52f, plumeTravelStart = 0.16f;

    /// <summary>The length's flutter: shares of it, and radians a second.</summary>
    public float flutterPrimaryAmplitude = 0.055f, flutterPrimarySpeed = 47f;
    public float flutterSecondaryAmplitude = 0.025f, flutterSecondarySpeed = 79f;

    // The layers, from the outside inwards: outer, body and core, then the tongue at the tip and the smoke that follows.
    public float outerOpacity = 0.3f, bodyOpacity = 0.52f, coreOpacity = 0.88f, tongueOpacity = 0.72f, smokeOpacity = 0.28f;
    public float sustainedOuterOpacity = 0.72f, sustainedInnerOpacity = 0.48f;

    /// <summary>Multiples of the flame's radius and length.</summary>
    public Vector2 outerScale = new(1.2f, 1f), bodyScale = new(0.88f, 0.86f), coreScale = new(0.43f, 0.52f);
    public Vector2 tongueScale = new(0.36f, 0.65f), smokeScale = new(1.25f, 0.78f);
    public float smokeSpread = 0.55f;
    public float tongueForwardOffset = 0.48f, tongueWanderRadius = 0.34f, tongueWanderSpeed = 31f;

    /// <summary>What multiplies the colours of a flame of brightness 0 and of 1.</summary>
    public Vector2 emissiveOutputRange = new(0.86f, 1.22f);

    /// <summary>How ragged the outer, the inner and the tongue's edges are.</summary>
    public Vector3 turbulence = new(1.05f, 0.82f, 1.28f);

    /// <summary>How much of the second sheet is blended into the outer layer, the body and the core.</summary>
    public Vector3 variantBlend = new(0.18f, 0.52f, 0.78f);
    public Vector2 detailStrength = new(0.8f, 0.92f);
    public Color smokePlateTint = new(0.5f, 0.53f, 0.58f);

    // The fireball: a cloud of burning gas. "Per" values count a metre of the flame's length or radius.
    public bool fireballEnabled = true;

    /// <summary>Its particles move with the tailpipe.</summary>
    public bool fireballAttached = true;
    public float fireballAirflow = 0.35f, fireballCountPerBurst = 1.12f;
    public Int2 fireballCountClamp = new(8, 26);
    public int fireballMaxParticles = 80;
    public Vector2 fireballLifetime = new(0.16f, 0.36f);
    public Vector2 fireballSpeedPerLength = new(2.6f, 5.2f), fireballSpeedFloor = new(1.2f, 2.4f);
    public Vector2 fireballSizePerRadius = new(0.72f, 1.55f), fireballSizeFloor = new(0.055f, 0.12f);
    public float fireballConeAngle = 13f, fireballConeRadius = 0.24f, fireballGravity = -0.018f;
    public float fireballNoiseStrengthPerRadius = 2.4f, fireballNoiseStrengthFloor = 0.085f;
    public float fireballNoiseFrequency = 4.4f, fireballNoiseScroll = 3.6f;

    /// <summary>Its size at birth, soon after, and at death.</summary>
    public Vector3 fireballGrowth = new(0.18f, 1f, 1.72f);
    public Vector2 fireballDrift = new(0.3f, 0.4f);
    public float fireballIntensity = 4.8f;
    public Color fireballTint = new(1.25f, 0.72f, 0.28f);
    public Vector2 fireballCoverage = new(0.018f, 0.42f);
    public float fireballWhiteHot = 3.2f, fireballTintBlend = 0.58f;

    // Sparks fly far and fast.
    public bool sparksEnabled = true;
    public float sparkCountPerBurst = 0.42f;
    public Int2 sparkCountClamp = new(3, 11);
    public int sparkMaxParticles = 48;
    public Vector2 sparkLifetime = new(0.055f, 0.14f);
    public Vector2 sparkSpeedPerLength = new(1.8f, 3.8f), sparkSpeedFloor = new(0.75f, 1.65f);
    public Vector2 sparkSizePerRadius = new(0.1f, 0.26f), sparkSizeFloor = new(0.008f, 0.02f);
    public float sparkConeAngle = 6f, sparkConeRadius = 0.06f, sparkGravity = 0.015f;
    public float sparkNoiseStrengthPerRadius = 1.2f, sparkNoiseFrequency = 3.8f, sparkNoiseScroll = 4f;
    public float sparkVelocityStretch = 0.035f, sparkLengthStretch = 1.35f;

    // Embers glow on for a moment.
    public bool embersEnabled = true;
    public float emberCountPerBurst = 0.52f;
    public Int2 emberCountClamp = new(3, 13);
    public int emberMaxParticles = 64;
    public Vector2 emberLifetime = new(0.11f, 0.28f), emberSpeed = new(0.28f, 0.95f);
    public Vector2 emberSizePerRadius = new(0.06f, 0.16f), emberSizeFloor = new(0.006f, 0.014f);
    public float emberConeAngle = 11f, emberConeRadius = 0.12f, emberGravity = 0.055f;
    public float emberNoiseStrength = 0.035f, emberNoiseFrequency = 3.8f, emberNoiseScroll = 2.8f;
    public float emberVelocityStretch = 0.018f, emberLengthStretch = 0.72f;

    // The flash of light.
    public float flashDecay = 0.105f, flashRangePerLength = 2.1f, flashForwardOffset = 1.3f;
    public Vector2 flashRangeClamp = new(0.7f, 2.1f);

    /// <summary>0 lights in the body's colour, 1 in the sheath's.</summary>
    public float flashColorBlend = 0.55f;

    public static BackfireFlameSettings Shared => Kept.LoadOnce() ?? BuiltIn;

    public static BackfireFlameSettings Resolve(BackfireFlameSettings own) => own.OrNull() ?? Shared;
}
