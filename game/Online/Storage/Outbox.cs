using System.Text;
using System.Text.Json;

namespace Vantor.Online;

/// <summary>
/// Results that wait for the server, each with its staged ghost. The one list in memory is the truth and the file follows it.
/// A damaged file is set aside; one that cannot be read is never written over, and is tried again at the next use.
/// </summary>
/// <param name="warn">Hears "could not be read: …" and "could not be saved: …".</param>
public sealed class Outbox<T>(string file, string ghostFolder, Action<string> warn) where T : class
{
    readonly List<T> items = [];
    bool loaded;

    sealed record Stored(List<T> items);

    /// <summary>Oldest first. Call <see cref="Save"/> after a change.</summary>
    public List<T> Items
    {
        get
        {
            loaded = loaded || TryLoad();
            return items;
        }
    }

    /// <summary>A copy to walk while the list changes.</summary>
    public T[] NewestFirst => [.. Enumerable.Reverse(Items)];

    public void Add(T item)
    {
        Items.Add(item);
        Save();
    }

    public void Save()
    {
        byte[] bytes = Encoding.UTF8.GetBytes(WireJson.Write(new Stored(Items)));
        if (loaded) OnlineFiles.Try(() => LateFlush.Write(file, bytes), error => warn($"could not be saved: {error}"));
    }

    /// <summary>Only the file name of a stored path counts, so none can point outside the staging folder.</summary>
    public string? GhostPath(string? stored) => string.IsNullOrEmpty(stored) ? null : Path.Combine(ghostFolder, Path.GetFileName(stored));

    public bool TryStage(string name, byte[] ghost, Action<string> report) =>
        OnlineFiles.Try(() => LateFlush.Write(GhostPath(name)!, ghost), report);

    public void Remove(T item, string? storedGhost, Action<string> reportCleanup)
    {
        Items.Remove(item);
        Save();
        OnlineFiles.Delete(GhostPath(storedGhost), reportCleanup);
    }

    bool TryLoad() => !File.Exists(file) || OnlineFiles.Try(() =>
    {
        try
        {
            items.InsertRange(0, WireJson.Read<Stored>(File.ReadAllText(file))?.items?.OfType<T>() ?? throw new JsonException("it holds no list"));
        }
        catch (JsonException exception)
        {
            warn($"could not be read: {exception.Message}");
            File.Move(file, $"{file}.damaged-{TimeProvider.System.GetUtcNow():yyyyMMdd-HHmmss-fff}");
        }
    }, error => warn($"could not be read: {error}"));
}
