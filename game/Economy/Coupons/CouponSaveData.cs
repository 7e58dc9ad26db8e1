/*
 * Keeps one named counter per category and maps the enum to it. Get and Set reject undefined
 * categories and then share Count; Normalize uses both to raise negative counts to zero.
 */
namespace Vantor.Economy;

/// <summary>
/// Numbering starts at 1, so the default value 0 is no category; CouponEligibility.None and
/// CouponWallet.TryResolve rely on that.
/// </summary>
public enum CouponCategory : byte { Performance = 1, Rim, Tire, Paint, Sticker, BodyPart, SteeringWheel, Hanger, GaugeFace, Underglow }

/// <summary>How many coupons of each category the player holds.</summary>
public sealed class CouponSaveData
{
    public int performance, rim, tire, paint, sticker, bodyPart, steeringWheel, hanger, gaugeFace, underglow;

    public int Get(CouponCategory category) => Enum.IsDefined(category) ? Count(category) : 0;

    public void Set(CouponCategory category, int value)
    {
        if (Enum.IsDefined(category)) Count(category) = value;
    }

    public void Normalize()
    {
        foreach (var category in CouponWallet.Categories) Set(category, Math.Max(Get(category), 0));
    }

    /// <summary>
    /// Returns the field itself, so one switch serves reading and writing. Callers must check the
    /// category first, because an undefined one would land on underglow. A new category needs its
    /// own case.
    /// </summary>
    ref int Count(CouponCategory category)
    {
        switch (category)
        {
            case CouponCategory.Performance: return ref performance;
            case CouponCategory.Rim: return ref rim;
            case CouponCategory.Tire: return ref tire;
            case CouponCategory.Paint: return ref paint;
            case CouponCategory.Sticker: return ref sticker;
            case CouponCategory.BodyPart: return ref bodyPart;
            case CouponCategory.SteeringWheel: return ref steeringWheel;
            case CouponCategory.Hanger: return ref hanger;
            case CouponCategory.GaugeFace: return ref gaugeFace;
            default: return ref underglow;
        }
    }
}
