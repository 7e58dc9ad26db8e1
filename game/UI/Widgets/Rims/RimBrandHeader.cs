namespace Vantor.UI.Widgets;

/// <summary>The head of one maker's rims in the catalogue: its mark, or its name if it has none.</summary>
public sealed class RimBrandHeader : Component
{
    [Authored(Optional = true)] Image mark, posterArt;
    [Authored(Optional = true)] Text fallbackName, metaLabel;
    [Authored(Optional = true)] Node poster;

    public UiRect Rect => Node.Rect();

    /// <param name="loneRim">The maker's only rim: a poster of it fills the half of the row that it leaves empty.</param>
    public void Show(Sprite? brandMark, string name, string meta, Sprite? loneRim)
    {
        RimBrands.Apply(mark, brandMark);
        fallbackName?.Value = brandMark == null ? name ?? "" : "";
        fallbackName?.Node.Active = brandMark == null;
        metaLabel?.Value = meta ?? "";
        poster?.Active = loneRim != null;
        posterArt?.Sprite = loneRim;
    }
}
