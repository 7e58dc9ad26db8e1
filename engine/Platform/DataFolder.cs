namespace Vantor.Engine;

/// <summary>One running game's sole use of the persistent folder. Two that shared it would write over each other's saves.</summary>
public sealed class DataFolder : IDisposable
{
    const string LockFileName = "running.lock";

    // The system lets go of it however the process ends, so a crash leaves no stale lock.
    readonly FileStream held;

    DataFolder(FileStream held) => this.held = held;

    /// <summary>Makes a folder the persistent one; null takes the one in force.</summary>
    /// <exception cref="UsageException">It cannot be used or is in use; the message is for the player.</exception>
    public static DataFolder Claim(string? folder)
    {
        string lockFile = Prepare(folder);
        try
        {
            return new DataFolder(new FileStream(lockFile, FileMode.Open, FileAccess.ReadWrite, FileShare.None));
        }
        catch (IOException)
        {
            throw new UsageException("Vantor is already running.");
        }
        catch (UnauthorizedAccessException)
        {
            throw Unusable(Folders.Persistent);
        }
    }

    public void Dispose() => held.Dispose();

    static string Prepare(string? folder)
    {
        try
        {
            if (folder != null) Folders.Persistent = folder;
            string lockFile = Path.Combine(Folders.Persistent, LockFileName);
            // Where nothing can be added, an old lock could still be there to take, and every setting would be lost again.
            File.Create($"{lockFile}.{Environment.ProcessId}", 1, FileOptions.DeleteOnClose).Dispose();
            if (!File.Exists(lockFile)) File.WriteAllBytes(lockFile, []);
            return lockFile;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException or ArgumentException)
        {
            throw Unusable(folder ?? Folders.UsualPersistent);
        }
    }

    static UsageException Unusable(string folder) => new($"Vantor cannot keep its saves in \"{folder}\"; choose another folder with --data.");
}
