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
        try
        {
            return OnceFree(() => File.ReadAllBytes(path));
        }
        catch (IOException exception) when (IsLost(exception))
        {
            return [];
        }
    }

    /// <summary>Waits in the same way.</summary>
    public static FileStream OpenRead(string path) => OnceFree(() => File.OpenRead(path));

    /// <summary>Puts a file in the place of another, and waits in the same way: scanners love a file that was just written.</summary>
    public static void Move(string path, string target) => OnceFree(() =>
    {
        File.Move(path, target, overwrite: true);
        return true;
    });

    /// <summary>Waits in the same way.</summary>
    public static void Delete(string path) => OnceFree(() =>
    {
        File.Delete(path);
        return true;
    });

    static T OnceFree<T>(Func<T> use)
    {
        for (var patience = new Patience(LongestHeld); ; Thread.Sleep(20))
        {
            try
            {
                return use();
            }
            catch (Exception exception) when (IsHeld(exception) && !patience.IsOver)
            {
            }
        }
    }

    static bool IsHeld(Exception exception) => exception is UnauthorizedAccessException
        || (exception is IOException and not (FileNotFoundException or DirectoryNotFoundException) && !IsLost(exception));

    static bool IsLost(Exception exception) => exception.HResult is BadSector or BadSectorOnWindows;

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
            Move(temporary, path);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            // On a full disk half a file would take up the little that is left.
            File.Delete(temporary);
            throw;
        }
    }
}
