using Vantor.UI.Widgets;

namespace Vantor.UI.Stores;

/// <summary>One item in the store's row of cards.</summary>
public sealed class RetailShelfCard : Component
{
    const float BrandedNameHeight = 36f, UnbrandedNameHeight = 62f;

    static readonly Color Cyan = Color.FromRgb(0x59D9FF), Steel = Color.FromRgb(0x4A6278);

    [Authored(Optional = true)] Button button;
    [Authored(Optional = true)] KitPlate plate;
    [Authored(Optional = true)] StickerBagGraphic art;
    [Authored(Optional = true)] Text brandLabel, modelLabel, priceLabel;
    [Authored(Optional = true)] Node newTag;

    Action<int> tapped;
    int index;

    public UiRect Rect => Node.Rect();

    /// <param name="onTapped">Gets the place of the item that the card then shows.</param>
    public void Bind(Action<int> onTapped)
    {
        tapped = onTapped;
        button?.Tinted = null;
        button.BindWithSound(OnTapped);
    }

    public void Fill(int itemIndex, Sprite? picture, bool isSticker, string brand, string model, string price, bool isNew)
    {
        index = itemIndex;
        art?.Present(picture, isSticker);
        brandLabel?.Value = brand;
        modelLabel?.Value = model;
        // Without a maker above it, a long name may take two lines.
        modelLabel?.Wrap = brand == "";
        modelLabel?.Rect.Height = brand == "" ? UnbrandedNameHeight : BrandedNameHeight;
        priceLabel?.Value = price;
        newTag?.Active = isNew;
    }

    public void SetSelected(bool selected) => plate?.Paint(selected ? Cyan : Steel, selected ? 0.8f : 0f, selected ? 0.08f : 0f);

    void OnTapped() => tapped?.Invoke(index);
}
