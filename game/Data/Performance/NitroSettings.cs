namespace Vantor.Data;

/// <summary>Nitro: a bank of shots that clean drifts charge, spent as short boosts that grow with the car's build.</summary>
public sealed class NitroSettings : Asset
{
    static readonly KeptAsset<NitroSettings> Kept = new("NitroSettings");

    // The bank and the boost.
    public float shotCost = 100;
    public float shotSeconds = 2;
    public int maxShots = 3;
    public int startingShots = 1;
    public List<float> thrustByStage = [0, 12, 14, 16, 18];    // m/s²
    public float speedHeadroom = 20;    // m/s above the car's top speed
    public float ignitionAttackSeconds = 0.08f;
    public float paceBrakeOverride = 0.65f;    // share of the automatic corner braking that a boost cancels

    // Near a wall, thrust turns into a push away from it.
    public float maximumDiversion = 0.95f;
    public float wallTimeFull = 0.6f;    // seconds to the road's edge
    public float wallTimeStart = 1.5f;
    public float gateRise = 16;    // per second
    public float gateFall = 6;
    public float outwardAccelResponse = 8;
    public float lateralConversion = 1.25f;
    public float inwardTargetSpeed = 0.8f;    // m/s
    public float lateralResponse = 12;

    // How a boost looks: blue, purple and red.
    public float stage4PresentationScale = 1.2f;
    public float stage1UiIntensity = 0.05f, stage2UiIntensity = 0.14f, stage3UiIntensity = 0.34f;
    public float stage1FovAdd = 7, stage2FovAdd = 14, stage3FovAdd = 21;    // degrees
    public float stage1PushIn = 0.2f, stage2PushIn = 0.45f, stage3PushIn = 0.75f;
    public float nitroCameraBlendSpeed = 12;
    public float stage1FlameScale = 0.75f, stage2FlameScale = 1.25f, stage3FlameScale = 1.55f;

    // What earns charge.
    public float minimumSpeed = 10;    // m/s
    public float minimumRoadAlignment = 0.7f;    // cosine between travel and road
    public float contactLockoutSeconds = 0.8f;
    public float maximumYawDegreesPerSecond = 130;
    public float angleStart = 7;    // degrees of drift
    public float angleFullCredit = 18;
    public float angleMaxEligible = 65;
    public float sustainSeconds = 0.25f;
    public float exitGraceSeconds = 0.2f;
    public float fullQualityChargePerSecond = 36;
    public float maxChargePerNewForwardMeter = 2.5f;

    /// <summary>The most charge that the bank can hold.</summary>
    public float MaxOutstanding => Math.Max(shotCost, 1) * Math.Max(maxShots, 1);

    public float ChargePerBoostSecond => Math.Max(shotCost, 1) / Math.Max(shotSeconds, 0.1f);

    public static NitroSettings? LoadDefault() => Kept.Load();

    public float ThrustForStage(int stage) =>
        stage > 0 && thrustByStage is { Count: > 0 } ? Math.Max(thrustByStage[Math.Min(stage, thrustByStage.Count - 1)], 0) : 0;

    /// <summary>How much a drift of this many degrees earns, 0 to 1.</summary>
    public float AngleQuality(float degrees) =>
        degrees > angleMaxEligible ? 0 : Maths.SmoothRamp(angleStart, Math.Max(angleFullCredit, angleStart + 0.01f), degrees);
}
