/*
 * Keeps remote values in two saved sets, active and pending, so that a fetch cannot change the
 * running game. Stage compares the server's values with the active ones and saves the differences
 * as pending. EnsureLoaded merges them into the active set when it first loads, normally at the
 * next launch. Read and Write turn either set into JSON in Preferences and back.
 */
using System.Text.Json;

namespace Vantor.Economy;

public static partial class RemoteTuning
{
    public const string ActivePrefsKey = "Vantor.RemoteTuning.Active.v1";
    public const string PendingPrefsKey = "Vantor.RemoteTuning.Pending.v1";
    public const string LastFetchPrefsKey = "Vantor.RemoteTuning.LastFetch.v1";

    const string Withdrawn = "";    // staged for a key that the server no longer sets

    [MemberNotNull(nameof(active))]
    public static void EnsureLoaded()
    {
        // Merging happens only on the first call, so values staged later in this run stay pending.
        if (active != null) return;
        active = Read(ActivePrefsKey);
        var pending = Read(PendingPrefsKey);
        if (pending.Count == 0) return;

        foreach (var (key, value) in pending)
        {
            if (value == Withdrawn) active.Remove(key);
            else active[key] = value;
        }
        // The active set is written before the pending one is deleted. Merging the same pending
        // values again would give the same result.
        Write(ActivePrefsKey, active);
        Preferences.Delete(PendingPrefsKey);
        Preferences.Save();
        Log.Info($"[Tuning] Applied {pending.Count} remote value(s) saved last session: tuning '{TuningId}'.");
    }

    /// <summary>Keeps for the next launch whatever differs between all of the server's values and the active ones.</summary>
    public static void Stage(IReadOnlyDictionary<string, string> config)
    {
        // Last session's pending values must be merged first, or the comparison below would use an
        // outdated active set.
        EnsureLoaded();
        var pending = Read(PendingPrefsKey);
        int count = 0;
        // Goes through the known keys, so anything else the server sends is ignored.
        foreach (string key in NumberRules.Keys.Append(TuningIdKey))
        {
            string? value = config.TryGetValue(key, out string? sent) ? sent?.Trim() : Withdrawn;
            // Only a key that was sent is checked, so a withdrawal gets through. A refused value
            // leaves an earlier pending one in place.
            if (config.ContainsKey(key) && !Valid(key, value))
            {
                Log.Warning($"[Tuning] Ignored '{key}' = '{value}' (not a valid value).");
                continue;
            }
            // Drops an older pending value first: if 1 is active, 1.5 is pending and the server
            // returns to 1, nothing stays staged.
            pending.Remove(key);
            if (value == active.GetValueOrDefault(key, Withdrawn)) continue;
            pending[key] = value!;
            count++;
        }

        if (pending.Count == 0) Preferences.Delete(PendingPrefsKey);
        else Write(PendingPrefsKey, pending);
        Preferences.SetString(LastFetchPrefsKey, TimeProvider.System.GetUtcNow().UtcDateTime.ToString("O"));
        Preferences.Save();
        Log.Info(count == 0
            ? "[Tuning] Remote values unchanged."
            : $"[Tuning] {count} new remote value(s) saved; they apply from the next app start.");
    }

    /// <summary>
    /// Saved entries are checked again, so unknown keys and invalid values are dropped. Unreadable
    /// JSON gives an empty set, and the last of any duplicate keys wins.
    /// </summary>
    public static Dictionary<string, string> Read(string prefsKey)
    {
        Dictionary<string, string> values = [];
        if (Preferences.GetString(prefsKey) is not { Length: > 0 } json) return values;
        try
        {
            foreach (var entry in JsonSerializer.Deserialize<Snapshot>(json, JsonSerializerOptions.Web)?.Values ?? [])
            {
                bool withdrawal = prefsKey == PendingPrefsKey && entry?.Value == Withdrawn;
                if (IsKnown(entry?.Key) && (withdrawal || Valid(entry.Key, entry.Value))) values[entry.Key] = entry.Value;
            }
        }
        catch (JsonException exception)
        {
            Log.Warning($"[Tuning] Could not read {prefsKey}: {exception.Message}");
        }
        return values;
    }

    public static void Write(string prefsKey, IReadOnlyDictionary<string, string> values)
    {
        var snapshot = new Snapshot([.. values.Select(pair => new Entry(pair.Key, pair.Value))]);
        Preferences.SetString(prefsKey, JsonSerializer.Serialize(snapshot, JsonSerializerOptions.Web));
    }

    sealed record Snapshot(List<Entry> Values);

    sealed record Entry(string Key, string Value);
}
