namespace Vantor.Economy;

/// <summary>The picture of each kind of coupon, by its path, so that it is loaded only when it is shown.</summary>
public sealed class CouponIcons : Asset
{
    public string performance, rim, tire, paint, sticker, bodyPart, steeringWheel, hanger, gaugeFace, underglow;

    public Sprite? Get(CouponCategory category) => Assets.Load<Sprite>(category switch
    {
        CouponCategory.Performance => performance,
        CouponCategory.Rim => rim,
        CouponCategory.Tire => tire,
        CouponCategory.Paint => paint,
        CouponCategory.Sticker => sticker,
        CouponCategory.BodyPart => bodyPart,
        CouponCategory.SteeringWheel => steeringWheel,
        CouponCategory.Hanger => hanger,
        CouponCategory.GaugeFace => gaugeFace,
        CouponCategory.Underglow => underglow,
        _ => null,
    });
}

/// <summary>Finds a coupon's picture.</summary>
public static class CouponPresentation
{
    public static Sprite? Icon(CouponCategory category) => Assets.Load<CouponIcons>("Coupons/CouponIcons")?.Get(category);
}
