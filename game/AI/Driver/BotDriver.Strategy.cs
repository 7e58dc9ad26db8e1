using static Vantor.Data.BotNoise;
using static Vantor.Engine.Maths;

namespace Vantor.AI;

// What the driver makes of each corner is settled before the start, by seed; only the nerves change under way.
public sealed partial class BotDriver
{
    const float DriftFasterSeverity = 0f, MaximumRaceStyleCommit = 0.22f, LeastStyleCommit = 0.03f;
    const float LinkSeconds = 1.7f, ShortestLink = 24f, LongestLink = 75f, UnlimitedLink = 51f;

    /// <summary>Opposite corners closer than this leave little room to change sides.</summary>
    const float TightLink = 30f;
    const float PressureRange = 28f, PressureSeconds = 1.5f;

    bool[] styledDrift, mistakeCorner;
    float[] cornerLineError, cornerStyleCommit;

    /// <summary>The next corner where the slide carries on into it, else -1.</summary>
    int[] chainNext;

    /// <summary>For tuning: 1 has drivers configured from now on slide through every corner, 0 through none.</summary>
    public static int DriftChoiceOverride { get; set; } = -1;

    /// <summary>How much a car close behind unsettles the driver.</summary>
    public float Pressure01 { get; private set; }

    float LineSkill => SkillUnderPressure(0.12f, settings.minimumLineSkill);
    float CorneringSkill => SkillUnderPressure(0.1f, settings.minimumCorneringSkill);
    float BrakingSkill => SkillUnderPressure(0.1f, settings.minimumBrakingSkill);

    float SkillUnderPressure(float loss, float leadFloor) => Clamp01(MathF.Max(Skill - loss * Pressure01, IsDriftLead ? leadFloor : 0f));

    void UpdatePressure(float dt)
    {
        float felt = (1f - Skill) * Clamp01(1f - ChaserGap / PressureRange);
        Pressure01 = Smooth.Towards(Pressure01, felt, 1f / PressureSeconds, dt);
    }

    void BuildStrategy()
    {
        int count = Corners.Count;
        (styledDrift, mistakeCorner, chainNext) = (new bool[count], new bool[count], new int[count]);
        (cornerLineError, cornerStyleCommit) = (new float[count], new float[count]);
        for (int corner = 0; corner < count; corner++)
        {
            if (IsDriftLead) PlanLeadCorner(corner);
            else PlanRaceCorner(corner);
            if (LinksToOpposite(corner) && GapAfter(corner) < TightLink)
                cornerStyleCommit[corner] *= IsDriftLead ? 0.72f : 1f - 0.65f * Skill;
        }
        if (!IsDriftLead) PlacePlannedMistakes();
    }

    void PlanRaceCorner(int corner)
    {
        bool slideIsFaster = Clamp01(Corners[corner].severity) >= DriftFasterSeverity;
        bool showsOff = Hash01(seed + 101, corner) < Profile.driftFlamboyance * 0.35f;
        styledDrift[corner] = DriftChoiceOverride >= 0 ? DriftChoiceOverride == 1 : slideIsFaster || showsOff;
        cornerLineError[corner] = HashSigned(seed + 401, corner) * 1.25f * (1f - Skill) * (1f - 0.65f * Skill);

        float flair = MathF.Max(Profile.driftFlamboyance, slideIsFaster ? 0.6f : 0f);
        float commit = Lerp(LeastStyleCommit, MaximumRaceStyleCommit, flair) * Lerp(0.7f, 1f, Skill);
        cornerStyleCommit[corner] = styledDrift[corner] ? commit : 0f;
        chainNext[corner] = CanLink(corner) ? corner + 1 : -1;
    }

    void PlanLeadCorner(int corner)
    {
        SkillLadder ladder = settings.skillLadder;
        styledDrift[corner] = true;
        mistakeCorner[corner] = Hash01(seed + 211, corner) < Lerp(ladder.mistakeChanceAtZero, ladder.mistakeChanceAtOne, LeadDriftSkill);
        cornerStyleCommit[corner] = settings.StyleCommitFor(Corners[corner].severity);
        bool dares = Hash01(seed + 233, corner) < Lerp(ladder.linkChanceAtZero, ladder.linkChanceAtOne, LeadDriftSkill);
        chainNext[corner] = dares && CanLink(corner) ? corner + 1 : -1;
    }

    bool CanLink(int corner)
    {
        if (corner + 1 >= Corners.Count) return false;
        float speed = trackData.AllowedSpeedAt(Corners[corner].exitDistance);
        return GapAfter(corner) <= (float.IsFinite(speed) ? Clamp(LinkSeconds * speed, ShortestLink, LongestLink) : UnlimitedLink);
    }

    float GapAfter(int corner) => Corners[corner + 1].entryDistance - Corners[corner].exitDistance;

    bool LinksToOpposite(int corner) =>
        corner >= 0 && chainNext[corner] >= 0 && Corners[chainNext[corner]].direction != Corners[corner].direction;

    /// <summary>1 between the two inner distances, easing to 0 at the two outer ones.</summary>
    static float Band(float distance, float from, float fullFrom, float fullTo, float to) => MathF.Min(
        SmoothRamp(from, MathF.Max(fullFrom, from + 0.01f), distance),
        1f - SmoothRamp(fullTo, MathF.Max(to, fullTo + 0.01f), distance));
}
