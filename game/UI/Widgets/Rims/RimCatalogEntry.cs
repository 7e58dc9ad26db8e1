/*
 * Displays one rim from texts its owner has already prepared, and reports taps with itself as the
 * argument. Fill stores the Index by which the owner can tell which rim was tapped, so a reused
 * entry needs a new Fill but no new Bind.
 */
namespace Vantor.UI.Widgets;

/// <summary>One rim in the catalogue's list.</summary>
public sealed class RimCatalogEntry : Component
{
    [Authored(Optional = true)] Button button;
    [Authored(Optional = true)] Image artwork;
    [Authored(Optional = true)] Text numberLabel, flagLabel, nameLabel, copyLabel, howLabel, priceLabel;

    Action<RimCatalogEntry> tapped;

    public UiRect Rect => Node.Rect();
    public UiRect? Picture => artwork?.Rect;
    public int Index { get; private set; }

    public void Bind(Action<RimCatalogEntry> onTap)
    {
        tapped = onTap;
        button.BindWithSound(OnTapped);
    }

    /// <summary>
    /// Null texts become empty, so nothing remains from the rim shown before.
    /// </summary>
    public void Fill(int index, string number, string flag, Sprite? art, string model, string copy, string how, Color howColor, string? price)
    {
        Index = index;
        artwork.ShowSprite(art);
        numberLabel?.Value = number ?? "";
        flagLabel?.Value = flag ?? "";
        nameLabel?.Value = model ?? "";
        copyLabel?.Value = copy ?? "";
        howLabel?.Value = how ?? "";
        howLabel?.Color = howColor;
        priceLabel?.Value = price ?? "";
    }

    void OnTapped() => tapped?.Invoke(this);
}
