/*
 * Puts the wheel's wording together from the wallet, the missions and the economy's spec. It keeps
 * no state, so each call reads the present values and the caller decides when to ask again.
 * OddsText writes both tables through AppendTable, with markup that the receiving label has to
 * understand.
 */
using System.Text;
using Vantor.UI.Widgets;

namespace Vantor.UI.Rewards;

/// <summary>The wheel's countdown and its sheet of odds.</summary>
public static class WheelSpinTexts
{
    const string Welcome = "<mark=#33FF6B2E><color=#5CFF8A><b>WELCOME SPIN</b></color>  Your first spin is Rare or\u00A0better!</mark>\n\n";
    const string TripleNote = "3× spins are three draws. A 3× Superspin always holds one prize that is not Silver or 100 Gold.";

    /// <summary>The menus show the missions from the first spin on, and a new player's first mission is a race.</summary>
    public static string WayToSpins => !WheelSpinWallet.FirstSpinTaken ? "Finish a race to earn your first spin."
        : DailyMissions.AllDone ? "Tomorrow's missions pay new spins." : "Each daily mission pays a spin.";

    public static string FormatTimer(TimeSpan remaining)
    {
        // Time that has run out shows as zero, and fractions of a second are dropped. Hours are
        // not wrapped into days: 90061 seconds gives 25:01:01.
        long seconds = Math.Max(0, (long)remaining.TotalSeconds);
        return $"{seconds / 3600:00}:{seconds / 60 % 60:00}:{seconds % 60:00}";
    }

    public static string OddsText(bool welcome)
    {
        EconomySpec.Spins spins = EconomyFormulas.Spec.spins;
        string pity = $"Rare guaranteed by spin {WheelSpinPool.RarePity} · car by spin {WheelSpinPool.CarPity}.";
        var body = new StringBuilder("<align=left>").Append(welcome ? Welcome : "");

        body.Append($"{Faint("WHEEL SPIN")}\n");
        AppendTable(body, spins.Wheel, categoryCoupons: true);
        // The welcome banner above has already told of the first spin, so the sentence is added
        // only without it.
        body.Append($"{Faint(welcome ? pity : pity + " Your first spin is Rare or better.")}\n\n");

        body.Append($"{Faint("SUPERSPIN")}\n");
        AppendTable(body, spins.Superspin, categoryCoupons: false);
        return body.Append($"{Faint(TripleNote)}</align>").ToString();
    }

    static void AppendTable(StringBuilder body, IEnumerable<EconomySpec.SpinOutcome> table, bool categoryCoupons)
    {
        // Rows without a chance, and null rows, are left out.
        foreach (EconomySpec.SpinOutcome row in table.Where(row => row is { Percent: > 0f }))
        {
            // In the wheel's table a coupon row becomes one line for each dealt category, with its
            // chance shared evenly: 10% over four categories prints 2.5% on each. The Superspin
            // table keeps it as one line with the full chance.
            string[] labels = row.Kind != EconomySpec.SpinOutcomeKind.Coupon ? [row.Label]
                : categoryCoupons ? [.. PrizePoolBuilder.DealtCoupons.Select(CouponName)]
                : [CouponName(CouponCategory.Performance) + " ×12"];
            foreach (string label in labels)
                body.Append($"<color=#F4F8FF>{label}</color><pos=78%><color=#86E6A2>{row.Percent / labels.Length:0.#}%</color>\n");
        }
    }

    // Tickets print it in capitals.
    static string CouponName(CouponCategory category)
    {
        string printed = CouponTicketView.CategoryName(category);
        // Needs a name of at least one letter. The invariant lowering gives the same result
        // whatever language the device is set to.
        return printed[..1] + printed[1..].ToLowerInvariant();
    }

    static string Faint(string text) => $"<color=#7F91A8>{text}</color>";
}
