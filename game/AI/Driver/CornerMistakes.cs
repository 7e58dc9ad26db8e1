using Vantor.Track;
using Vantor.Vehicle;
using static Vantor.AI.RaceTrackData;
using static Vantor.Engine.Maths;

namespace Vantor.AI;

public enum CornerMistake { None, RunWide, Pinched, LateStraighten, WideExitScrape, SlowTransfer }

/// <param name="Severity">0 to 1.</param>
/// <param name="IsTold">The driver wobbles before it.</param>
public readonly record struct PlannedMistake(CornerMistake Kind, float Severity, bool IsTold);

/// <summary>Mistakes that the player can see coming and use. One is armed ahead of its corner, told by a wobble, then played out.</summary>
public sealed class CornerMistakes(CarController_V2 car, RaceTrackData road, CornerStrategy strategy)
{
    const float ArmLead = 90f, TellSeconds = 0.5f, TellDegrees = 3f, TellHz = 4f;
    const float RunWideEntryPaceBonus = 0.04f, RunWideScrubPace = 0.2f, PinchedScrubPace = 0.22f;
    const float LateStraightenScrubPace = 0.16f, WideExitScrubPace = 0.12f, SlowTransferScrubPace = 0.14f;
    const float RunWideLineOffset = 3f, PinchedLineOffset = 1.8f, ScrapeLineScale = 2.2f;
    const float LateStraightenCommit = 0.2f, SlowTransferCommitLoss = 0.45f, LeastOpening = 0.2f;

    PlannedMistake armed;
    int corner = -1, passes;
    float tellTime = -1f;
    bool isTellDue, hasScraped;

    public CornerMistake Kind => armed.Kind;
    public float PaceMultiplier { get; private set; } = 1f;

    /// <summary>Metres right of the line that he would take.</summary>
    public float LineOffset { get; private set; }
    public float Tell01 => Clamp01(tellTime / TellSeconds);

    /// <summary>Degrees of slide by which the hands tremble while it is told.</summary>
    public float Wobble => tellTime >= 0f ? TellDegrees * MathF.Sin(Tau * TellHz * tellTime) : 0f;

    /// <summary>He is on his way into the wall, as the story wants it.</summary>
    public bool Scrapes { get; private set; }

    /// <summary>He is to run wide in the next real corner.</summary>
    public bool OpeningPending { get; set; }

    CornerAnalyzer.CornerInfo Corner => road.Corners[corner];

    /// <returns>Whether he begins to tell of one.</returns>
    public bool Step(float dt, float pressure)
    {
        PaceMultiplier = 1f;
        LineOffset = 0f;
        float reach = MathF.Max(18f, 1.2f * car.ActualSpeed);
        bool busy = armed.Kind != CornerMistake.None && DistanceNearCorner() < Corner.exitDistance + reach;
        int coming = busy ? -1 : road.CornerIndexAt(car.RoadDistance, ArmLead);
        if (coming >= 0 && coming != corner) Arm(coming, pressure);
        if (armed.Kind == CornerMistake.None) return false;

        float distance = DistanceNearCorner();
        bool tells = StepTell(distance, dt);
        if (Scrapes && (car.IsWallScraping || distance > Corner.exitDistance))
        {
            Scrapes = false;
            hasScraped = true;
        }
        (float paceLoss, float inward) = Play(distance, reach);
        PaceMultiplier = 1f - paceLoss * armed.Severity;
        LineOffset = inward * Corner.direction * armed.Severity;
        return tells;
    }

    /// <summary>What it does to the slide through a corner.</summary>
    public float CommitFactor(int at)
    {
        if (armed.Kind == CornerMistake.SlowTransfer && at == strategy[corner].Next) return 1f - SlowTransferCommitLoss * armed.Severity;
        return at != corner ? 1f : 1f + armed.Severity * armed.Kind switch
        {
            CornerMistake.RunWide => 0.25f,
            CornerMistake.Pinched => -0.65f,
            CornerMistake.LateStraighten => LateStraightenCommit,
            _ => 0f,
        };
    }

    public override string ToString() => armed.Kind == CornerMistake.None ? "-" : $"{armed.Kind} #{corner} {armed.Severity:0.00}";

    void Arm(int coming, float pressure)
    {
        int pass = passes++;
        corner = coming;
        if (corner == strategy.ScrapeCorner && !hasScraped)
        {
            Scrapes = true;
            armed = new PlannedMistake(CornerMistake.RunWide, 1f, IsTold: true);
        }
        else if (OpeningPending && !strategy.IsDriftLead && Corner.severity >= LeastOpening)
        {
            OpeningPending = false;
            armed = new PlannedMistake(CornerMistake.RunWide, 0.85f, IsTold: true);
        }
        else armed = strategy.MistakeAt(corner, pass, pressure);
        isTellDue = armed.IsTold;
        tellTime = -1f;
    }

    bool StepTell(float distance, float dt)
    {
        if (tellTime >= 0f) tellTime = tellTime + dt < TellSeconds ? tellTime + dt : -1f;
        if (!isTellDue || distance < Corner.entryDistance - MathF.Max(4f, TellSeconds * car.ActualSpeed)) return false;
        isTellDue = false;
        tellTime = 0f;
        return true;
    }

    /// <summary>The car's distance, counted on a loop in the lap that brings it nearest to the corner.</summary>
    float DistanceNearCorner()
    {
        float middle = (Corner.entryDistance + Corner.exitDistance) / 2f;
        return middle + road.Road.SignedDistanceDelta(middle, car.RoadDistance);
    }

    /// <returns>At full severity: the share of pace that is lost, and the metres by which the line moves to the inside.</returns>
    (float PaceLoss, float Inward) Play(float at, float reach)
    {
        (float entry, float apex, float exit) = (Corner.entryDistance, Corner.apexDistance, Corner.exitDistance);
        switch (armed.Kind)
        {
            case CornerMistake.RunWide:
                float tooFast = RunWideEntryPaceBonus * Band(at, entry - 25f, entry, apex, apex + 4f);
                float wide = RunWideLineOffset * Band(at, apex - 8f, apex + 4f, exit, exit + reach) * (Scrapes ? ScrapeLineScale : 1f);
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
}
