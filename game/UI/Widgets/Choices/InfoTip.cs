using Vantor.UI.Animation;

namespace Vantor.UI.Widgets;

/// <summary>A small button that opens a bubble of help.</summary>
public sealed class InfoTip : Component
{
    public struct Line
    {
        public string key, english;
    }

    [Authored] Button button, closeCatcher;
    [Authored] ShownFade bubble;
    [Authored] Text bubbleLabel;
    [Authored] Line[] lines = [];

    string dynamicText;

    public static bool IsOpen { get; private set; }

    public void Toggle()
    {
        bubble.SetShown(IsOpen = !bubble.IsShown);
        if (!IsOpen) return;
        RefreshText();
        if (Node.Parent != null) Node.SiblingIndex = Node.Parent.ChildCount - 1;
    }

    public void Close()
    {
        if (bubble is { IsShown: true }) bubble.SetShown(IsOpen = false);
    }

    public void RefreshText() =>
        bubbleLabel.Value = dynamicText ?? string.Join('\n', lines.Select(line => LocalizationService.Get(line.key, line.english)));

    /// <summary>Takes the place of the authored lines; a blank text hides the whole tip.</summary>
    public void SetText(string text)
    {
        dynamicText = text;
        Node.Active = !string.IsNullOrWhiteSpace(text);
        RefreshText();
    }

    protected override void OnCreate()
    {
        button.BindWithSound(Toggle);
        closeCatcher.BindOnce(Close);
        Close();
    }

    protected override void OnEnable() => LocalizationService.Changed += RefreshText;

    // The catcher covers whatever else the keys could reach.
    // Last, so that the way back leads in this frame no further than out of the bubble.
    protected override void OnLateFrame()
    {
        if (bubble.IsShown && Input.WasAnyKeyPressed) Close();
    }

    protected override void OnDisable()
    {
        LocalizationService.Changed -= RefreshText;
        Close();
    }
}
