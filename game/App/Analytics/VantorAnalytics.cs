/*
 * Holds the one analytics service, the player's consent and the path by which events reach the
 * journal. StartBeforeFirstScene creates the service on a node that survives scene changes; until
 * then Track drops what it is given. Every event passes Collecting, which yields the service only
 * while consent holds, then gets the common parameters and its own cleaned fields.
 * SetCollectionConsent stores a new choice and applies it to the running service at once.
 */
using static Vantor.App.AnalyticsNames;

namespace Vantor.App;

/// <summary>With the player's consent, notes what happens in a journal on this computer. Without it, events are dropped.</summary>
public sealed partial class VantorAnalytics : Component
{
    public const string LaunchCountKey = "Vantor.Analytics.LaunchCount", FirstInstallKey = "Vantor.Analytics.FirstInstallUtc";
    public const string ConsentChoiceKey = "Vantor.Analytics.ConsentChoiceV1";

    /// <summary>
    /// The limit is for an event's own fields; the seven common ones come on top, so an event
    /// carries at most 25.
    /// </summary>
    const int ConsentDenied = 1, ConsentGranted = 2, MaximumOwnFields = 18;

    static VantorAnalytics? instance;

    readonly AnalyticsJournal journal = new();
    readonly string launchId = Guid.NewGuid().ToString("N");
    readonly double launchStartedAt = Time.Real;
    bool collectionAllowed;

    public static bool HasCollectionConsentChoice => Preferences.Has(ConsentChoiceKey);

    /// <summary>
    /// A stored choice decides alone. Without one, collection is on except where the region demands
    /// that the player opts in.
    /// </summary>
    public static bool CollectionAllowed =>
        HasCollectionConsentChoice ? Preferences.GetInt(ConsentChoiceKey) == ConsentGranted : !AnalyticsConsentRegion.OptInRequired;

    public static string ConsentBasis => HasCollectionConsentChoice ? "opt_in" : "default_on";
    public static string BuildType => Application.IsDevelopmentBuild ? "dev" : "release";
    public static long MillisecondsSinceLaunch => instance.IsAlive() ? (long)((Time.Real - instance.launchStartedAt) * 1000) : 0;

    /// <summary>The service while it may collect.</summary>
    static VantorAnalytics? Collecting => instance.OrNull() is { collectionAllowed: true } service ? service : null;

    public static void StartBeforeFirstScene()
    {
        // A negative stored count is treated as 0, so the launch still gets number 1. Launches are
        // counted whether or not collection is allowed.
        int launches = Math.Max(Preferences.GetInt(LaunchCountKey), 0) + 1;
        Preferences.SetInt(LaunchCountKey, launches);
        if (!Preferences.Has(FirstInstallKey)) Preferences.SetString(FirstInstallKey, $"{TimeProvider.System.GetUtcNow().UtcDateTime:O}");
        Preferences.Save();

        instance = new Node("__VantorAnalytics").Add(new VantorAnalytics { collectionAllowed = CollectionAllowed });
        instance.Node.KeepAcrossScenes();
        CrashReporting.SetCollectionEnabled(instance.collectionAllowed);
        Track("boot_started", ("launch_number", launches), ("entry_point", "before_splash"));
        Collecting?.RefreshUserProperties();
        Track("analytics_ready", ("ready_ms", MillisecondsSinceLaunch), ("consent_basis", ConsentBasis));
        Log.Info("[Analytics] The journal" + (Collecting != null ? " is ready and collection is enabled." : " is ready; collection remains disabled."));
    }

    /// <summary>Refusing also deletes what was noted before.</summary>
    public static void SetCollectionConsent(bool allowed)
    {
        // Stored before the service is looked for, so the choice holds for the next launch even if
        // none is running.
        Preferences.SetInt(ConsentChoiceKey, allowed ? ConsentGranted : ConsentDenied);
        Preferences.Save();
        CrashReporting.SetCollectionEnabled(allowed);
        if (!instance.IsAlive()) return;
        instance.collectionAllowed = allowed;
        // Forgetting the noted values makes the refresh below write them all again, which is
        // needed once Erase has removed the earlier lines.
        instance.userProperties.Clear();
        if (!allowed) instance.journal.Erase();
        Collecting?.RefreshUserProperties();
        // Can say "granted" outright: after a refusal Collecting is null and Track drops the
        // event.
        Track("analytics_consent_updated", ("analytics_storage", "granted"));
    }

    public static void Track(string name, params ReadOnlySpan<(string Name, object? Value)> fields)
    {
        if (Collecting is not { } service) return;
        Dictionary<string, object> values = service.DefaultParameters();
        // Unusable fields are sifted out before the limit, so nulls take no place: of 20 usable
        // fields the last two are lost. An own field replaces a common one of the same name.
        foreach (var (key, value) in fields.ToArray().Where(IsUsable).Take(MaximumOwnFields)) values[SafeParameterName(key)] = Plain(value!);
        service.journal.Add(SafeEventName(name), values);
    }

    static bool IsUsable((string Name, object? Value) field) => !string.IsNullOrWhiteSpace(field.Name) && field.Value != null;

    /// <summary>
    /// Numbers stay numbers and flags become 1 or 0. The rest, such as enums, decimals and NaN or
    /// infinite values, is written as text.
    /// </summary>
    static object Plain(object value) => value switch
    {
        int or long => value,
        float or double when double.IsFinite(Convert.ToDouble(value)) => value,
        bool flag => flag ? 1 : 0,
        _ => Safe(value.ToString()),
    };

    /// <summary>
    /// Built anew for every event, because Track adds the event's own fields to it.
    /// </summary>
    Dictionary<string, object> DefaultParameters() => new()
    {
        ["app_version"] = Application.Version,
        ["build_number"] = ClientBuild.Number,
        ["build_type"] = BuildType,
        ["platform_name"] = OperatingSystem.IsWindows() ? "windows" : OperatingSystem.IsMacOS() ? "macos" : "linux",
        ["launch_id"] = launchId,
        ["economy_version"] = 1,
        ["tuning_id"] = RemoteTuning.TuningId,
    };
}
