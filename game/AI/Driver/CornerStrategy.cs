using Vantor.Story;
using static Vantor.Data.BotNoise;
using static Vantor.Engine.Maths;

namespace Vantor.AI;

/// <summary>What a driver makes of one corner.</summary>
public struct CornerPlan
{
    public bool Slides, Errs;
    public float LineError, StyleCommit;

    /// <summary>The next corner where the slide carries on into it, else -1.</summary>
    public int Next;
}

/// <summary>What a driver makes of each corner. It is settled before the start, by seed, and outlives a restart.</summary>
public sealed class CornerStrategy
{
    /// <summary>From this severity on, a corner is a real bend.</summary>
    public const float RealBend = 0.25f;

    const float DriftFasterSeverity = 0f, MaximumRaceStyleCommit = 0.22f, LeastStyleCommit = 0.03f, EarliestMistake = 0.05f;
    const float LinkSeconds = 1.7f, ShortestLink = 24f, LongestLink = 75f, UnlimitedLink = 51f;

    /// <summary>Opposite corners closer than this leave little room to change sides.</summary>
    const float TightLink = 30f;

    readonly RaceTrackData road;
    readonly int seed;
    readonly float skill;
    readonly CornerPlan[] plans;

    CornerStrategy(RaceTrackData road, int seed, float skill)
    {
        this.road = road;
        this.seed = seed;
        this.skill = skill;
        plans = new CornerPlan[road.Corners.Count];
    }

    public bool IsDriftLead { get; private init; }

    /// <summary>Where the story has him scrape the wall, or -1.</summary>
    public int ScrapeCorner { get; private set; } = -1;

    /// <summary>A drift lead makes none of its mistakes before this road distance.</summary>
    public float MistakesFrom { get; set; } = float.NegativeInfinity;

    public ref readonly CornerPlan this[int corner] => ref plans[corner];

    public static CornerStrategy ForRace(
        RaceTrackData road, BotDriverDefinition driver, RaceDifficultyProfile difficulty, int seed, float skill)
    {
        var strategy = new CornerStrategy(road, seed, skill);
        strategy.PlanEach(corner => strategy.PlanForRace(corner, driver.driftFlamboyance), tightLinkCommit: 1f - 0.65f * skill);
        strategy.PlaceMistakes(difficulty);
        if (difficulty.wallScrapeProgress > 0f)
            strategy.ScrapeCorner = strategy.SharpCornersFrom(difficulty.wallScrapeProgress).FirstOrDefault(-1);
        return strategy;
    }

    public static CornerStrategy ForDriftLead(RaceTrackData road, DriftLeadSettings settings, int seed, float driftSkill)
    {
        var strategy = new CornerStrategy(road, seed, driftSkill) { IsDriftLead = true };
        strategy.PlanEach(corner => strategy.PlanForLead(corner, settings), tightLinkCommit: 0.72f);
        return strategy;
    }

    public bool LinksToOpposite(int corner) =>
        corner >= 0 && plans[corner].Next >= 0 && road.Corners[plans[corner].Next].direction != road.Corners[corner].direction;

    /// <summary>The mistake that he makes there, if any. The pass goes into every roll, so that laps differ.</summary>
    /// <param name="pressure">By a car close behind.</param>
    public PlannedMistake MistakeAt(int corner, int pass, float pressure)
    {
        if (IsDriftLead) return LeadMistakeAt(corner);
        bool planned = plans[corner].Errs;
        if (!planned && Hash01(seed + 907, corner + 997 * pass) >= pressure * (1f - skill) * 0.35f) return default;
        float roll = Hash01(seed + 911, corner + 131 * pass);
        float severity = planned ? Lerp(0.6f, 1f, roll) * (1f - 0.4f * skill) : Lerp(0.45f, 1f, roll) * (1f - 0.65f * skill);
        return new(Hash01(seed + 919, corner + 61 * pass) < 0.55f ? CornerMistake.RunWide : CornerMistake.Pinched, severity, IsTold: planned);
    }

    PlannedMistake LeadMistakeAt(int corner)
    {
        if (!plans[corner].Errs || road.Corners[corner].entryDistance < MistakesFrom) return default;
        CornerMistake mistake = Hash01(seed + 919, corner) switch
        {
            < 0.4f when LinksToOpposite(corner) => CornerMistake.SlowTransfer,
            < 0.7f => CornerMistake.LateStraighten,
            _ => CornerMistake.WideExitScrape,
        };
        return new(mistake, Lerp(0.5f, 1f, Hash01(seed + 911, corner)) * (1f - 0.45f * skill), IsTold: false);
    }

    void PlanEach(Func<int, CornerPlan> plan, float tightLinkCommit)
    {
        for (int corner = 0; corner < plans.Length; corner++)
        {
            plans[corner] = plan(corner);
            if (LinksToOpposite(corner) && GapAfter(corner) < TightLink) plans[corner].StyleCommit *= tightLinkCommit;
        }
    }

    CornerPlan PlanForRace(int corner, float flamboyance)
    {
        bool slideIsFaster = Clamp01(road.Corners[corner].severity) >= DriftFasterSeverity;
        bool showsOff = Hash01(seed + 101, corner) < flamboyance * 0.35f;
        bool slides = BotDriver.DriftChoiceOverride >= 0 ? BotDriver.DriftChoiceOverride == 1 : slideIsFaster || showsOff;
        float flair = MathF.Max(flamboyance, slideIsFaster ? 0.6f : 0f);
        return new CornerPlan
        {
            Slides = slides,
            LineError = HashSigned(seed + 401, corner) * 1.25f * (1f - skill) * (1f - 0.65f * skill),
            StyleCommit = slides ? Lerp(LeastStyleCommit, MaximumRaceStyleCommit, flair) * Lerp(0.7f, 1f, skill) : 0f,
            Next = CanLink(corner) ? corner + 1 : -1,
        };
    }

    CornerPlan PlanForLead(int corner, DriftLeadSettings settings)
    {
        SkillLadder ladder = settings.skillLadder;
        bool dares = Hash01(seed + 233, corner) < Lerp(ladder.linkChanceAtZero, ladder.linkChanceAtOne, skill);
        return new CornerPlan
        {
            Slides = true,
            Errs = Hash01(seed + 211, corner) < Lerp(ladder.mistakeChanceAtZero, ladder.mistakeChanceAtOne, skill),
            StyleCommit = settings.StyleCommitFor(road.Corners[corner].severity),
            Next = dares && CanLink(corner) ? corner + 1 : -1,
        };
    }

    bool CanLink(int corner)
    {
        if (corner + 1 >= plans.Length) return false;
        float speed = road.AllowedSpeedAt(road.Corners[corner].exitDistance);
        return GapAfter(corner) <= (float.IsFinite(speed) ? Clamp(LinkSeconds * speed, ShortestLink, LongestLink) : UnlimitedLink);
    }

    float GapAfter(int corner) => road.Corners[corner + 1].entryDistance - road.Corners[corner].exitDistance;

    /// <summary>They differ for each attempt.</summary>
    void PlaceMistakes(RaceDifficultyProfile difficulty)
    {
        int attempt = StoryRaceContext.Active?.AttemptIndex ?? 0;
        if (difficulty.MistakeSetFor(attempt) is { } set)
        {
            foreach (float progress in set) Mark(SharpCornersFrom(progress).Where(corner => !plans[corner].Errs).Take(1));
            return;
        }

        int salt = attempt * 7919 + 211;
        foreach (var (third, count) in new[] { difficulty.mistakesEarly, difficulty.mistakesMiddle, difficulty.mistakesLate }.Index())
        {
            Mark(SharpCornersFrom(EarliestMistake)
                .Where(corner => (int)(3f * ProgressAt(corner)) == third)
                .OrderBy(corner => Hash01(seed + salt, corner))
                .Take(count));
        }

        void Mark(IEnumerable<int> corners)
        {
            foreach (int corner in corners) plans[corner].Errs = true;
        }
    }

    /// <summary>In the order in which they are raced. The road goes on beyond a stage's finish, where a mistake would be lost.</summary>
    IEnumerable<int> SharpCornersFrom(float progress) => Enumerable.Range(0, plans.Length)
        .Where(corner => road.Corners[corner].severity >= RealBend && ProgressAt(corner) >= progress && ProgressAt(corner) < 1f)
        .OrderBy(ProgressAt);

    float ProgressAt(int corner) => road.ProgressAt(road.Corners[corner].entryDistance);
}
