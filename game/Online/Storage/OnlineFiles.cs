/*
 * Runs file work so that file errors become a message for the caller's report action, while other
 * exceptions pass through; Read and Delete build on Try and take a missing file as nothing to do,
 * not as a failure.
 */
namespace Vantor.Online;

/// <summary>File work whose failure is reported in the caller's words and harms nothing else.</summary>
public static class OnlineFiles
{
    public static bool IsFileError(Exception exception) => exception is IOException or UnauthorizedAccessException or ArgumentException;

    public static bool Try(Action work, Action<string> report)
    {
        try
        {
            work();
            return true;
        }
        catch (Exception exception) when (IsFileError(exception))
        {
            report(exception.Message);
            return false;
        }
    }

    public static byte[]? Read(string? path, Action<string> report)
    {
        byte[]? bytes = null;
        if (File.Exists(path)) Try(() => bytes = SafeFile.Read(path), report);
        // An empty file gives null, just as a missing or unreadable one does.
        return bytes is { Length: > 0 } ? bytes : null;
    }

    public static void Delete(string? path, Action<string> report)
    {
        if (File.Exists(path)) Try(() => File.Delete(path), report);
    }
}
