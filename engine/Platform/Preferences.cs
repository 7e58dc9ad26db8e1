using System.Text.Json;

namespace Vantor.Engine;

/// <summary>
/// Small settings by key, each a whole number, a fraction or a text; asked for as another kind, a key gives the fallback.
/// They reach the disk with <see cref="Save"/>, and by themselves when the game pauses or quits.
/// </summary>
public static class Preferences
{
    const string FileName = "preferences_v1.json";

    static Dictionary<string, object>? loaded;
    static volatile bool changed;
    static Content? waiting;
    static Task writing = Task.CompletedTask;

    static string FilePath => Path.Combine(Folders.Persistent, FileName);
    static Dictionary<string, object> Values => loaded ??= Read();

    /// <summary>Whether frames go on while the disk is busy. In the game's window they do.</summary>
    public static bool WritesBehind { get => field || Window.IsOpen; set; }

    public static bool Has(string key) => Values.ContainsKey(key);

    public static int GetInt(string key, int fallback = 0) => Values.GetValueOrDefault(key) is int value ? value : fallback;

    /// <summary>A stored NaN gives the fallback too, since it would pass every clamp.</summary>
    public static float GetFloat(string key, float fallback = 0f) =>
        Values.GetValueOrDefault(key) is float value and not float.NaN ? value : fallback;

    public static string GetString(string key, string fallback = "") => Values.GetValueOrDefault(key) as string ?? fallback;

    public static void SetInt(string key, int value) => Set(key, value);

    public static void SetFloat(string key, float value) => Set(key, value);

    public static void SetString(string key, string? value) => Set(key, value ?? "");

    public static void Delete(string key) => changed |= Values.Remove(key);

    public static void Save()
    {
        if (!changed) return;
        changed = false;
        // A slider that is dragged saves in every frame. Behind the write that is under way, only the newest content waits.
        if (Interlocked.Exchange(ref waiting, new Content(FilePath, Encode())) == null)
            writing = writing.ContinueWith(_ => Write(Interlocked.Exchange(ref waiting, null)!), TaskScheduler.Default);
        if (!WritesBehind) writing.Wait();
    }

    /// <summary>As <see cref="Save"/>, and returns when the disk has it.</summary>
    public static void Finish()
    {
        Save();
        writing.Wait();
    }

    static void Write(Content content)
    {
        try
        {
            SafeFile.WriteDurably(content.Path, content.Bytes);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            changed = true;
            Log.Error($"[Preferences] Could not be saved: {exception.Message}");
        }
    }

    internal static void Unload()
    {
        writing.Wait();
        (loaded, changed) = (null, false);
    }

    static void Set(string key, object value)
    {
        changed |= !value.Equals(Values.GetValueOrDefault(key));
        Values[key] = value;
    }

    // Each value is a text that opens with its kind, which also carries infinities that JSON numbers cannot.
    static byte[] Encode()
    {
        using var stream = new MemoryStream();
        using (var writer = new Utf8JsonWriter(stream, new JsonWriterOptions { Indented = true }))
        {
            writer.WriteStartObject();
            foreach ((string key, object value) in Values)
                writer.WriteString(key, value switch { int => $"int:{value}", float => $"float:{value}", _ => $"text:{value}" });
            writer.WriteEndObject();
        }
        return stream.ToArray();
    }

    static object Decode(string? text) => text?.Split(':', 2) switch
    {
        ["int", var number] => int.Parse(number),
        ["float", var number] => float.Parse(number),
        ["text", var words] => words,
        _ => throw new FormatException($"\"{text}\" names no kind of value."),
    };

    /// <exception cref="UsageException">Another program holds the file. Going on without it would write it over.</exception>
    static Dictionary<string, object> Read()
    {
        if (!File.Exists(FilePath)) return [];
        byte[] bytes;
        try
        {
            bytes = SafeFile.Read(FilePath);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            throw new UsageException($"Vantor cannot read its settings, perhaps because another program holds them. Try again soon.\n{FilePath}");
        }
        try
        {
            using var document = JsonDocument.Parse(bytes);
            return document.RootElement.EnumerateObject().ToDictionary(entry => entry.Name, entry => Decode(entry.Value.GetString()));
        }
        catch (Exception exception) when (exception is not OutOfMemoryException)
        {
            SetAside(exception.Message);
            return [];
        }
    }

    static void SetAside(string reason)
    {
        string aside = $"{FilePath}.damaged-{DateTime.UtcNow:yyyyMMdd-HHmmss-fff}";
        try
        {
            File.Move(FilePath, aside);
            Log.Warning($"[Preferences] The file was unreadable and is kept as {aside}: {reason}");
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Error($"[Preferences] The file is unreadable ({reason}) and could not be set aside: {exception.Message}");
        }
    }

    sealed record Content(string Path, byte[] Bytes);
}
