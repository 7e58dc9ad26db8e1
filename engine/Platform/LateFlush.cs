namespace Vantor.Engine;

/// <summary>
/// Writes files without making a frame wait for the disk: another thread sees them onto it. A file that refers to them is written after
/// <see cref="Finish"/>, so that even a power cut leaves no reference to nothing.
/// </summary>
public static class LateFlush
{
    static volatile Task flushing = Task.CompletedTask;

    /// <summary>Readers find the new content at once.</summary>
    public static void Write(string path, ReadOnlySpan<byte> bytes)
    {
        SafeFile.Write(path, bytes);
        flushing = Background.RunAfter(flushing, () => Flush(path));
    }

    /// <summary>On any thread.</summary>
    public static void Finish() => flushing.Wait();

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
