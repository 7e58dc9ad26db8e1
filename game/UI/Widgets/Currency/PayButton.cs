namespace Vantor.UI.Widgets;

/// <summary>The button that buys: its plate, icon and price say whether the player can pay.</summary>
public sealed class PayButton : Component
{
    const float ItemIconScale = 1.5f;
    static readonly Color ItemShort = new(0.55f, 0.55f, 0.55f);

    [Authored] Graphic plate;
    [Authored] Image cartIcon;
    [Authored] Text priceLabel;
    [Authored(Optional = true)] Text verbLabel;    // stands before a price where the template shows it
    [Authored] GraphicSkin payPlate, shortPlate;
    [Authored] Color payText = new(0.96f, 0.99f, 1f), shortText = new(1f, 0.54f, 0.58f);

    Sprite? cartSprite;
    bool cartCached, itemIcon;
    bool? hasVerb;

    public Button Button => Node.Get<Button>()!;

    /// <param name="price">The finished text, usually from <see cref="CurrencyIcons"/>.</param>
    /// <param name="isPrice">False for a word that says by itself what the button does.</param>
    public void Set(string price, bool affordable, bool isPrice = true)
    {
        Button.Guarded = isPrice;
        hasVerb ??= verbLabel is { Node.Active: true };
        verbLabel?.Node.Active = hasVerb.Value && isPrice;
        var ink = affordable ? payText : shortText;
        priceLabel.Value = price;
        priceLabel.Color = ink;
        if (payPlate != null && shortPlate != null) plate.Wear(affordable ? payPlate : shortPlate);
        cartIcon?.Color = !itemIcon ? ink : affordable ? Color.White : ItemShort;
    }

    /// <summary>Shows an item in place of the cart, or the cart again. Its colour follows with the next <see cref="Set"/>.</summary>
    public void SetIcon(Sprite? sprite)
    {
        if (cartIcon == null) return;
        if (!cartCached) (cartSprite, cartCached) = (cartIcon.Sprite, true);
        itemIcon = sprite != null;
        cartIcon.Sprite = sprite ?? cartSprite;
        cartIcon.Node.LocalScale = new Vector3(itemIcon ? ItemIconScale : 1f);
    }
}
