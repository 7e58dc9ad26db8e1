namespace Vantor.Save;

/// <summary>File operations that the save relies on to have reached the device when they return.</summary>
internal static class SaveFiles
{
    const int BufferBytes = 16_384;

    public static FileStream CreateDurable(string path) =>
        new(path, FileMode.Create, FileAccess.Write, FileShare.None, BufferBytes, FileOptions.WriteThrough);

    public static void WriteDurable(string path, ReadOnlySpan<byte> bytes)
    {
        using var file = CreateDurable(path);
        file.Write(bytes);
        file.Flush(flushToDisk: true);
    }

    /// <summary>Removes a leftover. One that stays does no harm: it is checked before it is ever believed.</summary>
    public static void DeleteLeftover(string path)
    {
        try
        {
            if (File.Exists(path)) File.Delete(path);
        }
        catch (Exception exception) when (IsFileError(exception))
        {
            Log.Warning($"[Save] Could not delete {Path.GetFileName(path)}: {exception.Message}");
        }
    }

    public static bool IsFileError(Exception exception) => exception is IOException or UnauthorizedAccessException;
}
