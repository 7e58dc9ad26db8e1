namespace Vantor.AI;

/// <summary>How opponents plan their way through corners. Degrees, metres and seconds.</summary>
public sealed class PredictiveDriftProfile
{
    public bool enabled = true;

    // A guard is one round of planning: a few candidate plans, each rolled out over the horizon.
    public int guardIntervalTicks = 5, rolloutBudget = 4, sceneGuardsPerTick = 1;
    public float horizonSeconds = 0.8f;
    public float clearanceMargin = 0.65f, modelErrorBudget = 0.25f, validityAngleDegrees = 12f;

    /// <summary>Errors of line and slip within these cost a plan nothing.</summary>
    public float lateralBand = 0.65f, angleBandDegrees = 6f;

    public float sweeperSlipDegrees = 36f, hairpinSlipDegrees = 48f;
    public float slipCapabilityFraction = 0.94f, minimumSlipFraction = 0.6f, carrySlipFraction = 0.85f;
    public float establishSeconds = 0.6f, exitStart01 = 0.8f, styleVariation = 0.18f;

    /// <summary>A drift lead weaves from slide to slide along the straights.</summary>
    public bool leadStraightLinking = true;
    public float straightWeaveMetres = 1.2f, straightWeaveLength = 72f, straightSlipDegrees = 22f;

    public float maximumCommit = 0.94f;
    public float slipDeficitTolerance = 0.18f, slipDeficitWeight = 1.4f;
    public float steeringReserve = 0.06f, driftLineUse = 0.72f;

    /// <summary>The share kept of the cut that comes of steering at a point ahead. Below 0 the turn-in is late.</summary>
    public float cornerCut = 1f;
    public float turnDemandSlew = 140f;    // m/s³
    public float styleProbeSeconds = 1.2f, transitionSeconds = 0.55f;
    public float entryFeintChance = 0.2f, entryFeintMetres = 0.3f;
    public float comfortClearance = 0.15f, qualityAcceptance = 0.05f;
    public float commitmentStep = 0.05f, improvementThreshold = 0.025f, recoveryHoldSeconds = 0.5f;
}
