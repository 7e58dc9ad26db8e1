using System.Runtime.CompilerServices;
using System.Text;
using System.Text.RegularExpressions;

namespace Vantor.Localization;

/// <summary>The names that story texts may refer to in braces, such as "{car:citizen}".</summary>
public sealed class ReferenceTable : Asset
{
    public ReferenceEntry[] entries = [];
}

/// <summary>One name that a story text may refer to; <c>character</c> is the id of the character it names, or empty.</summary>
public sealed class ReferenceEntry
{
    public string token, text, character;
}

/// <summary>Gives the texts of cars, parts, people and stories their keys, and puts names in the place of references.</summary>
public static partial class ContentLocalization
{
    const string ReferencePath = "ScriptNameReferences";

    static readonly string[] ReferenceKinds = ["car:", "character:", "track:", "stage:", "team:"];
    static readonly ConditionalWeakTable<Asset, Dictionary<string, string>> Keys = [];

    static Dictionary<string, ReferenceEntry>? references;

    static ContentLocalization() => GameLoop.Resetting += () =>
    {
        references = null;
        RichNames.Clear();
    };

    static Dictionary<string, ReferenceEntry> References => references ??= (Assets.Load<ReferenceTable>(ReferencePath)?.entries ?? [])
        .DistinctBy(entry => entry.token)
        .ToDictionary(entry => entry.token);

    [GeneratedRegex("[^A-Za-z0-9]+")]
    private static partial Regex Separators { get; }

    /// <summary>A text of a definition in the chosen locale, with its references expanded.</summary>
    public static string Field(Asset owner, string type, string field, string english)
    {
        if (LocalizationService.IsSourceLocale || !owner.IsAlive() || string.IsNullOrEmpty(english)) return ResolveNames(english);
        var keys = Keys.GetOrCreateValue(owner);
        if (!keys.TryGetValue(field, out string? key))
            keys[field] = key = $"content.{type}.{AssetKey(owner.Name)}.{field.ToLowerInvariant()}";
        return ResolveNames(LocalizationService.Get(key, english));
    }

    public static string ResolveNames(string text) => Expand(text, static entry => entry.text);

    /// <summary>A name as a key spells it: "Vurov's Car (Rev.)" is vurov_s_car_rev.</summary>
    public static string AssetKey(string name) => Separators.Replace(name ?? "", "_").Trim('_').ToLowerInvariant();

    static string Expand(string text, Func<ReferenceEntry, string> nameOf)
    {
        if (string.IsNullOrEmpty(text) || !text.Contains('{') || !text.Contains(':')) return text;
        StringBuilder? expanded = null;
        int copied = 0;
        for (int open = text.IndexOf('{'), close; open >= 0 && (close = text.IndexOf('}', open)) >= 0; open = text.IndexOf('{', close))
        {
            string token = text[(open + 1)..close];
            if (References.TryGetValue(token, out var entry))
            {
                expanded ??= new StringBuilder(text.Length + 32);
                expanded.Append(text, copied, open - copied).Append(nameOf(entry));
                copied = close + 1;
            }
            else if (ReferenceKinds.Any(kind => token.StartsWith(kind, StringComparison.Ordinal)))
                Log.Warning($"[Script name] Unknown reference {{{token}}}. Re-export the script name table.");
        }
        return expanded?.Append(text, copied, text.Length - copied).ToString() ?? text;
    }
}
