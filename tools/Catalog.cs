namespace Vantor.Tools;

/// <summary>Something that is picked by name on the command line.</summary>
public interface INamed
{
    string Name { get; }
}

/// <summary>Finds the tool's commands, picture subjects and benches, so that a new one needs only its own file.</summary>
public static class Catalog
{
    public static T[] All<T>() where T : INamed => [.. typeof(Catalog).Assembly.GetTypes()
        .Where(type => typeof(T).IsAssignableFrom(type) && !type.IsAbstract)
        .Select(type => (T)Activator.CreateInstance(type)!)
        .OrderBy(entry => entry.Name, StringComparer.Ordinal)];

    /// <summary>Every entry of this name; a usage error lists the names when there is none.</summary>
    public static T[] Named<T>(string name) where T : INamed
    {
        T[] all = All<T>();
        return Array.FindAll(all, entry => entry.Name == name) is { Length: > 0 } found
            ? found
            : throw new UsageException($"\"{name}\" is not one of {string.Join(", ", all.Select(entry => entry.Name).Distinct())}.");
    }
}
