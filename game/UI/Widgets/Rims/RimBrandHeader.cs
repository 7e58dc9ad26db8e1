using Vantor.Engine.UI;

namespace Vantor.UI.Widgets;

/// <summary>The head of one maker's rims in the catalogue: its mark, or its name if it has none.</summary>
public sealed class RimBrandHeader : Component
{
    [Authored(Optional = true)] Image mark;
    [Authored(Optional = true)] Text fallbackName, metaLabel;

    public UiRect Rect => Node.Rect();

    public void Show(Sprite brandMark, string name, string meta)
    {
        RimBrands.Apply(mark, brandMark);
        fallbackName?.Value = brandMark == null ? name ?? "" : "";
        fallbackName?.Node.Active = brandMark == null;
        metaLabel?.Value = meta ?? "";
    }
}
