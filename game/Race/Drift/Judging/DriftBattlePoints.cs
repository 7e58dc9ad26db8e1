using static Vantor.Engine.Maths;

namespace Vantor.Race;

/// <summary>The points of one judged run, which decide a battle: its slides and zones less what the walls took, and how they grew.</summary>
public sealed class DriftBattlePoints
{
    const int TraceCapacity = 128;
    const int WallGrazePenalty = 20, WallHitPenalty = 50, WallHardPenalty = 100, WallRidePenalty = 15;
    const float TraceStep = 10f, HitSeverity = 0.25f, HardSeverity = 0.7f, WallRideTickSeconds = 0.5f;

    readonly float[] trace = new float[TraceCapacity];
    float length = 1f, step = TraceStep, progressMetres, rideTime;
    int bonus;
    bool offRoad, live;

    /// <summary>What the zone under the car makes of the next step.</summary>
    public float Multiplier { get; set; } = 1f;

    /// <summary>1 for the player; a rival's own skill at scoring.</summary>
    public float SkillScale { get; set; } = 1f;

    /// <summary>How much of them counts. A rival gives way to a player who keeps losing.</summary>
    public float CountedShare { get; set; } = 1f;

    /// <summary>The points are final.</summary>
    public bool Done { get; private set; }

    /// <summary>Rises with every penalty.</summary>
    public int PenaltySerial { get; private set; }
    public int LastPenalty { get; private set; }
    public int TakenByWalls { get; private set; }

    public float Exact { get; private set; }
    public int Total => RoundToInt(CountedShare * Exact);
    public float Progress01 => Clamp01(progressMetres / length);
    public int TraceCount { get; private set; }
    public float TraceSpan => length / step;

    /// <summary>Whoever lost by so much may not know how to slide.</summary>
    public static bool HardlySlid(int player, int rival) => 3 * player < 2 * rival;

    public static int WallPenalty(float severity) =>
        severity >= HardSeverity ? WallHardPenalty : severity >= HitSeverity ? WallHitPenalty : WallGrazePenalty;

    public void Configure(float judgedLength)
    {
        Reset();
        length = MathF.Max(1f, judgedLength);
        step = MathF.Max(TraceStep, length / (TraceCapacity - 1));
    }

    public void Reset()
    {
        Done = offRoad = live = false;
        TraceCount = bonus = TakenByWalls = LastPenalty = 0;
        Exact = progressMetres = rideTime = 0f;
        Multiplier = 1f;
    }

    public void Tick(DriftCompetitionScorer scorer, DriftBattleJudge judge, float dt)
    {
        if (Done || scorer == null) return;
        live = judge.Active;
        if (judge.State == DriftBattleRunState.Invalid) Freeze(scorer);
        else if (judge.State == DriftBattleRunState.Finished)
        {
            scorer.BankCurrentDrift();
            scorer.SetRunning(false);
            Sample(scorer, length);
            // The stretch can end within a step, and what was won there counts too.
            trace[TraceCount - 1] = Exact;
            Done = true;
        }
        else if (live) TickRun(scorer, judge, dt);
    }

    public void Sample(DriftCompetitionScorer scorer, float metres)
    {
        Exact = MathF.Max(0f, scorer.BankedTotal + scorer.ActiveScore + bonus - TakenByWalls);
        progressMetres = Clamp(metres, 0f, length);
        while (TraceCount < TraceCapacity && progressMetres >= step * TraceCount) trace[TraceCount++] = Exact;
    }

    /// <summary>Ends the run with the points it has.</summary>
    public void Freeze(DriftCompetitionScorer scorer)
    {
        if (Done) return;
        scorer?.SetRunning(false);
        Done = true;
    }

    public void AddBonus(int amount)
    {
        if (Done || amount < 1) return;
        int scaled = RoundToInt(SkillScale * amount);
        bonus += scaled;
        Exact += scaled;
    }

    /// <returns>What was taken, which is never more than there is.</returns>
    public int AddPenalty(int amount)
    {
        if (Done || !live || amount < 1) return 0;
        LastPenalty = Math.Min(amount, Math.Max(0, FloorToInt(Exact)));
        TakenByWalls += LastPenalty;
        Exact -= LastPenalty;
        PenaltySerial++;
        return LastPenalty;
    }

    /// <summary>What the run had after a share of the stretch.</summary>
    public float PointsAt(float progress)
    {
        if (TraceCount == 0) return 0f;
        float position = Clamp01(progress) * length / step;
        int before = Math.Min((int)position, TraceCount - 1);
        return CountedShare * Lerp(trace[before], TraceValue(before + 1), position - before);
    }

    public float TraceValue(int index) => TraceCount > 0 ? trace[Math.Clamp(index, 0, TraceCount - 1)] : 0f;

    void TickRun(DriftCompetitionScorer scorer, DriftBattleJudge judge, float dt)
    {
        rideTime = judge.WallRiding ? rideTime + dt : 0f;
        if (rideTime >= WallRideTickSeconds)
        {
            rideTime -= WallRideTickSeconds;
            AddPenalty(WallRidePenalty);
        }

        if (judge.OffRoad && !offRoad) scorer.BankCurrentDrift();
        offRoad = judge.OffRoad;
        scorer.SetRunning(!offRoad);
        scorer.Tick(dt, Multiplier * SkillScale);
        Sample(scorer, judge.Distance - judge.JudgedStart);
    }
}
