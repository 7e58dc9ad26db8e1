/*
 * Turns the figures, grades and incidents of a run into the words on the analysis screen. The
 * methods keep no state and work from their arguments alone. Speeds come in metres per second and
 * shares as 0 to 1, while stored corner indexes count from 0 and are shown from 1.
 */
using Vantor.Race;
using static System.FormattableString;

namespace Vantor.UI.Race;

/// <summary>How the analysis words its figures, grades and incidents.</summary>
public static class RunAnalysisTexts
{
    public const string Dot = "  ·  ";

    /// <summary>
    /// There are 3.6 km/h to one m/s, so 50 gives 180.
    /// </summary>
    public static int WholeKmh(float metresPerSecond) => Maths.RoundToInt(metresPerSecond * 3.6f);

    public static string Kmh(float metresPerSecond) => $"{WholeKmh(metresPerSecond)} KM/H";

    public static string Percent(float share) => $"{Maths.RoundToInt(share * 100f)}%";

    /// <summary>
    /// Invariant keeps the decimal point whatever the player's culture.
    /// </summary>
    public static string Seconds(float seconds) => Invariant($"{seconds:0.00}s");

    /// <summary>
    /// The sign is written by hand, so a tie reads "-0.00" and sides with the gains, as in
    /// ShowDelta; 0.25 gives "+0.25".
    /// </summary>
    public static string Signed(float seconds) => Invariant($"{(seconds <= 0f ? '-' : '+')}{MathF.Abs(seconds):0.00}");

    /// <summary>
    /// None, like any value not listed, reads as "MISSED".
    /// </summary>
    public static string GradeName(CornerGrade grade) => grade switch
    {
        CornerGrade.OK => "OK",
        CornerGrade.Good => "GOOD",
        CornerGrade.Perfect => "PERFECT",
        _ => "MISSED",
    };

    public static string Advice(CornerAdvice advice) => advice switch
    {
        CornerAdvice.OnTheLimit => "ON THE LIMIT: NOTHING LEFT HERE",
        CornerAdvice.SlowEntry => "SLOW IN: BRAKED TOO EARLY OR TOO HARD",
        CornerAdvice.SlowMiddle => "SLOW MID-CORNER: CARRY MORE SPEED TO THE APEX",
        CornerAdvice.SlowExit => "SLOW OUT: GET BACK ON THE POWER SOONER",
        CornerAdvice.Wall => "HIT THE WALL: IT COST THE WHOLE CORNER",
        CornerAdvice.Spin => "OVER-ROTATED: THE SLIDE SCRUBBED SPEED",
        _ => "",
    };

    /// <summary>
    /// The limits belong to the harder word: a severity of 0.33 is already a hit and 0.7 a slam.
    /// Damage of 0.12 reads "HIT  -12%".
    /// </summary>
    public static string Describe(RunEvent incident) => incident.Kind switch
    {
        RunEventKind.WallContact => incident.Severity01 switch { < 0.33f => "WALL GRAZE", < 0.7f => "WALL HIT", _ => "WALL SLAM" },
        RunEventKind.OverRotation => "OVER-ROTATED",
        RunEventKind.Damage => "HIT  -" + Percent(incident.Severity01),
        RunEventKind.Overtake => "TOOK THE LEAD",
        RunEventKind.Overtaken => "LOST THE LEAD",
        RunEventKind.RivalCaught => "RIVAL CAUGHT",
        _ => "EVENT",
    };

    /// <summary>
    /// An incident outside the corners has a negative index and shows its time alone.
    /// </summary>
    public static string Where(RunEvent incident) =>
        (incident.CornerIndex >= 0 ? $"C{incident.CornerIndex + 1}  " : "") + PostRaceScreenView.FormatTime(incident.Time);

    /// <summary>
    /// Finds the last corner that ended at or before the sample. With corners ending at 120 and
    /// 300, sample 250 comes after the first, and sample 80 gives "START".
    /// </summary>
    public static string NearestCornerText(RunAnalysisData run, int sample) =>
        run.Corners.FindLastIndex(corner => corner.LastSample <= sample) is >= 0 and var last
            ? $"AFTER C{run.Corners[last].CornerIndex + 1}"
            : "START";
}
