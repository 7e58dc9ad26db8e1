/*
 * Draws one coupon category as a ticket, with localized texts, an icon and a row of progress
 * marks. Bind fills it from a category and an owned count and keeps neither, so a new count or
 * language shows only after another Bind. The static name, ink and typography helpers also serve
 * CouponSelector, so a change to them shows there too.
 */
namespace Vantor.UI.Widgets;

/// <summary>A coupon as a ticket: its kind, how many the player owns, and how far that is from a free item.</summary>
public sealed class CouponTicketView : Component
{
    public static readonly Color Ink = new(0.08f, 0.07f, 0.06f);

    const float EmptySlotAlpha = 0.18f;

    [Authored] Text categoryLabel, discountLabel, countLabel, serialLabel;
    [Authored(Optional = true)] Image categoryIcon;
    [Authored(Optional = true)] Button button;
    [Authored] Graphic[] progressSlots = [];

    public static string CategoryName(CouponCategory category)
    {
        string english = category switch
        {
            CouponCategory.GaugeFace => "GAUGE FACE",
            CouponCategory.SteeringWheel => "STEERING WHEEL",
            CouponCategory.BodyPart => "BODY PART",
            _ => category.ToString().ToUpperInvariant(),
        };
        // The key comes from the enum member's name, so renaming a member changes it: GaugeFace
        // looks up "ui.coupons.category_gaugeface" and offers "GAUGE FACE COUPON" as the English
        // text.
        return LocalizationService.Get("ui.coupons.category_" + category.ToString().ToLowerInvariant(), english + " COUPON");
    }

    /// <summary>English keeps the faces that the template chose.</summary>
    internal static void ApplyTypography(Text label)
    {
        if (!LocalizationService.IsSourceLocale) TypographyRouter.Apply(label, TextRole.UI);
    }

    public void SetAction(Action action)
    {
        // Clearing first makes a later action replace the earlier one. A template without a button
        // skips both steps.
        button?.RemoveAllListeners();
        button?.Clicked += action;
    }

    public void Bind(CouponCategory category, int owned)
    {
        foreach (var label in (Text[])[categoryLabel, discountLabel, countLabel, serialLabel])
            ApplyTypography(label);
        categoryLabel.Value = CategoryName(category);
        discountLabel.Value = LocalizationService.Get(LocKey.UiCouponsDiscount, "25% OFF");
        // Progress stops at MaxCoupons, while the count goes on showing the full number.
        countLabel.Value = LocalizationService.Format(LocKey.UiCouponsOwned, "OWNED ×{count} · {progress}/4",
            new { count = LocaleFormatting.Integer(owned), progress = Math.Min(EconomyFormulas.MaxCoupons, owned) });
        if (owned >= EconomyFormulas.MaxCoupons)
            countLabel.Value += " · " + LocalizationService.Get(LocKey.UiCouponsFreeReady, "FREE READY");
        serialLabel.Value = $"VN-{(int)category:00}-025-0417";
        categoryIcon.ShowSprite(CouponPresentation.Icon(category));
        // With 2 owned, marks 0 and 1 are solid and the others faint.
        for (int i = 0; i < progressSlots.Length; i++)
            progressSlots[i].Color = Ink.WithAlpha(i < owned ? 1f : EmptySlotAlpha);
    }
}
