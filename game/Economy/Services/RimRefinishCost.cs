namespace Vantor.Economy;

/// <summary>What painting a set of rims costs in Silver.</summary>
public static class RimRefinishCost
{
    public static int Price(string finishId) => PaintJobCost.ShareOfJob(finishId, percent: 40);

    public static int Charge(PaintPreset savedFinish, PaintColor savedColor, PaintPreset finish, PaintColor color) =>
        savedFinish.Id == finish.Id && savedColor.Id == color.Id ? 0 : Price(finish.Id);

    /// <summary>Face and lip together cost as much as the dearer of the two.</summary>
    public static int Charge(
        PaintPreset savedFinish, PaintColor savedColor, RimLip savedLip, PaintPreset finish, PaintColor color, RimLip lip) =>
        Math.Max(Charge(savedFinish, savedColor, finish, color), lip.SameAs(savedLip) ? 0 : Price(lip.EffectiveFinish(finish).Id));
}
