using System.Text;
using System.Text.Json;

namespace Vantor.App;

/// <summary>Where events go: lines of JSON in two files of "Analytics", the older of which is dropped when the newer is full.</summary>
sealed class AnalyticsJournal
{
    const long MostBytesAFile = 2_500_000;

    readonly StringBuilder unwritten = new();
    Task onDisk = Task.CompletedTask;

    static string Folder => Path.Combine(Folders.Persistent, "Analytics");

    public void Add(string name, Dictionary<string, object> values) =>
        unwritten.AppendLine(JsonSerializer.Serialize(new { at = TimeProvider.System.GetUtcNow(), name, values }));

    public void Flush()
    {
        if (unwritten.Length == 0) return;
        string lines = unwritten.ToString();
        unwritten.Clear();
        OnDisk(() =>
        {
            var file = new FileInfo(Path.Combine(Directory.CreateDirectory(Folder).FullName, "events.jsonl"));
            if (file.Exists && file.Length + lines.Length > MostBytesAFile) File.Move(file.FullName, file.FullName + ".old", overwrite: true);
            File.AppendAllText(file.FullName, lines);
        });
    }

    public void Erase()
    {
        unwritten.Clear();
        OnDisk(() =>
        {
            if (Directory.Exists(Folder)) Directory.Delete(Folder, recursive: true);
        });
        Finish();
    }

    /// <summary>Waits for what is being written.</summary>
    public void Finish() => onDisk.Wait();

    void OnDisk(Action work) => onDisk = Background.RunAfter(onDisk, () =>
    {
        try
        {
            work();
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Warning("[Analytics] The journal is unavailable: " + exception.Message);
        }
    });
}
