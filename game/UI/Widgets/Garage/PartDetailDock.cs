using Vantor.UI.Animation;
using Vantor.UI.Framework;

namespace Vantor.UI.Widgets;

/// <summary>The card of an opened part. It is lower without its two rows, and grows as the part is fitted.</summary>
public sealed class PartDetailDock : Component
{
    const float GrowSeconds = 0.18f;

    [Authored] ShownFade rows;
    [Authored] float heightWithRows = 680f, heightWithoutRows = 390f;

    Routine? growth;

    public void ShowRows(bool shown)
    {
        UiRect dock = Node.Rect();
        float from = dock.Height, to = shown ? heightWithRows : heightWithoutRows;
        StopRoutine(growth);
        rows.SetShown(shown);
        if (Node.IsActiveInTree) growth = StartRoutine(MenuMotion.Over(GrowSeconds, t => dock.Height = Maths.Lerp(from, to, MenuMotion.Ease(t))));
        else dock.Height = to;
    }
}
