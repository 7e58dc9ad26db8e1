/*
 * Puts the outcome of a run into words without changing any score or match state. FeedVerdict asks
 * ComposeVerdict for the card once as the verdict phase begins, and DescribeFacts supplies its
 * lines about the slide. Summarise writes the judge's figures out for the log.
 */
using Vantor.Story;
using static Vantor.Engine.Maths;

namespace Vantor.Race;

// The verdict in words, for the player and for the log.
public sealed partial class DriftBattlePrototypeController
{
    /// <summary>
    /// The link limits are percentages of the section, the transfer limit is a grade.
    /// </summary>
    const float LongLink = 60f, MiddlingLink = 30f, CleanTransfer = 0.6f;

    /// <summary>
    /// GoodResult is also the test for Won, so RUN COMPLETE counts as won too.
    /// </summary>
    static readonly Color GoodResult = new(0.32f, 0.95f, 1f), BadResult = new(1f, 0.45f, 0.38f);

    /// <summary>
    /// PointsToBeat is -1 when none of the rival's points count, so even 0 wins. The score line
    /// prints RivalTotal instead, which keeps the -1 out of sight.
    /// </summary>
    DriftBattleVerdict ComposeVerdict()
    {
        Stretch stretch = Current;
        (int you, int them) = (PlayerTotal, PointsToBeat);
        (string result, Color colour) = AttemptInvalid ? ("INVALID RUN", BadResult)
            : !stretch.HasRival ? ("RUN COMPLETE", GoodResult)
            : you > them ? ("WIN", GoodResult) : you < them ? ("LOSE", BadResult) : ("DRAW", Color.White);
        // A decided match overrides the words for its last stretch.
        if (IsMatch && MatchOver) (result, colour) = MatchWon ? ("MATCH WON", GoodResult) : ("MATCH LOST", BadResult);
        string hint = DriftBattlePoints.HardlySlid(you, them) ? TutorialWords.MoreDriftLine : "";

        // RetryText checks in the same order as OnRetryPressed, match before stretch, so the
        // button does what it says.
        return new DriftBattleVerdict
        {
            Result = result,
            Colour = colour,
            Won = colour == GoodResult,
            Scores = AttemptInvalid ? InvalidReason : stretch.HasRival ? $"YOU {you:N0}   RIVAL {RivalTotal:N0}" : $"YOU {you:N0}",
            Facts = AttemptInvalid ? "" : DescribeFacts(stretch.Player) + hint,
            CanWatch = RivalDriver != null && !(IsMatch && (StretchDecided || MatchOver)) && !LessonPassed,
            CanRetry = !(IsMatch && MatchOver && MatchWon && CareerLesson) && !LessonPassed,
            RetryText = IsMatch && MatchOver ? "RETRY MATCH" : IsMatch && StretchDecided ? "NEXT STRETCH" : "RETRY",
        };
    }

    static string DescribeFacts(DriftBattleRun run)
    {
        DriftBattleJudge judge = run.Judge;
        // Rounded before it is compared: a share of 0.596 becomes 60 and reads as a long link.
        int link = RoundToInt(judge.LongestLinkShare * 100f);
        string links = link >= LongLink ? $"LONG LINK · {link}% OF SECTION"
            : link >= MiddlingLink ? $"LINK BROKEN · LONGEST {link}%" : $"SHORT LINKS · LONGEST {link}%";
        // The first match wins, so a spin hides a wall hit in the same run.
        string? second = judge switch
        {
            { SpinLoss: > 0f } => "SPIN",
            { OffRoadLoss: > 0f } => "OFF ROAD",
            { Straightens: 1 } => "STRAIGHTENED ONCE",
            { Straightens: > 1 } => $"STRAIGHTENED {judge.Straightens} TIMES",
            _ when run.Points.TakenByWalls > 0 => $"WALL -{run.Points.TakenByWalls:N0}",
            { Transfers: > 0 } => $"{judge.Transfers} {(judge.TransferGrade >= CleanTransfer ? "CLEAN" : "ROUGH")} TRANSFER{(judge.Transfers == 1 ? "" : "S")}",
            _ => null,
        };
        return second == null ? links : links + "\n" + second;
    }

    /// <summary>
    /// An invalid run returns early with its reason and no rating. Invariant formatting keeps the
    /// decimal point the same in every locale.
    /// </summary>
    internal static string Summarise(DriftBattleJudge judge)
    {
        if (judge.State == DriftBattleRunState.Invalid) return $"INVALID RUN ({judge.InvalidReason}).";
        DriftBattleRating rating = judge.Rating;
        return FormattableString.Invariant($"Total {rating.Total:F1} = commitment {rating.Commitment:F1} + angle {rating.Angle:F1} + ")
            + FormattableString.Invariant($"pace {rating.Pace:F1} + flow {rating.Flow:F1} - penalties {rating.Penalties:F1}. ")
            + FormattableString.Invariant($"Linked {judge.CoveredMetres:F0} of {judge.Length:F0} m, longest {judge.LongestSequenceMetres:F0} m, ")
            + FormattableString.Invariant($"{judge.Transfers} transfers (grade {judge.TransferGrade:F2}), {judge.Flicks} flicks, ")
            + $"{judge.Corrections} corrections, {judge.Straightens} straightened.";
    }
}
