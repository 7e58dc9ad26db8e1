using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Stores;

/// <summary>The price card under a rim or a part on a shelf of the parts store.</summary>
public sealed class RimPriceTag : Component
{
    [Authored(Optional = true)] Text priceLabel, nameLabel;
    [Authored(Optional = true)] Image brandLogo;

    const float GrowSeconds = 0.15f;

    RetailStoreItem? boundItem;
    Vector3 fullScale;

    /// <summary>Without an item the card is hidden.</summary>
    public void Bind(RetailStoreItem? item)
    {
        boundItem = item;
        SetVisible(true);
        if (item == null) return;

        priceLabel?.Value = item.GoldPrice >= 1 ? CurrencyIcons.Gold(item.GoldPrice) : item.Price.ToString("N0");
        RimBrands.Split(item.DisplayName, out Sprite? logo, out string model);
        RimBrands.Apply(brandLogo, logo);
        nameLabel?.Value = brandLogo == null ? item.DisplayName : model;
    }

    public void SetVisible(bool visible) => Node.Active = visible && boundItem != null;

    protected override void OnEnable()
    {
        fullScale = Node.LocalScale;
        StartRoutine(MenuMotion.Over(GrowSeconds, t => Node.LocalScale = fullScale * MenuMotion.Ease(t)));
    }

    protected override void OnDisable() => Node.LocalScale = fullScale;
}
