using Vantor.Engine.UI;

namespace Vantor.UI.Widgets;

/// <summary>A line at the foot of the city map that names what comes next and leads to its pin.</summary>
public sealed class StoryChipRow : Component
{
    const float LockMargin = 36f;

    [Authored] Button button;
    [Authored] Text title, status;
    [Authored] Image lockIcon;
    [Authored] UiRect pinAnchor;
    [Authored] Node chevron, questIcon;
    [Authored] UiAttentionGlow glow;
    [Authored] Plate plate;
    [Authored] Color lockedRim;

    Color? openRim;
    bool highlighted;

    public Button Button => button;
    public UiRect PinAnchor => pinAnchor;
    public UiAttentionGlow Glow => glow;

    public void SetShown(bool shown) => Node.Active = shown;

    public void SetInteractable(bool interactable) => button.Interactable = interactable;

    public void Show(string titleText, string statusText, bool locked, bool interactive)
    {
        SetShown(true);
        (title.Value, status.Value) = (titleText, statusText);
        status.Margin = new Vector4(locked ? LockMargin : 0f, 0f, 0f, 0f);
        lockIcon.Node.Active = locked;
        openRim ??= plate.Rim;
        plate.Rim = locked ? lockedRim : openRim.Value;
        chevron.Active = questIcon.Active = button.Interactable = interactive;
    }

    public void SetHighlighted(bool on)
    {
        if (on != highlighted) glow.SetHighlighted(highlighted = on);
    }
}
