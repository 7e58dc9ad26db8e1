/*
 * Applies the locale's font, size and spacing to a label on each locale change while enabled. The
 * authored look is captured once, and each Refresh works from it: the source locale puts it back,
 * other locales adjust it.
 */
using Vantor.Localization.Shaping;

namespace Vantor.Localization;

/// <summary>Keeps the font, size and spacing of a label right for the chosen locale, and leaves its words to others.</summary>
public sealed class LocalizedTextStyle : Component
{
    [Authored(Optional = true)] Text label;
    [Authored] TextRole role;
    [Authored] LocaleTypographyProfile profile;

    Font? authoredFont;
    Material? authoredMaterial;
    float authoredSize, authoredLineSpacing, authoredCharacterSpacing;
    bool captured;

    public void Refresh()
    {
        if (!label.IsAlive()) return;
        // Must come before the first change, or an adjusted look would be saved as the authored
        // one.
        if (!captured) Capture();
        if (LocalizationService.IsSourceLocale)
        {
            TextEngine.Restore(label);
            (label.Font, label.Material) = (authoredFont, authoredMaterial);
            Adjust(1f, 0f, 0f);
            return;
        }

        // The component's own profile counts only while its locale is the current one.
        var chosen = profile?.localeId == LocalizationService.CurrentLocale ? profile : TypographyRouter.Current;
        // With no usable profile the label keeps the look it has.
        if (chosen is not { RendererReady: true }) return;
        TypographyRouter.SetFont(label, chosen, role);
        Adjust(chosen.scale, chosen.lineSpacing, chosen.characterSpacing);
    }

    protected override void OnEnable()
    {
        label ??= Node.Get<Text>()!;
        LocalizationService.Changed += Refresh;
        Refresh();
    }

    protected override void OnDisable()
    {
        LocalizationService.Changed -= Refresh;
        TextEngine.Restore(label);
    }

    void Capture()
    {
        (authoredFont, authoredMaterial) = (label.Font, label.Material);
        (authoredSize, authoredLineSpacing, authoredCharacterSpacing) = (label.FontSize, label.LineSpacing, label.CharacterSpacing);
        captured = true;
    }

    /// <summary>
    /// Starts from the authored values, so repeated calls do not add up: size 20 at scale 1.2 is 24
    /// each time. Scale 1 with zero spacing gives the authored look.
    /// </summary>
    void Adjust(float scale, float lineSpacing, float characterSpacing)
    {
        label.FontSize = authoredSize * scale;
        label.LineSpacing = authoredLineSpacing + lineSpacing;
        label.CharacterSpacing = authoredCharacterSpacing + characterSpacing;
    }
}
