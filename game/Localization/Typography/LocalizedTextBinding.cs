/*
 * Rewrites a label's text on each locale change while the component is enabled. Refresh sets the
 * look first, routed by role or as authored in the source locale, and then the text.
 */
using Vantor.Localization.Shaping;

namespace Vantor.Localization;

/// <summary>Keeps a label showing one keyed text in the chosen locale. In a template, the attribute "key" adds it.</summary>
public sealed class LocalizedTextBinding : Component
{
    [Authored(Optional = true)] internal Text label;
    [Authored] internal string? key;
    [Authored] internal string english;
    [Authored] TextRole role;

    Font? authoredFont;
    Material? authoredMaterial;

    public void Refresh()
    {
        if (!label.IsAlive() || string.IsNullOrEmpty(key)) return;
        if (!LocalizationService.IsSourceLocale) TypographyRouter.Apply(label, role);
        else RestoreAuthoredLook();
        label.Value = LocalizationService.Get(key, english);
    }

    protected override void OnEnable()
    {
        label ??= Node.Get<Text>()!;
        // Taken before Refresh can swap the font, and only once: disabling does not put the font
        // back, so a later reading could take a locale's font for the authored one.
        if (label != null && authoredFont == null) (authoredFont, authoredMaterial) = (label.Font, label.Material);
        LocalizationService.Changed += Refresh;
        Refresh();
    }

    protected override void OnDisable()
    {
        LocalizationService.Changed -= Refresh;
        TextEngine.Restore(label);
    }

    void RestoreAuthoredLook()
    {
        TextEngine.Restore(label);
        if (authoredFont != null && label.Font != authoredFont) (label.Font, label.Material) = (authoredFont, authoredMaterial);
    }
}
