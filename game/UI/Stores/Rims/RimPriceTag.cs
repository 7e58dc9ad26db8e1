/*
 * Shows an item's price and name on a card that grows in and shrinks away. Bind and SetVisible
 * only set the goal; OnFrame moves the scale towards it and switches the node off once it has
 * shrunk to nothing.
 */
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
    bool shown;
    float grown;

    /// <summary>Without an item the card is hidden.</summary>
    public void Bind(RetailStoreItem? item)
    {
        boundItem = item;
        SetVisible(true);
        if (item == null) return;

        priceLabel?.Value = item.GoldPrice >= 1 ? CurrencyIcons.Gold(item.GoldPrice) : item.Price.ToString("N0");
        RimBrands.Split(item.DisplayName, out Sprite? logo, out string model);
        RimBrands.Apply(brandLogo, logo);
        // Without a logo image the maker would be lost, so the full name is shown.
        nameLabel?.Value = brandLogo == null ? item.DisplayName : model;
    }

    public void SetVisible(bool visible)
    {
        shown = visible && boundItem != null;
        // A card that is still visible stays active when hidden, because OnFrame must run to
        // shrink it.
        if (shown || grown == 0f || !Node.IsActiveInTree) Node.Active = shown;
    }

    protected override void OnEnable()
    {
        fullScale = Node.LocalScale;
        Grow(0f);
    }

    protected override void OnFrame()
    {
        // MoveTowards stops exactly at 0 or 1, which the equality tests rely on. A step of 0.03
        // moves the share by 0.2.
        if (grown != (shown ? 1f : 0f)) Grow(Maths.MoveTowards(grown, shown ? 1f : 0f, MenuMotion.Step / GrowSeconds));
        if (!shown && grown == 0f) Node.Active = false;
    }

    /// <summary>
    /// Restores the full size, because the next OnEnable reads it from the node again.
    /// </summary>
    protected override void OnDisable() => Node.LocalScale = fullScale;

    void Grow(float share)
    {
        grown = share;
        Node.LocalScale = fullScale * MenuMotion.Ease(share);
    }
}
