/*
 * Maps whatever names a language, be it a stored code, a tag with a region or the LANG variable,
 * to one code from a fixed table. DeviceLanguage and ResolveSystemLanguage go through the enum,
 * and the latter ends in Resolve, which uses Match to find the closest entry. The editor flag
 * comes from the caller, and without it the answer is English.
 */
namespace Vantor.Localization;

public enum SystemLanguage
{
    Unknown, Arabic, ChineseSimplified, ChineseTraditional, Danish, Dutch, English, Finnish, French, German, Greek, Hebrew, Hindi,
    Hungarian, Indonesian, Italian, Japanese, Korean, Norwegian, Polish, Portuguese, Russian, Spanish, Swedish, Thai, Turkish,
}

/// <summary>The locales that the game knows and their fonts. Outside the makers' tools every request resolves to English.</summary>
public static class LocaleRegistry
{
    public const string English = "en";
    const string Latin = "latin";

    /// <summary>
    /// Order matters, because the searches by language take the first hit. For LANG=es_ES.UTF-8 the
    /// part "es" finds es-419 before es-ES, and the device gets es-419. An entry without a
    /// language, such as fr, makes DeviceLanguage report Unknown, which ends in English.
    /// </summary>
    static readonly Locale[] Locales =
    [
        new(English, Latin, SystemLanguage.English), new("en-XA", Latin), new("en-XB", "arabic"),
        new("de", Latin, SystemLanguage.German), new("hu", Latin, SystemLanguage.Hungarian),
        new("es-419", Latin, SystemLanguage.Spanish), new("pt-BR", Latin, SystemLanguage.Portuguese), new("ru", "companion"),
        new("ar", "arabic", SystemLanguage.Arabic), new("he", "hebrew", SystemLanguage.Hebrew),
        new("hi", "devanagari", SystemLanguage.Hindi), new("th", "thai", SystemLanguage.Thai),
        new("ja", "japanese", SystemLanguage.Japanese), new("ko", "korean", SystemLanguage.Korean),
        new("zh-Hans", "simplified-chinese", SystemLanguage.ChineseSimplified),
        new("zh-Hant", "traditional-chinese", SystemLanguage.ChineseTraditional), new("el", "companion", SystemLanguage.Greek),
        new("fr", Latin), new("it", Latin), new("es-ES", Latin), new("pl", Latin), new("nl", Latin), new("sv", Latin),
        new("nb", Latin), new("da", Latin), new("fi", Latin), new("id", Latin), new("tr", Latin),
    ];

    static readonly string[] MainMenuPreviews = ["ar", "he", "hi", "th", "ja", "ko", "zh-Hans", "zh-Hant", "el"];

    /// <summary>The language that the user's environment names, as far as the game maps it to a locale.</summary>
    public static SystemLanguage DeviceLanguage
    {
        get
        {
            // "de_DE.UTF-8" becomes "de-DE". An unset variable becomes an empty code, which
            // matches no entry and gives Unknown.
            string code = System.Environment.GetEnvironmentVariable("LANG")?.Split('.')[0].Replace('_', '-') ?? "";
            // Must come before the search, which compares only "zh" and would stop at the
            // Simplified entry.
            if (code is "zh-TW" or "zh-HK") return SystemLanguage.ChineseTraditional;
            return Array.Find(Locales, locale => locale.Code.Split('-')[0] == code.Split('-')[0])?.Language ?? SystemLanguage.Unknown;
        }
    }

    /// <summary>
    /// A region without its own entry falls back to its language: "de_AT" becomes "de-AT" and
    /// matches "de". Null or an unknown code gives English.
    /// </summary>
    public static string Resolve(string? requested, bool editor) =>
        editor ? Match(requested?.Replace('_', '-'))?.Code ?? English : English;

    public static string ResolveSystemLanguage(SystemLanguage language, bool editor) =>
        Resolve(Array.Find(Locales, locale => locale.Language == language)?.Code, editor);

    /// <summary>
    /// Accepts only the exact code from the table. "de-AT" resolves to "de", differs from what was
    /// asked, and is refused.
    /// </summary>
    public static bool CanSelect(string id, bool editor) => !string.IsNullOrEmpty(id) && Resolve(id, editor) == id;

    public static string FontPack(string id) => Match(id)?.FontPack ?? Latin;

    /// <summary>
    /// Compares the whole code apart from case, with no fallback from a region, so "ar-EG" is not a
    /// preview although it resolves to "ar".
    /// </summary>
    public static bool IsMainMenuPreview(string id) => MainMenuPreviews.Contains(id, StringComparer.OrdinalIgnoreCase);

    // The longest code wins, so that a pseudo-locale is not taken for a region of English.
    static Locale? Match(string? id) => id == null ? null : Locales
        .Where(locale => (id + "-").StartsWith(locale.Code + "-", StringComparison.OrdinalIgnoreCase))
        .MaxBy(locale => locale.Code.Length);

    sealed record Locale(string Code, string FontPack, SystemLanguage? Language = null);
}
