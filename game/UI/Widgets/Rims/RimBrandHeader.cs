using Vantor.Engine.UI;

namespace Vantor.UI.Widgets;

/// <summary>The head of one maker's rims in the catalogue: its mark, or its name if it has none.</summary>
public sealed class RimBrandHeader : Component
{
    [Authored(Optional = true)] Image mark;
    [Authored(Optional = true)] Text fallbackName, metaLabel;

    const float NoteDropBeside = 84f;

    Vector2? noteHome;

    public UiRect Rect => Node.Rect();

    /// <param name="beside">The maker's only rim stands to the right, so the note moves below the mark.</param>
    public void Show(Sprite brandMark, string name, string meta, bool beside = false)
    {
        RimBrands.Apply(mark, brandMark);
        fallbackName?.Value = brandMark == null ? name ?? "" : "";
        fallbackName?.Node.Active = brandMark == null;
        metaLabel?.Value = meta ?? "";
        if (metaLabel == null) return;
        noteHome ??= metaLabel.Rect.Position;
        float side = beside ? 0f : 1f;
        metaLabel.Rect.AnchorMin = metaLabel.Rect.AnchorMax = metaLabel.Rect.Pivot = new Vector2(side, 0.5f);
        metaLabel.Rect.Position = beside ? noteHome.Value.WithY(noteHome.Value.Y - NoteDropBeside) : noteHome.Value;
        metaLabel.Align = beside ? TextAlign.Left : TextAlign.Right;
    }
}
