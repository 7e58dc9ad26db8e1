/*
 * Filters log lines by Level and lays them out in fixed columns through Format. Fail and Warn need
 * at least Errors, Ok and Skip need Normal, and Step and Think need Verbose; Line itself checks
 * nothing, so its callers must. An HTTP call is traced in two halves: Begin numbers it and starts
 * a stopwatch, and End takes the same Call and writes the result. The level comes from the
 * preferences at first use, unless it was set before.
 */
using System.Diagnostics;

namespace Vantor.Online;

/// <summary>
/// The order carries meaning: levels are compared by size, and the saved number is cast to one. A
/// new level also needs the clamp in ResolveLevelFromPrefs changed.
/// </summary>
public enum SupabaseLogLevel { Off, Errors, Normal, Verbose }

/// <summary>The log of all that passes between the game and its server: time, channel, tag, message.</summary>
public static partial class SupabaseLog
{
    public const string LevelOverrideKey = "Vantor.Supabase.LogLevel";

    public const string Auth = "Auth", Session = "Session", Vault = "Vault", Profile = "Profile", Board = "Board", Geo = "Geo";
    public const string Store = "Storage", Sync = "Sync", Rpc = "Rpc", Net = "Net", Cache = "Cache", Friends = "Friends";

    /// <summary>
    /// Null means not yet resolved. A game loop reset returns to that, so the next use reads the
    /// preferences again.
    /// </summary>
    static SupabaseLogLevel? level;
    /// <summary>
    /// Gives each call its number, by which its request, result and body lines can be matched.
    /// </summary>
    static long callCounter;

    static SupabaseLog() => GameLoop.Resetting += () => level = null;

    /// <summary>One traced HTTP call.</summary>
    public sealed record Call(long Id, string Channel, string Label, Stopwatch Watch)
    {
        public double ElapsedMs => Watch.Elapsed.TotalMilliseconds;
    }

    public static SupabaseLogLevel Level
    {
        get => level ??= ResolveLevelFromPrefs();
        // The setter applies the cap of ReleaseLevel too, so outside a development build setting
        // Verbose yields Errors.
        set => level = ReleaseLevel(value);
    }

    public static bool IsNormal => Level >= SupabaseLogLevel.Normal;
    public static bool IsVerbose => Level == SupabaseLogLevel.Verbose;

    /// <summary>Players' logs hold only what went wrong.</summary>
    public static SupabaseLogLevel ReleaseLevel(SupabaseLogLevel requested) =>
        Application.IsDevelopmentBuild || requested <= SupabaseLogLevel.Errors ? requested : SupabaseLogLevel.Errors;

    public static void ApplyDefault(SupabaseLogLevel inspectorDefault)
    {
        bool overridden = Preferences.Has(LevelOverrideKey);
        // A saved level wins over the inspector's. Both end up capped, the saved one already in
        // ResolveLevelFromPrefs.
        Level = overridden ? ResolveLevelFromPrefs() : inspectorDefault;
        if (!overridden) return;
        Line(Session, "WHY",
            $"Verbosity {Level} comes from the saved 'sblog_level' override, not the inspector default ({inspectorDefault}).");
    }

    public static void Fail(string channel, string message)
    {
        if (Level >= SupabaseLogLevel.Errors) Log.Error(Format(channel, "FAIL", message));
    }

    public static void Warn(string channel, string message)
    {
        if (Level >= SupabaseLogLevel.Errors) Log.Warning(Format(channel, "WARN", message));
    }

    public static void Ok(string channel, string message)
    {
        if (IsNormal) Line(channel, "OK", message);
    }

    public static void Skip(string channel, string what, string because)
    {
        if (IsNormal) Line(channel, "SKIP", $"{what}: {because}");
    }

    public static void Step(string channel, string message)
    {
        if (IsVerbose) Line(channel, "DO", message);
    }

    public static void Think(string channel, string message)
    {
        if (IsVerbose) Line(channel, "WHY", message);
    }

    /// <summary>
    /// Both lines need Verbose, so a choice and its reason appear together or not at all.
    /// </summary>
    public static void Decide(string channel, string chosen, string because)
    {
        Step(channel, chosen);
        Think(channel, because);
    }

    public static void Line(string channel, string tag, string message) => Log.Info(Format(channel, tag, message));

    /// <summary>
    /// The channel is padded to 7 characters, the length of the longest channel name above, and the
    /// tag to 4, so that messages line up.
    /// </summary>
    public static string Format(string channel, string tag, string message) =>
        $"[Supabase] {TimeProvider.System.GetLocalNow():HH:mm:ss.fff} {channel ?? "?",-7} {tag,-4} {message}";

    public static Call Begin(string channel, string label, string method, string url, string? body, string authAs)
    {
        var call = new Call(++callCounter, channel, label, Stopwatch.StartNew());
        // The Call is returned even when nothing is written, because End needs its number and time
        // to report a failure at lower levels.
        if (!IsVerbose) return call;
        Line(channel, "NET", $"#{call.Id} -> {method} {Shorten(url)}{(string.IsNullOrEmpty(authAs) ? "" : " as " + authAs)}   [{label}]");
        if (!string.IsNullOrEmpty(body)) Line(channel, "NET", BodyLine(call, body));
        return call;
    }

    public static void End(Call call, bool ok, long httpCode, string body, string? error)
    {
        if (call == null) return;
        call.Watch.Stop();
        // A success is written from Normal upwards, a failure at every level but Off.
        if (ok ? !IsNormal : Level == SupabaseLogLevel.Off) return;

        Action<string> write = ok ? Log.Info : Log.Warning;
        string why = ok || string.IsNullOrEmpty(error) ? "" : " - " + error;
        write(
            Format(call.Channel, "NET", $"#{call.Id} {call.Label} -> {(ok ? "OK" : "FAIL")}(HTTP {httpCode}, {call.ElapsedMs:F0}ms{why})"));
        // A failure shows its body even at Errors, where Body cuts it to the normal limit. A
        // success shows it only at Verbose.
        if (!string.IsNullOrEmpty(body) && (IsVerbose || !ok)) write(Format(call.Channel, "NET", BodyLine(call, body)));
    }

    static string BodyLine(Call call, string body) => $"#{call.Id}    body: {Body(body)}";

    /// <summary>
    /// Out-of-range numbers move to the nearest level: 7 becomes Verbose and -1 becomes Off. With
    /// nothing saved the level is Normal, which ReleaseLevel lowers to Errors outside development
    /// builds.
    /// </summary>
    static SupabaseLogLevel ResolveLevelFromPrefs() =>
        ReleaseLevel((SupabaseLogLevel)Math.Clamp(Preferences.GetInt(LevelOverrideKey, (int)SupabaseLogLevel.Normal), 0, 3));
}
