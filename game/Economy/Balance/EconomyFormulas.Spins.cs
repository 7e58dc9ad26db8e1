/*
 * Averages a wheel's table into what one spin is worth. Value goes through the rows once, weighs
 * each by its chance and adds it to Silver, Gold or Prizes, then converts the Gold at
 * SilverPerGold so that Total is in one currency.
 */
using static Vantor.Economy.EconomySpec;

namespace Vantor.Economy;

public static partial class EconomyFormulas
{
    /// <summary>What one spin pays on average. Prizes and the total are in Silver.</summary>
    public record struct SpinValue(
        float Silver, float Gold, float Prizes, float Total, float CarChance, float RareChance, float TotalPercent);

    /// <summary>
    /// Chances are not scaled to 100, so a table adding up to 50 gives half the value; TotalPercent
    /// lets a caller notice. A null table gives zeros.
    /// </summary>
    public static SpinValue Value(IEnumerable<SpinOutcome> table)
    {
        var value = new SpinValue();
        foreach (var row in table?.Where(row => row != null) ?? [])
        {
            float chance = row.Percent / 100;
            value.TotalPercent += row.Percent;
            if (row.Rare) value.RareChance += chance;
            if (row.Kind == SpinOutcomeKind.Car) value.CarChance += chance;

            // Cars, coupons, cosmetics and boosters all count as Prizes, at their row's Silver
            // worth.
            if (row.Kind == SpinOutcomeKind.Silver) value.Silver += chance * row.MeanSilver;
            else if (row.Kind == SpinOutcomeKind.Gold) value.Gold += chance * row.Gold;
            else value.Prizes += chance * row.Silver;
        }
        return value with { Total = value.Prizes + value.Silver + value.Gold * SilverPerGold };
    }
}
