namespace Vantor.Economy;

/// <summary>A set of rims is priced by its category alone: in Silver on the shelf, in Gold as a special order.</summary>
public static class RimPricing
{
    public static int BandSilver(RimCategory category) => category switch
    {
        RimCategory.AeroDisc or RimCategory.RuggedOffRoad or RimCategory.Steelies or RimCategory.TrashRim => 5000,
        RimCategory.Classic or RimCategory.SplitSpoke or RimCategory.MultiSpoke => 7500,
        _ => 10000,
    };

    /// <summary>The next multiple of a step, and at least one step.</summary>
    public static int SnapUp(int value, int step)
    {
        step = Math.Max(step, 1);
        return Amounts.Clamp(((Math.Max(value, 1) - 1L) / step + 1) * step);
    }

    public static int Silver(WheelDefinition? wheel) =>
        wheel == null ? 0 : SnapUp(BandSilver(wheel.Category), EconomyBalanceSettings.Instance.RimSilverRounding);

    public static int Gold(WheelDefinition? wheel) => EconomyFormulas.GoldFor(Silver(wheel));

    public static int SilverOf(string? rimId) => Silver(ContentRegistry.GetWheelById(rimId));

    public static int GoldOf(string rimId) => Gold(ContentRegistry.GetWheelById(rimId));
}
