namespace Vantor.Engine;

/// <summary>
/// Writes files without making a frame wait for the disk: another thread sees them onto it. A file that refers to them is written after
/// <see cref="Finish"/>, so that even a power cut leaves no reference to nothing.
/// </summary>
public static class LateFlush
{
    static volatile Task flushing = Task.CompletedTask;

    public static bool IsBusy => !flushing.IsCompleted;

    /// <summary>Readers find the new content at once. While it is flushed, some systems lock it: <see cref="SafeFile.Read"/> waits.</summary>
    public static void Write(string path, ReadOnlySpan<byte> bytes)
    {
        try
        {
            SafeFile.Write(path, bytes);
        }
        catch (Exception exception) when (IsBusy && exception is IOException or UnauthorizedAccessException)
        {
            Finish();
            SafeFile.Write(path, bytes);
        }
        flushing = Background.RunAfter(flushing, () => Flush(path));
    }

    /// <summary>On any thread.</summary>
    public static void Finish() => Task.WhenAny(flushing).Wait();

    static void Flush(string path)
    {
        try
        {
            using var file = new FileStream(path, FileMode.Open, FileAccess.Write, FileShare.ReadWrite | FileShare.Delete);
            file.Flush(flushToDisk: true);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            // It may have been replaced or deleted since. If the disk has failed, the system keeps trying.
        }
    }
}
