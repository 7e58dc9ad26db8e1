using Vantor.UI.Animation;
using Vantor.UI.Framework;

namespace Vantor.UI.Widgets;

/// <summary>The card of an opened part. It is lower without its two rows, and grows as the part is fitted.</summary>
public sealed class PartDetailDock : Component
{
    [Authored] ShownFade rows;
    [Authored] float heightWithRows = 680f, heightWithoutRows = 390f;

    float Wanted => rows.IsShown ? heightWithRows : heightWithoutRows;

    public void ShowRows(bool shown)
    {
        rows.SetShown(shown);
        if (!Node.IsActiveInTree) Node.Rect().Height = Wanted;
    }

    protected override void OnLateFrame() => Node.Rect().Height = MenuMotion.Grow(Node.Rect().Height, Wanted);
}
