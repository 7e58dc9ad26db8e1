using System.Diagnostics;

namespace Vantor.Engine;

/// <summary>Writes files so that a reader finds the old content or the new, never a part.</summary>
public static class SafeFile
{
    const int BadSector = 5, BadSectorOnWindows = unchecked((int)0x80070017);

    static readonly TimeSpan LongestHeld = TimeSpan.FromSeconds(2);

    /// <summary>Survives the death of the process; enough for what can be made again.</summary>
    public static void Write(string path, ReadOnlySpan<byte> bytes) => Replace(path, bytes, flushToDisk: false);

    /// <summary>Survives a power cut too.</summary>
    public static void WriteDurably(string path, ReadOnlySpan<byte> bytes) => Replace(path, bytes, flushToDisk: true);

    /// <summary>Waits while a virus scanner or a backup holds the file. One that the disk itself has lost reads as empty.</summary>
    public static byte[] Read(string path)
    {
        for (long started = Stopwatch.GetTimestamp(); ; Thread.Sleep(20))
        {
            try
            {
                return File.ReadAllBytes(path);
            }
            catch (IOException exception) when (exception.HResult is BadSector or BadSectorOnWindows)
            {
                return [];
            }
            catch (Exception exception) when (exception is IOException or UnauthorizedAccessException
                && Stopwatch.GetElapsedTime(started) < LongestHeld)
            {
            }
        }
    }

    static void Replace(string path, ReadOnlySpan<byte> bytes, bool flushToDisk)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        string temporary = $"{path}.{Environment.ProcessId}.tmp";
        try
        {
            using (var stream = new FileStream(temporary, FileMode.Create, FileAccess.Write, FileShare.None, bufferSize: 0))
            {
                stream.Write(bytes);
                stream.Flush(flushToDisk);
            }
            File.Move(temporary, path, overwrite: true);
        }
        catch (IOException)
        {
            // On a full disk half a file would take up the little that is left.
            File.Delete(temporary);
            throw;
        }
    }
}
