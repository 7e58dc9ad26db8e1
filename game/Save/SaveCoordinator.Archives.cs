/*
 * Puts data aside before it is replaced: the losing side of a cloud conflict, cloud versions
 * handed over as unreadable, and the folder's own generations. The work runs inside TryFileWork,
 * which turns file errors into false and a message. The conflict backup is one file that gets
 * replaced, while the other two go into a new folder from CreateArchiveFolder.
 */
namespace Vantor.Save;

public sealed partial class SaveCoordinator
{
    const string BackupUnverified = "backup failed verification";

    static readonly string[] ArchivedFileNames =
    [
        SaveSchema.MainFileName, SaveSchema.PreviousFileName, SaveSchema.CandidateFileName,
        SaveSchema.CorruptMainFileName, SaveSchema.CloudBaselineFileName,
    ];

    /// <summary>Keeps the losing side of a cloud conflict, in place of the last one.</summary>
    public bool TryWriteConflictBackup(byte[] generation, out string? error)
    {
        if (!SaveSerializer.Decode(generation, deserialize: false).Ok)
            return Refusal.Of("the losing branch is not a readable generation", out error);

        // Written under another name and read back first, so a failed write leaves the last good
        // backup in place.
        string temporary = ConflictBackupPath + ".tmp";
        bool written = TryFileWork(out error, () =>
        {
            SaveFiles.WriteDurable(temporary, generation);
            if (!SaveSerializer.Decode(File.ReadAllBytes(temporary), deserialize: false).Ok) throw new IOException(BackupUnverified);
            AtomicFile.Promote(temporary, ConflictBackupPath);
        });
        // Outside the work, so it also runs after a failure and clears a half-written temporary.
        SaveFiles.DeleteLeftover(temporary);
        return written;
    }

    /// <summary>Keeps cloud versions that could not be read, before they are written over.</summary>
    public bool TryArchiveUnreadableCloud(IReadOnlyList<byte[]> versions, out string? error)
    {
        if (versions is not { Count: > 0 }) return Refusal.Of("no cloud bytes to keep", out error);
        return TryFileWork(out error, () =>
        {
            string folder = CreateArchiveFolder("_cloud");
            for (int index = 0; index < versions.Count; index++)
            {
                string path = Path.Combine(folder, $"cloud_{index}.dat");
                // A null version becomes an empty file, so the number in the name stays the index
                // in the list.
                byte[] bytes = versions[index] ?? [];
                SafeFile.WriteDurably(path, bytes);
                // Only the length is compared, since bytes that cannot be read would not pass
                // Decode either.
                if (new FileInfo(path).Length != bytes.Length) throw new IOException(BackupUnverified);
            }
        });
    }

    /// <summary>
    /// Moves rather than copies: after success the save folder holds none of these names, and a new
    /// save can start there.
    /// </summary>
    bool TryArchiveGenerations(string suffix, out string? error) => TryFileWork(out error, () =>
    {
        string folder = CreateArchiveFolder(suffix);
        foreach (string name in ArchivedFileNames)
        {
            string path = Path.Combine(Directory, name);
            if (File.Exists(path)) File.Move(path, Path.Combine(folder, name));
        }
    });

    /// <summary>Always a new folder: a second archive in the same second must not write over the first.</summary>
    string CreateArchiveFolder(string suffix)
    {
        string stamped = Path.Combine(Directory, SaveSchema.UnreadableArchiveFolder, $"{TimeProvider.System.GetUtcNow():yyyyMMdd_HHmmss}{suffix}");
        string folder = stamped;
        // A stamp that is taken becomes stamp_2, then stamp_3, until the name is free.
        for (int number = 2; System.IO.Directory.Exists(folder); number++) folder = $"{stamped}_{number}";
        System.IO.Directory.CreateDirectory(folder);
        return folder;
    }

    /// <summary>
    /// Exceptions that IsFileError does not accept pass on to the caller.
    /// </summary>
    static bool TryFileWork(out string? error, Action work)
    {
        try
        {
            work();
            error = null;
            return true;
        }
        catch (Exception exception) when (SaveFiles.IsFileError(exception))
        {
            return Refusal.Of(exception.Message, out error);
        }
    }
}
