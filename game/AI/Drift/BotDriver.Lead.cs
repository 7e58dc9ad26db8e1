using Vantor.Story;
using Vantor.Track;
using static Vantor.Engine.Maths;

namespace Vantor.AI;

public enum CornerPlanPhase { Straight, Setup, Initiation, Hold, Transition, Exit }

// The lead car of a drift battle: its style, and the angle that it plans for the bend ahead.
public sealed partial class BotDriver
{
    const int PreviewSamples = 9;

    float leadSkillSlipScale = 1f, leadZoneAimError, leadDirectionClarity, leadSmoothedLateral;
    bool leadLateralPrimed;

    public float LeadDriftSkill { get; private set; } = 0.5f;
    public LeadStyle LeadStyle { get; private set; }
    public float LeadAngleScale => leadSkillSlipScale * LeadStyle.leadAngle;

    public CornerPlanPhase LeadPlanPhase { get; private set; }
    public int LeadPlannedCorner { get; private set; } = -1;
    public int LeadTransitionCorner { get; private set; } = -1;
    public float LeadPlanStrength { get; private set; }
    public float LeadGeometryAngle { get; private set; }

    void ConfigureLead()
    {
        SkillLadder ladder = Settings.skillLadder;
        LeadDriftSkill = Clamp01(Profile?.DriftSkill ?? 0.5f);
        LeadStyle = Settings.ResolveLeadStyle(Skill, StoryRaceContext.Active?.CareerTier ?? 0);
        leadSkillSlipScale = IsDriftLead ? Lerp(ladder.slipScaleAtZero, ladder.slipScaleAtOne, LeadDriftSkill) : 1f;
        leadZoneAimError = Lerp(ladder.zoneAimErrorAtLow, ladder.zoneAimErrorAtHigh, InverseLerp(0.3f, 0.9f, LeadDriftSkill));

        SetDriftZoneTargets(null, null, null, 0);
        LeadPlanPhase = CornerPlanPhase.Straight;
        LeadPlannedCorner = LeadTransitionCorner = -1;
        leadLateralPrimed = false;
        LeadPlanStrength = LeadGeometryAngle = leadDirectionClarity = leadSmoothedLateral = 0f;
    }

    void UpdateLeadCornerPlan(float distance, float speed)
    {
        float leadIn = Clamp(Settings.entryPreviewSeconds * speed, Settings.minimumEntryPreview, Settings.maximumEntryPreview);
        LeadPlannedCorner = trackData.CornerIndexAt(distance, leadIn);
        if (LeadPlannedCorner < 0) LeadPlannedCorner = CornerJustLeft(distance);

        (float signedBend, float bend) = PreviewBend(distance, speed);
        LeadPlanStrength = SmoothRamp(0.0015f, MathF.Max(0.006f, 0.25f * Settings.fullAngleCurvature), bend);
        leadDirectionClarity = bend > 1e-4f ? Clamp01(MathF.Abs(signedBend) / bend) : 0f;
        float hairpin = SmoothRamp(0.006f, Settings.fullAngleCurvature, bend);
        if (LeadPlannedCorner >= 0) hairpin = Lerp(hairpin, Clamp01(Corners[LeadPlannedCorner].severity), 0.3f);

        float share = MathF.Max(LeadPlanStrength * leadDirectionClarity, Intent.Requested ? Settings.plannedAngleFloor : 0f);
        float direction = Intent.Requested && MathF.Abs(Intent.Direction) > 0.5f ? Intent.Direction : Sign(signedBend);
        LeadGeometryAngle = leadSkillSlipScale * share * direction * Lerp(Settings.sweeperDriftAngle, Settings.hairpinDriftAngle, hairpin);
        (LeadPlanPhase, LeadTransitionCorner) = PhaseIn(LeadPlannedCorner, distance, leadIn);
    }

    int CornerJustLeft(float distance)
    {
        for (int corner = Corners.Count - 1; corner >= 0; corner--)
            if (distance - Corners[corner].exitDistance is >= 0f and float past && past <= Settings.exitPlanExtension) return corner;
        return -1;
    }

    /// <returns>The mean curvature ahead, with its sign and without.</returns>
    (float Signed, float Absolute) PreviewBend(float distance, float speed)
    {
        float preview = Clamp(Settings.curvaturePreviewSeconds * speed, Settings.minimumCurvaturePreview, Settings.maximumCurvaturePreview);
        (float signed, float absolute, float weights) = (0f, 0f, 0f);
        for (int i = 0; i < PreviewSamples; i++)
        {
            float share = (i + 0.5f) / PreviewSamples, weight = MathF.Max(0.12f, 1f - 1.35f * MathF.Abs(share - 0.58f));
            float curvature = CornerAnalyzer.SampleCurvature(trackData.Road, trackData.WrapDistance(distance + preview * share), 4f);
            signed += weight * curvature;
            absolute += weight * MathF.Abs(curvature);
            weights += weight;
        }
        return (signed / weights, absolute / weights);
    }

    (CornerPlanPhase Phase, int TransitionCorner) PhaseIn(int index, float distance, float leadIn)
    {
        if (index < 0) return (CornerPlanPhase.Straight, -1);
        var corner = Corners[index];
        bool entering = distance <= Lerp(corner.entryDistance, corner.apexDistance, 0.28f);
        bool leaving = distance > Lerp(corner.apexDistance, corner.exitDistance, 0.65f);
        if (entering && Strategy.LinksToOpposite(index - 1)) return (CornerPlanPhase.Transition, index);
        if (distance < corner.entryDistance - 0.55f * leadIn) return (CornerPlanPhase.Setup, -1);
        if (leaving && Strategy.LinksToOpposite(index)) return (CornerPlanPhase.Transition, Strategy[index].Next);
        return (entering ? CornerPlanPhase.Initiation : leaving ? CornerPlanPhase.Exit : CornerPlanPhase.Hold, -1);
    }

    float ComputeLeadCommit()
    {
        if (LeadPlannedCorner < 0) return 0f;
        float certainty = LeadPlanPhase == CornerPlanPhase.Transition ? Lerp(0.18f, 1f, leadDirectionClarity) : 1f;
        return LeadPlanStrength * Settings.StyleCommitFor(Corners[LeadPlannedCorner].severity) * certainty;
    }

    float SmoothLeadLateral(float lateral, float dt)
    {
        leadSmoothedLateral = leadLateralPrimed ? Smooth.Towards(leadSmoothedLateral, lateral, Settings.lateralPlanResponse, dt) : lateral;
        leadLateralPrimed = true;
        return leadSmoothedLateral;
    }
}
