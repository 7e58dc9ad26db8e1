using System.Globalization;

namespace Vantor.Localization;

/// <summary>Every text that the player reads passes here: callers give a key and the English text, and get the chosen locale's.</summary>
public static class LocalizationService
{
    public const string Table = "Vantor";
    public const string Preference = "Vantor.Localization.Locale.v1";

    const string Automatic = "auto";

    static bool initialized;
    static StringTable? cachedTable;

    static LocalizationService() => GameLoop.Resetting += static () =>
        (initialized, cachedTable, CurrentLocale) = (false, null, LocaleRegistry.English);

    /// <summary>Raised once the first locale is in place and after every change: read your texts again.</summary>
    public static event Action Changed;

    public static string CurrentLocale { get; private set; } = LocaleRegistry.English;

    /// <summary>In the source locale every text is the caller's own English, and the table is never read.</summary>
    public static bool IsSourceLocale => CurrentLocale == LocaleRegistry.English;

    internal static StringTable? CurrentTable =>
        IsSourceLocale ? null : cachedTable ??= Assets.Load<StringTable>(StringTable.PathOf(CurrentLocale, Table));

    // Other locales are for the makers' eyes only.
    static bool InEditor => Application.IsDevelopmentBuild;
    static string SystemLocale => LocaleRegistry.ResolveSystemLanguage(LocaleRegistry.DeviceLanguage, InEditor);

    public static void Initialize()
    {
        if (initialized) return;
        initialized = true;
        string stored = Preferences.GetString(Preference);
        string wanted = stored == "" ? SystemLocale : LocaleRegistry.Resolve(stored, InEditor);
        OnLocaleChanged(IsAvailable(wanted) ? wanted : LocaleRegistry.English);
    }

    [return: NotNullIfNotNull(nameof(english))]
    public static string? Get(string? key, string? english) =>
        key != null && CurrentTable?.entries.GetValueOrDefault(key) is { Length: > 0 } translated ? translated : english;

    /// <summary>Fills placeholders such as "{tier}" and "{silver:N0}" from the members of <paramref name="values"/>.</summary>
    public static string Format(string? key, string english, object values) => Get(key, null) is { } translated
        ? Placeholders.Fill(translated, values, LocaleFormatting.Provider)
        : Placeholders.Fill(english, values, CultureInfo.InvariantCulture);

    /// <summary>Chooses and remembers a locale; "auto" goes back to the system's language.</summary>
    public static bool SelectLocale(string id)
    {
        if (id == Automatic)
        {
            Preferences.Delete(Preference);
            id = SystemLocale;
        }
        else if (LocaleRegistry.CanSelect(id, InEditor)) Preferences.SetString(Preference, id);
        else return false;

        if (!IsAvailable(id)) return false;
        if (initialized && id != CurrentLocale) OnLocaleChanged(id);
        return true;
    }

    static bool IsAvailable(string locale) => locale == LocaleRegistry.English || Assets.Exists(StringTable.PathOf(locale, Table));

    static void OnLocaleChanged(string locale)
    {
        CurrentLocale = locale;
        Shaping.TextEngine.ReleaseAll();
        cachedTable = null;
        Changed.Raise();
    }
}

/// <summary>Starts localisation before the first scene.</summary>
public static class LocalizationBootstrap
{
    public static void Boot() => LocalizationService.Initialize();
}
