namespace Vantor.Engine;

public enum LogLevel { Info, Warning, Error }

public readonly record struct LogEntry(LogLevel Level, string Text);

/// <summary>The log. By custom a line opens with its writer's name in square brackets. Any thread may write.</summary>
public static class Log
{
    static readonly Lock gate = new();

    public static event Action<LogEntry>? Written;

    /// <summary>For each exception that is logged, on the thread that logs it.</summary>
    public static event Action<Exception>? Thrown;

    /// <summary>Lines below this level stay off the console; null silences it.</summary>
    public static LogLevel? ConsoleLevel { get; set; } = LogLevel.Info;

    public static void Info(string text) => Write(LogLevel.Info, text);

    public static void Warning(string text) => Write(LogLevel.Warning, text);

    public static void Error(string text) => Write(LogLevel.Error, text);

    /// <summary>With its stack, unless it is a <see cref="UsageException"/>, whose message says all.</summary>
    public static void Exception(Exception exception, string? where = null)
    {
        Error(exception is UsageException ? exception.Message : where == null ? exception.ToString() : $"In {where}: {exception}");
        Thrown?.Invoke(exception);
    }

    /// <summary>A mistake in authored content, in the form that editors jump to.</summary>
    public static void Fault(string file, int line, string text) => Write(LogLevel.Error, $"{file}({line}): {text}", label: "");

    /// <summary>On the console. It may lead to a file on a full disk, or to a terminal that was closed; the game goes on without it.</summary>
    internal static void Print(string line)
    {
        try
        {
            Console.Error.WriteLine(line);
        }
        catch (IOException)
        {
        }
    }

    static void Write(LogLevel level, string text, string? label = null)
    {
        label ??= level switch { LogLevel.Error => "error: ", LogLevel.Warning => "warning: ", _ => "" };
        lock (gate)
        {
            if (level >= ConsoleLevel) Print(label + text);
            Written?.Invoke(new LogEntry(level, text));
        }
    }
}

/// <summary>Collects what is logged until it is disposed, while other threads write on.</summary>
public sealed class LogCapture : IDisposable
{
    readonly List<LogEntry> entries = [];

    public LogCapture() => Log.Written += Add;

    public List<LogEntry> Entries
    {
        get
        {
            lock (entries) return [.. entries];
        }
    }

    public List<string> Errors => TextsOf(LogLevel.Error);
    public List<string> Warnings => TextsOf(LogLevel.Warning);

    public void Forget(Predicate<LogEntry> which)
    {
        lock (entries) entries.RemoveAll(which);
    }

    public void Dispose() => Log.Written -= Add;

    void Add(LogEntry entry)
    {
        lock (entries) entries.Add(entry);
    }

    List<string> TextsOf(LogLevel level) => [.. Entries.Where(entry => entry.Level == level).Select(entry => entry.Text)];
}
