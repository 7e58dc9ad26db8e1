using Vantor.UI.Framework;

namespace Vantor.UI.Widgets;

/// <summary>
/// One tick of the row that counts a stage's parts: lit when bought, an empty frame when next, green when previewed. The frame breathes
/// until the player has looked at that part.
/// </summary>
public sealed class UpgradeLine : Component
{
    // A white graphic, which is tinted.
    [Authored] Graphic activeImage, nextFrame;
    [Authored] Color activeColor = MenuStyle.Accent, previewColor = new(0f, 1f, 0.06f);
    [Authored] float previewPulseDuration = 2f, nextBreathDuration = 1.6f;
    [Authored] Vector2 nextBreathAlpha = new(0.3f, 1f);

    bool previewPulsing, next, breathes;

    public bool Filled { get; private set; }

    public void SetFilled(bool filled) => Filled = filled;
    public void SetNext(bool value, bool isNews) => (next, breathes) = (value, isNews);
    public void SetPreviewPulse(bool pulsing) => previewPulsing = pulsing;

    protected override void OnDisable() => previewPulsing = false;

    protected override void OnLateFrame()
    {
        activeImage.Node.Active = Filled || previewPulsing;
        activeImage.Tint = previewPulsing ? previewColor.Faded(PreviewPulse.Between(0.15f, 1f, previewPulseDuration)) : activeColor;
        nextFrame.Node.Active = next && !previewPulsing;
        if (next) nextFrame.Alpha = breathes ? PreviewPulse.Between(nextBreathAlpha.X, nextBreathAlpha.Y, nextBreathDuration) : nextBreathAlpha.Y;
    }
}
