namespace Vantor.UI.Stores;

/// <summary>On a product that can be tapped, beside the ball that taps hit.</summary>
public sealed class RetailStoreProductHitTarget : Component
{
    RetailStoreArea owner;
    int itemIndex;

    public void Configure(RetailStoreArea area, int index) => (owner, itemIndex) = (area, index);

    public void Tap() => owner.OrNull()?.ToggleProductFocus(itemIndex);
}
