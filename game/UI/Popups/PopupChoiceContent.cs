using Vantor.Engine.UI;

namespace Vantor.UI.Popups;

/// <summary>A message above buttons. The panel grows with it, and beyond its greatest height the message scrolls.</summary>
public sealed class PopupChoiceContent : PopupContentView
{
    [Authored(Optional = true)] UiRect bodyViewport;
    [Authored(Optional = true)] ScrollView bodyScroll;
    [Authored] float bodyTop = 200f, bodyBottom = 216f, minPanelHeight = 520f, maxPanelHeight = 1500f;

    float fittedHeight;

    public override bool SupportsInput => false;
    public override Vector2 PreferredPanelSize => fittedHeight > 0f ? base.PreferredPanelSize.WithY(fittedHeight) : base.PreferredPanelSize;

    protected override void OnBound()
    {
        if (bodyViewport == null || MessageLabel is not { } label) return;
        float width = base.PreferredPanelSize.X + bodyViewport.SizeOffset.X;
        float messageHeight = label.Node.Active ? MathF.Ceiling(label.PreferredHeightAt(width)) : 0f;
        fittedHeight = Math.Clamp(messageHeight + bodyTop + bodyBottom, minPanelHeight, maxPanelHeight);
        float viewHeight = fittedHeight - bodyTop - bodyBottom;
        (bodyViewport.Position, bodyViewport.Height) = (bodyViewport.Position.WithY(-bodyTop), viewHeight);
        (label.Rect.Position, label.Rect.Height) = (Vector2.Zero, MathF.Max(messageHeight, viewHeight));

        bool scrolls = messageHeight > viewHeight + 0.5f;
        bodyScroll?.Stop();
        bodyScroll?.Vertical = scrolls;
        label.Touchable = scrolls || Request.LinkClicked != null;
    }
}
