using Vantor.Race;
using Vantor.Track;
using static Vantor.AI.RaceTrackData;
using static Vantor.Data.BotNoise;
using static Vantor.Engine.Maths;

namespace Vantor.AI;

public enum CornerMistake { None, RunWide, Pinched, LateStraighten, WideExitScrape, SlowTransfer }

// Mistakes that the player can see coming and use. One is armed ahead of its corner, told by a wobble, then played out.
public sealed partial class BotDriver
{
    const float MistakeArmLead = 90f, MistakeTellSeconds = 0.5f;
    const float RunWideEntryPaceBonus = 0.04f, RunWideScrubPace = 0.2f, PinchedScrubPace = 0.22f;
    const float LateStraightenScrubPace = 0.16f, WideExitScrubPace = 0.12f, SlowTransferScrubPace = 0.14f;
    const float RunWideLineOffset = 3f, PinchedLineOffset = 1.8f, ScrapeLineScale = 2.2f;
    const float LateStraightenCommit = 0.2f, SlowTransferCommitLoss = 0.45f;

    CornerMistake armedMistake;
    int armedMistakeCorner = -1, mistakePassIndex;
    float armedMistakeSeverity, mistakeLineOffset, tellTime = -1f;
    bool armedTellPending, scrapeActive, scrapeDone;

    public bool OpeningPending { get; private set; }
    public float MistakePaceMultiplier { get; private set; } = 1f;
    public float MistakeTell01 => Clamp01(tellTime / MistakeTellSeconds);
    public bool ScrapeApproaching => scrapeActive && !car.IsWallScraping;
    public float ScrapeClearanceRelief => scrapeActive ? 0.75f : 0f;

    public string ActiveMistake =>
        armedMistake == CornerMistake.None ? "-" : $"{armedMistake} #{armedMistakeCorner} {armedMistakeSeverity:0.00}";

    /// <summary>The driver runs wide in the next real corner.</summary>
    public void RequestOpening() => OpeningPending = true;

    public void ResetCornerMistakes()
    {
        Arm(CornerMistake.None, 0f, tell: false);
        (armedMistakeCorner, mistakePassIndex, MistakePaceMultiplier, mistakeLineOffset) = (-1, 0, 1f, 0f);
        scrapeActive = scrapeDone = OpeningPending = handPrimed = false;
        handTime = 0f;
    }

    void UpdateCornerMistakes(float dt)
    {
        (MistakePaceMultiplier, mistakeLineOffset) = (1f, 0f);
        float reach = MathF.Max(18f, 1.2f * car.ActualSpeed);
        bool busy = armedMistake != CornerMistake.None && DistanceNear(ArmedCorner) < ArmedCorner.exitDistance + reach;
        int coming = busy ? -1 : trackData.CornerIndexAt(car.RoadDistance, MistakeArmLead);
        if (coming >= 0 && coming != armedMistakeCorner) ArmCorner(coming);
        if (armedMistake == CornerMistake.None) return;

        float distance = DistanceNear(ArmedCorner);
        StepTell(distance, dt);
        if (scrapeActive && (car.IsWallScraping || distance > ArmedCorner.exitDistance)) (scrapeActive, scrapeDone) = (false, true);
        (float paceLoss, float inward) = PlayMistake(ArmedCorner, distance, reach);
        MistakePaceMultiplier = 1f - paceLoss * armedMistakeSeverity;
        mistakeLineOffset = inward * ArmedCorner.direction * armedMistakeSeverity;
    }

    CornerAnalyzer.CornerInfo ArmedCorner => Corners[armedMistakeCorner];

    /// <summary>The car's distance, counted on a loop in the lap that brings it nearest to the corner.</summary>
    float DistanceNear(in CornerAnalyzer.CornerInfo corner)
    {
        float middle = (corner.entryDistance + corner.exitDistance) / 2f;
        return middle + road.SignedDistanceDelta(middle, car.RoadDistance);
    }

    /// <returns>At full severity: the share of pace that is lost, and the metres by which the line moves to the inside.</returns>
    (float PaceLoss, float Inward) PlayMistake(in CornerAnalyzer.CornerInfo corner, float at, float reach)
    {
        (float entry, float apex, float exit) = (corner.entryDistance, corner.apexDistance, corner.exitDistance);
        switch (armedMistake)
        {
            case CornerMistake.RunWide:
                float tooFast = RunWideEntryPaceBonus * Band(at, entry - 25f, entry, apex, apex + 4f);
                float wide = RunWideLineOffset * Band(at, apex - 8f, apex + 4f, exit, exit + reach) * (scrapeActive ? ScrapeLineScale : 1f);
                return (RunWideScrubPace * Band(at, apex - 4f, apex + 6f, exit, exit + reach) - tooFast, -wide);
            case CornerMistake.Pinched:
                float scrub = PinchedScrubPace * Band(at, entry - 6f, entry + 4f, apex + 6f, exit + 0.6f * reach);
                return (scrub, PinchedLineOffset * Band(at, entry - 20f, entry, apex, exit));
            case CornerMistake.LateStraighten:
                return (LateStraightenScrubPace * Band(at, apex, exit, exit + 0.5f * reach, exit + reach), 0f);
            case CornerMistake.WideExitScrape:
                float late = Band(at, apex, exit - 4f, exit + 4f, exit + reach);
                return (WideExitScrubPace * late, -RunWideLineOffset * late);
            default:
                return (SlowTransferScrubPace * Band(at, exit - 6f, exit, exit + 0.6f * reach, exit + reach), 0f);
        }
    }

    float MistakeCommitFactor(int corner)
    {
        if (armedMistake == CornerMistake.SlowTransfer && corner == strategy[armedMistakeCorner].Next)
            return 1f - SlowTransferCommitLoss * armedMistakeSeverity;
        return corner != armedMistakeCorner ? 1f : 1f + armedMistakeSeverity * armedMistake switch
        {
            CornerMistake.RunWide => 0.25f,
            CornerMistake.Pinched => -0.65f,
            CornerMistake.LateStraighten => LateStraightenCommit,
            _ => 0f,
        };
    }

    void StepTell(float distance, float dt)
    {
        if (tellTime >= 0f) tellTime = tellTime + dt < MistakeTellSeconds ? tellTime + dt : -1f;
        if (!armedTellPending || distance < ArmedCorner.entryDistance - MathF.Max(4f, MistakeTellSeconds * car.ActualSpeed)) return;
        (tellTime, armedTellPending) = (0f, false);
        RivalTells.RaiseMistakeTellStarted(this);
    }

    void Arm(CornerMistake mistake, float severity, bool tell) =>
        (armedMistake, armedMistakeSeverity, armedTellPending, tellTime) = (mistake, Clamp01(severity), tell, -1f);

    void ArmCorner(int corner)
    {
        int pass = mistakePassIndex++;
        armedMistakeCorner = corner;
        Arm(CornerMistake.None, 0f, tell: false);
        if (corner == strategy.ScrapeCorner && !scrapeDone)
        {
            scrapeActive = true;
            Arm(CornerMistake.RunWide, 1f, tell: true);
        }
        else if (IsDriftLead) ArmLeadMistake(corner);
        else if (OpeningPending && Corners[corner].severity >= 0.2f)
        {
            OpeningPending = false;
            Arm(CornerMistake.RunWide, 0.85f, tell: true);
        }
        else ArmRaceMistake(corner, pass);
    }

    /// <summary>The pass goes into every roll, so that laps differ.</summary>
    void ArmRaceMistake(int corner, int pass)
    {
        bool planned = strategy[corner].Errs;
        if (!planned && Hash01(seed + 907, corner + 997 * pass) >= Pressure01 * (1f - Skill) * 0.35f) return;
        float roll = Hash01(seed + 911, corner + 131 * pass);
        float severity = planned ? Lerp(0.6f, 1f, roll) * (1f - 0.4f * Skill) : Lerp(0.45f, 1f, roll) * (1f - 0.65f * Skill);
        Arm(Hash01(seed + 919, corner + 61 * pass) < 0.55f ? CornerMistake.RunWide : CornerMistake.Pinched, severity, tell: planned);
    }

    void ArmLeadMistake(int corner)
    {
        if (!strategy[corner].Errs || Corners[corner].entryDistance < strategy.MistakesFrom) return;
        CornerMistake mistake = Hash01(seed + 919, corner) switch
        {
            < 0.4f when strategy.LinksToOpposite(corner) => CornerMistake.SlowTransfer,
            < 0.7f => CornerMistake.LateStraighten,
            _ => CornerMistake.WideExitScrape,
        };
        Arm(mistake, Lerp(0.5f, 1f, Hash01(seed + 911, corner)) * (1f - 0.45f * LeadDriftSkill), tell: false);
    }
}
