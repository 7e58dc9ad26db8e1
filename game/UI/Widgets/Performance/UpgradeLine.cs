using Vantor.Engine.UI;
using Vantor.UI.Framework;

namespace Vantor.UI.Widgets;

/// <summary>One tick of the row that counts a stage's parts: lit when bought, breathing when next, green when previewed.</summary>
public sealed class UpgradeLine : Component
{
    // A white graphic, which is tinted.
    [Authored] Graphic activeImage;
    [Authored] Color activeColor = MenuStyle.Accent, previewColor = new(0f, 1f, 0.06f);
    [Authored] float previewPulseDuration = 2f, nextBreathDuration = 1.6f;
    [Authored] Vector2 nextBreathAlpha = new(0.18f, 0.6f);

    bool previewPulsing, next;

    public bool Filled { get; private set; }

    public void SetFilled(bool filled) => Filled = filled;
    public void SetNext(bool value) => next = value;
    public void SetPreviewPulse(bool pulsing) => previewPulsing = pulsing;

    protected override void OnDisable() => previewPulsing = false;

    protected override void OnLateFrame()
    {
        activeImage.Node.Active = Filled || previewPulsing || next;
        activeImage.Tint = previewPulsing ? previewColor.Faded(PreviewPulse.Between(0.15f, 1f, previewPulseDuration))
            : next ? activeColor.Faded(PreviewPulse.Between(nextBreathAlpha.X, nextBreathAlpha.Y, nextBreathDuration))
            : activeColor;
    }
}
