namespace Vantor.AI;

/// <summary>How opponents slide: every one of them in a race, and the lead car of a drift battle. Degrees, metres and seconds.</summary>
public sealed class DriftLeadSettings : Asset
{
    const int LastStyle = 5, LastTier = 10;

    static DriftLeadSettings? cached;

    public PredictiveDriftProfile predictiveDrift = new();

    public float plannedAngleFloor = 0.55f;
    public float minimumLineSkill = 0.96f, minimumCorneringSkill = 0.96f, minimumBrakingSkill = 0.94f;
    public float pathLookAheadMultiplier = 1.18f, racingLineWidthMultiplier = 1.04f;
    public float lateralPlanResponse = 7f;    // per second
    public float entryPreviewSeconds = 0.72f, minimumEntryPreview = 14f, maximumEntryPreview = 32f;
    public float curvaturePreviewSeconds = 1.05f, minimumCurvaturePreview = 18f, maximumCurvaturePreview = 48f;
    public float fullAngleCurvature = 0.055f;    // per metre: from here on a corner counts as a hairpin
    public float sweeperDriftAngle = 11f, hairpinDriftAngle = 31f, plannedAngleInfluence = 0.72f;
    public float sweeperStyleCommit = 0.1f, hairpinStyleCommit = 0.22f;
    public float exitPlanExtension = 10f;
    public float settledHandRate = 82f, transitionHandRate = 145f;    // 100 is an ordinary hand

    public LeadStyle[] leadStyles =
    [
        new("BEGINNER", 0.55f, 0.7f), new("EASY", 0.65f, 0.78f), new("NORMAL", 0.76f, 0.85f),
        new("HARD", 0.86f, 0.91f), new("EXPERT", 0.94f, 0.96f), new("ELITE", 1f, 1f),
    ];

    public SkillLadder skillLadder = new();
    public RivalPilotRanges rivalPilot = new();

    static DriftLeadSettings() => GameLoop.Resetting += static () => cached = null;

    public static DriftLeadSettings Load()
    {
        cached ??= Assets.Load<DriftLeadSettings>(nameof(DriftLeadSettings));
        if (cached == null) Log.Warning("[BOT] DriftLeadSettings is missing; using safe defaults.");
        return cached ??= new DriftLeadSettings();
    }

    /// <summary>By the career tier from 1 on; outside the career, by skill.</summary>
    public LeadStyle ResolveLeadStyle(float skill, int careerTier)
    {
        if (leadStyles is not { Length: > 0 }) return new("ELITE", 1f, 1f);
        float position = LastStyle * (careerTier >= 1 ? (careerTier - 1f) / (LastTier - 1) : Maths.Clamp01(skill));
        return leadStyles[Math.Min(Maths.RoundToInt(position), leadStyles.Length - 1)];
    }

    public float StyleCommitFor(float severity) => Maths.SmoothStep(sweeperStyleCommit, hairpinStyleCommit, severity);
}

/// <summary>How much of the full angle and of the full racing line a lead car shows.</summary>
public struct LeadStyle(string name, float leadAngle, float leadLine)
{
    public string name = name;
    public float leadAngle = leadAngle, leadLine = leadLine;
}

/// <summary>What a lead car's drift skill decides, from none to full.</summary>
public sealed class SkillLadder
{
    public float slipScaleAtZero = 0.75f, slipScaleAtOne = 1f;
    public float linkChanceAtZero = 0.4f, linkChanceAtOne = 0.95f;
    public float mistakeChanceAtZero = 0.35f, mistakeChanceAtOne = 0.03f;
    public float zoneAimErrorAtLow = 2f, zoneAimErrorAtHigh = 0.4f;    // at skill 0.3 and 0.9
    public float zoneBlendMetres = 12f;
}
