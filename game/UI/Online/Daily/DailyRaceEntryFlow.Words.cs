/*
 * Builds the prize lines from the economy settings and turns times, earnings, brackets and courses
 * into display text. Nothing is stored: Payouts makes a new array at each read, and TopPayout and
 * FinishPayout take its two ends. Missing or unknown input mostly gives a fallback text.
 */
using System.Globalization;
using Vantor.Online;

namespace Vantor.UI.Online;

// What the day pays, and how its times and places are written.
public static partial class DailyRaceEntryFlow
{
    const string Dot = "  ·  ";

    /// <summary>One line of the prizes: silver or, in its place, a wheel spin.</summary>
    public readonly record struct Payout(string Bracket, int Silver, WheelSpinType? Spin, string Note)
    {
        /// <summary>
        /// A spin hides the silver amount, even if both are set.
        /// </summary>
        public string Prize => Spin is { } spin ? WheelSpinWallet.NameOf(spin) : $"{Silver:N0} SILVER";
        public string PrizeRich => Spin is { } spin ? WheelSpinWallet.NameOf(spin) : CurrencyIcons.Silver(Silver);
    }

    /// <summary>Best place first; finishing at all comes last.</summary>
    public static Payout[] Payouts =>
    [
        .. EconomyFormulas.Spec.daily.DailyRacePlacement.Where(reward => reward != null)
            .Select(reward => new Payout($"TOP {reward.TopPercent:0.##}%", reward.Silver, SpinOf(reward), "NEXT DAY")),
        new("FINISH", EconomyFormulas.Spec.daily.DailyRaceFirstRun, null, "ON FINISHING"),
    ];

    /// <summary>
    /// With no placement rewards this is the finish line as well.
    /// </summary>
    public static Payout TopPayout => Payouts[0];
    public static Payout FinishPayout => Payouts[^1];

    /// <summary>Never below zero.</summary>
    public static TimeSpan? TimeLeft(string? endsAt)
    {
        // Null means the end is missing or unreadable, while zero means it has passed. A time
        // without an offset is read as UTC.
        if (!DateTimeOffset.TryParse(endsAt, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal, out DateTimeOffset end)) return null;
        TimeSpan left = end - OnlineClock.Now;
        return left > TimeSpan.Zero ? left : TimeSpan.Zero;
    }

    public static string FormatTime(int milliseconds)
    {
        int ms = Math.Max(milliseconds, 0);
        // 83456 gives 1:23.456. Minutes don't roll over into hours, so 3723004 gives 62:03.004,
        // and a negative time reads as zero.
        return $"{ms / 60000}:{ms / 1000 % 60:00}.{ms % 1000:000}";
    }

    public static string FormatTimeHundredths(int milliseconds)
    {
        int ms = Math.Max(milliseconds, 0);
        // Cuts the last digit instead of rounding: 83459 gives 1:23.45.
        return $"{ms / 60000}:{ms / 1000 % 60:00}.{ms % 1000 / 10:00}";
    }

    public static string EarnedText(DailyPreviousResult previous, bool rich)
    {
        List<string> parts = [];
        if (previous.silver > 0) parts.Add(rich ? CurrencyIcons.Silver(previous.silver) : $"+{previous.silver:N0} SILVER");
        if (previous.gold > 0) parts.Add(rich ? CurrencyIcons.Gold(previous.gold) : $"+{previous.gold:N0} GOLD");
        // Names the kind of spin once, however many were won.
        if (previous.superspins > 0) parts.Add(WheelSpinWallet.NameOf(WheelSpinType.Super));
        if (previous.triple_spins > 0) parts.Add(WheelSpinWallet.NameOf(WheelSpinType.Triple));
        return parts.Count > 0 ? string.Join(Dot, parts) : "-";
    }

    /// <summary>
    /// The number is what follows the four characters of "top_", so "top_10" gives TOP 10%; any
    /// other id, null included, is participation.
    /// </summary>
    public static string Bracket(string? id) =>
        id is "top_1" or "top_3" or "top_5" or "top_10" or "top_25" or "top_50" ? $"TOP {id[4..]}%" : "PARTICIPATION";

    /// <summary>A course without a stage is the whole of its track.</summary>
    public static string CourseName(string? trackId, string? stageId)
    {
        // An unknown track shows its id in capitals, or nothing for null.
        if (ContentRegistry.GetTrackById(trackId) is not { } track) return trackId?.ToUpperInvariant() ?? "";
        return track.FindStage(stageId) != null ? track.CourseTitle(stageId) : track.ShortName.ToUpperInvariant();
    }

    /// <summary>
    /// One reward yields one kind of spin, Super before Triple before Regular; null leaves the line
    /// to its silver.
    /// </summary>
    static WheelSpinType? SpinOf(EconomySpec.PlacementReward reward) =>
        reward.Superspins > 0 ? WheelSpinType.Super
        : reward.TripleSpins > 0 ? WheelSpinType.Triple
        : reward.Spins > 0 ? WheelSpinType.Regular : null;
}
