namespace Vantor.AI;

/// <summary>What a drift-battle rival's three dials decide. Each pair holds the value with the dial at 0 and at 1.</summary>
public sealed class RivalPilotRanges
{
    // By zone accuracy; metres, but for the chance.
    public Vector2 zoneAimError = new(1.6f, 0.15f), zoneLateness = new(4f, 0.5f);
    public Vector2 zoneWideChance = new(0.25f, 0f), zoneShortfall = new(6f, 0f);

    // By drift quality.
    public Vector2 angleShare = new(0.5f, 0.9f), commitCeiling = new(0.55f, 1f);
    public Vector2 angleWobble = new(8f, 1.5f), sweepAllowance = new(8f, 8f);    // degrees
    public Vector2 establishMetres = new(14f, 5f), entryLead = new(2f, 22f), exitTail = new(0f, 18f);
    public Vector2 wallMargin = new(0.9f, 0.9f);

    /// <summary>On the planned speed. The car brakes by itself for whatever it cannot hold.</summary>
    public Vector2 pace = Vector2.One;

    // By transfer quality.
    public Vector2 linkChance = new(0f, 1f), neutralSeconds = new(0.85f, 0.3f);
    public Vector2 yawRateCap = new(320f, 480f), newSideAngle = new(12f, 28f);

    public float weaveAmplitude = 2.2f, weaveHalfSeconds = 0.95f;
    public float minLateralRoom = 0.3f, minPlannedAngle = 12f;
    public float guardSeconds = 0.6f, guardBand = 0.5f;

    public static float At(Vector2 range, float dial) => Maths.Lerp(range.X, range.Y, dial);
}
