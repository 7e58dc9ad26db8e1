using Vantor.Engine.UI;

namespace Vantor.UI.Widgets;

/// <summary>The head of one maker's rims in the catalogue: its mark, or its name if it has none.</summary>
public sealed class RimBrandHeader : Component
{
    [Authored(Optional = true)] Image mark, posterMark, posterArt;
    [Authored(Optional = true)] Text fallbackName, metaLabel, posterName, posterNote;
    [Authored(Optional = true)] Node poster;

    public UiRect Rect => Node.Rect();

    /// <param name="loneRim">The maker's only rim stands to the right, beside a poster that shows it large.</param>
    public void Show(Sprite brandMark, string name, string meta, Sprite loneRim = null)
    {
        bool isPoster = loneRim != null;
        poster?.Active = isPoster;
        posterArt?.Sprite = loneRim;
        Fill(mark, fallbackName, brandMark, name, shown: !isPoster);
        Fill(posterMark, posterName, brandMark, name, shown: isPoster);
        metaLabel?.Value = isPoster ? "" : meta ?? "";
        posterNote?.Value = (meta ?? "").Replace("\n", "  ·  ");
    }

    static void Fill(Image mark, Text fallback, Sprite brandMark, string name, bool shown)
    {
        RimBrands.Apply(mark, shown ? brandMark : null);
        fallback?.Value = shown && brandMark == null ? name ?? "" : "";
        fallback?.Node.Active = shown && brandMark == null;
    }
}
