/*
 * Displays a single featured rim from values its owner passes in, and forwards taps through the
 * action given to Bind. Fill overwrites the contents on each call, so the card can be reused for
 * another rim. Unlike the list's entries it passes no argument on a tap, so the owner must
 * remember which rim it featured.
 */
namespace Vantor.UI.Widgets;

/// <summary>The catalogue's large card, whose price tag tells a rim on the shelf from one that must be ordered.</summary>
public sealed class RimCatalogFeature : Component
{
    [Authored(Optional = true)] Button button;
    [Authored(Optional = true)] Image artwork, brandMark;
    [Authored(Optional = true)] Graphic priceTag;
    [Authored(Optional = true)] Node newBadge, shelfNote;
    [Authored(Optional = true)] Text numberLabel, flagLabel, nameLabel, copyLabel, priceLabel, howLabel;
    [Authored] Color stockTag = new(0.77f, 0.12f, 0.1f), stockPrice = new(0.94f, 0.91f, 0.84f);
    [Authored] Color orderTag = new(0.11f, 0.1f, 0.09f), orderPrice = new(1f, 0.77f, 0.23f);

    Action tapped;

    public UiRect? Picture => artwork?.Rect;

    public void Bind(Action onTap)
    {
        tapped = onTap;
        button.BindWithSound(OnTapped);
    }

    public void Fill(
        Sprite? art, Sprite? mark, string number, string flag, string model, string copy, string? price, string how, Color howColor,
        bool onShelf, bool isNew)
    {
        artwork.ShowSprite(art);
        newBadge?.Active = isNew;
        shelfNote?.Active = onShelf;
        // Hides the slot when there is no mark, and copes with a layout that has no slot.
        RimBrands.Apply(brandMark, mark);
        numberLabel?.Value = number ?? "";
        flagLabel?.Value = flag;
        nameLabel?.Value = model ?? "";
        copyLabel?.Value = copy ?? "";
        // The tag and the price on it are coloured by the same flag, here and below; change them
        // as a pair to keep the price readable.
        priceTag?.Color = onShelf ? stockTag : orderTag;
        priceLabel?.Value = price ?? "";
        priceLabel?.Color = onShelf ? stockPrice : orderPrice;
        howLabel?.Value = how ?? "";
        howLabel?.Color = howColor;
    }

    void OnTapped() => tapped?.Invoke();
}
