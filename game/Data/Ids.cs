namespace Vantor.Data;

/// <summary>Content that saves and other content refer to by a text that never changes.</summary>
public interface IIdentified
{
    string Id { get; }
}

/// <summary>The rules for ids that all catalogues share.</summary>
internal static class Ids
{
    [return: NotNullIfNotNull(nameof(fallback))]
    public static string? OrIfBlank(this string? text, string? fallback) => string.IsNullOrWhiteSpace(text) ? fallback : text;

    [return: NotNullIfNotNull(nameof(fallback))]
    public static string? OrIfEmpty(this string? text, string? fallback) => string.IsNullOrEmpty(text) ? fallback : text;

    public static bool SameIgnoringCase(string? a, string? b) => string.Equals(a, b, StringComparison.OrdinalIgnoreCase);

    /// <summary>The position of the first entry with this id, or -1.</summary>
    public static int IndexOf<T>(IReadOnlyList<T> entries, string? id, StringComparison comparison = StringComparison.Ordinal)
        where T : IIdentified
    {
        for (int index = 0; index < entries.Count; index++)
        {
            if (string.Equals(entries[index].Id, id, comparison)) return index;
        }
        return -1;
    }

    [return: NotNullIfNotNull(nameof(fallback))]
    public static T? Find<T>(IReadOnlyList<T> entries, string? id, T? fallback = default) where T : IIdentified =>
        IndexOf(entries, id) is >= 0 and var index ? entries[index] : fallback;

    /// <summary>The first entry with this id, in a list that may be missing or have gaps. An empty id finds nothing.</summary>
    public static T? FirstWith<T>(IReadOnlyList<T>? entries, string? id, Func<T, string?> idOf) where T : class
    {
        if (entries == null || string.IsNullOrEmpty(id)) return null;
        for (int index = 0; index < entries.Count; index++)
        {
            if (entries[index] is { } entry && idOf(entry) == id) return entry;
        }
        return null;
    }

    /// <summary>The member of exactly this name. Unlike a parse, a number never yields a value that has no name.</summary>
    public static T? Named<T>(string? name) where T : struct, Enum => name != null && Enum.IsDefined(typeof(T), name)
        ? Enum.Parse<T>(name)
        : null;
}
