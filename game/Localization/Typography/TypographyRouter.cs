/*
 * Loads a typography profile for the current locale and gives labels its font and text settings.
 * Apply reads Current, which loads again once the locale differs from the remembered one, and both
 * public methods end in SetFont. The cached profiles are dropped when the game loop resets.
 */
using Vantor.Localization.Shaping;

namespace Vantor.Localization;

/// <summary>Gives labels the fonts of the chosen locale.</summary>
public static class TypographyRouter
{
    static string selected;
    static LocaleTypographyProfile? active, latin;

    static TypographyRouter() => GameLoop.Resetting += () => active = latin = null;

    public static LocaleTypographyProfile? Current
    {
        get
        {
            // A load that gave null is not remembered as done: the next read tries again, even in
            // the same locale.
            if (selected == LocalizationService.CurrentLocale && active != null) return active;
            selected = LocalizationService.CurrentLocale;
            return active = Assets.Load<LocaleTypographyProfile>("Localization/Fonts/" + LocaleRegistry.FontPack(selected));
        }
    }

    public static void Apply(Text label, TextRole role)
    {
        if (Current is { RendererReady: true } profile) SetFont(label, profile, role);
    }

    /// <summary>As <see cref="Apply"/>, but in the source locale with the English profile.</summary>
    public static void ApplyLatin(Text label, TextRole role)
    {
        if (!LocalizationService.IsSourceLocale) Apply(label, role);
        else SetFont(label, latin ??= Assets.Load<LocaleTypographyProfile>("Localization/EnglishTypography"), role);
    }

    internal static void SetFont(Text label, LocaleTypographyProfile? profile, TextRole role)
    {
        if (label.IsAlive() && profile?.Font(role) is { } font) label.Font = font;
        // Player-written text still takes the profile's font above, but the engine gets null in
        // place of the profile.
        TextEngine.Apply(label, role == TextRole.UserGenerated ? null : profile);
    }
}
