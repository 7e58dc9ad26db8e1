/*
 * Shows one line of text with its status, lock and button, and fades it between full and waiting
 * strength. Show fills in everything at once and makes the row visible, and SetInteractable may
 * follow to dim it. Both store a target alpha, which OnFrame approaches frame by frame.
 */
using Vantor.UI.Animation;

namespace Vantor.UI.Widgets;

/// <summary>A line at the foot of the city map that names what comes next and leads to its pin.</summary>
public sealed class StoryChipRow : Component
{
    const float LockMargin = 36f, WaitingAlpha = 0.4f, FadeSeconds = 0.3f;

    [Authored] ShownFade fade;
    [Authored] OpacityGroup group;
    [Authored] Button button;
    [Authored] Text title, status;
    [Authored] Image lockIcon;
    [Authored] UiRect pinAnchor;
    [Authored] Node chevron, questIcon;
    [Authored] UiAttentionGlow glow;
    [Authored] Plate plate;
    [Authored] Color lockedRim;

    /// <summary>
    /// The plate's rim as it was before the first Show, kept because the locked colour overwrites
    /// it.
    /// </summary>
    Color? openRim;
    bool highlighted;
    float wantedAlpha = 1f;

    public Button Button => button;
    public UiRect PinAnchor => pinAnchor;
    public UiAttentionGlow Glow => glow;

    public bool IsShown => fade.IsShown;

    public void SetShown(bool shown) => fade.SetShown(shown);

    /// <summary>A line that another step must come before stands back.</summary>
    public void SetInteractable(bool interactable)
    {
        button.Interactable = chevron.Active = interactable;
        wantedAlpha = interactable ? 1f : WaitingAlpha;
    }

    public void Show(string titleText, string statusText, bool locked, bool interactive)
    {
        SetShown(true);
        (title.Value, status.Value) = (titleText, statusText);
        status.Margin = new Vector4(locked ? LockMargin : 0f, 0f, 0f, 0f);
        lockIcon.Node.Active = locked;
        openRim ??= plate.Rim;
        plate.Rim = locked ? lockedRim : openRim.Value;
        // With false this asks for alpha 0.4, so the next line has to set 1 again after it.
        SetInteractable(interactive);
        (questIcon.Active, wantedAlpha) = (interactive, 1f);
    }

    public void SetHighlighted(bool on)
    {
        if (on != highlighted) glow.SetHighlighted(highlighted = on);
    }

    /// <summary>
    /// A full step from 0 to 1 takes 0.3 s, so dimming from 1 to 0.4 takes 0.18 s.
    /// </summary>
    protected override void OnFrame() => group.Alpha = Maths.MoveTowards(group.Alpha, wantedAlpha, Time.UnscaledFrame / FadeSeconds);
}
