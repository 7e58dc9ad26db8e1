/*
 * Fits the popup's panel to its message, with an optional picture above the text. Bind calls
 * OnBound, which shows the picture, measures the label at the panel's width and derives the panel
 * height from that. PreferredPanelSize then reports the fitted height in place of the authored
 * one. Handles gathered for the car photo stay with this view until it is destroyed.
 */
using Vantor.Car.Preview;
using Vantor.UI.Stores;
using Vantor.UI.Widgets;

namespace Vantor.UI.Popups;

/// <summary>A message above buttons. The panel grows with it, and beyond its greatest height the message scrolls.</summary>
public sealed class PopupChoiceContent : PopupContentView
{
    const float PictureGap = 24f;

    [Authored(Optional = true)] UiRect bodyViewport;
    [Authored(Optional = true)] ScrollView bodyScroll;
    [Authored(Optional = true)] UiRect pictureBox;
    [Authored(Optional = true)] ClubStoreDealShowcase items;
    [Authored(Optional = true)] Image carPhoto;
    [Authored] float bodyTop = 200f, bodyBottom = 216f, minPanelHeight = 520f, maxPanelHeight = 1500f;

    readonly List<CarPreviewHandle> photoHandles = [];
    float fittedHeight;

    public override bool SupportsInput => false;
    public override Vector2 PreferredPanelSize => fittedHeight > 0f ? base.PreferredPanelSize.WithY(fittedHeight) : base.PreferredPanelSize;

    protected override void OnBound()
    {
        // Leaving here keeps fittedHeight at 0, so PreferredPanelSize falls back to the authored
        // size.
        if (bodyViewport == null || MessageLabel is not { } label) return;
        float messageTop = bodyTop + ShowPicture();
        float width = base.PreferredPanelSize.X + bodyViewport.SizeOffset.X;
        float messageHeight = label.Node.Active ? MathF.Ceiling(label.PreferredHeightAt(width)) : 0f;
        // With the default margins and no picture, a message 300 high gives 300 + 200 + 216 = 716
        // and a view of 300. One of 2000 is held at 1500, which leaves a view of 1084 and scrolls.
        fittedHeight = Math.Clamp(messageHeight + messageTop + bodyBottom, minPanelHeight, maxPanelHeight);
        float viewHeight = fittedHeight - messageTop - bodyBottom;
        (bodyViewport.Position, bodyViewport.Height) = (bodyViewport.Position.WithY(-messageTop), viewHeight);
        (label.Rect.Position, label.Rect.Height) = (Vector2.Zero, MathF.Max(messageHeight, viewHeight));

        // The half unit keeps a rounding difference between the two heights from turning scrolling
        // on.
        bool scrolls = messageHeight > viewHeight + 0.5f;
        bodyScroll?.Stop();
        bodyScroll?.Vertical = scrolls;
        label.Touchable = scrolls || Request.LinkClicked != null;
    }

    protected override void OnDestroy() => CarPreviewCards.ReleaseAll(photoHandles);

    /// <summary>Answers by how much the message moves down.</summary>
    float ShowPicture()
    {
        if (pictureBox == null || (Request.Items.Count == 0 && Request.Photo == null)) return 0f;
        pictureBox.Node.Active = true;
        items.Present(Request.Items);
        if (Request.Photo is { } car) CarPreviewCards.BindImage(carPhoto, car, photoHandles);
        return pictureBox.Height + PictureGap;
    }
}
