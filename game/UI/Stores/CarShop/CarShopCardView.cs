/*
 * Gives access to the authored parts of one result card for others to fill, and itself sets only
 * the chips and the badge.
 */
namespace Vantor.UI.Stores;

/// <summary>One car on a page of results.</summary>
public sealed class CarShopCardView : Component
{
    [Authored] Button cardButton;
    [Authored] ShopPhoto photo;
    [Authored] Node badge;
    [Authored] Text badgeLabel, nameLabel, conditionTitle, remark, priceValue;
    [Authored] Text[] chipLabels = [];

    /// <summary>
    /// Looked up on first use and then kept.
    /// </summary>
    public UiRect Rect => field ??= Node.Rect();
    public Button CardButton => cardButton;
    public ShopPhoto Photo => photo;
    public Text NameLabel => nameLabel;
    public Text ConditionTitle => conditionTitle;
    public Text Remark => remark;
    public Text PriceValue => priceValue;

    public void SetChips(string[] chips) => BoxedLabels.Fill(chipLabels, chips);

    /// <summary>
    /// Null or empty text hides the whole badge, not just its label.
    /// </summary>
    public void SetBadge(string? text)
    {
        badgeLabel.Value = text ?? "";
        badge.Active = !string.IsNullOrEmpty(text);
    }
}
