using System.Text;
using System.Text.Json;

namespace Vantor.App;

/// <summary>Where events go: lines of JSON in two files of "Analytics", the older of which is dropped when the newer is full.</summary>
sealed class AnalyticsJournal
{
    const long MostBytesAFile = 2_500_000;

    readonly StringBuilder unwritten = new();

    static string Folder => Path.Combine(Folders.Persistent, "Analytics");

    public void Add(string name, Dictionary<string, object> values) =>
        unwritten.AppendLine(JsonSerializer.Serialize(new { at = DateTime.UtcNow, name, values }));

    public void Flush()
    {
        if (unwritten.Length == 0) return;
        OnDisk(() =>
        {
            var file = new FileInfo(Path.Combine(Directory.CreateDirectory(Folder).FullName, "events.jsonl"));
            string lines = unwritten.ToString();
            if (file.Exists && file.Length + lines.Length > MostBytesAFile) File.Move(file.FullName, file.FullName + ".old", overwrite: true);
            File.AppendAllText(file.FullName, lines);
        });
    }

    public void Erase() => OnDisk(() =>
    {
        if (Directory.Exists(Folder)) Directory.Delete(Folder, recursive: true);
    });

    void OnDisk(Action work)
    {
        try
        {
            work();
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Warning("[Analytics] The journal is unavailable: " + exception.Message);
        }
        unwritten.Clear();
    }
}
