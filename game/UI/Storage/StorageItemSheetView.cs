using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.UI.Storage;

/// <summary>A stored part's picture, over details that scroll when there are many.</summary>
public sealed class StorageItemSheetView : PopupContentView
{
    [Authored] Image hero;
    [Authored] ScrollView detailScroll;

    protected override void OnBound()
    {
        hero.ShowSprite((Request.Payload as StoragePartGroup)?.Icon);
        MessageLabel.Rect.Height = Math.Max(detailScroll.Viewport.Height, MessageLabel.PreferredHeight);
        MessageLabel.Rect.Position = Vector2.Zero;
    }
}
