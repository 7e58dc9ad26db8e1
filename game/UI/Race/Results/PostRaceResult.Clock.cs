/*
 * Fills the result of a run that was driven against a time, taking its data from the static
 * contexts. Read picks one reader, which writes just the fields that differ from their defaults,
 * so it counts on a fresh PostRaceResult. A gap is the shown time minus the time it is compared
 * with, hence negative when faster. Ranked and versus runs get no retry from ChooseActions, while
 * the daily race and time trials leave their buttons to it. NoteWorstCorner has to follow the
 * reader, because it depends on Tone.
 */
using Vantor.Race;
using Vantor.UI.Online;

namespace Vantor.UI.Race;

// Runs against the clock: ranked, two players in turn, the daily race, records and time trials.
public sealed partial class PostRaceResult
{
    /// <summary>
    /// In seconds. A smaller loss leaves WorstCorner empty, and Tell then gives the time lost over
    /// the corners together.
    /// </summary>
    public const float WorstCornerMinLoss = 0.15f;
    /// <summary>
    /// In seconds. Times of 61.002 and 61.006 differ by 0.004 and so make a dead heat.
    /// </summary>
    const float DeadHeatSeconds = 0.005f, SameRunSeconds = 0.05f;
    const string Player1 = "PLAYER 1", Player2 = "PLAYER 2", NotCounted = "NOT COUNTED";

    static float? PreviousBest => RunAnalysisRecorder.LastRun is { HasPreviousBest: true } run ? run.PreviousBestTime : null;
    static bool IsNewBest => RunAnalysisRecorder.LastRun is { IsNewBest: true };
    /// <summary>
    /// If TimeLeft gives null, the day does not count as over. RetryAllowed asks too, so the retry
    /// goes once no time is left.
    /// </summary>
    static bool DailyIsOver => DailyRaceEntryFlow.TimeLeft(DailyRaceContext.Active?.EndsAt) is { } left && left <= TimeSpan.Zero;
    static bool WasAnalysed => RunAnalysisRecorder.LastRun != null;

    /// <summary>
    /// Needs an active match. A qualifier has no opponent, so it gets no win or loss.
    /// </summary>
    void ReadRanked()
    {
        RankedContext.Match? match = RankedContext.Active;
        // A qualifier counts as won, which lights the player. If it was refused, qualified is
        // false and the verdict stays at its default.
        bool won = RankedContext.Won || match!.is_qualifier, qualified = match!.is_qualifier && !RankedContext.Refused;
        int change = RankedContext.ProvisionalDelta;
        if (qualified) Verdict = "QUALIFIED";
        else if (!match.is_qualifier) Decide(won, "VICTORY", "DEFEAT");
        Hero = HeroKind.Text;
        HeroCaption = "REP";
        HeroText = RankedContext.DisplayRep;
        ShowRankEmblem = RankedContext.IsQualified;

        // A pending result comes first, since its change in rep is only provisional. No change
        // reads "+0" and counts as good; a loss brings its own minus sign.
        if (RankedContext.ResultPending) Delta = Syncing;
        else if (RankedContext.Refused) Delta = NotCounted;
        else if (!match.is_qualifier) (Delta, DeltaTone) = change >= 0 ? ($"+{change}", DeltaTone.Good) : ($"{change}", DeltaTone.Bad);

        (Primary, PrimaryLabel) = (ResultAction.PlayAgainRanked, qualified ? "START RANKED" : "PLAY AGAIN");
        PrimaryInteractable = !RankedContext.ResultPending;
        (Secondary, SecondaryLabel) = (ResultAction.Continue, ContinueLabel);
        // Seconds against milliseconds: 62.5 and 61200 give 1.3 behind. Without an opponent's time
        // it is 0, and neither name gets a gap.
        float behind = match.is_qualifier || match.opponent_finish_time_ms <= 0 ? 0f : HeroNumber - match.opponent_finish_time_ms / 1000f;
        AddPlayer(lit: won, YouName, !won && behind > 0f ? Behind(behind) : null);
        if (match.is_qualifier) return;
        AddPlayback(RivalName(match.opponent_name), StageRole.Rival, lit: !won, won && behind < 0f ? Behind(-behind) : null);
    }

    void ReadVersus()
    {
        (float first, float second) = (VersusContext.Player1Time, VersusContext.Player2Time);
        // Only the first player has driven, so there is nothing to compare yet.
        if (VersusContext.Phase == VersusPhase.HandOver)
        {
            Verdict = "PLAYER 1 DONE";
            HeroNumber = first;
            Primary = ResultAction.NextDriver;
            PrimaryLabel = "NEXT DRIVER";
            AddPlayer(lit: true, Player1);
            return;
        }

        float gap = MathF.Abs(first - second);
        // Of the three flags exactly one is true. In a dead heat Player 2 is lit and his time is
        // shown, without a gap.
        bool deadHeat = gap < DeadHeatSeconds, firstWins = !deadHeat && first < second, secondWins = !deadHeat && !firstWins;
        Verdict = deadHeat ? "DEAD HEAT" : $"{(firstWins ? Player1 : Player2)} WINS";
        (Tone, HeroNumber) = (VerdictTone.Win, firstWins ? first : second);
        // The time shown is the winner's, so the gap is negative: 61.20 against 61.95 gives -0.75.
        if (!deadHeat) SetGap(-gap);
        AddPlayer(lit: !firstWins, Player2, firstWins ? Behind(gap) : null);
        AddPlayback(Player1, StageRole.Rival, lit: firstWins, secondWins ? Behind(gap) : null);
    }

    void ReadDaily(float elapsed)
    {
        Verdict = "DAILY RACE";
        // Without a result there is no rank or best time, so only the reason for its absence is
        // told.
        if (DailyRaceContext.Active!.Result is not { } daily)
        {
            Delta = !DailyRaceContext.Active.Refused ? Syncing : DailyIsOver ? "THE DAY IS OVER" : NotCounted;
            return;
        }
        if (daily.is_best) (Verdict, Tone) = ("NEW BEST", VerdictTone.Win);
        // A best run without a rank falls through to the gap, which needs a best time above zero.
        if (daily is { is_best: true, rank: > 0 }) (Delta, DeltaTone) = ($"#{daily.rank:N0}", DeltaTone.Good);
        else if (daily.best_time_ms > 0) SetGap(elapsed - daily.best_time_ms / 1000f);
    }

    /// <summary>
    /// A chosen record goes before the player's own best. "FIRST TIME" needs an analysed run, as
    /// otherwise nothing is known about earlier ones.
    /// </summary>
    void ReadTimeTrial(float elapsed)
    {
        if (RecordsRaceContext.TargetRow is { } row) ReadRecordsTarget(row.username, row.time_ms / 1000f, elapsed);
        else if (PreviousBest is { } best)
        {
            if (IsNewBest) (Verdict, Tone) = ("NEW PB", VerdictTone.Win);
            SetGap(elapsed - best);
            AddPlayer(lit: true);
            AddPlayback("GHOST", StageRole.Ghost, lit: false, PostRaceScreenView.FormatTime(best));
        }
        else if (WasAnalysed) Verdict = "FIRST TIME";
    }

    void ReadRecordsTarget(string? driver, float target, float elapsed)
    {
        bool timed = target > 0f, beaten = timed && elapsed < target;
        if (beaten) (Verdict, Tone) = ("BEATEN", VerdictTone.Win);
        // Replaces "BEATEN" but leaves Tone alone, so a personal best that misses the target stays
        // neutral.
        if (IsNewBest) Verdict = "NEW PB";
        if (timed) SetGap(elapsed - target);
        AddPlayer(lit: beaten || !timed);
        AddPlayback(RivalName(driver), StageRole.Rival, lit: timed && !beaten, timed ? PostRaceScreenView.FormatTime(target) : null);
    }

    /// <summary>
    /// After a loss, names the corner that cost most, if the analysis is of this very run. Whoever wrecked the car did not lack time.
    /// </summary>
    public void NoteWorstCorner(float elapsed, float analysedTime, IEnumerable<(int Index, float TimeLost)> corners)
    {
        if (Tone != VerdictTone.Loss || MathF.Abs(analysedTime - elapsed) > SameRunSeconds) return;
        (int index, float lost) = corners.OrderBy(corner => corner.TimeLost).LastOrDefault();
        // Without corners the default pair has a loss of 0 and nothing is written. Index 3 with
        // 0.42 lost is told as corner 4.
        if (lost >= WorstCornerMinLoss) WorstCorner = TellLost(lost, $"IN CORNER {index + 1}");
    }

    /// <summary>Who has stood still for a minute needs no hundredths.</summary>
    static string TellLost(float seconds, string where) => $"LOST {seconds.ToString(seconds < 10f ? "0.00" : "0")} S {where}";
}
